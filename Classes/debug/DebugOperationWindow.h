#pragma once

#include "base/Containers.h"
#include "debug/DebugWindow.h"
#include "manager/input/InputController.h"

namespace norv {

namespace data {
class InputMapping;
class InputMappingData;
} // namespace data

// Shows which input of a device stands for which operation key. Changes take effect at once. "OK" saves them, "Cancel"
// takes them back. When the window is closed in another way, such as by the end of a scene, they stay until the program
// ends.
//
// A popup asks for a key's new input. While it is open, the game gets no input.
class DebugOperationWindow : public DebugWindow {
public:
    DebugOperationWindow();
    ~DebugOperationWindow() override;
    void open() override;
    void close() override;
    void draw() override;

private:
    enum Source : int { fromList, fromDevice, nothing };
    static constexpr int noDevice = -2, keyboard = -1; // other values are the numbers of gamepads

    InputController::EnumController getFamily(int device) const; // noController when the device isn't connected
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

    cocos2d::RefPtr<data::InputMappingData> mBackup; // a copy of the settings from the opening of the window
    int mDevice = noDevice;

    // Members of the popup.
    cocos2d::RefPtr<data::InputMapping> mAsked; // the key whose input is asked for; null while the popup is closed
    int mSource = fromDevice;
    int mChosen = -1;   // the input chosen from the list
    int mCaptured = -1; // the input that was pressed last
};

} // namespace norv
