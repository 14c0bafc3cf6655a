#pragma once

#include "base/Containers.h"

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

    // The types of changes are data::EnumBgmChangeType. With `remember`, the scene is left, and the next one doesn't
    // exist yet.
    void change(float seconds, int changeType, bool fade, const List& list, bool remember);
    void callOffChange();                                      // stops the remaining steps of a change
    void resume(const cocos2d::RefPtr<cocos2d::__Array>& ids); // paused music, by its __Integer ids
    bool isFadingOut() const { return mFadeOuts > 0; }
    List getPlaying() const; // with music that is about to begin

    List loaded;   // music from the last save that was loaded
    List starting; // music that a change is about to start
    List stopping; // music that plays until then; that of objects plays on
    static void removeOne(const BgmInfo& bgm, List& list);

private:
    void stop(float seconds, bool fade);
    void play(float seconds, const List& list, bool remember);
    void announceChange();
    bool isStopping(int bgmId) const;
    void stopOld();
    void stopLater(float delay);
    void playLater(float delay, const BgmInfo& bgm, bool isFirst);

    int mFadeOuts = 0; // number of fades under way
    int mChanges = 0;  // that were announced
};

} // namespace norv
