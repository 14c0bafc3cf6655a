#include "data/ObjectActionData.h"
#include "data/ObjectActionLinkData.h"
#include "data/ObjectCommandData.h"
#include "data/PlayObjectData.h"
#include "Lib/Object.h"
#include "Lib/ObjectAction.h"
#include "manager/Later.h"
// Stand-ins for the parts of an object that are being written: enough of them for objects to appear, to play their
// animations, to walk without walls and to go. The real functions win over these without any change here.
#define UNTIL_WRITTEN __attribute__((weak))

// The tables of virtual functions come with these stand-ins and must give way, too.
#define TABLES_UNTIL_WRITTEN(name) asm(".weak _ZTV" name "\n.weak _ZTI" name "\n.weak _ZTS" name);
TABLES_UNTIL_WRITTEN("N4norv12ObjectActionE")

using namespace cocos2d;

namespace norv {

// actions
UNTIL_WRITTEN ObjectAction::ObjectAction() = default;
UNTIL_WRITTEN ObjectAction::~ObjectAction() = default;
UNTIL_WRITTEN ObjectAction* ObjectAction::create(data::ObjectActionData* a, Object* o, bool c, int i) {
    auto* x = new ObjectAction;
    return autoreleaseIf(x->init(a, o, c, i), x);
}
UNTIL_WRITTEN bool ObjectAction::init(data::ObjectActionData* a, Object* o, bool c, int i) {
    mObjectActionData = a;
    mOwner = o;
    mIsCommon = c;
    mCommonActionSettingId = i;
    mObjCommandList = __Array::create();
    setup(true);
    return true;
}
UNTIL_WRITTEN void ObjectAction::setup(bool reset) {
    if (!reset) return;
    mDuration = 0;
    mObjCommandList->removeAllObjects();
    for (auto* c : walk<data::ObjectCommandData>(mObjectActionData->getObjCommandList())) mObjCommandList->addObject(c);
}
UNTIL_WRITTEN void ObjectAction::registActionLink(__Array*) {}
UNTIL_WRITTEN int ObjectAction::checkActionLinkCondition() { return -1; }
UNTIL_WRITTEN void ObjectAction::update(float dt) {
    if (mIgnored) return;
    mDuration += dt;
    mObjCommandList->removeAllObjects();
}
UNTIL_WRITTEN void ObjectAction::updateOtherExecAction() {}
UNTIL_WRITTEN int ObjectAction::getId() const { return mObjectActionData->getId(); }
UNTIL_WRITTEN __Dictionary* ObjectAction::getObjCommandListByInstanceConfigurable(__Dictionary* d, __Dictionary*,
                                                                                  Object*) {
    return d;
}
} // namespace norv
