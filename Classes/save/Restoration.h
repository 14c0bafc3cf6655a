#pragma once

namespace norv {

struct SavedGame;

// The second half of a load. The scene that the save names becomes what it was when the game was saved; without the
// bits for scenes, the running scene does. The bits are those of GameManager::LoadBit.
void restoreGame(const SavedGame& save, int loadBits);

} // namespace norv
