#pragma once

#include "graph/Node.h"
#include "render/Renderer.h"

#include <string>

namespace cocos2d {

class GLProgram;
class GLProgramState;
class SpriteBatchNode;
class Texture2D;

// A rectangle of a picture, stretched over the content size. Its anchor is the middle.
class Sprite : public Node {
public:
    // Null (false) when the picture can't be loaded. Without a texture nothing is drawn.
    static Sprite* create();
    static Sprite* create(const std::string& path);
    static Sprite* create(const std::string& path, const Rect& rect);
    static Sprite* createWithTexture(Texture2D* texture);
    static Sprite* createWithTexture(Texture2D* texture, const Rect& rect);
    bool init() override;
    bool initWithFile(const std::string& path);
    bool initWithFile(const std::string& path, const Rect& rect);
    bool initWithTexture(Texture2D* texture);
    bool initWithTexture(Texture2D* texture, const Rect& rect);
    ~Sprite() override;

    void setTexture(Texture2D* texture); // the first texture is shown whole, later ones keep the rectangle
    Texture2D* getTexture() const;       // in a batch, the batch's texture

    // In texels, y down from the picture's top. The content size becomes the rectangle's.
    void setTextureRect(const Rect& rect);
    const Rect& getTextureRect() const { return mTextureRect; }
    void setFlippedX(bool flipped);
    void setFlippedY(bool flipped);
    bool isFlippedX() const { return mFlippedX; }

    void setBlendFunc(const BlendFunc& blend) { mBlend = blend; }
    const BlendFunc& getBlendFunc() const { return mBlend; }
    void setGLProgramState(GLProgramState* state); // null: the default program
    GLProgramState* getGLProgramState() const { return mProgramState; }
    GLProgram* getGLProgram() const;

    void setVisible(bool visible) override;
    void setColor(const Color3B& color) override;
    void draw(Renderer* renderer, const Mat4& transform, uint32_t flags) override;

protected:
    Sprite();
    void updateDisplayedOpacity() override;
    void transformChanged() override;
    void childrenChanged() override;

    // The four corners as they are drawn: upper left, lower left, upper right, lower right.
    void getCorners(const Mat4& transform, uint8_t opacity, Vertex (&corners)[4]) const;

private:
    friend class SpriteBatchNode;
    void updateTexels();

    RefPtr<Texture2D> mTexture;
    RefPtr<GLProgramState> mProgramState;
    BlendFunc mBlend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
    Rect mTextureRect;
    float mLeft = 0, mTop = 0, mRight = 0, mBottom = 0; // edges of the rectangle in shares of the texture, with flips
    bool mFlippedX = false;
    bool mFlippedY = false;
    SpriteBatchNode* mBatch = nullptr; // null unless the batch has this sprite in its drawing order
    int mPlaceInBatch = 0;
};

} // namespace cocos2d
