#pragma once

#include "graph/Layer.h"
#include "manager/input/InputEventListener.h"

#include <string>

// The first thing a player sees: the logo for a second, or less when any key is held. Then the canvas takes its place.
class LogoScene : public cocos2d::Layer, private InputEventListener {
public:
    static LogoScene* create(const std::string& locale); // null without a logo picture
    void onEnter() override;
    void update(float dt) override;

private:
    bool initWithLanguage(const std::string& locale);
    void fadeOut(float waitSeconds, float fadeSeconds);

    bool mIsInput = false; // a key has cut the logo short
};
