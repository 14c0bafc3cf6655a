#pragma once

#include "data/PlayData.h"
#include "data/SmallestProject.h"
#include "HeadlessGame.h"
#include "Lib/scene/Scene.h"
#include "manager/GameManager.h"

// A project whose scenes run frame by frame, without canvas and drawing. Members of the document may use single quotes.
class World {
public:
    explicit World(const std::string& members) {
        GameManager* manager = GameManager::getInstance();
        auto* project = createProject(members);
        manager->setProjectData(project);
        manager->setPlayData(norv::data::PlayData::create(project));
    }
    ~World() {
        leave();
        GameManager::purge();
    }

    norv::Scene* enter(int sceneId, int startPointGroup = 0) {
        leave();
        norv::data::SceneData* record = GameManager::getInstance()->getProjectData()->getSceneData(sceneId);
        scene = norv::Scene::create(record, startPointGroup, norv::Scene::createStarted);
        scene->onEnter();
        scene->start(nullptr, true);
        return scene;
    }
    void leave() {
        if (!scene) return;
        scene->end(true);
        scene->onExit();
        scene = nullptr;
        cocos2d::AutoreleasePool::getInstance().clear();
    }
    void frames(int count, float dt = 1 / 60.0f) {
        for (int i = 0; i < count; ++i) scene->update(dt);
    }
    norv::data::PlayData* play() const { return GameManager::getInstance()->getPlayData(); }

    HeadlessGame application;
    cocos2d::RefPtr<norv::Scene> scene;
};
