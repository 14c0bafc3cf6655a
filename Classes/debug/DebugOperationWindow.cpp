#include "debug/DebugOperationWindow.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "debug/InputNames.h"
#include "manager/GameManager.h"
#include "manager/input/InputManager.h"

#include <algorithm>
#include <imgui.h>
#include <string>

using cocos2d::walk;

namespace norv {

using data::InputMapping;

namespace {

bool hasKnownButtons(InputController::EnumController device) {
    return device == InputController::xbox360Controller || device == InputController::wirelessController;
}

data::InputMappingData* getMappings() { return data::project()->getInputMapping(); }

} // namespace

DebugOperationWindow::DebugOperationWindow() = default;
DebugOperationWindow::~DebugOperationWindow() = default;

InputController::EnumController DebugOperationWindow::getFamily(int device) const {
    if (device == keyboard) return InputController::keyboardAndMouse;
    const InputGamepadData* pad = InputManager::getInstance()->getGamepad(device);
    return pad && pad->getConnected() ? static_cast<InputController::EnumController>(pad->getGamepadType())
                                      : InputController::noController;
}

const char* DebugOperationWindow::getDeviceName(int device) const {
    switch (getFamily(device)) {
    case InputController::keyboardAndMouse:
        return tr("Keyboard/mouse");
    case InputController::xbox360Controller:
        return "Controller 01";
    case InputController::wirelessController:
        return "Controller 02";
    case InputController::otherController:
        if (const char* name = InputManager::getInstance()->getGamepad(device)->getName()) return name;
        return "";
    case InputController::noController:
        break;
    }
    return tr("Select Input Device");
}

void DebugOperationWindow::copyMappings(const data::InputMappingData* from) {
    for (InputMapping* mapping : walk<InputMapping>(getMappings()->getInputMappingList())) {
        if (const InputMapping* other = from->getInputMapping(static_cast<int>(mapping->getId()))) mapping->copy(other);
    }
}

void DebugOperationWindow::open() {
    if (isOpen()) return;
    mBackup = data::InputMappingData::create(*getMappings());
    mDevice = noDevice;
    DebugWindow::open();
}

void DebugOperationWindow::close() {
    endAsking();
    DebugWindow::close();
}

void DebugOperationWindow::draw() {
    if (getFamily(mDevice) == InputController::noController) { // the device has been pulled out
        mDevice = noDevice;
        endAsking();
    }
    bool stays = true;
    placeNext(450, 310);
    if (ImGui::Begin(tr("Operation settings"), &stays)) {
        drawDevices();
        ImGui::Separator();
        drawMappings();
        const Button pressed = drawButtons(320, &stays);
        if (pressed == reset) copyMappings(data::project()->getInitInputMapping());
        if (pressed == ok) GameManager::getInstance()->saveConfig();
        if (pressed == cancel) copyMappings(mBackup);
    }
    ImGui::End();
    if (mAsked) drawPopup();
    closeUnless(stays);
}

void DebugOperationWindow::drawDevices() {
    ImGui::TextUnformatted(tr("Control Method Settings"));
    if (!ImGui::BeginCombo("##device", getDeviceName(mDevice))) return;
    for (int device = noDevice; device < InputManager::getInstance()->getGamepadCount(); ++device) {
        if (device != noDevice && getFamily(device) == InputController::noController) continue;
        ImGui::PushID(device);
        if (ImGui::Selectable(getDeviceName(device), device == mDevice)) mDevice = device;
        ImGui::PopID();
    }
    ImGui::EndCombo();
}

void DebugOperationWindow::drawMappings() {
    // Room for the buttons.
    const float below = ImGui::GetFrameHeightWithSpacing() + 2 * ImGui::GetStyle().ItemSpacing.y;
    ImGui::BeginChild("##mappings", {0, std::min(160.0f, ImGui::GetContentRegionAvail().y - below)});
    const InputController::EnumController family = getFamily(mDevice);
    if (family != InputController::noController) {
        for (InputMapping* mapping : walk<InputMapping>(getMappings()->getInputMappingList())) {
            data::OperationKey* key = getMappings()->getOperationKey(mapping->getKeyId());
            if (!key) continue;
            ImGui::PushID(static_cast<int>(mapping->getId()));
            ImGui::AlignTextToFramePadding();
            ImGui::TextUnformatted(key->getName());
            ImGui::SameLine(170);
            const std::string label =
                getInputName(family, InputController::getBoundInput(mapping, family)) + std::string("###input");
            if (ImGui::Button(label.c_str(), {std::min(200.0f, ImGui::GetContentRegionAvail().x), 0})) ask(mapping);
            ImGui::PopID();
        }
    }
    ImGui::EndChild();
}

// --- the popup ---

void DebugOperationWindow::ask(InputMapping* mapping) {
    mAsked = mapping;
    mSource = fromDevice;
    mChosen = InputController::getBoundInput(mapping, getFamily(mDevice));
    mCaptured = -1;
    InputManager::getInstance()->setIgnoreInput(true);
}

void DebugOperationWindow::endAsking() {
    if (!mAsked) return;
    mAsked = nullptr;
    InputManager::getInstance()->setIgnoreInput(false);
}

void DebugOperationWindow::drawPopup() {
    constexpr const char* titles[] = {"Custom1 Controller", "Custom2 Controller", "Direct Input", "Keyboard & Mouse"};
    const InputController::EnumController family = getFamily(mDevice);
    bool stays = true;
    ImGui::OpenPopup(titles[family]);
    if (ImGui::BeginPopupModal(titles[family], &stays, ImGuiWindowFlags_AlwaysAutoResize)) {
        ImGui::TextUnformatted(tr("Key settings"));
        ImGui::RadioButton(tr("Select a template"), &mSource, fromList);
        ImGui::SameLine();
        drawList();
        ImGui::RadioButton(tr(hasKnownButtons(family) ? "Controller input" : "Key input"), &mSource, fromDevice);
        ImGui::SameLine();
        drawCaptured();
        ImGui::RadioButton(tr("None"), &mSource, nothing);
        const bool isPad = family != InputController::keyboardAndMouse;
        ImGui::TextColored({1, 0, 0, 1}, "%s", tr(isPad ? "Click to reassign" : "Press a key to reassign"));
        ImGui::Separator();
        if (ImGui::Button(tr("OK"))) {
            bind();
            stays = false;
        }
        ImGui::SameLine();
        if (ImGui::Button(tr("Cancel"))) stays = false;
        if (!stays) ImGui::CloseCurrentPopup();
        ImGui::EndPopup();
    }
    if (!stays) endAsking();
}

void DebugOperationWindow::drawList() {
    const InputController::EnumController family = getFamily(mDevice);
    const auto isListed = [&](const InputName& input) { return input.code == mChosen; };
    const auto names = getInputNames(family);
    const auto chosen = std::find_if(names.begin(), names.end(), isListed);
    ImGui::SetNextItemWidth(200);
    if (!ImGui::BeginCombo("##template", chosen == names.end() ? "" : tr(chosen->name))) return;
    for (const InputName& input : names) {
        if (ImGui::Selectable(tr(input.name), isListed(input))) mChosen = input.code;
    }
    ImGui::EndCombo();
}

// Shows the input that was pressed last. A click on it takes it back.
void DebugOperationWindow::drawCaptured() {
    const InputController::EnumController family = getFamily(mDevice);
    if (mSource == fromDevice) {
        if (const int pressed = findPressed(); pressed >= 0) mCaptured = pressed;
    }
    const bool isShown = mSource == fromDevice && mCaptured >= 0;
    const std::string label =
        (isShown ? getInputName(family, mCaptured)
                 : tr(hasKnownButtons(family) ? "Press a controller button..." : "Press a key...")) +
        std::string("###captured");
    if (ImGui::Button(label.c_str(), {isShown ? 200.0f : 0.0f, 0})) mCaptured = -1;
}

int DebugOperationWindow::findPressed() const {
    const InputController::EnumController family = getFamily(mDevice);
    if (family == InputController::keyboardAndMouse) {
        const InputKeyboardData* keys = InputManager::getInstance()->getInputDataRaw()->getKeyboard();
        for (int code = 1; code < keyCodeCount; ++code) {
            if (keys->getInputData(code).getPressed()) return firstKeyPcCode + upperKeyCode(code);
        }
        return -1;
    }
    InputGamepadData* pad = InputManager::getInstance()->getGamepad(mDevice);
    for (const InputName& input : getInputNames(family)) {
        const InputState* state = pad->getInput(input.code);
        if (!input.isStickAxis && (state->getPressed() || state->getTriggered())) return input.code;
    }
    return -1;
}

void DebugOperationWindow::bind() {
    if (mSource == fromDevice && mCaptured < 0) return; // nothing was pressed: the key keeps its input
    const int input = mSource == fromList ? mChosen : mSource == fromDevice ? mCaptured : -1;
    switch (getFamily(mDevice)) {
    case InputController::xbox360Controller:
        return mAsked->setCustom1Input(input);
    case InputController::wirelessController:
        return mAsked->setCustom2Input(input);
    case InputController::otherController:
        return mAsked->setDiInput(input);
    case InputController::keyboardAndMouse:
        return mAsked->setPcInput(input);
    case InputController::noController:
        return;
    }
}

} // namespace norv
