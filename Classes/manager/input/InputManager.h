#pragma once

#include "base/Containers.h"
#include "manager/input/InputController.h"
#include "manager/input/KeyCodes.h"

#include <array>
#include <unordered_map>
#include <vector>

// At the start of a frame, before everything else, the input manager applies the events that the devices have sent
// since the last frame. Then the game can read the operation keys of its players.
//
// Queries take a player's number. A number above 0 stands for the controller of that player, who may not have one yet.
// Any other number stands for all controllers. During a scene change, no key is pressed, triggered, released or
// releasing.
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
    void reset(bool all); // without `all`, held keys stay held and the players keep their controllers
    // Afterwards, the players' variables decide who gets which.
    void releaseControllers() { mSelectInputControllerList = {}; }

    // --- operation keys ---
    bool isPressed(int key, int player) const;
    bool isPressed(InputController::EnumMove move, cocos2d::Vec2 position, int key, int player) const;
    // With acceptFrames above 1, an event counts for that number of frames, once for each object that asks. Events are
    // remembered from the object's first question on.
    bool isTriggered(int key, int player, int triggerType, int instanceId, int acceptFrames);
    bool isReleased(int key, int player, int triggerType, int instanceId, int acceptFrames);
    bool isEvent(int triggerType, int key, int player) const; // it has just been pressed or let go
    void forgetEvents(); // a key has ended a stop of the game, and means nothing else for the objects that waited
    bool isTriggered(int key) const;       // by any controller in this frame
    bool isTriggered(KeyChord keys) const; // all keys are held, and one of them went down in this frame
    bool isReleasing(int key, int player) const;
    bool isNoneInput(int player) const; // also while a scene changes

    // --- devices ---
    bool isTriggeredKeyboard(int keyCode) const;
    InputGamepadData* getGamepad(int number) const { return mInputDataRaw->getGamepad(number); }
    int getGamepadCount() const { return InputDataRaw::MAX_GAMEPAD; }
    EnumTypeInput getTypeInput(int gamepadNumber) const;
    bool setIgnored(int gamepadNumber, bool ignored); // gives the former value
    const char* getInputName(int mappingId) const;    // name of the mapping's operation key, or null

    // --- controllers of players (InputManager_players.cpp) ---
    InputController* getController(int id) const;
    InputController* getSelectController(int player) const;
    const auto& getInputControllerList() const { return mInputControllerList; } // by id
    void afterUpdate(float dt);           // gives a player without controller the one on which a key is held
    void setupController(int variableId); // called when a command has changed the variable of a player's controller
    // The player with this controller, or a player without one, who then gets it; -1 when there is none.
    int getPlayControllerId(int controllerId);

    norv::data::InputMappingData* getInputMappingData() const { return mInputMappingData; }
    void setInputMappingData(norv::data::InputMappingData* mapping); // null between two projects
    NORV_RETAINED(InputDataRaw, InputDataRaw)
    NORV_PROPERTY(bool, IgnoreInput, false) // true while the debug tools ask for a key

public:
    // --- only for plug-ins: no part of the program calls these ---
    bool isNoneInputWithin(const cocos2d::__Array* keys, int player) const;
    // Counts the pad's other inputs.
    bool isNoneInputWithout(const cocos2d::__Array* mappingIds, int gamepadNumber) const;
    bool isPressedKeyboard(int keyCode) const;
    bool isReleasedKeyboard(int keyCode) const;
    cocos2d::__Array* getPressedKeyboard() const; // key codes
    cocos2d::__Array* getTriggeredKeyboard() const;
    cocos2d::__Array* getReleasedKeyboard() const;
    const auto& getSelectInputControllerList() const { return mSelectInputControllerList; } // player 1 first

    // --- only for plug-ins: no part of the program reads these fields ---
    NORV_PROPERTY(unsigned int, LastControllerCount, 0)

private:
    struct PrecedeInputData { // a kind of event for which an object has asked, and when it happened last
        int triggerType, key, player;
        int frameCount = -1; // since the event; negative when it didn't happen or is used up
        bool used = false;
    };

    bool isBlocked() const;
    template<class Test>
    bool isAnyController(int player, Test test) const;
    PrecedeInputData& recallEvent(const PrecedeInputData& asked, int instanceId);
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
    std::vector<const InputController*> mPresentControllers; // the connected ones
    std::array<cocos2d::RefPtr<InputController>, maxPlayers> mSelectInputControllerList;
    std::unordered_map<int, std::vector<PrecedeInputData>> mPrecedeInputList; // by instance id
};
