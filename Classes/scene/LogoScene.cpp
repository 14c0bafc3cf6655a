#include "scene/LogoScene.h"

#include "base/Director.h"
#include "data/ProjectData.h"
#include "data/TransitionData.h"
#include "files/FileUtils.h"
#include "graph/Actions.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"
#include "render/Sprite.h"
#include "render/Texture2D.h"

#include <algorithm>

using namespace cocos2d;

LogoScene* LogoScene::create(const std::string& locale) {
    auto* layer = new LogoScene;
    return autoreleaseIf(layer->initWithLanguage(locale), layer);
}

bool LogoScene::initWithLanguage(const std::string& locale) {
    if (!Layer::init()) return false;
    const std::string file = locale == "ja_JP" ? "img/logo_ja_JP.png" : "img/logo_en_US.png";
    const std::string path = FileUtils::getInstance()->fullPathForFilename(file);
    Sprite* logo = path.empty() ? nullptr : Sprite::create(path);
    if (!logo) return false;

    const Size picture = logo->getContentSize();
    const Size visible = Director::getInstance()->getVisibleSize();
    logo->setScale(std::min({1.0f, visible.width / picture.width, visible.height / picture.height}));
    logo->setPosition(Director::getInstance()->getVisibleOrigin() + Vec2(visible.width / 2, visible.height / 2));
    logo->getTexture()->setAliasTexParameters();
    addChild(logo, 0);
    setCascadeOpacityEnabled(true);
    registerInputListener(getEventDispatcher(), this);
    return true;
}

void LogoScene::onEnter() {
    Layer::onEnter();
    fadeOut(1, 0.5f);
    scheduleUpdateWithPriority(2); // after the input
    GameManager* game = GameManager::getInstance();
    game->loadResources(norv::data::project()->getTransitionFlow()->getFirstScene());
}

void LogoScene::fadeOut(float waitSeconds, float fadeSeconds) {
    runAction(Sequence::create({DelayTime::create(waitSeconds), FadeTo::create(fadeSeconds, 0),
                                CallFunc::create([] { GameManager::getInstance()->restartCanvas(false); })}));
}

void LogoScene::update(float dt) {
    if (mIsInput) return;
    for (const auto& controller : InputManager::getInstance()->getInputControllerList()) {
        if (!controller->isPressedOr(false)) continue;
        GameManager::actionLog(true, "pressed");
        GameManager::actionLog(true, "isInput");
        mIsInput = true;
        stopAllActions();
        fadeOut(0, 0.25f);
        return;
    }
}
