#include "input/Controls.h"
#include "KeyReplay.h"

#include <benchmark/benchmark.h>

namespace {

// A project's usual mapping: 22 keys on the keyboard, and one pad. Objects ask for every key in every frame.
class UsualControls : public Controls {
public:
    UsualControls() : Controls({}) {
        std::string rows;
        for (int key = 1; key <= 22; ++key) {
            rows += (key > 1 ? ", {'id': " : "{'id': ") + std::to_string(key) + ", " + bound(key, 96 + key, key) + "}";
        }
        mapping()->deserialize(Parsed("{'inputMappingList': [" + rows + "]}"));
        const cocos2d::Controller::Reading pad{"Xbox 360 Controller", std::vector<unsigned char>(14), {0, 0, 0, 0}};
        cocos2d::Controller::report(0, &pad);
        turns(2);
    }
};

void InputQuery(benchmark::State& state, bool (*ask)(InputManager*, int)) {
    const UsualControls controls;
    int i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(ask(controls.input, i++));
}
BENCHMARK_CAPTURE(InputQuery, key, [](InputManager* input, int i) { return input->isPressed(i % 22 + 1, 0); });
BENCHMARK_CAPTURE(InputQuery, keyOfOnePlayer,
                  [](InputManager* input, int i) { return input->isPressed(i % 22 + 1, 1); });
BENCHMARK_CAPTURE(InputQuery, direction, [](InputManager* input, int i) {
    return input->isPressed(6, {100, 100}, i % 22 + 1, 0);
});
BENCHMARK_CAPTURE(InputQuery, keyOfLateFrames,
                  [](InputManager* input, int i) { return input->isTriggered(i % 4 + 1, 0, 1, i % 2000, 10); });
BENCHMARK_CAPTURE(InputQuery, noInput, [](InputManager* input, int) { return input->isNoneInput(0); });

void InputUpdate(benchmark::State& state) {
    const UsualControls controls;
    for (auto _ : state) controls.input->update(1 / 60.0f);
}
BENCHMARK(InputUpdate);

} // namespace
