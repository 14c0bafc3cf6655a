#pragma once

namespace norv {

class Object;
class SceneLayer;

// Makes the disks, rectangles, ropes, joints and force fields of layers and objects, and runs them. All that stand on a
// layer are in its physics list.
class PhysicsParts {
public:
    static void createBodies(SceneLayer* layer); // that belong to no object
    static void createJoints(SceneLayer* layer); // and fields, when the objects are there that they may hold
    static void createForObject(Object* object);
    static void update(SceneLayer* layer, float dt);
    static void setEnabled(SceneLayer* layer, bool enabled); // bodies of objects alike
};

} // namespace norv
