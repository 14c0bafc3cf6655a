#pragma once

#include <functional>
#include <string>

namespace norv {
class Object;
}

namespace norv::data {

class PlayData;
class PlayObjectData;
class ProjectData;

// What the records ask of the game that is being played. The game manager answers, and registers itself with set().
// Before that, and in tests that need no game, every answer is "nothing there".
class RunningGame {
public:
    enum LayerType { SceneLayers = 0, MenuLayers = 1 };

    static RunningGame& get();
    static void set(RunningGame* game); // null: none

    virtual ~RunningGame() = default;
    virtual ProjectData* getProjectData() const { return nullptr; }
    virtual PlayData* getPlayData() const { return nullptr; }
    virtual std::string getUserLocale() const { return ""; }               // "en_GB"
    virtual std::string getUserLanguage() const { return ""; }             // of the user interface: "en_US" for "en_GB"
    virtual std::string translate(const char* text) const { return text; } // a text of the user interface

    // Calls visit(record, type of its layer) for the objects of that definition in the current scene: first those on
    // scene layers, then those on menu layers, in the order of the layers.
    using ObjectVisitor = std::function<void(PlayObjectData*, LayerType)>;
    virtual void visitObjects(int objectId, const ObjectVisitor& visit) const {}

    virtual bool hasObject(int objectId, int instanceId) const; // whether visitObjects would visit that instance

    // The first object on the scene layers with that name. The name is that of its placement or of its definition.
    virtual PlayObjectData* getObjectByName(const char* name) const { return nullptr; }

    // Object::updateFixedFrame
    virtual void updateFixedFrame(Object* object, int frame) const {}
};

// The document of the game that is being played, and the state of its play. Null when there is none.
inline ProjectData* project() { return RunningGame::get().getProjectData(); }
inline PlayData* play() { return RunningGame::get().getPlayData(); }

} // namespace norv::data
