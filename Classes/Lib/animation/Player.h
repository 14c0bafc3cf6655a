#pragma once

#include "base/LineMemory.h"
#include "graph/Node.h"
#include "Lib/geometry/Box.h"
#include "Lib/geometry/Vertex4.h"
#include "Lib/values/Property.h"

#include <rapidjson/fwd.h>

#include <cmath>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace cocos2d {
struct BlendFunc;
}

namespace norv {

class AnimationDirection;
class AnimationMotion;
class AnimationTimeline;
class BasePlayer;
class Object;
class PlayerEffects;
class RenderTextureCtrl;
class Shader;
class ShaderValue;

namespace data {
class AnimationData;
class DirectionData;
} // namespace data

// The node that shows one animation: of an object, an effect, an after-image. It owns one base player, chosen by the
// kind of picture file, and places the picture and every area by one transform. It keeps the quads of the wall, hit and
// attack areas of the moment on show. Positions are those of the layer, y upward. Its owner updates it.
//
// Getters are cheap: transform and quads are only computed when they are read after a change. They are computed from
// plain numbers, so they are right before the player was ever drawn or added to a parent.
class Player final : public cocos2d::Node, public cocos2d::InLineMemory {
public:
    static Player* create(data::AnimationData* animation); // null for a null record
    Player();
    ~Player() override;

    // Starts a motion in a direction, or in its first direction when the id is unknown. When the animation lacks the
    // motion, the result is false and the picture stays. With sameAction a running motion goes on in the new direction.
    // A copy (an after-image) is silent and tells no object of its frames. Add the player to its object before the
    // first play.
    bool play(int motionId, int directionId, bool sameAction, bool copy);
    void update(float dt) override;    // seconds, scaled by the caller; 0 only brings the player up to date
    int getCurrentDirectionNo() const; // -1: none
    AnimationDirection* getCurrentDirection() const { return mCurrentDirection; } // null: none
    bool isAutoGeneration() const { return mIsAutoGeneration; }                   // the picture turns to every heading

    void setPosition(const cocos2d::Vec2& position) override { setPosition(position.x, position.y, false); }
    void setPosition(float x, float y) override { setPosition(x, y, false); }
    void setPosition(float x, float y, bool round) { // rounded for the eye only: getPosition returns the exact place
        mRememberedPosition = {x, y};
        markAreasStale();
        Node::setPosition(round ? std::round(x) : x, round ? std::round(y) : y);
    }
    void setPosition(const cocos2d::Vec2& position, bool round) { setPosition(position.x, position.y, round); }
    cocos2d::Vec2 getPosition() const override { return mRememberedPosition; }
    cocos2d::Vec2 getDispPosition() const { return cocos2d::Node::getPosition(); }
    using cocos2d::Node::setScale;
    void setScale(float scaleX, float scaleY) override;
    void setRotation(float degrees) override;

    cocos2d::Vec2 getCenterNodePosition() const { return mRememberedPosition + getCenter(); }
    // The same point with the frame that was on show when this frame's update began. The difference is the movement by
    // the animation alone.
    cocos2d::Vec2 getCenterNodePosition2() const { return mRememberedPosition + mCenterAtStart.value_or(getCenter()); }

    // An automatically turned picture's heading (0 up), or any other picture's turn.
    float getCenterRotation() const { return mCenterRotation; }
    void setCenterRotation(float degrees) {
        if (mCenterRotation == degrees) return;
        mCenterRotation = degrees;
        placementChanged();
    }
    float getPictureRotation() const; // the picture's whole turn, which the auto-generation node has

    void setResourceSetName(const std::string& name); // an unknown name changes nothing
    void setResourceSetId(int id);
    int getResourceSetId() const { return mResourceSetId; }    // -1: the default pictures
    int getResourceSetIdByName(const std::string& name) const; // -1 when unknown
    void copyTransform(const Player* other);

    data::AnimationData* getAnimationData() const { return mAnimationData; }
    BasePlayer* getBasePlayer() const { return mBasePlayer; }            // null until the first play
    AnimationMotion* getCurrentMotion() const { return mCurrentMotion; } // null until the first play
    bool isPlaying() const { return mIsPlaying; }                        // base player and motion exist

    // The picture stands in the drawn node, whose content size is the picture's. Its own scale, about the origin point,
    // changes the picture but no area.
    cocos2d::Node* getNodePlayer() const;

    using cocos2d::Node::visit;
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;

    // --- areas (Player_areas.cpp): type 0 wall, 1 hit, 2 attack ---

    // Fresh quads of one type without a copy; valid until the player moves or changes.
    const std::vector<Vertex4>& areaQuads(int type) {
        if (mStaleAreas & 1 << type) updateTimelineVertListCache(type);
        return mQuads[type];
    }
    // Adds these quads to a list; costs less than areaQuads().
    void addAreaQuads(int type, std::vector<Vertex4>& quads) {
        if (!hasAreas(type)) return;
        if (!(mUprightAreas & 1 << type)) return addOtherAreaQuads(type, quads);
        const cocos2d::Vec2 min = mBounds[type].min + mRememberedPosition;
        const cocos2d::Vec2 max = mBounds[type].max + mRememberedPosition;
        quads.emplace_back(cocos2d::Vec2(min.x, max.y), max, cocos2d::Vec2(max.x, min.y), min);
    }
    template<class Boxes>
    void addAreaBoxes(int type, Boxes& boxes) { // adds the upright rectangles round each area
        if (!hasAreas(type)) return;
        if (!(mUprightAreas & 1 << type)) return addOtherAreaBoxes(type, boxes);
        const cocos2d::Vec2 min = mBounds[type].min + mRememberedPosition;
        const cocos2d::Vec2 max = mBounds[type].max + mRememberedPosition;
        boxes.push_back({min.x, min.y, max.x, max.y});
    }
    // The rectangle round all areas of the type, false without any; costs less than the quads. The rectangle of the
    // attack areas holds the hit areas, too, while these attack.
    bool getAreaRect(int type, cocos2d::Rect* rect) {
        if (type == 2 && mWallAreaAttack) return getAttackRect(rect);
        return getOwnRect(type, rect);
    }
    // Whether that rectangle is exactly one area.
    bool isAreaRect(int type) const { return mUprightAreas & 1 << type && !(type == 2 && mWallAreaAttack); }
    cocos2d::Rect areaRect(int type);                                 // zero without any areas
    void setWallAreaAttack(bool attack) { mWallAreaAttack = attack; } // hit areas attack too

    bool getTimelineValid(int id) const;
    bool getTimelineBackside(int id) const;
    bool convertToLayerSpaceTimelineVertex4(int id, Vertex4& quad) const; // any type of area; false unless valid

    void updateTimelineVertListCache(int type);
    void markAreasStale() {
        tellWatcher();
        mStaleAreas = 7;
        mClearedAreas = 0;
    }

    // Notes the number once, as soon as the player moves or changes.
    void watch(size_t number) {
        mNumber = number;
        mStaleAreas |= watched;
    }
    void tellWatcher() {
        if (mStaleAreas & watched) noteChange();
    }
    static inline std::vector<size_t> changed; // the numbers noted, until the watcher takes them

    // --- shaders and images laid over the picture (Player_effects.cpp) ---
    // They belong to the player, not to its motion, and run on its time. Kinds are those of Shader::ShaderKind.
    // Sources are those of FilterSource: each has filters of its own.
    Shader* setShader(int kind, float value, float seconds, int source = 0);
    Shader* setShader(int kind, const rapidjson::Value& saved);
    Shader* setShader(int kind, const ShaderValue* like, int source = 0); // with the strength and the fade of `like`
    Shader* getShader(int kind) const;                                    // the one that is seen; null: none
    void removeShader(int kind, float seconds);                           // of all sources
    void removeShaderOf(int source, int kind);                            // at once
    void removeAllShader();
    void setShadedBlendFunc(const cocos2d::BlendFunc& blend);          // for drawing the picture with its shaders
    RenderTextureCtrl* getRenderTexture() const;                       // null until the first shader
    void setExecActionSprite(int imageId, int opacity, float seconds); // an image over the middle, 0 to 255
    void setExecActionSprite(int imageId, int opacity, float seconds, int source);
    void removeExecActionSprite(float seconds);        // removes all images
    void removeExecActionSpriteOf(int source);         // at once
    cocos2d::__Array* getExecActionSpriteList() const; // PlayerSprite
    void takeOverEffects(const Player* other);         // with their present strength

    // --- only for plug-ins: no part of the program calls these ---
    cocos2d::Vec2 convertToPlayerSpace(cocos2d::Vec2 point) const; // from content coordinates to those of this node
    cocos2d::Vec2 convertToLayerSpacePosition(cocos2d::Vec2 point, bool round) const; // from content coordinates
    // Empty nodes at the picture's place, each in the one before. The first of these calls makes them.
    // getPictureRotation(), the base player's getters and convertToPlayerSpace() tell the same for less.
    cocos2d::Node* getAutoGenerationNode(); // with the turn of the whole picture
    cocos2d::Node* getAutoGenerationCenterNode() { return getAutoGenerationNode(); }
    cocos2d::Node* getVisibleCtrlNode(); // with the frame's own transform
    cocos2d::Node* getTransformNode();   // at the picture's lower left corner, as large as the picture
    cocos2d::Node* getCenterNode();      // in the picture's middle
    // In loop mode, play() only notes its arguments.
    bool getLoopMode() const { return mLoopMode; }
    void setLoopMode(bool loop) { mLoopMode = loop; }
    int getPendingMotionId() const { return mPendingMotionId; }
    int getPendingDirectionId() const { return mPendingDirectionId; }
    // These return copies. Several threads may take them while the player isn't moved. The hit areas follow the attack
    // areas while they attack, too.
    std::vector<Vertex4> getWallVertListCache() { return copyQuads(0); }
    std::vector<Vertex4> getHitVertListCache() { return copyQuads(1); }
    std::vector<Vertex4> getAttackVertListCache() { return copyQuads(2); }
    cocos2d::Rect getWallVertRectCache() { return copyRect(0); }
    cocos2d::Rect getHitVertRectCache() { return copyRect(1); }
    cocos2d::Rect getAttackVertRectCache() { return copyRect(2); }
    // The single steps of these getters. The caller holds the mutex where other threads read.
    std::mutex& getTimelineMutex() { return mTimelineMutex; }
    bool isTimelineStale(int type) const { return mStaleAreas & 1 << type; }
    void clearTimelineVertListCache(int type); // empty until a change marks the areas stale again
    const std::vector<Vertex4>& getTimelineVertList(int type) const { return mQuads[type]; }

private:
    friend class AnimationMotion;
    friend class BasePlayer;

    // Where a point of the picture lies from the player's position: x to the right and y downward in the picture.
    struct Placement {
        cocos2d::Vec2 corner, right, down;
        bool flippedX = false, flippedY = false;
        cocos2d::Vec2 at(float x, float y) const { return corner + right * x + down * y; }
    };
    // The bounds of all areas of one type.
    struct Bounds {
        cocos2d::Vec2 min, max;
    };
    class DrawnNode;
    struct ControlNodes;

    bool init(data::AnimationData* animation);
    Object* findObject() const; // the object whose own player this is
    void noteChange();

    // --- placing (Player_transform.cpp) ---
    void placementChanged() {
        mPlacementStale = true;
        mNodesPlaced = false;
        shapesChanged();
    }
    void shapesChanged() {
        mStaleShapes = 7;
        markAreasStale();
    }
    const Placement& getPlacement() const {
        if (mPlacementStale) updatePlacement();
        return mPlacement;
    }
    void updatePlacement() const;
    Placement calcPlacement(cocos2d::Vec2 scale, float rotation) const;
    bool isMirrored() const;
    void placeNodes();
    ControlNodes& getControlNodes();

    PlayerEffects& getEffects();
    bool visitWithShaders(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags);

    // --- pictures (Player_picture.cpp) ---
    void choosePicture(data::DirectionData* direction);
    void replaceBasePlayer(BasePlayer* fresh);

    cocos2d::Vec2 getCenter() const {
        if (mPlacementStale) updatePlacement();
        return mCenter;
    }

    const AnimationTimeline* getTimeline(int id) const;
    bool hasAreas(int type) {
        if (mStaleShapes & 1 << type) updateShape(type);
        return mExistingAreas & ~mClearedAreas & 1 << type;
    }
    void updateShape(int type);
    void addOtherAreaQuads(int type, std::vector<Vertex4>& quads) const;
    template<class Boxes>
    void addOtherAreaBoxes(int type, Boxes& boxes) const {
        for (Vertex4 quad : mShapes[type]) boxes.push_back(Box((quad += mRememberedPosition).getRect()));
    }
    bool getOwnRect(int type, cocos2d::Rect* rect) {
        if (!hasAreas(type)) return false;
        const cocos2d::Vec2 min = mBounds[type].min + mRememberedPosition;
        const cocos2d::Vec2 size = mBounds[type].max + mRememberedPosition - min;
        *rect = {min, {size.x, size.y}};
        return true;
    }
    bool getAttackRect(cocos2d::Rect* rect);
    Vertex4 getQuad(const AnimationTimeline& area) const;
    std::vector<Vertex4> copyQuads(int type);
    cocos2d::Rect copyRect(int type);

    // Values that are read many times a frame lie in one line of the cache. Areas change seldom but move all the time,
    // so they count from the player's position.
    alignas(64) cocos2d::Vec2 mRememberedPosition;
    Bounds mBounds[3];
    float mCenterRotation = 0;
    uint8_t mStaleShapes : 3 = 7;   // bit n: type n
    uint8_t mExistingAreas : 3 = 0; // bit n: there is an area of type n
    bool mWallAreaAttack : 1 = false;
    bool mIsPlaying : 1 = false;   // there is a motion
    uint8_t mUprightAreas : 3 = 0; // a single area fills its bounds, as in nearly every player
    uint8_t mClearedAreas : 3 = 0; // bit n: type n was emptied, until its area is found anew
    bool mIsAutoGeneration : 1 = false;
    static constexpr uint8_t watched = 8;
    uint8_t mStaleAreas = 7; // bit n: type n; also the watched bit

    // The other members that a frame uses lie in the next line.
    AnimationMotion* mCurrentMotion = nullptr;
    AnimationDirection* mCurrentDirection = nullptr; // of mCurrentMotion
    BasePlayer* mBasePlayer = nullptr;               // lives with its picture node
    mutable cocos2d::Vec2 mCenter;                   // of the picture, from the player's position
    std::optional<cocos2d::Vec2> mCenterAtStart;     // none before the first update
    mutable bool mPlacementStale = true;
    bool mNodesPlaced = false;
    size_t mNumber = 0;                      // given by the watcher
    std::unique_ptr<PlayerEffects> mEffects; // null for most players

    mutable Placement mPlacement;
    std::vector<Vertex4> mShapes[3]; // areas from the player's position, without single upright ones
    std::vector<Vertex4> mQuads[3];  // the areas' places, for callers that need a lasting list

    DrawnNode* mDrawnNode = nullptr;
    std::unique_ptr<ControlNodes> mControlNodes;
    cocos2d::RefPtr<data::AnimationData> mAnimationData;
    int mPictureKind = -1;
    const data::DirectionData* mPictureDirection = nullptr; // the picture was chosen for it
    int mResourceSetId = -1;
    bool mTopView = false; // the project's pictures are drawn facing down, not right
    bool mLoopMode = false;
    int mPendingMotionId = -1;
    int mPendingDirectionId = -1;
    std::mutex mTimelineMutex;
};

} // namespace norv
