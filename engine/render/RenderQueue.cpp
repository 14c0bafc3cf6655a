#include "render/RenderQueue.h"

#include "render/Texture2D.h"

#include <algorithm>
#include <cmath>

namespace cocos2d {

namespace {

// Whether a quad covers the whole target with its sides parallel to the target's. The corners stand as addQuad() queues
// them.
bool covers(const Vertex* const (&corners)[4], const Size& size) {
    const Vertex &a = *corners[0], &b = *corners[1], &c = *corners[2], &d = *corners[3];
    return a.x == b.x && c.x == d.x && a.y == c.y && b.y == d.y && std::min(a.x, c.x) <= 0 && std::min(a.y, b.y) <= 0 &&
           std::max(a.x, c.x) >= size.width && std::max(a.y, b.y) >= size.height;
}

} // namespace

RenderQueue::Entry::Entry(Kind kind, float globalZ, size_t first, const Material& material)
    : Entry(kind, globalZ, static_cast<uint32_t>(first)) {
    texture = material.texture ? material.texture->getName() : 0;
    blend = material.blend;
    programState = material.programState;
    multiplied = material.texture && material.texture->isTarget() && !programState;
}

void RenderQueue::empty() {
    vertices.used = 0;
    indices.used = 0;
    entries.clear();
    targetStarts.clear();
    mNeedsSorting = false;
}

void RenderQueue::rewrite(const Size& window, const Size& windowPixels) {
    if (mNeedsSorting) sortBetweenBorders();
    skipTarget(window, windowPixels);
    joinTriangles();
    takeBackgrounds();
}

void RenderQueue::sortBetweenBorders() {
    const auto isBorder = [](const Entry& entry) { return entry.isBorder(); };
    for (auto first = entries.begin(); first != entries.end();) {
        const auto last = std::find_if(first, entries.end(), isBorder);
        std::sort(first, last, [](const Entry& a, const Entry& b) {
            return a.globalZ != b.globalZ ? a.globalZ < b.globalZ : a.number < b.number;
        });
        first = last == entries.end() ? last : last + 1;
    }
}

// Sprites with different textures often alternate without touching each other. An entry then joins the last one with
// the same material, if that was queued shortly before and nothing between them is covered. The picture stays the same,
// and many sprites take few draw calls.
void RenderQueue::joinTriangles() {
    constexpr size_t reach = 32; // entries; looking further costs more than it saves
    mHeads.clear();
    bool anyJoins = false;
    for (size_t place = 0; place < entries.size(); ++place) {
        mHeads.push_back(findHead(place, place > reach ? place - reach : 0));
        anyJoins = anyJoins || mHeads[place] != place;
    }
    if (!anyJoins) return;
    mJoinedIndices.used = 0;
    auto kept = entries.begin();
    for (size_t place = 0; place < entries.size(); ++place) {
        if (mHeads[place] != place) continue;
        Entry entry = entries[place];
        if (entry.kind == Kind::Triangles) {
            entry.first = static_cast<uint32_t>(mJoinedIndices.used);
            const size_t end = std::min(entries.size(), place + reach + 1);
            for (size_t member = place; member < end; ++member) {
                if (mHeads[member] != place) continue;
                const uint32_t* own = indices.items.data() + entries[member].first;
                std::copy_n(own, entries[member].count, mJoinedIndices.take(entries[member].count));
            }
            entry.count = static_cast<uint32_t>(mJoinedIndices.used) - entry.first;
        }
        *kept++ = entry; // later entries are still to be read
    }
    entries.erase(kept, entries.end());
    std::swap(indices, mJoinedIndices);
}

// Finds the entry with which the entry at this place can be drawn, not before `earliest`. Gives the place itself when
// there is none.
size_t RenderQueue::findHead(size_t place, size_t earliest) const {
    const Entry& entry = entries[place];
    if (entry.kind != Kind::Triangles) return place;
    for (size_t other = place; other-- > earliest;) {
        const Entry& before = entries[other];
        if (before.kind != Kind::Triangles || before.globalZ != entry.globalZ) break;
        if (mHeads[other] == other && before.mayJoin(entry)) return other;
        if (before.bounds.intersectsRect(entry.bounds)) earliest = std::max(earliest, mHeads[other]);
    }
    return place;
}

// False when the entry doesn't begin with a quad.
bool RenderQueue::findCorners(const Entry& entry, const Vertex* (&corners)[4]) const {
    if (entry.kind != Kind::Triangles || entry.count < 6) return false;
    const uint32_t* index = indices.items.data() + entry.first;
    if (index[3] != index[2] || index[4] != index[1]) return false;
    const uint32_t places[] = {index[0], index[1], index[2], index[5]};
    for (int i = 0; i < 4; ++i) corners[i] = &vertices.items[places[i]];
    return true;
}

// Whether the quad shows the target's picture on the target's own place, pixel by pixel.
bool RenderQueue::isCopy(const Entry& entry, const TargetStart& start) const {
    const Vertex* corners[4];
    if (!entry.multiplied || entry.count != 6 || entry.blend != BlendFunc::ALPHA_NON_PREMULTIPLIED ||
        !findCorners(entry, corners)) {
        return false;
    }
    return std::all_of(std::begin(corners), std::end(corners), [&](const Vertex* corner) {
        return corner->color == Color4B::WHITE && std::abs(corner->x - corner->u * start.size.width) < 0.01f &&
               std::abs(corner->y - corner->v * start.size.height) < 0.01f;
    });
}

// Avoids a copy: a target that isn't kept, and whose picture fills the black window before anything else, is drawn
// directly into the window. When the window enlarges the picture, the copy remains, but without blending.
void RenderQueue::skipTarget(const Size& window, const Size& windowPixels) {
    const auto found = std::find_if(targetStarts.begin(), targetStarts.end(),
                                    [](const TargetStart& start) { return !start.isKept && start.clears; });
    if (found == targetStarts.end()) return;
    const auto isShownBy = [&](const Entry& entry) { return entry.texture == found->texture; };
    const auto isSame = [&](const TargetStart& start) { return start.texture == found->texture; };
    if (std::count_if(entries.begin(), entries.end(), isShownBy) != 1 ||
        std::count_if(targetStarts.begin(), targetStarts.end(), isSame) != 1) {
        return;
    }
    int depth = 0;
    bool isDrawn = false;
    const auto first = std::find_if(entries.begin(), entries.end(), [&](const Entry& entry) {
        if (entry.kind == Kind::EndTarget) return --depth < 0;
        if (entry.kind != Kind::BeginTarget) return depth == 0;
        if (depth++ == 0 && &targetStarts[entry.first] == &*found) isDrawn = true;
        return false;
    });
    if (first == entries.end() || !isDrawn || !isShownBy(*first) || !isCopy(*first, *found) || window != found->size) {
        return;
    }
    found->isWindow = windowPixels == found->size;
    if (found->isWindow) {
        entries.erase(first);
    } else {
        first->blend = {1, 0}; // ONE, ZERO
    }
}

void RenderQueue::takeBackgrounds() {
    for (size_t place = 0; place < entries.size(); ++place) {
        if (entries[place].kind != Kind::BeginTarget) continue;
        TargetStart& start = targetStarts[entries[place].first];
        if (start.clears) start.color = takeBackground(entries[place + 1], start); // at least the target's end follows
    }
}

// An opaque rectangle over the whole target at the beginning is replaced by clearing the target with its colour.
Color4F RenderQueue::takeBackground(Entry& entry, const TargetStart& start) const {
    const Vertex* corners[4];
    if (entry.texture || entry.programState || entry.blend != BlendFunc::ALPHA_NON_PREMULTIPLIED ||
        !findCorners(entry, corners) || !covers(corners, start.size)) {
        return start.color;
    }
    const Color4B color = corners[0]->color;
    for (const Vertex* corner : corners) {
        if (corner->color != color || color.a != 255) return start.color;
    }
    entry.first += 6;
    entry.count -= 6;
    return Color4F(color);
}

} // namespace cocos2d
