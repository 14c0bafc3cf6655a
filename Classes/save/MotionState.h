#pragma once

namespace norv {

class Object;
struct SavedMotion;

// How an object moves on after a load. Its velocity variables and its action tell most of it: a save adds what they
// don't, and nothing for who stands, walks or falls as usual.
SavedMotion saveMotion(const Object* object);
void restoreMotion(Object* object, const SavedMotion& saved);
// What commands of actions that are over have begun, or other objects. What its present action does it does anew.
void restoreMoves(Object* object, const SavedMotion& saved);

} // namespace norv
