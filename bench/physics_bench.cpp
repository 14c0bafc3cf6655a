#include "graph/Node.h"
#include "physics/PhysicsGame.h"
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

// A frame of a game, without drawing, whose scene holds this number of boxes in stacks of ten.
void frameWithBoxes(benchmark::State& state) {
    std::vector<std::string> boxes;
    for (int i = 0; i < state.range(0); ++i) {
        boxes.push_back(
            body(rectangle, 10 + 11.0f * static_cast<float>(i % 50), 438 - 11.0f * static_cast<float>(i / 50), 10, 10));
    }
    PhysicsGame game(boxes);
    game.turns(60);
    for (auto _ : state) PhysicsGame::scene()->update(1 / 60.0f);
}
BENCHMARK(frameWithBoxes)->Arg(0)->Arg(300)->Arg(500)->Unit(benchmark::kMicrosecond);

} // namespace
