#include "debug/DebugSoundWindow.h"

#include "data/ProjectData.h"
#include "data/RunningGame.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"

#include <imgui.h>

namespace norv {

namespace {

data::SoundSettingData* getSetting() { return data::project()->getSoundSetting(); }

} // namespace

DebugSoundWindow::Volumes DebugSoundWindow::getKept() {
    const data::SoundSettingData* setting = getSetting();
    return {static_cast<float>(setting->getBgmVolume()), static_cast<float>(setting->getSeVolume()),
            static_cast<float>(setting->getVoiceVolume())};
}

void DebugSoundWindow::hear(const Volumes& volumes) {
    AudioManager* audio = AudioManager::getInstance();
    audio->setBgmVolume(volumes.bgm * 0.01f, 0);
    audio->setSeVolume(volumes.se * 0.01f, 0);
    audio->setVoiceVolume(volumes.voice * 0.01f, 0);
}

void DebugSoundWindow::keep() {
    data::SoundSettingData* setting = getSetting();
    setting->setBgmVolume(static_cast<int>(mEdited.bgm));
    setting->setSeVolume(static_cast<int>(mEdited.se));
    setting->setVoiceVolume(static_cast<int>(mEdited.voice));
    GameManager::getInstance()->saveConfig();
}

void DebugSoundWindow::open() {
    mEdited = getKept();
    DebugWindow::open();
}

void DebugSoundWindow::close() {
    if (isOpen()) hear(getKept());
    DebugWindow::close();
}

void DebugSoundWindow::draw() {
    bool stays = true;
    placeNext(400, 250);
    if (ImGui::Begin(tr("Sound"), &stays)) {
        const struct {
            const char* title;
            float* volume;
        } sliders[] = {
            {"BGM Volume: ", &mEdited.bgm}, {"SE Volume: ", &mEdited.se}, {"Voice Volume: ", &mEdited.voice}};
        for (const auto& [title, volume] : sliders) {
            ImGui::TextUnformatted(tr(title));
            ImGui::PushID(title);
            if (ImGui::SliderFloat("##volume", volume, 0, 100, "%.1f%%", ImGuiSliderFlags_AlwaysClamp)) hear(mEdited);
            ImGui::PopID();
        }
        const Button pressed = drawButtons(280, &stays);
        if (pressed == reset) {
            const data::SoundSettingData* setting = getSetting();
            mEdited = {static_cast<float>(setting->getInitBgmVolume()), static_cast<float>(setting->getInitSeVolume()),
                       static_cast<float>(setting->getInitVoiceVolume())};
            hear(mEdited);
        }
        if (pressed == ok) keep();
    }
    ImGui::End();
    closeUnless(stays);
}

} // namespace norv
