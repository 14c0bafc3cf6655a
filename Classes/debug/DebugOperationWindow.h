#pragma once

#include "base/Containers.h"
#include "debug/DebugWindow.h"
#include "manager/input/InputController.h"

namespace norv {

namespace data {
class InputMapping;
class InputMappingData;
} // namespace data

// Which input of a device stands for which operation key. Changes count at once. "OK" saves them, "Cancel" takes them
// back; when the window is closed in another way, as by the end of a scene, they hold for this run.
//
// A popup asks for one key's new input. As long as it is open, the game hears no input.
class DebugOperationWindow : public DebugWindow {
public:
    DebugOperationWindow();
    ~DebugOperationWindow() override;
    void open() override;
    void close() override;
    void draw() override;

private:
    enum Source : int { fromList, fromDevice, nothing };
    static constexpr int noDevice = -2, keyboard = -1; // else the number of a gamepad

    InputController::EnumController getFamily(int device) const; // noController for one that isn't there
    const char* getDeviceName(int device) const;
    void copyMappings(const data::InputMappingData* from);
    void drawDevices();
    void drawMappings();
    void ask(data::InputMapping* mapping);
    void endAsking();
    void drawPopup();
    void drawList();
    void drawCaptured();
    int findPressed() const;
    void bind();

    cocos2d::RefPtr<data::InputMappingData> mBackup; // as it was when the window was opened
    int mDevice = noDevice;

    // Of the popup
    cocos2d::RefPtr<data::InputMapping> mAsked; // null: it is closed
    int mSource = fromDevice;
    int mChosen = -1;   // from the list
    int mCaptured = -1; // the last input pressed
};

} // namespace norv
