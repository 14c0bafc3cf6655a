#include "Lib/object/ObjectTouches.h"

#include "Lib/object/Object.h"
#include "Lib/walls/ObjectCollision.h"
#include "physics/PhysicsBody.h"

namespace norv {

ObjectTouches::ObjectTouches() = default;
ObjectTouches::~ObjectTouches() = default;

} // namespace norv
