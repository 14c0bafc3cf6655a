#pragma once

#include "base/Color.h"
#include "base/Rect.h"
#include "Lib/effects/ShaderValue.h"
#include "Lib/values/Property.h"

namespace cocos2d {
class GLProgram;
class GLProgramState;
class Texture2D;
} // namespace cocos2d

namespace norv {

// One effect on a finished picture: a program and how strong it works. Without strength every kind gives the picture
// back unchanged. Effects can be set before anything is drawn: their programs are made when they are first needed.
class Shader : public cocos2d::Ref {
public:
    enum ShaderKind : int { // what each one does: ShaderPrograms.cpp
        CrtMonitor = 0,
        Blur = 1,
        Noisy = 2,
        Mosaic = 3,
        ColorGray = 4,
        ColorSepia = 5,
        ColorNega = 6,
        ColorDark = 8,
        ColorDarkLayer = 9,
        ColorChromaticAberration = 10,
        ColorRgba = 12,
        ParticleAfterimage = 13,
        ColorShilhouetteimage = 14,
        ColorMultiplyShilhouetteimage = 15,
        Image = 18,
        Transparency = 20,
    };
    static constexpr int kindCount = 21; // those without a name change nothing

    static Shader* create(ShaderKind kind); // null for a kind that doesn't exist
    // For particles, which are no finished pictures: at full strength, to be given a colour and "Alpha".
    static cocos2d::GLProgramState* createShaderParticleAfterimage();
    static void purgePrograms(); // at the end of the game

    ShaderKind getKind() const { return mKind; }
    ShaderValue* getValue() const { return mValue; }
    void update(float dt);
    float getStrength() const { return mValue->getIgnored() ? 0 : mValue->getValue(); }
    bool isRecolouring() const; // each pixel by itself, wherever it lies
    void updateIntensity();     // after a change of the value's ignored flag

    // What kinds 12 to 15 fill with; the alpha is how much.
    void setShaderRgbaColor(cocos2d::Color4B color);
    cocos2d::Color4B getShaderRgbaColor() const { return mRgbaColor; }
    void setShaderAlpha(float alpha); // 0 to 1, of kind 13

    // What kind 18 lays over the picture.
    struct LaidImage {
        int id = -1;
        int placement = 0; // 1 stretched, 2 repeated from the upper left corner, 3 round the owner, else in the middle
        cocos2d::Vec2 ownerCentre; // in engine coordinates
    };
    void setImage(const LaidImage& image, cocos2d::Texture2D* texture, cocos2d::Size pictureSize);
    const LaidImage& getImage() const { return mImage; }

    // For a finished picture in a render target, or for one straight from its file.
    cocos2d::GLProgramState* getGLProgramState(bool fromTarget = true);

    NORV_PROPERTY(bool, Removing, false) // its chain drops it as soon as it has no strength

private:
    Shader() = default;
    static cocos2d::GLProgram* getProgram(ShaderKind kind);

    ShaderKind mKind = CrtMonitor;
    cocos2d::RefPtr<ShaderValue> mValue;
    cocos2d::RefPtr<cocos2d::GLProgramState> mProgramState;
    cocos2d::Color4B mRgbaColor{0, 0, 0, 0};
    float mAlpha = 1;
    LaidImage mImage;
    bool mFromTarget = true;
    float mTime = 0; // seconds, begins anew every two
};

// The sources, one for each kind (ShaderPrograms.cpp).
cocos2d::GLProgram* createShaderProgram(int kind);

} // namespace norv
