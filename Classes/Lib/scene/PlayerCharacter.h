#pragma once

namespace norv {

// The player's present character; the first time, the character that the project names first.
int chooseCharacter(int player);

} // namespace norv
