#pragma once

#include "data/PlayData.h"
#include "data/RunningGame.h"
#include "data/SmallestProject.h"

// Stands in for the running game: a play state and some objects, without scenes and layers.
class TestGame : public norv::data::RunningGame {
public:
    explicit TestGame(norv::data::ProjectData* project) : project(project) {
        play = norv::data::PlayData::create(project);
        set(this);
    }
    ~TestGame() override { set(nullptr); }

    norv::data::PlayObjectData* addObject(int definitionId, int instanceId, LayerType layer = SceneLayers,
                                          const char* name = "") {
        auto* record = norv::data::PlayObjectData::create(project->getObjectData(definitionId));
        record->setObjectId(definitionId);
        record->setInstanceId(instanceId);
        mObjects.push_back({record, layer, name});
        return record;
    }
    void removeObjects() { mObjects.clear(); }

    norv::data::PlayData* getPlayData() const override { return play; }
    std::string getUserLocale() const override { return userLocale; }
    std::string getUserLanguage() const override { return userLanguage; }
    std::string translate(const char* text) const override { return "<" + std::string(text) + ">"; }
    void visitObjects(int objectId, const ObjectVisitor& visit) const override {
        for (const LayerType layer : {SceneLayers, MenuLayers}) {
            for (const Placed& object : mObjects) {
                if (object.layer == layer && static_cast<int>(object.record->getObjectId()) == objectId)
                    visit(object.record, layer);
            }
        }
    }
    norv::data::PlayObjectData* getObjectByName(const char* name) const override {
        for (const Placed& object : mObjects) {
            if (object.name == name) return object.record;
        }
        return nullptr;
    }
    void updateFixedFrame(norv::Object*, int frame) const override { fixedFrame = frame; }

    cocos2d::RefPtr<norv::data::ProjectData> project;
    cocos2d::RefPtr<norv::data::PlayData> play;
    std::string userLocale, userLanguage;
    mutable int fixedFrame = 0;

private:
    struct Placed {
        cocos2d::RefPtr<norv::data::PlayObjectData> record;
        LayerType layer;
        std::string name;
    };
    std::vector<Placed> mObjects;
};
