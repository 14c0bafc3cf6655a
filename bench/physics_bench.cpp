#include "graph/Node.h"
#include "physics/PhysicsWorld.h"

#include <benchmark/benchmark.h>

using namespace cocos2d;

namespace {

Node* addBody(Node* root, PhysicsShape* shape, const Vec2& position, bool dynamic) {
    Node* node = Node::create();
    node->setPosition(position);
    PhysicsBody* body = PhysicsBody::create();
    body->addShape(shape);
    body->setDynamic(dynamic);
    node->setPhysicsBody(body);
    root->addChild(node);
    return node;
}

// One step of 500 boxes that lie in heaps on a floor of tile edges.
void stepWith500Boxes(benchmark::State& state) {
    RefPtr<Node> root = Node::create();
    RefPtr<PhysicsWorld> world = PhysicsWorld::create();
    world->setGravity({0, -480});
    world->setIterations(30);
    for (int i = 0; i < 200; ++i) {
        addBody(root, PhysicsShapeEdgeSegment::create({-16, 0}, {16, 0}), {32.0f * i, 0}, false);
    }
    for (int i = 0; i < 500; ++i) {
        Vec2 place(100 + 40.0f * (i % 100), 20 + 22.0f * (i / 100));
        addBody(root, PhysicsShapeBox::create({20, 20}), place, true);
    }
    world->addBodies(root);
    for (int i = 0; i < 60; ++i) world->step(1 / 60.0f);
    for (auto _ : state) world->step(1 / 60.0f);
}
BENCHMARK(stepWith500Boxes)->Unit(benchmark::kMicrosecond);

} // namespace
