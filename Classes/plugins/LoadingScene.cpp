#include "plugins/LoadingScene.h"

#include "base/Director.h"
#include "graph/Actions.h"
#include "Lib/text/FontManager.h"
#include "manager/GameManager.h"
#include "render/Label.h"

using namespace cocos2d;

LoadingScene* LoadingScene::create() {
    auto* layer = new LoadingScene;
    return autoreleaseIf(layer->init(), layer);
}

bool LoadingScene::init() {
    if (!BaseLayer::init()) return false;
    if (Node* text = FontManager::getInstance()->createWithArialFont("Loading", 24)) {
        text->setPosition(16, 32);
        addChild(text, 0, 0);
    }
    scheduleUpdate();
    constexpr float frames = 100; // of 1/60 s, whatever the frame rate
    const float frame =
        Director::getInstance()->getAnimationInterval() / GameManager::getInstance()->getFrameProgressScale();
    runAction(Sequence::create({DelayTime::create(frame * frames), CallFunc::create([this] { changeScene(); })}));
    return true;
}

void LoadingScene::changeScene() { GameManager::getInstance()->changeCanvas(); }
