#pragma once

namespace cocos2d {

// Measures the turns of the main loop and says when the next one is due. Times are seconds of any steady clock.
class TurnClock {
public:
    // The coming turn counts as one interval, whatever the clock says.
    void restart() { mFresh = true; }

    // Begins a turn and gives the time since the last one began. Long steps (loading, a dragged window) count as one
    // interval, so that fades and waits don't jump.
    float beginTurn(double now, float interval);

    // How long to wait for the next turn. A turn that is late by more than an interval is not made up for.
    double timeToNextTurn(double now, float interval);

    // How many refreshes of a screen (in Hz) a turn lasts, 1 or 2; 0 when screen and interval don't go together.
    static int countRefreshes(int refreshRate, float interval);

private:
    bool mFresh = true;
    double mLastBegin = 0;
    double mDue = 0;
};

} // namespace cocos2d
