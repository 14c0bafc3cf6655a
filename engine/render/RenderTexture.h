#pragma once

#include "graph/Node.h"
#include "render/Texture2D.h"

namespace cocos2d {

class Image;
class Sprite;

// A picture that is drawn into: begin(), visits, end(). The drawing happens at the next render(); whatever is queued
// after end() may show the texture. Its lower left corner is (0, 0), whatever camera is being visited.
//
// Until something is drawn into it, it takes no memory of the graphics card, and is clear.
//
// As a node it shows the picture by a sprite at (0, 0), which is its child.
class RenderTexture : public Node {
public:
    // Null for a size below 1 or above what the graphics card can do.
    static RenderTexture* create(int width, int height,
                                 Texture2D::PixelFormat format = Texture2D::PixelFormat::RGBA8888);
    ~RenderTexture() override;

    void begin(); // the picture stays and is drawn over
    void beginWithClear(float r, float g, float b, float a);
    void end();

    Sprite* getSprite() const { return mSprite; }
    void setSprite(Sprite* sprite); // takes the place of the other one and its texture
    Texture2D* getTexture() const { return mTexture; }

    // Whoever draws the picture anew in every frame may say so before begin(). Then it need not be kept, and goes
    // straight to the window when that looks the same.
    void setKept(bool kept) { mKept = kept; }

    // A new picture that the caller owns, upright when flipped. Only after render() or inside a custom command; null
    // without a graphics context.
    Image* newImage(bool flip = true);

protected:
    RenderTexture() = default;
    bool initWithWidthAndHeight(int width, int height);

private:
    friend class Renderer;
    unsigned int getFramebuffer(); // made when it is first wanted
    RefPtr<Texture2D> mTexture;
    RefPtr<Sprite> mSprite;
    RefPtr<Ref> mDepthStencil; // shared by all targets of this size: only one is drawn into at a time
    unsigned int mFramebuffer = 0;
    bool mBegun = false;
    bool mKept = true;
};

} // namespace cocos2d
