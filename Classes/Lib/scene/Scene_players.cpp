#include "data/ObjectData.h"
#include "data/ObjectReappearData.h"
#include "data/PlayData.h"
#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "Lib/object/Object.h"
#include "Lib/scene/Absentees.h"
#include "Lib/scene/Camera.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"

#include <algorithm>
#include <bit>

using namespace cocos2d;

// Where players begin, and which objects they move.
namespace norv {

namespace {

// Also true when the object had that definition before it turned into its present form.
bool isOfDefinition(const Object* object, int definition) {
    if (static_cast<int>(object->getObjectData()->getId()) == definition) return true;
    const auto forms = GameManager::getInstance()->getAbsentees().getFormerForms(object);
    return std::any_of(forms.begin(), forms.end(),
                       [definition](const auto* form) { return form->getObjectId() == definition; });
}

data::PlayVariableData* getCharacter(int player) {
    return data::play()->getCommonVariableData(data::ProjectVariableCharacter1 + player - 1);
}

} // namespace

// Group 0 stands in for a group that the scene lacks. The loading scene has no players.
int Scene::getPlacedStartPointGroup() const {
    if (mStartPointGroup < 0) return -1;
    for (data::ScenePartObjectData* part : walk<data::ScenePartObjectData>(mSceneData->getScenePartObjectList())) {
        if (part->isStartPointObject() && part->getStartPointGroupIndex() == mStartPointGroup) return mStartPointGroup;
    }
    return 0;
}

const data::ScenePartObjectData* Scene::findStartPoint(int player) const {
    if (player < 1 || player > 4) return nullptr;
    const int group = getPlacedStartPointGroup();
    for (const auto* part : walk<data::ScenePartObjectData>(mSceneData->getScenePartObjectList())) {
        const bool isIt = part->isStartPointObject() && part->getStartPointGroupIndex() == group;
        if (isIt && part->getStartPointPlayerBit() & 1 << (player - 1)) return part;
    }
    return nullptr;
}

void Scene::notePlayer(const Object* object) {
    const int player = object->getPlayerId();
    if (player < 1 || player > 4) return;
    mPlacedPlayers |= 1u << (player - 1);
    const data::PlayData* play = data::play();
    play->getCommonVariableData(data::ProjectVariableInstance1 + player - 1)->forceValue(object->getInstanceId());
    play->getCommonVariableData(data::ProjectVariablePlayerCount)->forceValue(std::popcount(mPlacedPlayers));
}

int Scene::chooseCharacter(int player) {
    data::PlayVariableData* character = getCharacter(player);
    if (character->getIntValue() >= 1) return character->getIntValue();
    const __Array* characters = data::project()->getPlayerCharacterData()->getPlayerCharacterList(player - 1);
    if (!characters || characters->count() == 0) return -1;
    const int first = static_cast<__Integer*>(characters->getObjectAtIndex(0))->getValue();
    character->forceValue(first);
    return first;
}

// A hero that a command has made, as one that jumps out of a car, becomes the player that has no other object to move.
// Otherwise it would stay behind at doors, or the next scene would place that player, too. When a hero and a companion
// turn into each other, the view goes along with the player.
void Scene::findMissingPlayers() {
    const int players = std::min(data::project()->getPlayerCount(), 4);
    forEachObject(sceneLayers, [&](Object* object) {
        if (!object->getObjectData()->getOperatable()) return;
        for (int player = 1; player <= players && object->getPlayerId() <= 0; ++player) {
            if (isOfDefinition(object, getCharacter(player)->getIntValue())) becomePlayer(object, player);
        }
    });
}

void Scene::becomePlayer(Object* object, int player) {
    Object* before = nullptr;
    const bool isPlayed = anyOfGroup(-1, sceneLayers, [&](Object* other) {
        if (other->getPlayerId() != player) return false;
        before = other;
        return other->getObjectData()->getOperatable();
    });
    if (isPlayed) return;
    object->getPlayObjectData()->setPlayerId(player);
    notePlayer(object);
    if (!before) return;
    before->getPlayObjectData()->setPlayerId(0);
    if (getCamera()->getTargetObject() == before) getCamera()->setTargetObject(object, false);
}

} // namespace norv
