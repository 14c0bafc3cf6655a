#pragma once

namespace norv {

class Player;

// Lets a player of the same animation look like another one does now: the same moment, place, size, turn and costume.
// The copy is silent. The other one has to play something.
void showSame(Player* copy, const Player* shown);

} // namespace norv
