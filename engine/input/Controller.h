#pragma once

#include <string>
#include <vector>

namespace cocos2d {

// A game controller. The game tells the families of pads by their names and expects the order of buttons and axes of
// each family, so every pad with a known layout is presented as one of two:
//     "Xbox 360 Controller"  buttons A, B, X, Y, left and right bumper, back, start, left stick, right stick, up,
//                            right, down, left; axes left x, left y, right x, right y (up is positive), triggers
//     "Wireless Controller"  buttons X, A, B, Y, left and right bumper, left and right trigger, back, start,
//                            left stick, right stick, guide, touch pad, up, right, down, left;
//                            axes left x, left y, right x, left trigger, right trigger, right y (down is positive)
// Triggers rest at -1. Other pads keep their own numbers and their own names, but for the word that marks a family.
class Controller {
public:
    static constexpr int maxControllers = 16;

    static std::vector<Controller*> s_allController; // the connected ones, in the order of connecting
    // Pads that are connected already are reported (again) at the next poll.
    static void startDiscoveryController();

    int getDeviceId() const { return mDeviceId; } // 0 to 15
    const std::string& getDeviceName() const { return mDeviceName; }
    float getAxisRawStatus(int axis) const; // -1 to 1

    // Reads all pads and sends one event for each change. The window calls it with its own events. While another window
    // has the focus, isHeard is false: the pads then count as untouched.
    static void poll(bool isHeard);

    // What a pad says at one moment, in the numbers of its family.
    struct Reading {
        std::string name;
        std::vector<unsigned char> buttons; // 1 is pressed
        std::vector<float> axes;
    };
    // Compares the reading with the device's last one and sends events. Null means that no pad is connected.
    static void report(int deviceId, const Reading* reading);

private:
    void connect(const Reading& reading);
    void disconnect();
    void compare(const Reading& reading);

    int mDeviceId = 0;
    std::string mDeviceName;
    bool mConnected = false;
    bool mReported = false;
    std::vector<unsigned char> mButtons;
    std::vector<float> mAxes;
};

} // namespace cocos2d
