#pragma once

#include "graph/Node.h"
#include "input/Controller.h"
#include "input/Events.h"
#include "manager/input/InputEventListener.h"
#include "manager/input/InputManager.h"
#include "object/World.h"

#include <gtest/gtest.h>

// One row of an input mapping. PC inputs below 32 are W A S D (0 to 3), the mouse buttons (4, 5, 22), up, right, down,
// left (10 to 13), the wheel up and down (24, 26) and a move of the mouse (28).
inline std::string bound(int keyId, int pcInput, int custom1Input = -1, int custom2Input = -1, int diInput = -1) {
    return "'keyId': " + std::to_string(keyId) + ", 'pcInput': " + std::to_string(pcInput) +
           ", 'custom1Input': " + std::to_string(custom1Input) + ", 'custom2Input': " + std::to_string(custom2Input) +
           ", 'diInput': " + std::to_string(diInput);
}
inline std::string mappingOf(std::initializer_list<std::string> rows) {
    return "{'operationKeyList': [], 'inputMappingList': " + listed(rows) + "}";
}

// A node through which the input manager gets the player's input.
struct Ear : cocos2d::Node, InputEventListener {
    Ear() { registerInputListener(cocos2d::Director::getInstance()->getEventDispatcher(), this); }
    static Ear* create() { return cocos2d::autoreleaseIf(true, new Ear); }
};

// A game with a scene of 640 × 480 and an object with instance id 1. The test plays the input devices.
class Controls : public ObjectWorld {
public:
    explicit Controls(std::initializer_list<std::string> rows, int playerCount = 1)
        : ObjectWorld({object()}, {placed(1, 100, 100)}, "",
                      "'playerCount': " + std::to_string(playerCount) + ", 'inputMapping': " + mappingOf(rows)) {
        input->init(mapping());
        application.showScene()->addChild(Ear::create());
    }
    ~Controls() {
        for (int id = 0; id < cocos2d::Controller::maxControllers; ++id) cocos2d::Controller::report(id, nullptr);
    }

    norv::data::InputMappingData* mapping() const {
        return GameManager::getInstance()->getProjectData()->getInputMapping();
    }
    norv::data::PlayVariableData* common(int variableId) const { return play()->getCommonVariableData(variableId); }
    void turns(int count = 1) { application.turns(count); }
    void mouse(cocos2d::EventMouse::Type type, int button, float x, float y, float notches = 0) {
        application.director->getEventDispatcher()->dispatch(cocos2d::EventMouse{type, button, x, y, 0, notches});
    }

    // The state of an operation key in this frame: t(riggered), p(ressed), r(eleased), or - for none of these.
    std::string stateOf(int key) const {
        std::string state;
        if (input->isTriggered(key, 0, 1, 1, 1)) state += 't';
        if (input->isPressed(key, 0)) state += 'p';
        if (input->isReleased(key, 0, 2, 1, 1)) state += 'r';
        EXPECT_EQ(input->isReleasing(key, 0), state.empty());
        return state.empty() ? "-" : state;
    }

    InputManager* const input = InputManager::getInstance();
};
