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

// The content of a sprite-animation file as plain data. The reader has checked all of it, so that no other code needs
// to: every index is valid, parents come before their children, and every frame has each part once.
//
// A character is a pack of parts that are joined like limbs. Its animations move the parts frame by frame. Lengths are
// texels, y goes upward, angles are counter-clockwise.
namespace ss {

struct CellEntry {                         // a piece of a picture
    cocos2d::Texture2D* texture = nullptr; // null: the picture is missing, and nothing is drawn
    cocos2d::Size size;
    cocos2d::Vec2 pivot;            // a share of the size, from the middle
    float left, top, right, bottom; // shares of the whole picture, top row 0
};

struct PartRecord {
    enum Type : int { instance = 3, mesh = 6, mask = 9 }; // all other numbers are plain parts
    int type = 0;
    int parent = 0;    // 0 for part 0 itself
    int blendType = 0; // 0 mix, 1 multiply, 2 add, 3 subtract, 4 alpha multiply, 5 screen, 6 exclusion, 7 invert
    bool maskInfluence = false; // masks cut the part; for a mask: it adds to the other masks instead of replacing them
    std::string instanceKey;    // key of the animation that the part shows; empty for none
    std::string effectName;     // name of the effect that the part shows; empty for none
};

// When and how a part shows its inner animation. Times are frames of the outer animation.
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
    cocos2d::Vec2 position; // relative to the part's pivot
    cocos2d::Vec2 texture;
    cocos2d::Color4B color = cocos2d::Color4B::WHITE;
    bool operator==(const Corner&) const = default;
};

// The rarely changing values of a part, which many frames share.
struct PartLook {
    enum ColorBlend : int { none = -1, mix, multiply, add, subtract };

    const CellEntry* cell = nullptr; // null when the part shows no cell
    std::array<Corner, 4> corners;   // upper left, upper right, lower left, lower right
    bool hasMiddle = false;          // drawn as four triangles round the middle, for colours or a shape of its own
    int colorBlend = none;
    bool isWholeColor = false;      // one colour for the whole part
    float colorRate = 1;            // share of that colour
    float maskThreshold = 0;        // texels with no more alpha than this don't mask
    cocos2d::Vec2 localScale{1, 1}; // doesn't apply to the part's children
    InstanceValues instance{};
    EffectValues effect{};
    cocos2d::Vec2 effectScale; // scale of the part itself, for its particles
    float effectRotation = 0;
    std::vector<std::array<float, 3>> points; // of a mesh; a mesh without points isn't drawn in this frame
    bool operator==(const PartLook&) const = default;
};

struct PartFrameState {      // one part in one frame
    cocos2d::Mat4 transform; // into the parent's space
    unsigned int look = 0;
    uint16_t part = 0;
    uint8_t opacity = 255;
    uint8_t localOpacity = 255; // replaces the other opacity
    bool hasLocalOpacity = false;
    bool visible = false;
};

struct Mesh {
    bool isBound = false; // the mesh's points are already in the root's space
    std::vector<cocos2d::Vec2> texture;
    std::vector<uint16_t> triangles; // three points each
};

struct AnimationEntry {
    const std::vector<PartRecord>* parts = nullptr;
    std::string name; // without the pack's name
    int startFrame = 0;
    int endFrame = 0;   // the last frame that is played
    int frameCount = 0; // 0 for an animation that shows nothing
    int framesPerSecond = 0;
    std::vector<PartFrameState> states; // all parts of frame 0 in drawing order, then those of frame 1 ...
    std::vector<PartLook> looks;
    std::vector<Mesh> meshes; // one for each part, or none at all

    const PartFrameState* getFrame(int frame) const { return &states[frame * parts->size()]; }
};

class ResourceSet : public cocos2d::Ref {
public:
    const AnimationEntry* findAnimation(const std::string& key) const { // null when there is none
        const auto found = animations.find(key);
        return found == animations.end() ? nullptr : &found->second;
    }
    const SsEffectModel* findEffect(const std::string& name) const {
        const auto found = effects.find(name);
        return found == effects.end() ? nullptr : &found->second;
    }

    std::vector<cocos2d::RefPtr<cocos2d::Texture2D>> textures; // null for missing pictures
    std::vector<CellEntry> cells;
    std::vector<std::vector<PartRecord>> packs;
    std::map<std::string, AnimationEntry> animations; // by "pack/animation"
    std::map<std::string, SsEffectModel> effects;
};

} // namespace ss
