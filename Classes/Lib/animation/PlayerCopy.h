#pragma once

namespace norv {

class Player;

// Makes a player look like another player of the same animation does now: the same moment, place, size, turn and
// costume. The copy is silent. The shown player has to play something.
void showSame(Player* copy, const Player* shown);

} // namespace norv
