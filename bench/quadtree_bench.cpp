#include "../tests/collision/StandIns.h"
#include "plugins/CollisionDetaction.h"

#include <benchmark/benchmark.h>

#include <memory>
#include <random>

using namespace cocos2d;

namespace {

// Characters of 32 × 48 on a layer of 10 × 10 screens, as scattered as a large scene is.
struct Crowd {
    const Size layerSize{12800, 7200};
    RefPtr<Node> layer = Node::create();
    std::vector<RefPtr<ObjectStandIn>> movers;
    std::unique_ptr<CollisionNode[]> nodes;
    RefPtr<CollisionDetaction> detector = RefPtr<CollisionDetaction>::adopt(new CollisionDetaction);
    int64_t pairs = 0;

    explicit Crowd(int count) : nodes(new CollisionNode[count]) {
        layer->setContentSize(layerSize);
        detector->init(layer, 3, false, [this](CollisionNode*, CollisionNode*) { ++pairs; });
        std::mt19937 random(1);
        const auto upTo = [&](float limit) { return std::uniform_real_distribution<float>(0, limit)(random); };
        for (int i = 0; i < count; ++i) {
            auto mover = ObjectStandIn::create({upTo(layerSize.width - 32), upTo(layerSize.height - 48), 32, 48});
            mover->move = {upTo(8) - 4, upTo(8) - 4};
            nodes[i].enter(mover, CollisionNode::hitAreas);
            detector->addNode(&nodes[i]);
            movers.push_back(mover);
        }
    }
    ~Crowd() {
        for (size_t i = 0; i < movers.size(); ++i) nodes[i].leave();
    }
    void move() {
        for (ObjectStandIn* mover : movers) { // each object moves to and fro across the layer
            mover->rect.origin += mover->move;
            if (mover->rect.getMinX() < 0 || mover->rect.getMaxX() > layerSize.width) mover->move.x *= -1;
            if (mover->rect.getMinY() < 0 || mover->rect.getMaxY() > layerSize.height) mover->move.y *= -1;
        }
    }
};

// All nodes move, the tree is rebuilt, and the candidates of every node are searched.
void QuadtreeAllCandidates(benchmark::State& state) {
    Crowd crowd(static_cast<int>(state.range(0)));
    for (auto _ : state) {
        crowd.move();
        crowd.detector->rebuild();
        for (size_t i = 0; i < crowd.movers.size(); ++i) crowd.detector->checkNode(&crowd.nodes[i]);
    }
    state.counters["pairs"] = benchmark::Counter(static_cast<double>(crowd.pairs), benchmark::Counter::kAvgIterations);
}

// The searches of a layer in each frame, for objects in three groups that stop each other, when plug-ins need near
// objects.
void LayerTouches(benchmark::State& state) {
    const auto layer = RefPtr<LayerStandIn>::adopt(new LayerStandIn({12800, 7200}));
    Crowd crowd(static_cast<int>(state.range(0)));
    for (size_t i = 0; i < crowd.movers.size(); ++i) {
        ObjectStandIn* object = crowd.movers[i];
        object->group = static_cast<int>(i % 3);
        object->groupsInTheWay = 7;
        layer->addChild(object);
        layer->addCollisionDetaction(object);
    }
    for (auto _ : state) {
        crowd.move();
        layer->refreshTouches();
        for (ObjectStandIn* object : crowd.movers) {
            object->walls.clear();
            layer->findNearWalls(object);
        }
    }
}

// The wall step's search for objects in the way.
void LayerWalls(benchmark::State& state) {
    const auto layer = RefPtr<LayerStandIn>::adopt(new LayerStandIn({12800, 7200}));
    Crowd crowd(static_cast<int>(state.range(0)));
    for (ObjectStandIn* object : crowd.movers) {
        layer->addChild(object);
        layer->addCollisionDetaction(object);
    }
    for (auto _ : state) {
        crowd.move();
        layer->refreshWalls();
        layer->walls.clear();
        for (ObjectStandIn* object : crowd.movers) layer->findWalls(object);
    }
    state.counters["found"] = static_cast<double>(layer->walls.size());
}

BENCHMARK(LayerTouches)->Arg(2000)->Arg(5000)->Unit(benchmark::kMillisecond);
BENCHMARK(LayerWalls)->Arg(2000)->Unit(benchmark::kMillisecond);
BENCHMARK(QuadtreeAllCandidates)->Arg(2000)->Arg(5000)->Unit(benchmark::kMillisecond);

} // namespace
