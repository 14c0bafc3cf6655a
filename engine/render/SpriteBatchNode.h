#pragma once

#include "graph/Node.h"
#include "render/Renderer.h"

#include <string>
#include <vector>

namespace cocos2d {

class Sprite;
class Texture2D;

// Many sprites of one texture that seldom change, such as the tiles of a map. Their corners stay on the graphics card,
// so an unchanged frame costs a few draw calls, however many sprites there are.
//
// The children are sprites, which may have child sprites. They are not visited: their draw(), programs and blend
// functions have no effect. The batch's opacity applies to all of them.
class SpriteBatchNode : public Node {
public:
    // Null (false) when the picture can't be loaded.
    static SpriteBatchNode* create(const std::string& path, int capacity = 29);
    static SpriteBatchNode* createWithTexture(Texture2D* texture, int capacity = 29);
    bool initWithFile(const std::string& path, int capacity);
    bool initWithTexture(Texture2D* texture, int capacity);
    ~SpriteBatchNode() override;

    void setTexture(Texture2D* texture); // every sprite shows it at once
    Texture2D* getTexture() const { return mTexture; }
    void setBlendFunc(const BlendFunc& blend) { mBlend = blend; }
    const BlendFunc& getBlendFunc() const { return mBlend; }

    // Children with physics bodies. The physics world finds them in this list without searching all children.
    void addPhysicsChild(Node* node) { mPhysicsChildren.emplace_back(node); }
    const std::vector<RefPtr<Node>>& getPhysicsChildren() const { return mPhysicsChildren; }
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, uint32_t parentFlags) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

    int getUploadedQuads() const { return mUploadedQuads; } // by the last draw

protected:
    SpriteBatchNode() = default;
    void childrenChanged() override;

private:
    friend class Sprite;
    void markSprite(const Sprite* sprite); // marks the sprite and the sprites below it as changed
    void makeOrder();
    void collect(Node* parent);
    void dissolve(); // makes the drawing order anew before the next draw
    void writeQuad(int place);
    void upload();
    Rect getBounds(int firstQuad, int endQuad) const;

    RefPtr<Texture2D> mTexture;
    BlendFunc mBlend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    std::vector<RefPtr<Node>> mPhysicsChildren;

    std::vector<Sprite*> mSprites; // in drawing order
    std::vector<Vertex> mVertices; // four for each sprite, in the batch's space
    std::vector<Rect> mRuns;       // the area that each run of neighbouring quads covers
    std::vector<Renderer::QuadRange> mVisibleRanges;
    std::vector<bool> mMarked; // quads that must be written again
    int mFirstMarked = 0;
    int mLastMarked = -1;
    bool mHasOrder = false;
    unsigned int mBuffer = 0;
    int mUploadedQuads = 0;
};

} // namespace cocos2d
