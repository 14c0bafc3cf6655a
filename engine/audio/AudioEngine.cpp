#include "audio/AudioEngine.h"

#include "audio/AudioDevice.h"
#include "audio/openal/OpenAlDevice.h"
#include "audio/silent/SilentDevice.h"
#include "base/Director.h"
#include "base/Scheduler.h"
#include "platform/GLView.h"
#include "platform/Platform.h"

#include <algorithm>
#include <cmath>
#include <future>
#include <map>

namespace cocos2d::experimental {

namespace {

struct Instance {
    std::string file;
    SoundInfo info;
    std::unique_ptr<Voice> voice;
    float volume;
    double lastTime; // when the device was last seen working
    AudioEngine::FinishCallback onFinish;
};

struct Engine {
    std::future<std::unique_ptr<AudioDevice>> opening; // until the first use
    std::unique_ptr<AudioDevice> device;
    std::map<int, Instance> instances; // in the order of starting
    int nextId = 0;
    double nextDeviceCheck = 0;
    bool lossReported = false;
};
std::unique_ptr<Engine> engine;
std::function<std::unique_ptr<AudioDevice>()> deviceMaker;

std::unique_ptr<AudioDevice> makeDevice() {
    if (deviceMaker) return deviceMaker();
    std::unique_ptr<AudioDevice> device;
    if (!GLView::isHeadless()) device = OpenAlDevice::open();
    if (!device) device = std::make_unique<SilentDevice>();
    return device;
}

Engine& startedEngine() {
    AudioEngine::lazyInit();
    if (engine->opening.valid()) engine->device = engine->opening.get();
    return *engine;
}

Instance* find(int id) {
    if (!engine) return nullptr;
    auto place = engine->instances.find(id);
    return place == engine->instances.end() ? nullptr : &place->second;
}

// The owner may have stopped an instance, or all of them, since its end was noticed.
void finish(const std::vector<int>& ids) {
    for (int id : ids) {
        Instance* ended = find(id);
        if (!ended) continue;
        Instance instance = std::move(*ended);
        engine->instances.erase(id);
        if (instance.onFinish) instance.onFinish(id, instance.file);
    }
}

void update(float dt) {
    if (!startedEngine().device->isConnected()) return; // sounds stop, but they haven't ended: they go on with the next device
    std::vector<int> ended;
    for (auto& [id, instance] : engine->instances) {
        instance.voice->advance(dt);
        instance.lastTime = instance.voice->getTime();
        if (instance.voice->hasEnded()) ended.push_back(id);
    }
    if (!ended.empty()) Director::getInstance()->runOnMainThread([ended] { finish(ended); });
}

void giveLoopInfo(const SoundInfo& info, unsigned* channels, unsigned* rate, unsigned* start, unsigned* length) {
    *channels = info.channels;
    *rate = info.rate;
    *start = info.loopStart;
    *length = info.loopLength;
}

} // namespace

void setAudioDeviceMaker(std::function<std::unique_ptr<AudioDevice>()> maker) { deviceMaker = std::move(maker); }

void AudioEngine::lazyInit() {
    if (engine) return;
    engine = std::make_unique<Engine>();
    // The system takes its time, in which the window can open.
    engine->opening = std::async(deviceMaker || GLView::isHeadless() ? std::launch::deferred : std::launch::async,
                                 makeDevice);
    Director::getInstance()->getScheduler()->schedule(update, &engine, 0, false, "audio");
}

void AudioEngine::end() {
    if (!engine) return;
    Director::getInstance()->getScheduler()->unschedule("audio", &engine);
    engine.reset();
}

int AudioEngine::play2d(const std::string& file, bool loop, float volume, float pitch, const float* position,
                        float startSeconds) {
    Engine& state = startedEngine();
    std::shared_ptr<const Sound> sound = state.device->getLibrary().get(file);
    if (!sound) return -1;
    Voice::Settings settings;
    settings.loops = loop;
    settings.volume = std::max(0.0f, volume);
    settings.pitch = std::max(0.01f, pitch);
    settings.pan = position ? std::clamp(position[0], -1.0f, 1.0f) : 0;
    settings.start = sound->info.getPlace(startSeconds, loop);
    std::unique_ptr<Voice> voice = state.device->play(sound, settings);
    if (!voice) return -1;
    int id = state.nextId++;
    state.instances[id] = {file, sound->info, std::move(voice), settings.volume, settings.start, nullptr};
    return id;
}

void AudioEngine::setFinishCallback(int id, FinishCallback callback) {
    if (Instance* instance = find(id)) instance->onFinish = std::move(callback);
}

float AudioEngine::getVolume(int id) {
    Instance* instance = find(id);
    return instance ? instance->volume : 0;
}

void AudioEngine::setVolume(int id, float volume) {
    Instance* instance = find(id);
    if (!instance || !(volume >= 0)) return;
    instance->volume = volume;
    instance->voice->setVolume(volume);
}

float AudioEngine::getCurrentTime(int id) {
    Instance* instance = find(id);
    if (!instance) return 0;
    return static_cast<float>(engine->device->isConnected() ? instance->voice->getTime() : instance->lastTime);
}

void AudioEngine::setCurrentTime(int id, float seconds) {
    Instance* instance = find(id);
    if (instance && std::isfinite(seconds)) instance->voice->setTime(std::max(0.0f, seconds));
}

void AudioEngine::pause(int id) {
    if (Instance* instance = find(id)) instance->voice->setPaused(true);
}

void AudioEngine::resume(int id) {
    if (Instance* instance = find(id)) instance->voice->setPaused(false);
}

void AudioEngine::stop(int id) {
    if (engine) engine->instances.erase(id);
}

void AudioEngine::pauseAll() {
    for (auto& [id, instance] : startedEngine().instances) instance.voice->setPaused(true);
}

void AudioEngine::resumeAll() {
    for (auto& [id, instance] : startedEngine().instances) instance.voice->setPaused(false);
}

void AudioEngine::preload(const std::string& file, std::function<void(bool)> callback) {
    startedEngine().device->preload(file, std::move(callback));
}

void AudioEngine::uncacheAll() { startedEngine().device->getLibrary().clear(); }

void AudioEngine::getLoopInfo(const char* file, unsigned* channels, unsigned* rate, unsigned* start, unsigned* length) {
    std::shared_ptr<const Sound> sound = startedEngine().device->getLibrary().get(file);
    giveLoopInfo(sound ? sound->info : SoundInfo(), channels, rate, start, length);
}

void AudioEngine::getLoopInfo(int id, unsigned* channels, unsigned* rate, unsigned* start, unsigned* length) {
    Instance* instance = find(id);
    giveLoopInfo(instance ? instance->info : SoundInfo(), channels, rate, start, length);
}

bool AudioEngine::isAudioEngineImpl() { return startedEngine().device->isReal(); }

bool AudioEngine::checkChangeDevice() {
    Engine& state = startedEngine();
    double now = platform::clockSeconds();
    if (state.lossReported || now < state.nextDeviceCheck) return false;
    state.nextDeviceCheck = now + 1;
    return state.lossReported = !state.device->isConnected();
}

void AudioEngine::changeDevice() {
    Engine& state = startedEngine();
    state.instances.clear();
    state.device = nullptr; // closed first: the library has one current context
    state.device = makeDevice();
    state.lossReported = false;
}

} // namespace cocos2d::experimental
