#pragma once

namespace norv {

struct SavedGame;

// The second half of a load, in the scene that the save names or, without the bits for scenes, in the running one: it
// becomes what it was when the game was saved. The bits are those of GameManager::LoadBit.
void restoreGame(const SavedGame& save, int loadBits);

} // namespace norv
