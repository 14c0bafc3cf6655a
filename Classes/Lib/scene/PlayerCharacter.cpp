#include "Lib/scene/PlayerCharacter.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"

using namespace cocos2d;

namespace norv {

int chooseCharacter(int player) {
    data::PlayVariableData* character =
        data::play()->getCommonVariableData(data::ProjectVariableCharacter1 + player - 1);
    if (character->getIntValue() >= 1) return character->getIntValue();
    const __Array* characters = data::project()->getPlayerCharacterData()->getPlayerCharacterList(player - 1);
    if (!characters || characters->count() == 0) return -1;
    const int first = static_cast<__Integer*>(characters->getObjectAtIndex(0))->getValue();
    character->forceValue(first);
    return first;
}

} // namespace norv
