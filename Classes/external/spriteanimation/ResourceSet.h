#pragma once

#include "base/Color.h"
#include "base/Mat4.h"
#include "base/Rect.h"
#include "external/spriteanimation/SsEffectModel.h"
#include "render/Texture2D.h"

#include <array>
#include <map>
#include <string>
#include <vector>

// What a sprite-animation file holds, as plain data. The reader has checked all of it: every index leads to what it
// names, parents come before their children, and every frame has each part once. Nobody asks again.
//
// A character is a pack of parts that hang on each other like limbs; its animations move them frame by frame. Lengths
// are texels, y goes upward, angles are counter-clockwise.
namespace ss {

struct CellEntry {                         // a piece of a picture
    cocos2d::Texture2D* texture = nullptr; // null: the picture is lost, and nothing is drawn
    cocos2d::Size size;
    cocos2d::Vec2 pivot;            // a share of the size, from the middle
    float left, top, right, bottom; // shares of the whole picture, top row 0
};

struct PartRecord {
    enum Type : int { instance = 3, mesh = 6, mask = 9 }; // others are plain
    int type = 0;
    int parent = 0;    // of part 0: itself
    int blendType = 0; // 0 mix, 1 multiply, 2 add, 3 subtract, 4 alpha multiply, 5 screen, 6 exclusion, 7 invert
    bool maskInfluence = false; // cut by the masks; of a mask: adds to the others instead of replacing them
    std::string instanceKey;    // of the animation that it shows; empty: none
    std::string effectName;     // the same
};

// When and how a part shows its inner animation. Times are frames of the outer one.
struct InstanceValues {
    enum Flag : int { infinite = 1, reverse = 2, pingPong = 4, independent = 8 };
    int keyFrame, startFrame, endFrame, loopCount;
    float speed;
    int flags;
    bool operator==(const InstanceValues&) const = default;
};

struct EffectValues {
    enum Flag : int { independent = 1 };
    int keyFrame, startTime;
    float speed;
    int flags;
    bool operator==(const EffectValues&) const = default;
};

struct Corner {
    cocos2d::Vec2 position; // from the part's pivot
    cocos2d::Vec2 texture;
    cocos2d::Color4B color = cocos2d::Color4B::WHITE;
    bool operator==(const Corner&) const = default;
};

// What of a part seldom changes, so that many frames share it.
struct PartLook {
    enum ColorBlend : int { none = -1, mix, multiply, add, subtract };

    const CellEntry* cell = nullptr; // null: none
    std::array<Corner, 4> corners;   // upper left, upper right, lower left, lower right
    bool hasMiddle = false;          // drawn as four triangles round the middle, for colours or a shape of its own
    int colorBlend = none;
    bool isWholeColor = false;      // one colour for the whole part
    float colorRate = 1;            // of that
    float maskThreshold = 0;        // texels with no more alpha than this don't mask
    cocos2d::Vec2 localScale{1, 1}; // not handed down
    InstanceValues instance{};
    EffectValues effect{};
    cocos2d::Vec2 effectScale; // the part's own, for its particles
    float effectRotation = 0;
    std::vector<std::array<float, 3>> points; // of a mesh; empty: it is not drawn in this frame
    bool operator==(const PartLook&) const = default;
};

struct PartFrameState {      // one part in one frame
    cocos2d::Mat4 transform; // into the parent's space
    unsigned int look = 0;
    uint16_t part = 0;
    uint8_t opacity = 255;
    uint8_t localOpacity = 255; // takes the place of the other one
    bool hasLocalOpacity = false;
    bool visible = false;
};

struct Mesh {
    bool isBound = false; // its points are in the root's space already
    std::vector<cocos2d::Vec2> texture;
    std::vector<uint16_t> triangles; // three points each
};

struct AnimationEntry {
    const std::vector<PartRecord>* parts = nullptr;
    std::string name; // without that of the pack
    int startFrame = 0;
    int endFrame = 0;   // the last one played
    int frameCount = 0; // 0: nothing is ever shown
    int framesPerSecond = 0;
    std::vector<PartFrameState> states; // all parts of frame 0 in drawing order, then those of frame 1 ...
    std::vector<PartLook> looks;
    std::vector<Mesh> meshes; // one for each part, or none at all

    const PartFrameState* getFrame(int frame) const { return &states[frame * parts->size()]; }
};

class ResourceSet : public cocos2d::Ref {
public:
    const AnimationEntry* findAnimation(const std::string& key) const { // null: there is none
        const auto found = animations.find(key);
        return found == animations.end() ? nullptr : &found->second;
    }
    const SsEffectModel* findEffect(const std::string& name) const {
        const auto found = effects.find(name);
        return found == effects.end() ? nullptr : &found->second;
    }

    std::vector<cocos2d::RefPtr<cocos2d::Texture2D>> textures; // null for lost ones
    std::vector<CellEntry> cells;
    std::vector<std::vector<PartRecord>> packs;
    std::map<std::string, AnimationEntry> animations; // by "pack/animation"
    std::map<std::string, SsEffectModel> effects;
};

} // namespace ss
