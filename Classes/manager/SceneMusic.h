#pragma once

#include <vector>

namespace norv {

// One BGM with its settings.
struct BgmInfo {
    int bgmId;
    bool loop;
    int volume; // percent; 0 stands for the value in the sound's record
    int pan;
    int pitch;
    int ownerId = -1; // instance id of the object to which the music belongs
    bool operator==(const BgmInfo&) const = default;
};

// The music of scene changes, and the music that plays again after a load. Changes over time run as actions of the
// canvas.
class SceneMusic {
public:
    static constexpr int bgmOfScene = -1; // as BGM id: the music that the scene's record names
    using List = std::vector<BgmInfo>;

    // The types of changes are data::EnumBgmChangeType. With `remember`, music of the former scene that goes on is
    // remembered.
    void change(float seconds, int changeType, bool fade, const List& list, bool remember);
    void callOffChange(); // stops the remaining steps of a change
    bool isFadingOut() const { return mFadeOuts > 0; }
    List getPlaying() const; // with music that is about to begin

    List loaded;   // music from the last save that was loaded
    List starting; // music whose files are still being loaded
    List stopping; // music that plays until then
    static void removeOne(const BgmInfo& bgm, List& list);

private:
    void stop(float seconds, bool fade);
    void play(float seconds, const List& list, bool remember);
    void rememberStopping();
    void stopLater(float delay);
    void playLater(float delay, const BgmInfo& bgm, bool isFirst, bool remember);

    int mFadeOuts = 0; // number of fades under way
};

} // namespace norv
