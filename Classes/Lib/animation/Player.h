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
// kind of picture file, places the picture and every area by one transform, and keeps the quads of the wall, hit and
// attack areas of the moment on show. Positions are those of the layer, y upward. Its owner updates it.
//
// Asking is cheap: transform and quads are computed when somebody asks after a change, from plain numbers, so that they
// are right before the player was ever drawn or added to a parent.
class Player final : public cocos2d::Node, public cocos2d::InLineMemory {
public:
    static Player* create(data::AnimationData* animation); // null for a null record
    Player();
    ~Player() override;

    // Starts a motion; without a direction of that id, in its first one. False, and what is on show stays, when the
    // animation has no such motion. With sameAction a motion that runs already goes on in the new direction. A copy (an
    // after-image) is silent and tells no object of its frames. Add the player to its object before the first play.
    bool play(int motionId, int directionId, bool sameAction, bool copy);
    void update(float dt) override;    // seconds, scaled by the caller; 0 only computes anew
    int getCurrentDirectionNo() const; // -1: none
    AnimationDirection* getCurrentDirection() const { return mCurrentDirection; } // null: none
    bool isAutoGeneration() const { return mIsAutoGeneration; }                   // its picture turns to every heading

    void setPosition(const cocos2d::Vec2& position) override { setPosition(position.x, position.y, false); }
    void setPosition(float x, float y) override { setPosition(x, y, false); }
    void setPosition(float x, float y, bool round) { // rounded for the eye only: getPosition gives what was set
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
    // The same with the frame that was on show when this frame's update began: the difference is what the animation
    // alone has moved.
    cocos2d::Vec2 getCenterNodePosition2() const { return mRememberedPosition + mCenterAtStart; }
    cocos2d::Vec2 convertToLayerSpacePosition(cocos2d::Vec2 point, bool round) const; // from content coordinates
    cocos2d::Vec2 convertToPlayerSpace(cocos2d::Vec2 point) const; // from content coordinates to those of this node

    // Of an automatically turned picture the heading (0 up), of any other one its turn.
    float getCenterRotation() const { return mCenterRotation; }
    void setCenterRotation(float degrees) {
        if (mCenterRotation == degrees) return;
        mCenterRotation = degrees;
        placementChanged();
    }
    float getPictureRotation() const; // by which the picture is turned; that of the auto-generation node

    void setResourceSetName(const std::string& name); // an unknown one changes nothing
    void setResourceSetId(int id);
    int getResourceSetId() const { return mResourceSetId; }    // -1: the default pictures
    int getResourceSetIdByName(const std::string& name) const; // -1 when unknown
    void copyTransform(const Player* other);

    data::AnimationData* getAnimationData() const { return mAnimationData; }
    BasePlayer* getBasePlayer() const { return mBasePlayer; }            // null until the first play
    AnimationMotion* getCurrentMotion() const { return mCurrentMotion; } // the same
    bool isPlaying() const { return mIsPlaying; }                        // these exist

    // The picture stands in the drawn node, whose content size is the picture's. Its own scale, about the origin point,
    // changes the picture but no area.
    cocos2d::Node* getNodePlayer() const;

    // Empty nodes that stand where the picture does, each in the one before: made by the first of these calls, because
    // getPictureRotation(), the base player's getters and convertToPlayerSpace() tell the same for less.
    cocos2d::Node* getAutoGenerationNode(); // with the turn of the whole picture
    cocos2d::Node* getAutoGenerationCenterNode() { return getAutoGenerationNode(); }
    cocos2d::Node* getVisibleCtrlNode(); // with the frame's own transform
    cocos2d::Node* getTransformNode();   // at the picture's lower left corner, as large as it
    cocos2d::Node* getCenterNode();      // in its middle

    // In loop mode, play() only notes what was asked for.
    bool getLoopMode() const { return mLoopMode; }
    void setLoopMode(bool loop) { mLoopMode = loop; }
    int getPendingMotionId() const { return mPendingMotionId; }
    int getPendingDirectionId() const { return mPendingDirectionId; }

    using cocos2d::Node::visit;
    void visit(cocos2d::Renderer* renderer, const cocos2d::Mat4& parentTransform, uint32_t parentFlags) override;

    // --- areas (Player_areas.cpp): type 0 wall, 1 hit, 2 attack ---

    // Fresh quads of one type without a copy; valid until the player moves or changes.
    const std::vector<Vertex4>& areaQuads(int type) {
        if (mStaleAreas & 1 << type) updateTimelineVertListCache(type);
        return mQuads[type];
    }
    // The same, added to a list; for less than the quads themselves.
    void addAreaQuads(int type, std::vector<Vertex4>& quads) {
        if (!hasAreas(type)) return;
        if (!(mUprightAreas & 1 << type)) return addOtherAreaQuads(type, quads);
        const cocos2d::Vec2 min = mBounds[type].min + mRememberedPosition;
        const cocos2d::Vec2 max = mBounds[type].max + mRememberedPosition;
        quads.emplace_back(cocos2d::Vec2(min.x, max.y), max, cocos2d::Vec2(max.x, min.y), min);
    }
    template<class Boxes>
    void addAreaBoxes(int type, Boxes& boxes) { // the upright rectangles round each of them
        if (!hasAreas(type)) return;
        if (!(mUprightAreas & 1 << type)) return addOtherAreaBoxes(type, boxes);
        const cocos2d::Vec2 min = mBounds[type].min + mRememberedPosition;
        const cocos2d::Vec2 max = mBounds[type].max + mRememberedPosition;
        boxes.push_back({min.x, min.y, max.x, max.y});
    }
    // The rectangle round them, false without any; for less than the quads. That of the attack areas holds the hit
    // areas too while these attack.
    bool getAreaRect(int type, cocos2d::Rect* rect) {
        if (type == 2 && mWallAreaAttack) return getAttackRect(rect);
        return getOwnRect(type, rect);
    }
    // Whether that rectangle is a single area and nothing else.
    bool isAreaRect(int type) const { return mUprightAreas & 1 << type && !(type == 2 && mWallAreaAttack); }
    cocos2d::Rect areaRect(int type);                                 // zero without any
    void setWallAreaAttack(bool attack) { mWallAreaAttack = attack; } // hit areas attack too

    bool getTimelineValid(int id) const;
    bool getTimelineBackside(int id) const;
    bool convertToLayerSpaceTimelineVertex4(int id, Vertex4& quad) const; // any type of area; false unless valid

    // Copies, which several threads may take while nobody moves the player. Those of the attack areas are followed by
    // the hit areas while these attack.
    std::vector<Vertex4> getWallVertListCache() { return copyQuads(0); }
    std::vector<Vertex4> getHitVertListCache() { return copyQuads(1); }
    std::vector<Vertex4> getAttackVertListCache() { return copyQuads(2); }
    cocos2d::Rect getWallVertRectCache() { return copyRect(0); }
    cocos2d::Rect getHitVertRectCache() { return copyRect(1); }
    cocos2d::Rect getAttackVertRectCache() { return copyRect(2); }

    // The steps of which these are made; the caller holds the mutex where other threads read.
    std::mutex& getTimelineMutex() { return mTimelineMutex; }
    bool isTimelineStale(int type) const { return mStaleAreas & 1 << type; }
    void clearTimelineVertListCache(int type); // empty until something marks it stale again
    void updateTimelineVertListCache(int type);
    const std::vector<Vertex4>& getTimelineVertList(int type) const { return mQuads[type]; }
    void markAreasStale() {
        tellWatcher();
        mStaleAreas = 7;
        mClearedAreas = 0;
    }

    // Notes the number as soon as the player moves or changes, once.
    void watch(size_t number) {
        mNumber = number;
        mStaleAreas |= watched;
    }
    void tellWatcher() {
        if (mStaleAreas & watched) noteChange();
    }
    static inline std::vector<size_t> changed; // numbers noted, until the watcher takes them

    // --- shaders and images laid over the picture (Player_effects.cpp) ---
    // They belong to the player, not to its motion, and run on its time. Kinds are those of Shader::ShaderKind.
    Shader* setShader(int kind, float value, float seconds, int = 0);
    Shader* setShader(int kind, const rapidjson::Value& saved);
    Shader* setShader(int kind, const ShaderValue* like); // as strong, and fading as that one
    Shader* getShader(int kind) const;                    // null: none
    void removeShader(int kind, float seconds);
    void removeAllShader();
    void setShadedBlendFunc(const cocos2d::BlendFunc& blend);          // by which the picture is drawn with its shaders
    RenderTextureCtrl* getRenderTexture() const;                       // null until the first shader
    void setExecActionSprite(int imageId, int opacity, float seconds); // an image over the middle, 0 to 255
    void removeExecActionSprite(float seconds);                        // all of them
    cocos2d::__Array* getExecActionSpriteList() const;                 // PlayerSprite
    void takeOverEffects(const Player* other);                         // with the strength they have now

private:
    friend class AnimationMotion;
    friend class BasePlayer;

    // Where a point of the picture lies from the player's position: x to the right and y downward in the picture.
    struct Placement {
        cocos2d::Vec2 corner, right, down;
        bool flippedX = false, flippedY = false;
        cocos2d::Vec2 at(float x, float y) const { return corner + right * x + down * y; }
    };
    // Round all areas of one type.
    struct Bounds {
        cocos2d::Vec2 min, max;
    };
    class DrawnNode;
    struct ControlNodes;

    bool init(data::AnimationData* animation);
    Object* findObject() const; // the one whose own player this is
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

    // What others ask for many times a frame lies in one line of the cache. Areas change seldom but move all the time,
    // so these are seen from the player's position.
    alignas(64) cocos2d::Vec2 mRememberedPosition;
    Bounds mBounds[3];
    float mCenterRotation = 0;
    uint8_t mStaleShapes : 3 = 7;   // bit n: type n
    uint8_t mExistingAreas : 3 = 0; // there is one at least
    bool mWallAreaAttack : 1 = false;
    bool mIsPlaying : 1 = false;   // there is a motion
    uint8_t mUprightAreas : 3 = 0; // there is one, and it fills its bounds: that of nearly every player
    uint8_t mClearedAreas : 3 = 0; // empty until they are stale again
    bool mIsAutoGeneration : 1 = false;
    static constexpr uint8_t watched = 8;
    uint8_t mStaleAreas = 7; // and whether somebody watches

    // The rest of what a frame touches lies in the next one.
    AnimationMotion* mCurrentMotion = nullptr;
    AnimationDirection* mCurrentDirection = nullptr; // of that motion
    BasePlayer* mBasePlayer = nullptr;               // lives with its picture node
    mutable cocos2d::Vec2 mCenter;                   // of the picture, from the player's position
    cocos2d::Vec2 mCenterAtStart;
    mutable bool mPlacementStale = true;
    bool mNodesPlaced = false;
    size_t mNumber = 0;                      // for who watches it
    std::unique_ptr<PlayerEffects> mEffects; // null for most

    mutable Placement mPlacement;
    std::vector<Vertex4> mShapes[3]; // areas from the player's position, but for single upright ones
    std::vector<Vertex4> mQuads[3];  // where they are, for those who ask for a list that stays

    DrawnNode* mDrawnNode = nullptr;
    std::unique_ptr<ControlNodes> mControlNodes;
    cocos2d::RefPtr<data::AnimationData> mAnimationData;
    int mPictureKind = -1;
    const data::DirectionData* mPictureDirection = nullptr; // for which the picture was chosen
    int mResourceSetId = -1;
    bool mTopView = false; // of the project: pictures are drawn facing down, not right
    bool mLoopMode = false;
    int mPendingMotionId = -1;
    int mPendingDirectionId = -1;
    std::mutex mTimelineMutex;
};

} // namespace norv
