#pragma once

namespace norv {

class Object;
class ScriptCall;

// Finds an instance on the scene's layers, or else on those of menus. Object id -1 stands for any definition, and a
// negative instance id for any instance. Null when there is none.
Object* findInstance(int objectId, int instanceId);

// These give the members `switches` and `variables` of an instance's script object (Norv_values.cpp).
bool getInstanceSwitches(ScriptCall& call);
bool getInstanceVariables(ScriptCall& call);

} // namespace norv
