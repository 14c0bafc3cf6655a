#include "data/RunningGame.h"

namespace norv::data {

namespace {
RunningGame noGame;
RunningGame* runningGame = &noGame;
} // namespace

RunningGame& RunningGame::get() { return *runningGame; }
void RunningGame::set(RunningGame* game) { runningGame = game ? game : &noGame; }

} // namespace norv::data
