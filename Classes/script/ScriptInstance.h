#pragma once

namespace norv {

class Object;
class ScriptCall;

// The living object, on the scene's own layers first, then on those of menus. Any definition for -1, and any instance
// for a negative id. Null without a scene.
Object* findInstance(int objectId, int instanceId);

// The members `switches` and `variables` of an instance's script object (Norv_values.cpp).
bool getInstanceSwitches(ScriptCall& call);
bool getInstanceVariables(ScriptCall& call);

} // namespace norv
