#pragma once

#include "render/Renderer.h"

#include <algorithm>
#include <cstdint>
#include <vector>

namespace cocos2d {

// What the renderer will draw, in order. Before the drawing, rewrite() changes the queue so that it takes fewer and
// cheaper calls for the same picture.
struct RenderQueue {
    static constexpr Rect everywhere{-1e30f, -1e30f, 2e30f, 2e30f};

    enum class Kind : uint8_t { Triangles, Batch, Custom, BeginTarget, EndTarget, Clip };

    // One step of the drawing. `first` and `count` count indices for triangles; for other kinds, they are places in the
    // list of the kind.
    struct Entry {
        Kind kind;
        float globalZ;
        uint32_t first;
        uint32_t count = 0;
        uint32_t number = 0;      // order in which entries were queued
        unsigned int texture = 0; // 0 for plain colour
        BlendFunc blend = BlendFunc::ALPHA_NON_PREMULTIPLIED;
        GLProgramState* programState = nullptr;
        bool multiplied = false; // whether the texture's colours are, and the default program draws them
        Rect bounds = everywhere;

        Entry(Kind kind, float globalZ, uint32_t first) : kind(kind), globalZ(globalZ), first(first) {}
        Entry(Kind kind, float globalZ, size_t first, const Material& material);

        bool mayJoin(const Entry& other) const {
            return kind == other.kind && globalZ == other.globalZ && texture == other.texture && blend == other.blend &&
                   programState == other.programState;
        }
        bool isBorder() const { return kind > Kind::Custom; } // entries are never sorted across a border
    };

    struct TargetStart {
        RenderTexture* target;
        unsigned int texture;
        Size size;
        bool clears;
        bool isKept;
        Color4F color;
        bool isWindow = false; // the picture is drawn directly into the window
    };

    // A list that grows but never shrinks or clears: each frame writes over the last one's items.
    template<class T>
    struct Store {
        std::vector<T> items;
        size_t used = 0;

        T* take(size_t count) {
            if (used + count > items.size()) items.resize(std::max(items.size() * 2, used + count));
            used += count;
            return items.data() + used - count;
        }
    };

    Store<Vertex> vertices;
    Store<uint32_t> indices;
    std::vector<Entry> entries;
    std::vector<TargetStart> targetStarts;

    Entry& add(Entry entry) {
        entry.number = static_cast<uint32_t>(entries.size());
        if (entry.globalZ != 0) mNeedsSorting = true;
        return entries.emplace_back(entry);
    }
    void add(Kind kind, float globalZ, size_t place) { add({kind, globalZ, static_cast<uint32_t>(place)}); }

    void rewrite(const Size& window, const Size& windowPixels); // the window in units and in pixels
    void empty();

private:
    void sortBetweenBorders();
    void skipTarget(const Size& window, const Size& windowPixels);
    void joinTriangles();
    size_t findHead(size_t place, size_t earliest) const;
    void takeBackgrounds();
    Color4F takeBackground(Entry& entry, const TargetStart& start) const;
    bool findCorners(const Entry& entry, const Vertex* (&corners)[4]) const;
    bool isCopy(const Entry& entry, const TargetStart& start) const;

    bool mNeedsSorting = false;
    Store<uint32_t> mJoinedIndices;
    std::vector<size_t> mHeads; // for each entry, the first of the entries that are drawn together with it
};

} // namespace cocos2d
