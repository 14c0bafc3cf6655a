#pragma once

namespace norv {

class Object;
class SceneLayer;

// Makes the disks, rectangles, ropes, joints and force fields of layers and objects, and runs them. All parts on a
// layer are in its physics list.
class PhysicsParts {
public:
    static void createBodies(SceneLayer* layer); // bodies that belong to no object
    static void createJoints(SceneLayer* layer); // joints and fields, when the objects that they may hold are there
    static void createForObject(Object* object);
    static void update(SceneLayer* layer, float dt);
    // In or out of the physics world.
    static void setEnabled(SceneLayer* layer, bool enabled);    // with the bodies of objects
    static void setEnabled(const Object* object, bool enabled); // hides its parts, too
};

} // namespace norv
