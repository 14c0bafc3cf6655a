#pragma once

#include "base/Color.h"
#include "base/Rect.h"
#include "Lib/effects/FilterSource.h"
#include "Lib/effects/ShaderValue.h"
#include "Lib/values/Property.h"

namespace cocos2d {
class GLProgram;
class GLProgramState;
class Texture2D;
} // namespace cocos2d

namespace norv {

// One effect on a finished picture: a program and its strength. Without strength, every kind leaves the picture
// unchanged. Effects can be set before anything is drawn, because their programs are made when they are first needed.
class Shader : public cocos2d::Ref {
public:
    enum ShaderKind : int { // described in ShaderPrograms.cpp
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
    static constexpr int kindCount = 21; // numbers without a name change nothing

    static Shader* create(ShaderKind kind); // null for an unknown kind
    // The effect for particles, which aren't finished pictures. It has full strength; the caller sets a colour and
    // "Alpha".
    static cocos2d::GLProgramState* createShaderParticleAfterimage();
    static void purgePrograms(); // at the end of the game

    ShaderKind getKind() const { return mKind; }
    ShaderValue* getValue() const { return mValue; }
    void update(float dt);
    float getStrength() const { return mValue->getIgnored() ? 0 : mValue->getValue(); }
    bool isRecolouring() const; // whether the effect changes each pixel by itself, wherever the pixel lies
    void updateIntensity();     // to be called after a change of the value's ignored flag

    // The colour with which kinds 12 to 15 fill the picture. Its alpha is the strength of the fill.
    void setShaderRgbaColor(cocos2d::Color4B color);
    cocos2d::Color4B getShaderRgbaColor() const { return mRgbaColor; }
    void setShaderAlpha(float alpha); // for kind 13; 0 to 1

    // The image that kind 18 lays over the picture.
    struct LaidImage {
        int id = -1;
        int placement = 0; // 1 stretched, 2 repeated from the upper left corner, 3 round the owner, else in the middle
        cocos2d::Vec2 ownerCentre; // in engine coordinates
    };
    void setImage(const LaidImage& image, cocos2d::Texture2D* texture, cocos2d::Size pictureSize);
    const LaidImage& getImage() const { return mImage; }

    // For the picture of a render target, or else for a picture straight from its file.
    cocos2d::GLProgramState* getGLProgramState(bool fromTarget = true);

    NORV_PROPERTY(bool, Removing, false) // the chain removes the effect as soon as it has no strength
    NORV_PROPERTY(int, Source, ofCommand)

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
    float mTime = 0; // in seconds; begins anew after two
};

// Compiles the program of a kind (ShaderPrograms.cpp).
cocos2d::GLProgram* createShaderProgram(int kind);

} // namespace norv
