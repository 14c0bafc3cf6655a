#pragma once

#include <functional>
#include <string>

namespace cocos2d::experimental {

// Plays sound files: WAV, Ogg Vorbis, FLAC and MP3. Each start is an instance with an id of its own. A call with an id
// that is unknown or has ended does nothing and gives 0.
//
// Without a device, and headless, instances play in silence: they have their length and come to their end.
class AudioEngine {
public:
    AudioEngine() = delete;

    static void lazyInit(); // begins to open the default device; the first use does so, too
    static void end();      // called by the end of the engine

    // Gives -1 when the file can't be played or too many sounds play. A file that wasn't read yet is read in the
    // background; when it turns out to be unplayable, the instance ends. A pitch of 2 is twice as fast. Of the position
    // (x, y, z) only x counts: the pan from -1, left, to 1; null is the centre.
    static int play2d(const std::string& file, bool loop = false, float volume = 1, float pitch = 1,
                      const float* position = nullptr, float startSeconds = 0);
    static bool isFull(); // as many sounds play as can play at once

    // Called once, in the main thread, when the instance ends by itself; never after stop().
    using FinishCallback = std::function<void(int id, const std::string& file)>;
    static void setFinishCallback(int id, FinishCallback callback);

    static float getVolume(int id);
    static void setVolume(int id, float volume);
    static float getCurrentTime(int id); // seconds
    static void setCurrentTime(int id, float seconds);
    static void pause(int id);
    static void resume(int id);
    static void stop(int id);
    static void pauseAll();
    static void resumeAll();

    // Decodes short files ahead. The callback may be empty. It is called in a later turn, with false on failure.
    static void preload(const std::string& file, std::function<void(bool)> callback);
    static void uncacheAll();

    // The loop that the file itself names, in samples; start and length are 0xFFFFFFFF when it names none.
    static void getLoopInfo(const char* file, unsigned* channels, unsigned* rate, unsigned* start, unsigned* length);
    static void getLoopInfo(int id, unsigned* channels, unsigned* rate, unsigned* start, unsigned* length);

    static bool isAudioEngineImpl(); // whether there is a real device
    static bool checkChangeDevice(); // true once after the device was lost, and once after it was found again
    static void changeDevice();      // opens the default device anew; all ids become invalid
};

} // namespace cocos2d::experimental
