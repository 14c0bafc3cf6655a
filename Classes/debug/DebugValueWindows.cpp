#include "debug/DebugValueWindows.h"

#include "data/ObjectActionData.h"
#include "data/ObjectData.h"
#include "data/PlayData.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/object/Object.h"
#include "Lib/object/ObjectWalk.h"
#include "Lib/scene/Scene.h"
#include "Lib/scene/SceneLayer.h"
#include "manager/GameManager.h"

#include <algorithm>
#include <imgui.h>
#include <string>

using namespace cocos2d;

namespace norv {

namespace {

// Gives true when the author has changed a value.
bool drawValues(const __Dictionary* switches, const __Dictionary* variables, double step) {
    bool changed = false;
    ImGui::TextUnformatted(tr("Switch"));
    ImGui::BeginChild("##Switch", {0, 160});
    for (data::PlaySwitchData* data : walk<data::PlaySwitchData>(switches)) {
        bool value = data->getValue();
        ImGui::PushID(data);
        if (ImGui::Checkbox(data->getSwitchData() ? data->getSwitchData()->getName() : "", &value)) {
            data->setValue(value);
            changed = true;
        }
        ImGui::PopID();
    }
    ImGui::EndChild();
    ImGui::Separator();
    ImGui::TextUnformatted(tr("Variable"));
    ImGui::BeginChild("##Variable", {0, 180});
    for (data::PlayVariableData* data : walk<data::PlayVariableData>(variables)) {
        double value = data->getValue();
        ImGui::PushID(data);
        ImGui::SetNextItemWidth(140); // leaves the rest of the line for the name
        if (ImGui::InputDouble(data->getVariableData() ? data->getVariableData()->getName() : "", &value, step, 0,
                               "%.2f")) {
            data->setValue(value);
            changed = true;
        }
        ImGui::PopID();
    }
    ImGui::EndChild();
    return changed;
}

// The name that the author gave the object in the scene. Most have none.
std::string_view getPlacedName(const Object* object) {
    data::ScenePartObjectData* placement = object->getScenePartObjectData();
    return placement ? placement->getName() : "";
}

const char* getDefinitionName(const Object* object) { return object->getObjectData()->getName(); }

void drawState(const Object* object) {
    if (const ObjectAction* action = object->getCurrentObjectAction()) {
        ImGui::Text(tr("Action Name: %s"), action->getObjectActionData()->getName());
    }
    const Vec2 position = object->getDispPosition();
    ImGui::Text(tr("Position: (%4.2f, %4.2f)"), position.x, position.y);
    ImGui::Text(tr("Layer: %s"), object->getSceneLayer()->getName().c_str());
    ImGui::Text(tr("Instance ID: %d"), object->getInstanceId());
}

} // namespace

void DebugResourcesCommonWindow::draw() {
    bool stays = true, changed = false;
    GameManager* game = GameManager::getInstance();
    data::PlayData* play = data::play();
    placeNext(480, 0);
    if (ImGui::Begin(tr("Data of Common Variables and Switches"), &stays) && play) {
        changed = drawValues(play->getCommonSwitchList(), play->getCommonVariableList(), 1);
    }
    ImGui::End();
    if (changed) {
        play->adjustData();
        game->updateSystemVariableAndSwitch();
        game->updateObjectVariableAndSwitch();
    }
    closeUnless(stays);
}

// --- one object ---

DebugObjectInfoWindow::DebugObjectInfoWindow(const Object* object, Vec2 position)
    : mObject(object), mPosition(position) {
    open();
}

void DebugObjectInfoWindow::draw() {
    const RefPtr<Object> object = mObject.get(); // retained, because a changed switch may remove the object
    if (!object) return;
    std::string title(getPlacedName(object));
    title = (title.empty() ? getDefinitionName(object) : title + "(" + getDefinitionName(object) + ")") + "##" +
            std::to_string(object->getInstanceId());
    bool stays = true, changed = false;
    placeNext(420, 0);
    if (!mIsPlaced && mPosition != Vec2()) ImGui::SetNextWindowPos({mPosition.x, mPosition.y});
    mIsPlaced = true;
    if (ImGui::Begin(title.c_str(), &stays)) {
        mPosition = {ImGui::GetWindowPos().x, ImGui::GetWindowPos().y};
        drawState(object);
        ImGui::Separator();
        const data::PlayObjectData* play = object->getPlayObjectData();
        changed = drawValues(play->getSwitchList(), play->getVariableList(), 0);
        ImGui::Separator();
        if (ImGui::Button(tr("Close"))) stays = false;
    }
    ImGui::End();
    if (changed) {
        object->getPlayObjectData()->adjustData();
        GameManager::getInstance()->updateObjectVariableAndSwitch();
    }
    closeUnless(stays);
}

// --- all objects ---

void DebugObjectListWindow::addObjectInfoWindow(const Object* object, Vec2 position) {
    const bool hasOne = std::any_of(mObjects.begin(), mObjects.end(),
                                    [&](const DebugObjectInfoWindow& window) { return window.getObject() == object; });
    if (!hasOne) mObjects.emplace_back(object, position);
}

void DebugObjectListWindow::objectChanged(const Object* from, const Object* to) {
    for (DebugObjectInfoWindow& window : mObjects) {
        if (window.getObject() == from) window = {to, window.getWindowPosition()};
    }
}

void DebugObjectListWindow::drawObjects() {
    for (DebugObjectInfoWindow& window : mObjects) window.draw();
    std::erase_if(mObjects,
                  [](const DebugObjectInfoWindow& window) { return !window.isOpen() || !window.getObject(); });
}

void DebugObjectListWindow::draw() {
    bool stays = true;
    placeNext(400, 400);
    const Scene* scene = GameManager::getInstance()->getCurrentScene();
    if (ImGui::Begin(tr("Object Information"), &stays) && scene) {
        ImGui::InputTextWithHint("##search text", tr("Input Search Text"), mSearchText, sizeof mSearchText,
                                 ImGuiInputTextFlags_AutoSelectAll);
        ImGui::Checkbox(tr("Normal Scene"), &mShowsScene);
        ImGui::Checkbox(tr("Menu Scene"), &mShowsMenus);
        ObjectWalk objects;
        if (mShowsScene) scene->addObjects(Scene::sceneLayers, objects);
        if (mShowsMenus) scene->addObjects(Scene::menuLayers, objects);
        ImGui::Text(tr("Object Count: %d"), static_cast<int>(objects.size()));
        ImGui::Separator();
        ImGui::BeginChild("##object list");
        for (const Object* object : objects) {
            if (isSought(object)) drawRow(object);
        }
        ImGui::EndChild();
    }
    ImGui::End();
    closeUnless(stays);
}

bool DebugObjectListWindow::isSought(const Object* object) const {
    return std::string_view(getDefinitionName(object)).find(mSearchText) != std::string_view::npos ||
           getPlacedName(object).find(mSearchText) != std::string_view::npos;
}

void DebugObjectListWindow::drawRow(const Object* object) {
    if (!getPlacedName(object).empty()) ImGui::Text(tr("Name: %s"), getPlacedName(object).data());
    ImGui::Text(tr("Object Name: %s"), getDefinitionName(object));
    drawState(object);
    ImGui::PushID(object);
    if (ImGui::Button(tr("Details"))) addObjectInfoWindow(object, {});
    ImGui::PopID();
    ImGui::Separator();
}

} // namespace norv
