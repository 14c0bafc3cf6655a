#pragma once

#include "base/Containers.h"
#include "manager/input/InputController.h"
#include "manager/input/KeyCodes.h"

#include <array>
#include <unordered_map>
#include <vector>

// Once a frame, before everything else, the input manager takes in what the devices have reported since the last one.
// Then the game can ask it for the operation keys of its players.
//
// Queries take a player's number: above 0 they ask the controller of that player, who may have none yet; else all
// controllers. While a scene change runs, no key is pressed, triggered, released or releasing.
class InputManager : public cocos2d::Ref {
public:
    using EnumTypeInput = InputGamepadData::EnumGamepadType;
    static constexpr int maxPlayers = 4;
    static constexpr int anyPlayer = -1; // in place of a player's number

    static InputManager* getInstance();
    static void purge();
    InputManager();
    ~InputManager() override;
    bool init(norv::data::InputMappingData* mapping);
    void update(float dt);
    void reset(bool all); // else what is held stays held, and the players keep their controllers
    void releaseControllers() { mSelectInputControllerList = {}; } // the players' variables say who gets which

    // --- operation keys ---
    bool isPressed(int key, int player) const;
    bool isPressed(InputController::EnumMove move, cocos2d::Vec2 position, int key, int player) const;
    // With more than one frame to accept, an event counts for that long after it happened, once for each object that
    // asks. Only events after its first question are remembered.
    bool isTriggered(int key, int player, int triggerType, int instanceId, int acceptFrames);
    bool isReleased(int key, int player, int triggerType, int instanceId, int acceptFrames);
    bool isTriggered(int key) const;       // by anybody in this frame
    bool isTriggered(KeyChord keys) const; // all are held, and one of them has just gone down
    bool isReleasing(int key, int player) const;
    bool isNoneInput(int player) const; // also while a scene changes
    bool isNoneInputWithin(const cocos2d::__Array* keys, int player) const;
    bool isNoneInputWithout(const cocos2d::__Array* mappingIds, int gamepadNumber) const; // other inputs of the pad

    // --- devices ---
    bool isPressedKeyboard(int keyCode) const;
    bool isTriggeredKeyboard(int keyCode) const;
    bool isReleasedKeyboard(int keyCode) const;
    cocos2d::__Array* getPressedKeyboard() const; // key codes
    cocos2d::__Array* getTriggeredKeyboard() const;
    cocos2d::__Array* getReleasedKeyboard() const;
    InputGamepadData* getGamepad(int number) const { return mInputDataRaw->getGamepad(number); }
    int getGamepadCount() const { return InputDataRaw::MAX_GAMEPAD; }
    EnumTypeInput getTypeInput(int gamepadNumber) const;
    bool setIgnored(int gamepadNumber, bool ignored); // the value before
    const char* getInputName(int mappingId) const;    // of its operation key, or null

    // --- controllers of players (InputManager_players.cpp) ---
    InputController* getController(int id) const;
    InputController* getSelectController(int player) const;
    const auto& getInputControllerList() const { return mInputControllerList; }             // by id
    const auto& getSelectInputControllerList() const { return mSelectInputControllerList; } // player 1 first
    void afterUpdate(float dt);                // who has no controller gets the one on which a key is held
    void setupController(int variableId);      // a command has written a player's controller
    int getPlayControllerId(int controllerId); // the player with that controller; one without may take it; or -1

    norv::data::InputMappingData* getInputMappingData() const { return mInputMappingData; }
    void setInputMappingData(norv::data::InputMappingData* mapping); // null between two projects
    NORV_RETAINED(InputDataRaw, InputDataRaw)
    NORV_PROPERTY(unsigned int, LastControllerCount, 0)
    NORV_PROPERTY(bool, IgnoreInput, false) // while the debug tools ask for a key

private:
    struct PrecedeInputData { // what an object has asked for, and the last time that it happened
        int triggerType, key, player;
        int frameCount = -1; // since then; negative: it didn't happen, or was used up
        bool used = false;
    };

    bool isBlocked() const;
    template<class Test>
    bool isAnyController(int player, Test test) const;
    bool isEvent(int triggerType, int key, int player) const;
    bool isRecentEvent(bool isNow, const PrecedeInputData& asked, int instanceId, int acceptFrames);
    void findControllers();
    void updateControllers(float dt);
    void setPrecedeInputJudgeData();
    void updateMouseVariables();
    void updatePlayers();
    int getPlayerCount() const;
    bool hasController(int player) const;
    bool haveAllControllers() const;
    InputController* findByVariable(int player) const;
    bool isTaken(const InputController* controller, int exceptPlayer) const;

    static InputManager* _inputManager;
    cocos2d::RefPtr<norv::data::InputMappingData> mInputMappingData;
    std::vector<cocos2d::RefPtr<InputController>> mInputControllerList;
    std::vector<const InputController*> mPresentControllers; // the others have nothing to say
    std::array<cocos2d::RefPtr<InputController>, maxPlayers> mSelectInputControllerList;
    std::unordered_map<int, std::vector<PrecedeInputData>> mPrecedeInputList; // by instance id
};
