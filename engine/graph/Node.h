#pragma once

#include "base/Color.h"
#include "base/Containers.h"
#include "base/Mat4.h"
#include "base/Rect.h"
#include "base/RoomForOne.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace cocos2d {

class Component;
class EventDispatcher;
class FiniteTimeAction;
class PhysicsBody;
class Renderer;
class ScriptProxy;

// A place in the scene graph: a tree with transform, drawing order, visibility and life-cycle calls.
//
// Angles are degrees, clockwise; y grows upward. Much of the game's tree is not below the running scene but visited by
// hand with a camera's matrix, so every operation works on a detached subtree too. Drawing reads the stored fields,
// never the virtual getters: the getters of game objects give the values of their players, so positions would count
// twice.
class Node : public Ref {
public:
    static Node* create();
    ~Node() override;

    // --- tree (Node.cpp) ---
    virtual void addChild(Node* child); // with the child's own z
    virtual void addChild(Node* child, int localZOrder);
    virtual void addChild(Node* child, int localZOrder, int tag);
    virtual void addChild(Node* child, int localZOrder, const std::string& name);
    virtual void removeChild(Node* child, bool cleanup = true); // does nothing when the node isn't its parent
    void removeChildByName(const std::string& name, bool cleanup = true);
    virtual void removeFromParent() { removeFromParentAndCleanup(true); }
    virtual void removeFromParentAndCleanup(bool cleanup);
    virtual void removeAllChildrenWithCleanup(bool cleanup);
    void removeAllChildren() { removeAllChildrenWithCleanup(true); }
    Node* getChildByName(const std::string& name) const;
    Node* getChildByTag(int tag) const;
    using Children = std::vector<RefPtr<Node>, RoomForOne<RefPtr<Node>>>;
    const Children& getChildren() const { return mChildren; }
    void sortAllChildren(); // by z; the next visit would do it, too
    int getChildrenCount() const { return static_cast<int>(mChildren.size()); }
    Node* getParent() const { return mParent; }
    void reorderChild(Node* child, int localZOrder);
    void setLocalZOrder(int z); // among siblings of equal z, the node then counts as newly added
    int getLocalZOrder() const { return mLocalZOrder; }
    void setGlobalZOrder(float z) { mGlobalZOrder = z; }
    float getGlobalZOrder() const { return mGlobalZOrder; }
    const std::string& getName() const { return mName; }
    void setName(const std::string& name) { mName = name; }
    int getTag() const { return mTag; }
    void setTag(int tag) { mTag = tag; }

    // --- transform (Node_transform.cpp) ---
    virtual void setPosition(const Vec2& position) { setPosition(position.x, position.y); }
    virtual void setPosition(float x, float y);
    virtual Vec2 getPosition() const { return mPosition; }
    void setPositionX(float x) { setPosition(x, getPosition().y); }
    void setPositionY(float y) { setPosition(getPosition().x, y); }
    float getPositionX() const { return getPosition().x; }
    float getPositionY() const { return getPosition().y; }
    virtual void setScale(float scale) { setScale(scale, scale); }
    virtual void setScale(float scaleX, float scaleY);
    virtual void setScaleX(float scaleX) { setScale(scaleX, getScaleY()); }
    virtual void setScaleY(float scaleY) { setScale(getScaleX(), scaleY); }
    virtual float getScale() const { return getScaleX(); }
    virtual float getScaleX() const { return mScaleX; }
    virtual float getScaleY() const { return mScaleY; }
    virtual void setRotation(float degrees);
    virtual float getRotation() const { return mRotation; }
    void setRotationQuat(const Quaternion& rotation); // replaces the rotation in degrees until setRotation() is called
    Quaternion getRotationQuat() const;
    virtual void setAnchorPoint(const Vec2& anchor);
    const Vec2& getAnchorPoint() const { return mAnchorPoint; }
    virtual void setContentSize(const Size& size);
    virtual const Size& getContentSize() const { return mContentSize; }
    Rect getBoundingBox() const; // in the parent's space
    const Mat4& getNodeToParentTransform() const;
    Mat4 getNodeToWorldTransform() const; // the product up to the root, computed at the call
    Vec2 convertToNodeSpace(const Vec2& world) const;
    Vec2 convertToWorldSpace(const Vec2& local) const;

    // --- appearance ---
    virtual void setVisible(bool visible) { mVisible = visible; }
    virtual bool isVisible() const { return mVisible; }
    virtual void setOpacity(uint8_t opacity);
    virtual uint8_t getOpacity() const { return mOpacity; }
    uint8_t getDisplayedOpacity() const { return mDisplayedOpacity; }
    void setCascadeOpacityEnabled(bool enabled); // children then show their own opacity × the one shown here
    bool isCascadeOpacityEnabled() const { return mCascadeOpacity; }
    virtual void setColor(const Color3B& color);
    virtual const Color3B& getColor() const { return mColor; }

    // --- life (Node_life.cpp) ---
    // Both may be called again on a node that is already in that state. The call is always passed on to all children;
    // the rest happens only when the state changes.
    virtual void onEnter();
    virtual void onExit();
    virtual void cleanup(); // stops actions, scheduled updates, listeners; takes physics bodies out of the world
    const std::function<void()>& getOnExitTransitionDidStartCallback() const { return mOnExitTransitionDidStart; }
    void setOnExitTransitionDidStartCallback(std::function<void()> callback) {
        mOnExitTransitionDidStart = std::move(callback);
    }
    virtual void onExitTransitionDidStart(); // called when the node begins to exit, before its children do
    virtual void pause();
    virtual void resume();
    bool isRunning() const { return mRunning; }
    void setRunning(bool running) { mRunning = running; }
    virtual void update(float dt);
    void scheduleUpdate() { scheduleUpdateWithPriority(0); }
    void scheduleUpdateWithPriority(int priority);
    void unscheduleUpdate();
    void setUpdateHandler(std::function<void(float)> handler); // for a script's function; called by update()
    bool hasUpdateHandler() const { return mUpdateHandler != nullptr; }
    FiniteTimeAction* runAction(FiniteTimeAction* action);
    void stopAllActions();
    EventDispatcher* getEventDispatcher() const;

    void addComponent(Component* component);
    void removeComponent(Component* component);
    void removeComponent(const std::string& name) { removeComponent(getComponent(name)); }
    Component* getComponent(const std::string& name) const;

    // The body learns of its node through setNode (null when the node lets go), nodeMoved at every change of the
    // transform, and leaveWorld at the node's clean-up.
    void setPhysicsBody(PhysicsBody* body);
    PhysicsBody* getPhysicsBody() const { return mPhysicsBody; }

    // --- drawing ---
    virtual void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags);
    void visit(); // with the director's renderer and the identity
    virtual void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) {}
    void setCameraMask(unsigned short mask, bool applyToChildren = true);
    unsigned short getCameraMask() const { return mCameraMask; }
    bool isSeenByCurrentCamera() const { // always true while no camera is being visited
        return sVisitingCamera == 0 || (mCameraMask & sVisitingCamera) != 0;
    }

    // The script object of this node. The script bindings make and own it.
    ScriptProxy* getScriptProxy() const { return mScriptProxy; }
    void setScriptProxy(ScriptProxy* proxy) { mScriptProxy = proxy; }

protected:
    Node();
    virtual bool init() { return true; }

    // A layer's anchor is only the pivot of rotation and scale; it moves nothing.
    void setIgnoreAnchorPointForPosition(bool ignore);
    // Own opacity × the parent's, when the parent cascades. Called at every change.
    virtual void updateDisplayedOpacity();

    // Called after every change of position, scale, rotation, anchor or size, and after a child was added, removed or
    // got another z. A sprite batch overrides it, because it keeps its sprites on the graphics card.
    virtual void transformChanged();

    // For a node that needs more than position, scale and rotation: it changes the matrix made of these. Called when
    // the matrix is needed after a change.
    virtual void completeTransform(Mat4& transform) const {}
    virtual void childrenChanged() {}
    virtual void childAdded(Node* child) { childrenChanged(); }
    virtual void childRemoved(Node* child) { childrenChanged(); }

    // The flag of the camera for which the scene is being visited, set by Camera::visitScene; 0 when there is none.
    static unsigned short sVisitingCamera;

private:
    void attach(Node* child, int localZOrder);
    void detach(Node* child, bool cleanup);

    template<class Function>
    void forEachChild(Function function);

    // Fields that every frame touches stand first.
    mutable bool mTransformDirty = false;
    bool mVisible = true;
    bool mCascadeOpacity = false;
    bool mRunning = false;
    Node* mParent = nullptr;
    Vec2 mPosition;
    float mScaleX = 1;
    float mScaleY = 1;
    float mRotation = 0;
    RefPtr<PhysicsBody> mPhysicsBody;
    alignas(RefPtr<Node>) std::byte mOnlyChild[sizeof(RefPtr<Node>)];

protected:
    Children mChildren{RoomForOne<RefPtr<Node>>(mOnlyChild)}; // sorted at the next visit after a change
    bool mChildrenUnsorted = false;

private:
    bool mIgnoreAnchor = false;
    bool mUseQuaternion = false;
    uint8_t mOpacity = 255;
    uint8_t mDisplayedOpacity = 255;
    Color3B mColor = Color3B::WHITE;
    unsigned short mCameraMask = 1;
    mutable Mat4 mTransform;
    Quaternion mRotationQuat;
    Vec2 mAnchorPoint;
    Size mContentSize;
    int mLocalZOrder = 0;
    unsigned int mArrival = 0; // orders siblings of equal z
    float mGlobalZOrder = 0;
    int mTag = -1;
    std::string mName;
    LineVector<RefPtr<Component>> mComponents;
    ScriptProxy* mScriptProxy = nullptr;
    std::function<void()> mOnExitTransitionDidStart;
    // Shared, because the function may replace itself while it runs.
    std::shared_ptr<const std::function<void(float)>> mUpdateHandler;
};

} // namespace cocos2d
