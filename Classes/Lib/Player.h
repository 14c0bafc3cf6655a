#pragma once

#include "graph/Node.h"
#include "Lib/Property.h"

#include <mutex>
#include <string>
#include <vector>

namespace norv {

class BasePlayer;
class RenderTextureCtrl;
class Shader;
struct Vertex4;

namespace data {
class AnimationData;
}

// The node that shows one animation: of an object, an effect, an after-image. It owns one base player, chosen by the
// kind of picture file, places the picture and every area by one transform, and keeps the quads of the wall, hit and
// attack areas of the frame on show. Positions are those of the layer, y upward. Its owner updates it.
class Player : public cocos2d::Node {
public:
    static Player* create(data::AnimationData* animation); // null for a null record
    Player();
    ~Player() override;

    // False, and what is on show stays, when the animation has no such motion. The frame is computed at once.
    bool play(int motionId, int directionId, bool sameAction, bool copy);
    void update(float dt) override; // seconds, scaled by the caller; 0 only computes anew
    int getCurrentDirectionNo() const;

    using cocos2d::Node::setPosition;
    void setPosition(float x, float y) override { setPosition(x, y, false); }
    void setPosition(float x, float y, bool round); // rounded for the eye only: getPosition gives what was set
    void setPosition(const cocos2d::Vec2& position, bool round) { setPosition(position.x, position.y, round); }
    cocos2d::Vec2 getPosition() const override { return mRememberedPosition; }
    cocos2d::Vec2 getDispPosition() const { return cocos2d::Node::getPosition(); }
    using cocos2d::Node::setScale;
    void setScale(float scaleX, float scaleY) override;
    void setRotation(float degrees) override;

    cocos2d::Vec2 getCenterNodePosition() const;
    cocos2d::Vec2 getCenterNodePosition2() const; // with the frame that was on show when this frame's update began
    cocos2d::Vec2 convertToLayerSpacePosition(cocos2d::Vec2 point, bool round) const; // from content coordinates
    float getCenterRotation() const { return mCenterRotation; }
    void setCenterRotation(float degrees);

    void setResourceSetName(const std::string& name);
    void setResourceSetId(int id);
    int getResourceSetId() const { return mResourceSetId; }
    int getResourceSetIdByName(const std::string& name) const;
    void copyTransform(const Player* other);

    data::AnimationData* getAnimationData() const { return mAnimationData; }
    BasePlayer* getBasePlayer() const { return mBasePlayer; } // null until the first play
    cocos2d::Node* getAutoGenerationNode() const;
    cocos2d::Node* getAutoGenerationCenterNode() const { return getAutoGenerationNode(); }
    cocos2d::Node* getVisibleCtrlNode() const;
    cocos2d::Node* getTransformNode() const;
    cocos2d::Node* getNodePlayer() const; // its content size is the object's
    cocos2d::Node* getCenterNode() const;

    bool getLoopMode() const { return mLoopMode; }
    void setLoopMode(bool loop) { mLoopMode = loop; }
    int getPendingMotionId() const { return mPendingMotionId; }
    int getPendingDirectionId() const { return mPendingDirectionId; }

    // --- areas: 0 wall, 1 hit, 2 attack (Player_areas.cpp) ---
    bool getTimelineValid(int id) const;
    bool getTimelineBackside(int id) const;
    bool convertToLayerSpaceTimelineVertex4(int id, Vertex4& quad) const; // any kind of area; false unless valid
    // Fresh quads of one kind without copying, for the main thread; valid until the player changes.
    const std::vector<Vertex4>& areaQuads(int type);
    const cocos2d::Rect& areaRect(int type);
    std::vector<Vertex4> getWallVertListCache();
    std::vector<Vertex4> getHitVertListCache();
    std::vector<Vertex4> getAttackVertListCache();
    cocos2d::Rect getWallVertRectCache();
    cocos2d::Rect getHitVertRectCache();
    cocos2d::Rect getAttackVertRectCache();
    std::mutex& getTimelineMutex() { return mTimelineMutex; }
    bool isTimelineStale(int type) const;
    void clearTimelineVertListCache(int type);
    void updateTimelineVertListCache(int type);
    const std::vector<Vertex4>& getTimelineVertList(int type) const;
    void setWallAreaAttack(bool attack); // hit areas attack too
    void markAreasStale();

    // --- shaders and images laid over the picture (Player_effects.cpp) ---

private:
    // The one who builds this class arranges the rest.
    cocos2d::RefPtr<data::AnimationData> mAnimationData;
    BasePlayer* mBasePlayer = nullptr;
    cocos2d::Vec2 mRememberedPosition;
    float mCenterRotation = 0;
    int mResourceSetId = -1;
    bool mLoopMode = false;
    int mPendingMotionId = -1;
    int mPendingDirectionId = -1;
    std::mutex mTimelineMutex;
};

} // namespace norv
