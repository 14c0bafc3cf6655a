#pragma once

#include "base/Color.h"
#include "data/ObjectCommands_move.h"
#include "data/ObjectCommands_show.h"
#include "data/ObjectReappearData.h"
#include "data/PlayObjectData.h"
#include "data/SavedPlay.h"
#include "data/ScenePartData.h"
#include "Lib/action/ObjectAction.h"
#include "Lib/bullet/BulletFlight.h"
#include "Lib/display/EffectManager.h"
#include "Lib/display/ParticleGroup.h"
#include "Lib/effects/ShaderValue.h"
#include "Lib/object/CourseMoveLoadData.h"
#include "Lib/object/MiddleFrameStock.h"
#include "Lib/object/ObjectForceMove.h"
#include "Lib/object/ObjectMovement.h"
#include "Lib/object/ObjectRef.h"
#include "Lib/object/ObjectTemplateMove.h"
#include "Lib/object/ObjectVisible.h"
#include "Lib/physics/PhysicsPlace.h"
#include "manager/AudioManager.h"

#include <optional>
#include <vector>

namespace norv {

// The whole state of a live object. A new object that takes the place of an old one gets the old one's record:
//
//     const ObjectRecord record = takeRecord(old, Renewal::door); // while the old object still has all its parts
//     ...                                                         // the new object is made and joins its layer
//     ObjectRenewal renewal(Renewal::door);
//     renewal.add(object, record);                                // once for each object that comes along
//     renewal.give();
//
// ObjectRecord.def lists what is kept on which occasion. Saved games hold these records, too (save/SaveTable.h).
struct ObjectRecord {
    struct Timer {
        int variableId = -1; // its value is how far the timer has got
        bool countsUp = false;
        double limit = 0;
        bool operator==(const Timer&) const = default;
    };
    struct Connection {
        int instanceId = -1;
        unsigned int settingId = 0;
        std::optional<int> definitionId; // whose setting it is, if "Change Object" has passed on the connected object
    };
    struct Priority {
        int instanceId = -1;
        bool lowerPriority = false; // the other object is drawn behind this one
    };
    struct Child {
        int instanceId = -1;
        cocos2d::Vec2 offset;
        int connectId = -1;
        std::optional<int> commandId; // the command of the parent's present action that has made the child
    };
    template<class Command>
    struct Window { // an open text, known by the command that has opened it
        int actionId = -1;
        int commandId = -1;
        int ownerId = -1;
        int lockedId = -1;                                // the object at which the text stands; -1: the owner
        std::optional<cocos2d::RefPtr<Command>> ofScript; // no action has the command
    };
    template<class Command>
    using Windows = std::optional<std::vector<Window<Command>>>;
    struct MiddleFrames {
        int index = 0;
        std::vector<MiddleFrame> frames; // two
    };
    struct AppliedShader {
        int kind = 0;
        cocos2d::RefPtr<ShaderValue> value;
        std::optional<cocos2d::Color4B> color; // only of the shader that fills with a colour
    };
    struct Image { // laid over the object's picture
        int id = -1;
        int opacity = 0; // 0 to 255
    };
    struct TemplateMove { // known by the command that has started it
        int actionId = -1;
        int commandId = -1;
        int state = 0;
        TemplateMoveProgress progress;
        std::optional<cocos2d::RefPtr<data::ObjectCommandTemplateMoveData>> ofScript; // no action has the command
    };
    // Velocities are those of ObjectMovement. An absent value follows from the velocity variables and the action.
    struct Motion {
        std::optional<cocos2d::Vec2> move, fall;
        std::optional<bool> jumps, falls;
        cocos2d::Vec2 slip, fastestSlip;
        bool standsOnSlope = false, isAtTop = false, leavesFloor = false;
        std::optional<float> jumpSeconds;                               // of a jump whose key is still held
        std::optional<std::vector<ObjectMovement::MoveElement>> pushes; // of tanks and cars
        std::optional<cocos2d::Vec2> forcedInput;                       // pedal and wheel of tanks and cars
        int jumpDirection = 0;                                          // kept while the object is in the air
        std::optional<ObjectMovement::ForcedWay> forcedWay;
        std::optional<ForceMoveProgress> forceMove;
        cocos2d::Vec2 push;
        std::optional<TemplateMove> templateMove;
        float actionPause = 0, motionPause = 0, hiding = 0; // seconds left
    };
    struct Changes { // lasting changes by commands
        int resourceSetId = -1;
        double attackRate = 100; // percent
        std::vector<Image> images;
        std::vector<EffectManager::EffectBackup> effects; // endless effects and particles only
        std::vector<ParticleGroup::Setting> particles;
        std::optional<ObjectVisible::Blink> blink;
        cocos2d::RefPtr<data::ObjectCommandData> filter; // shown anew by each action; not saved
    };

    ObjectRef before; // the old object, only for "Change Object"

    // --- which object it is ---
    unsigned int objectId = 0; // of the definition
    int instanceId = 0;
    int layerId = 0;
    int currentSceneId = 0;
    cocos2d::RefPtr<data::PlayObjectData> play; // not a copy, because timers, callbacks and scripts hold it
    data::SavedObjectValues values;             // instead of play, in a record from a save
    std::vector<Timer> timers;                  // a save lists them with the timers of common variables
    cocos2d::RefPtr<data::ScenePartObjectData> placement;
    unsigned int scenePartsId = 0;            // its placement in this scene; 0: none
    std::optional<unsigned int> originPartId; // its placement in the scene from which it comes
    int sceneId = 0;                          // the scene in which it was first made
    std::optional<cocos2d::RefPtr<data::ObjectReappearData>> home;
    // --- where it is ---
    cocos2d::Vec2 position;
    std::optional<cocos2d::Vec2> placeInView; // from the middle of the view
    cocos2d::Vec2 scale{1, 1};
    float rotation = 0;
    int directionNo = 0;              // the move direction
    std::optional<int> dispDirection; // absent: as its variable says
    // --- what it does ---
    int actionId = -1;               // -1: the definition's initial one
    std::optional<int> prevActionId; // absent: the same as actionId
    int takeOverAnimMotionId = -1;
    std::optional<ObjectAction::Rest> rest;
    std::optional<cocos2d::Vec2> heading;
    int courseId = -1;
    int coursePointId = -1;
    std::optional<CourseProgress> course;
    Motion motion;
    std::optional<BulletFlight> flight;
    std::vector<PhysicsPlace> parts;
    std::vector<cocos2d::Vec2> followedWay;
    // --- what is seen and heard of it ---
    std::optional<double> invincible300; // invincible time that has passed, in 1/300 s
    bool seenByCamera = false;
    Changes changes;
    std::optional<std::vector<AppliedShader>> shaders;
    std::optional<MiddleFrames> middleFrames;
    std::vector<cocos2d::RefPtr<AudioManager::AudioInfo>> sounds;
    // --- its relations to other objects, by instance ids ---
    std::vector<Connection> connections;
    bool connectsInFirstFrame = false; // has made no connected object yet
    std::vector<Child> children;
    std::vector<Priority> priorities;
    Windows<data::ObjectCommandMessageShowData> messages;
    Windows<data::ObjectCommandScrollMessageShowData> scrollMessages;
    std::optional<int> arrivalPortalId;

    // An object's own ropes, pins and springs hang on the scene where the object was made. So it is made there again,
    // and its record puts it in its place afterwards.
    cocos2d::Vec2 getFirstPlace() const;
};

enum class Renewal { load, door, revisit, change }; // the columns of the table in which an object is made anew

// The ticks are those of "Change Object".
enum RenewalTicks : unsigned { withVariables = 1, withSwitches = 2, withFamily = 4 };
ObjectRecord takeRecord(Object* object, Renewal renewal, unsigned ticks = 0);

// Objects that are made anew together, each with the record of the old object.
class ObjectRenewal {
public:
    explicit ObjectRenewal(Renewal renewal, unsigned ticks = 0) : mRenewal(renewal), mTicks(ticks) {}
    void add(Object* object, const ObjectRecord& record); // both must live until give()
    void give();
    Object* find(int instanceId) const; // by the old instance id; null for an object that hasn't come along
    bool has(RenewalTicks tick) const { return mTicks & tick; }

private:
    const Renewal mRenewal;
    const unsigned mTicks;
    std::vector<struct RenewedObject> mEntries;
};

struct RenewedObject {
    Object* object;
    const ObjectRecord& record;
    const ObjectRenewal& renewal; // holds all objects that are made anew together
    cocos2d::Vec2 place;          // its place after all objects have begun their actions
    bool staysInAction;           // it is already in the saved action, and that action goes on
};

// The functions of the rows stand in ObjectRecord.cpp, _action.cpp, _looks.cpp and _family.cpp.
#define MEMBER(Name, ...)                                                                                              \
    void take##Name(Object* object, ObjectRecord& record);                                                             \
    void give##Name(RenewedObject& renewed);
#define PROPERTY(...)
#define CREATED(...)
#define PASSED(Name, ...) void pass##Name(const Object* before, Object* next);
#include "Lib/object/ObjectRecord.def"

// Makes a record smaller that may be saved: removes values that follow from the velocity variables, the action and the
// place.
void leaveOutUsual(const Object* object, ObjectRecord& record);
void leaveOutUsual(const Object* object, ObjectRecord::Motion& motion);

} // namespace norv
