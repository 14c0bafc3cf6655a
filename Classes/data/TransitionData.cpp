#include "data/TransitionData.h"

#include "data/RecordLists.h"
#include "data/SwitchVariableAssignData.h"
#include "data/SwitchVariableConditionData.h"

namespace norv::data {

namespace {

const Field effectFields[] = {
    field<&BaseSceneChangeEffectData::mPreMoveEffect>("preMoveEffect", required),
    field<&BaseSceneChangeEffectData::mPreMoveDuration300>("preMoveDuration300", required),
    field<&BaseSceneChangeEffectData::mPreMoveBgmChangeType>("preMoveBgmChangeType", required),
    field<&BaseSceneChangeEffectData::mPreMoveBgmFadeout>("preMoveBgmFadeout", required),
    field<&BaseSceneChangeEffectData::mPreMoveBgmId>("preMoveBgmId", required),
    field<&BaseSceneChangeEffectData::mPreMoveBgmLoop>("preMoveBgmLoop", required),
    field<&BaseSceneChangeEffectData::mPreMoveBgmChangeTiming>("preMoveBgmChangeTiming", required),
    field<&BaseSceneChangeEffectData::mPreMovePlaySe>("preMovePlaySe", required),
    field<&BaseSceneChangeEffectData::mPreMoveSeId>("preMoveSeId", required),
    field<&BaseSceneChangeEffectData::mPostMoveEffect>("postMoveEffect", required),
    field<&BaseSceneChangeEffectData::mPostMoveDuration300>("postMoveDuration300", required),
    field<&BaseSceneChangeEffectData::mPostMoveBgmChangeType>("postMoveBgmChangeType", required),
    field<&BaseSceneChangeEffectData::mPostMoveBgmFadeout>("postMoveBgmFadeout", required),
    field<&BaseSceneChangeEffectData::mPostMoveBgmId>("postMoveBgmId", required),
    field<&BaseSceneChangeEffectData::mPostMoveBgmLoop>("postMoveBgmLoop", required),
    field<&BaseSceneChangeEffectData::mPostMoveBgmChangeTiming>("postMoveBgmChangeTiming", required),
    field<&BaseSceneChangeEffectData::mPostMovePlaySe>("postMovePlaySe", required),
    field<&BaseSceneChangeEffectData::mPostMoveSeId>("postMoveSeId", required),
    field<&BaseSceneChangeEffectData::mPostMoveChangeSwitchVariable>("postMoveChangeSwitchVariable", required),
    field<&BaseSceneChangeEffectData::mPostMoveExecuteObjectAction>("postMoveExecuteObjectAction", required),
};

const Field executionFields[] = {
    field<&ObjectActionExcecData::mActionBox>("actionBox", required),
    field<&ObjectActionExcecData::mActionId>("actionId", required),
    field<&ObjectActionExcecData::mCommonActionId>("commonActionId", required),
    field<&ObjectActionExcecData::mObjectId>("objectId", required),
    field<&ObjectActionExcecData::mQualifierId>("qualifierId", required),
};

const Field linkFields[] = {
    field<&FlowLinkData::mPriority>("priority", required),
    field<&FlowLinkData::mStartPointGroup>("startPointGroup", required),
    field<&FlowLinkData::mChangeConditionType>("changeConditionType", required),
    field<&FlowLinkData::mNoInput>("noInput", required),
    field<&FlowLinkData::mUseInput>("useInput", required),
    field<&FlowLinkData::mSceneTerminated>("sceneTerminated", required),
    field<&FlowLinkData::mTimeElapsed>("timeElapsed", required),
    field<&FlowLinkData::mTimeElapsed300>("timeElapsed300", required),
    field<&FlowLinkData::mSwitchVariableChanged>("switchVariableChanged", required),
    field<&FlowLinkData::mMemo>("memo", required),
};

const Field screenFields[] = {
    field<&FlowScreenData::mId>("id", required),
    field<&FlowScreenData::mScene>("scene", required),
    field<&FlowScreenData::mSceneMenuId>("sceneMenuId", required),
};

const Field areaFields[] = {
    field<&AreaSettingData::mX>("x", required),
    field<&AreaSettingData::mY>("y", required),
    field<&AreaSettingData::mWidth>("width", required),
    field<&AreaSettingData::mHeight>("height", required),
    field<&AreaSettingData::mSceneId>("sceneId", required),
    field<&AreaSettingData::mLayerIndex>("layerIndex", required),
    field<&AreaSettingData::mKeepHorzPosition>("keepHorzPosition", required),
    field<&AreaSettingData::mKeepVertPosition>("keepVertPosition", required),
    field<&AreaSettingData::mRePortalDirectionBit>("rePortalDirectionBit", required),
};

const Field moveFields[] = {
    field<&MoveSettingData::mPreMoveConditionType>("preMoveConditionType", required),
    field<&MoveSettingData::mPreMoveConditionDuration300>("preMoveConditionDuration300", required),
    field<&MoveSettingData::mPreMoveSwitchVariableCondition>("preMoveSwitchVariableCondition", required),
    field<&MoveSettingData::mPreMoveInvalidateTouchedPlayer>("preMoveInvalidateTouchedPlayer", required),
    field<&MoveSettingData::mPreMoveKeepDisplay>("preMoveKeepDisplay", required),
    field<&MoveSettingData::mPreMoveChangeSwitchVariable>("preMoveChangeSwitchVariable", required),
    field<&MoveSettingData::mPreMoveKeyInput>("preMoveKeyInput", required),
    field<&MoveSettingData::mPreMoveOperationKeyId>("preMoveOperationKeyId", required),
    field<&MoveSettingData::mPreMoveTouchedSwitchVariableCondition>("preMoveTouchedSwitchVariableCondition", required),
    field<&MoveSettingData::mPostMoveOnlyTransportPlayersTouching>("postMoveOnlyTransportPlayersTouching", optional),
    field<&MoveSettingData::mPostMoveShowPlayersInTouchedOrder>("postMoveShowPlayersInTouchedOrder", required),
    field<&MoveSettingData::mPostMoveShowDuration300>("postMoveShowDuration300", required),
};

bool isList(const json::Value& json, std::string_view key) { return json::member(json, key).IsArray(); }

bool isPair(const json::Value& value) { return json::Elements(value).count() >= 2; }

// The ends of a link, each a pair of kind and id, where kind 0 is a screen. Older documents have the ids only.
bool hasTypedEnds(const json::Value& json) {
    const json::Elements ends = json::elements(json, "typeIdPair");
    return ends.count() >= 2 && isPair(ends.at(0)) && isPair(ends.at(1));
}

bool joinsScreens(const json::Value& json) {
    if (!hasTypedEnds(json)) return true;
    const json::Elements ends = json::elements(json, "typeIdPair");
    return json::toInt(json::Elements(ends.at(0)).at(0)) == 0 && json::toInt(json::Elements(ends.at(1)).at(0)) == 0;
}

cocos2d::__Array* readScreens(const json::Value& json) {
    if (!hasTypedEnds(json)) return readIntegers(json::member(json, "screenIdPair"));
    cocos2d::__Array* screens = cocos2d::__Array::create();
    for (const json::Value& end : json::elements(json, "typeIdPair")) {
        screens->addObject(cocos2d::__Integer::create(json::toInt(json::Elements(end).at(1))));
    }
    return screens;
}

template<class Record>
Record* findById(const cocos2d::__Array* list, int id) {
    for (Record* record : walk<Record>(list)) {
        if (record->getId() == id) return record;
    }
    return nullptr;
}

} // namespace

FieldTable ObjectActionExcecData::getFields() { return executionFields; }
bool ObjectActionExcecData::init(const json::Value& json) { return readAllFields(this, executionFields, json); }
FieldTable FlowScreenData::getFields() { return screenFields; }
bool FlowScreenData::init(const json::Value& json) { return readAllFields(this, screenFields, json); }
FieldTable AreaSettingData::getFields() { return areaFields; }
bool AreaSettingData::init(const json::Value& json) { return readAllFields(this, areaFields, json); }

FieldTable BaseSceneChangeEffectData::getFields() { return effectFields; }
bool BaseSceneChangeEffectData::init(const json::Value& json, int id) {
    mId = id;
    setPostMoveSwitchVariableAssignList(
        readArray<SwitchVariableAssignData>(json::member(json, "postMoveSwitchVariableAssignList")));
    setPostMoveObjectActionList(readArray<ObjectActionExcecData>(json::member(json, "postMoveObjectActionList")));
    return readAllFields(this, effectFields, json);
}

// --- the flow ---

FieldTable FlowLinkData::getFields() { return linkFields; }
bool FlowLinkData::init(const json::Value& json) {
    int id;
    if (!json::read(json::member(json, "id"), id) || !BaseSceneChangeEffectData::init(json, id)) return false;
    if (!isList(json, "inputConditionList") || !isList(json, "switchVariableConditionList")) return false;
    setscreenIdPair(readScreens(json));
    setInputConditionList(readDictionary<FlowLinkInputConditionData>(json::member(json, "inputConditionList")));
    setSwitchVariableConditionList(
        readArray<SwitchVariableConditionData>(json::member(json, "switchVariableConditionList")));
    initConditionGroupList();
    return mscreenIdPair->count() >= 2 && readAllFields(this, linkFields, json);
}

int FlowLinkData::getScreenId(End end) const {
    return static_cast<cocos2d::__Integer*>(mscreenIdPair->getObjectAtIndex(end))->getValue();
}

bool FlowLinkData::initConditionGroupList() {
    setInputConditionGroupList(groupConditions<FlowLinkInputConditionData>(mInputConditionList));
    return true;
}

bool TransitionFlowData::init(const json::Value& json) {
    setFlowScreenList(readArray<FlowScreenData>(json::member(json, "flowScreenList")));
    setFlowLinkList(cocos2d::__Array::create());
    for (const json::Value& element : json::elements(json, "flowLinkList")) {
        if (!joinsScreens(element)) continue;
        auto* link = createOrReport<FlowLinkData>(element);
        if (!link) continue;
        mFlowLinkList->addObject(link);
        for (const auto end : {FlowLinkData::left, FlowLinkData::reached}) {
            if (!getFlowScreenData(link->getScreenId(end)))
                Mistakes::note(element, "joins a screen that \"flowScreenList\" lacks");
        }
    }
    return true;
}

FlowScreenData* TransitionFlowData::getFlowScreenData(int id) const {
    return findById<FlowScreenData>(mFlowScreenList, id);
}

FlowLinkData* TransitionFlowData::getFlowLinkData(int id) const { return findById<FlowLinkData>(mFlowLinkList, id); }

bool TransitionFlowData::leavesStart(const FlowLinkData* link) const {
    for (const FlowScreenData* screen : walk<FlowScreenData>(mFlowScreenList)) {
        if (screen->getSceneMenuId() == start) return link->getScreenId(FlowLinkData::left) == screen->getId();
    }
    return false;
}

int TransitionFlowData::getFirstScene() const {
    const FlowLinkData* link = getFirstLink();
    const FlowScreenData* screen = link ? getFlowScreenData(link->getScreenId(FlowLinkData::reached)) : nullptr;
    return screen ? screen->getSceneMenuId() : start;
}

FlowLinkData* TransitionFlowData::getFirstLink() const {
    for (FlowLinkData* link : walk<FlowLinkData>(mFlowLinkList)) {
        if (leavesStart(link)) return link;
    }
    return nullptr;
}

// --- portals ---

FieldTable MoveSettingData::getFields() { return moveFields; }
bool MoveSettingData::init(const json::Value& json, int portalId, int abId) {
    mAbId = abId;
    setPreMoveSwitchVariableConditionList(
        readArray<SwitchVariableConditionData>(json::member(json, "preMoveSwitchVariableConditionList")));
    setPreMoveSwitchVariableAssignList(
        readArray<SwitchVariableAssignData>(json::member(json, "preMoveSwitchVariableAssignList")));
    setPreMoveTouchedSwitchVariableConditionList(
        readArray<SwitchVariableConditionData>(json::member(json, "preMoveTouchedSwitchVariableConditionList")));
    return BaseSceneChangeEffectData::init(json, portalId) && readAllFields(this, moveFields, json);
}

bool TransitionPortalData::init(const json::Value& json) {
    if (!json::read(json::member(json, "id"), mId) || !json::read(json::member(json, "name"), mName) ||
        !json::has(json, "folder"))
        return false;
    mFolder = json::getBool(json, "folder");
    if (mFolder) {
        setChildren(readArray<TransitionPortalData>(json::member(json, "children")));
        return true;
    }
    if (!json::has(json, "reverseMoveSettingSame") || !isList(json, "movableList")) return false;
    mReverseMoveSettingSame = json::getBool(json, "reverseMoveSettingSame");
    setMovableList(readBools(json::member(json, "movableList")));

    // These lists are read by place, A before B. Leaving one entry out would make B an A, so the whole portal is
    // dropped. Only the settings for the way back can be missing, when both ways share the same settings.
    const json::Elements areas = json::elements(json, "areaSettingList"),
                         moves = json::elements(json, "moveSettingList");
    setAreaSettingList(cocos2d::__Array::create());
    setMoveSettingList(cocos2d::__Array::create());
    for (int end = 0; end < 2; ++end) {
        AreaSettingData* area = AreaSettingData::create(areas.at(end));
        MoveSettingData* move = MoveSettingData::create(moves.at(end), mId, end);
        if (!area || (!move && !(end == 1 && mReverseMoveSettingSame))) return false;
        mAreaSettingList->addObject(area);
        if (move) mMoveSettingList->addObject(move);
    }
    return mMovableList->count() >= 2;
}

} // namespace norv::data
