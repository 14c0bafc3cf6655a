#pragma once

#include "graph/Node.h"
#include "render/Texture2D.h"

namespace cocos2d {

class Image;
class Sprite;

// A picture that is drawn into: begin(), visits, end(). The drawing happens at the next render(). Nodes that are
// visited after end() may show the texture. Its lower left corner is (0, 0), whatever camera is being visited.
//
// Until something is drawn into the picture, it takes no memory of the graphics card and is transparent.
//
// The node shows the picture by a sprite at (0, 0), which is its child.
class RenderTexture : public Node {
public:
    // Null for a size below 1 or above what the graphics card can do.
    static RenderTexture* create(int width, int height,
                                 Texture2D::PixelFormat format = Texture2D::PixelFormat::RGBA8888);
    ~RenderTexture() override;

    void begin(); // the old picture stays and is drawn over
    void beginWithClear(float r, float g, float b, float a);
    void end();

    Sprite* getSprite() const { return mSprite; }
    void setSprite(Sprite* sprite); // replaces the old sprite and its texture
    Texture2D* getTexture() const { return mTexture; }

    // For a caller that draws the whole picture anew in every frame: called with false before begin(), the picture
    // isn't kept after its frame. It is then drawn directly into the window where that looks the same.
    void setKept(bool kept) { mKept = kept; }

    // A new picture that the caller owns, upright when flipped. Call it only after render() or inside a custom command.
    // Null without a graphics context.
    Image* newImage(bool flip = true);

protected:
    RenderTexture() = default;
    bool initWithWidthAndHeight(int width, int height);

private:
    friend class Renderer;
    unsigned int getFramebuffer(); // makes the framebuffer at the first call
    RefPtr<Texture2D> mTexture;
    RefPtr<Sprite> mSprite;
    RefPtr<Ref> mDepthStencil; // shared by all targets of this size, because only one is drawn into at a time
    unsigned int mFramebuffer = 0;
    bool mBegun = false;
    bool mKept = true;
};

} // namespace cocos2d
