#pragma once

#include <vector>

namespace norv {

// One BGM as it plays.
struct BgmInfo {
    int bgmId;
    bool loop;
    int volume; // percent; 0: the sound's own
    int pan;
    int pitch;
    int ownerId = -1; // the instance id of an object to which it belongs
    bool operator==(const BgmInfo&) const = default;
};

// The music from scene to scene: how it changes, and what would play again after a load. What takes time runs as
// actions of the canvas, beside those that are seen.
class SceneMusic {
public:
    static constexpr int bgmOfScene = -1; // as id: the one that the scene's record names
    using List = std::vector<BgmInfo>;

    // Changes by type (data::EnumBgmChangeType). What a scene that is left leaves playing is remembered.
    void change(float seconds, int changeType, bool fade, const List& list, bool remember);
    void callOffChange(); // what of it is still to come
    bool isFadingOut() const { return mFadeOuts > 0; }
    List getPlaying() const; // or about to

    List loaded;   // from the last save that was loaded
    List starting; // waits for its files
    List stopping; // plays until then
    static void removeOne(const BgmInfo& bgm, List& list);

private:
    void stop(float seconds, bool fade);
    void play(float seconds, const List& list, bool remember);
    void rememberStopping();
    void stopLater(float delay);
    void playLater(float delay, const BgmInfo& bgm, bool isFirst, bool remember);

    int mFadeOuts = 0; // under way
};

} // namespace norv
