#include "Lib/action/ObjectAction.h"

#include "data/ObjectActionData.h"
#include "data/ObjectCommandData.h"
#include "data/ObjectData.h"
#include "data/ScenePartData.h"
#include "Lib/object/Object.h"

#include <algorithm>

using namespace cocos2d;

namespace norv {

ObjectAction::ObjectAction() = default;
ObjectAction::~ObjectAction() = default;

ObjectAction* ObjectAction::create(data::ObjectActionData* action, Object* owner, bool isCommon,
                                   int commonActionSettingId) {
    auto* object = new ObjectAction;
    return autoreleaseIf(object->init(action, owner, isCommon, commonActionSettingId), object);
}

ObjectAction* ObjectAction::createForScript() { return new ObjectAction; }

bool ObjectAction::init(data::ObjectActionData* action, Object* owner, bool isCommon, int commonActionSettingId) {
    mOwner = owner;
    mObjectActionData = action;
    mIsCommon = isCommon;
    mCommonActionSettingId = commonActionSettingId;
    setup(true);
    return true;
}

int ObjectAction::getId() const { return static_cast<int>(mObjectActionData->getId()); }
data::ObjectData* ObjectAction::getObjectData() const { return mOwner->getObjectData(); }
Scene* ObjectAction::getScene() const { return mOwner->getScene(); }
SceneLayer* ObjectAction::getSceneLayer() const { return mOwner->getSceneLayer(); }

// --- the commands of a placed object ---

namespace {

// False for a start point, and for an object that "Change Object" has replaced.
bool isPlacedAs(const Object* owner, const data::ScenePartObjectData* placement) {
    return placement && placement->getObjectId() == static_cast<int>(owner->getObjectData()->getId());
}

// A placement that is older than the command lacks it. The definition's command then counts.
data::ObjectCommandData* choose(data::ObjectCommandData* command, const __Dictionary* instanceCommands) {
    if (!instanceCommands || !command->getInstanceConfigurable()) return command;
    Ref* own = instanceCommands->objectForKey(static_cast<int>(command->getId()));
    return own ? static_cast<data::ObjectCommandData*>(own) : command;
}

bool contains(const __Dictionary* commands, const data::ObjectCommandData* command) {
    return commands && commands->objectForKey(static_cast<int>(command->getId())) == command;
}

} // namespace

// The commands that the owner's placement has for this action, by id. Start points of players have none.
const __Dictionary* ObjectAction::getInstanceCommands() const {
    const data::ScenePartObjectData* placement = mOwner->getScenePartObjectData();
    if (!isPlacedAs(mOwner, placement)) return nullptr;
    const __Dictionary* lists =
        mIsCommon ? placement->getCommonActionCommandListObject() : placement->getActionCommandListObject();
    return lists ? static_cast<__Dictionary*>(lists->objectForKey(mIsCommon ? mCommonActionSettingId : getId()))
                 : nullptr;
}

bool ObjectAction::isFromPlacement(const data::ObjectCommandData* command) const {
    const data::ScenePartObjectData* placement = mOwner->getScenePartObjectData();
    return isPlacedAs(mOwner, placement) &&
           (contains(getInstanceCommands(), command) || contains(placement->getDisappearActionCommandList(), command));
}

bool ObjectAction::isForEnd(const data::ObjectCommandData* command) const {
    const data::ObjectDisappearSettingData* setting = getObjectData()->getDisappearSetting();
    const data::ScenePartObjectData* placement = mOwner->getScenePartObjectData();
    return (setting && contains(setting->getObjCommandList(), command)) ||
           (placement && contains(placement->getDisappearActionCommandList(), command));
}

__Dictionary* ObjectAction::getObjCommandListByInstanceConfigurable(__Dictionary* definitionCommands,
                                                                    __Dictionary* instanceCommands, Object* owner) {
    if (!isPlacedAs(owner, owner->getScenePartObjectData())) instanceCommands = nullptr;
    __Dictionary* chosen = __Dictionary::create();
    for (auto* command : walk<data::ObjectCommandData>(definitionCommands)) {
        chosen->setObject(choose(command, instanceCommands), static_cast<int>(command->getId()));
    }
    return chosen;
}

void ObjectAction::setup(bool reset) {
    if (!reset) return;
    mDuration = 0;
    mWait = 0;
    mIsRepeated = false;
    beginEvents();
    mObjCommandList.clear();
    mPushes.clear();
    const __Dictionary* instanceCommands = getInstanceCommands();
    for (auto* command : walk<data::ObjectCommandData>(mObjectActionData->getObjCommandList())) {
        mObjCommandList.emplace_back(choose(command, instanceCommands));
    }
}

std::optional<ObjectAction::Rest> ObjectAction::getRest() const {
    Rest rest;
    rest.goesOn = mIgnored || mOwner->getDisabled();
    if (rest.goesOn) rest.wait300 = mWait;
    const auto isPending = [this](const data::ObjectCommandData* command) {
        return std::any_of(mObjCommandList.begin(), mObjCommandList.end(), [&](const auto& pending) {
            return pending->getId() == command->getId() && !isForEnd(pending);
        });
    };
    bool isWhole = true;
    for (const auto* command : walk<data::ObjectCommandData>(mObjectActionData->getObjCommandList())) {
        const bool isDone =
            !isPending(command) && (rest.goesOn || command->getCommandType() == data::ObjectCommandData::Disable);
        if (!isDone) rest.commands.push_back(static_cast<int>(command->getId()));
        isWhole = isWhole && !isDone;
    }
    return isWhole ? std::nullopt : std::optional<Rest>(rest);
}

void ObjectAction::setRest(const Rest& rest) {
    std::erase_if(mObjCommandList, [&rest](const auto& command) {
        return std::find(rest.commands.begin(), rest.commands.end(), static_cast<int>(command->getId())) ==
               rest.commands.end();
    });
    if (!rest.goesOn) return;
    mWait = rest.wait300;
    mIsRepeated = false;
}

} // namespace norv
