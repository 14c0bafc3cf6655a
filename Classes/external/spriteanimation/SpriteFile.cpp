#include "external/spriteanimation/SpriteFile.h"

#include "base/Angles.h"
#include "external/spriteanimation/FileBytes.h"
#include "external/spriteanimation/ResourceManager.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <utility>

using namespace cocos2d;

namespace ss {

namespace {

constexpr int mostParts = 512;

// --- records of the file; offsets count from the file's start ---

struct Header {
    char unread[12];
    int32_t imageFolder, cells, packs, effects;
    int16_t cellCount, packCount, effectCount;
};
constexpr size_t headerSize = 34;

struct FileCell {
    int32_t name, map;
    int16_t unread, x, y;
    uint16_t width, height;
    int16_t unread2;
    float pivotX, pivotY, left, top, right, bottom;
};
static_assert(sizeof(FileCell) == 44);

struct FileCellMap {
    int32_t name, image;
    int16_t index, wrapMode, filterMode, unread;
};
static_assert(sizeof(FileCellMap) == 16);

struct FilePack {
    int32_t name, parts, animations;
    int16_t partCount, animationCount;
};
static_assert(sizeof(FilePack) == 16);

struct FilePart {
    int32_t name;
    int16_t index, parent, type, unread, blendType, unread2;
    int32_t instanceKey, effectName, unread3;
    int16_t maskInfluence, unread4;
};
static_assert(sizeof(FilePart) == 32);

struct FileAnimation {
    int32_t name, defaults, frames, unread[2], meshPoints, meshTriangles;
    int16_t startFrame, endFrame, frameCount, framesPerSecond;
    char unread2[16];
};
static_assert(sizeof(FileAnimation) == 52);

// The values of a part that a frame doesn't change.
struct PartDefaults {
    char unread[12];
    int16_t priority, cell, opacity, localOpacity, maskThreshold, unread2;
    float x, y, z, pivotX, pivotY;
    float rotationX, rotationY, rotationZ; // degrees
    float scaleX, scaleY, localScaleX, localScaleY, width, height;
    float shiftU, shiftV, textureRotation, textureScaleU, textureScaleV, radius;
    InstanceValues instance;
    EffectValues effect;
};
static_assert(sizeof(PartDefaults) == 144);

enum FrameFlag : uint32_t {
    hidden = 0x1,
    flipX = 0x2,
    flipY = 0x4,
    localScale = 0x4000 | 0x8000,
    localOpacity = 0x20000,
    partColor = 0x40000,
    cornerOffsets = 0x80000,
    width = 0x100000,
    height = 0x200000,
    textureChange = 0x400000 | 0x800000 | 0x1000000 | 0x2000000 | 0x4000000,
};

uint8_t toByte(int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); }

Color4B toColor(uint32_t packed) {
    return {int(packed >> 16 & 255), int(packed >> 8 & 255), int(packed & 255), int(packed >> 24)};
}

// --- from records to plain data ---

class Reader {
public:
    Reader(std::span<const uint8_t> bytes) : mFile(bytes.data(), bytes.size()) {}

    RefPtr<ResourceSet> read(const std::string& folder) {
        Header header;
        mFile.copy(0, headerSize, &header);
        readCells(header);
        readPacks(header);
        readEffects(header);
        loadPictures(mFile.getText(header.imageFolder), folder);
        return mSet;
    }

private:
    struct CellMap {
        std::string image;
        int wrapMode, filterMode;
    };

    void readCells(const Header& header) {
        mFile.requireArray(header.cells, header.cellCount, sizeof(FileCell));
        for (int i = 0; i < header.cellCount; ++i) {
            const auto cell = mFile.get<FileCell>(header.cells + i * int64_t(sizeof(FileCell)));
            const auto map = mFile.get<FileCellMap>(cell.map);
            const int known = static_cast<int>(mMaps.size());
            if (map.index < 0 || map.index > known) throw DamagedFile();
            if (map.index == known) mMaps.push_back({mFile.getText(map.image), map.wrapMode, map.filterMode});
            mCellMaps.push_back(map.index);
            mSet->cells.push_back({nullptr,
                                   Size(cell.width, cell.height),
                                   {cell.pivotX, cell.pivotY},
                                   cell.left,
                                   cell.top,
                                   cell.right,
                                   cell.bottom});
        }
    }

    void readPacks(const Header& header) {
        mFile.requireArray(header.packs, header.packCount, sizeof(FilePack));
        mSet->packs.reserve(static_cast<size_t>(header.packCount)); // animations point to the packs
        for (int i = 0; i < header.packCount; ++i) {
            const auto pack = mFile.get<FilePack>(header.packs + i * int64_t(sizeof(FilePack)));
            const std::string name = mFile.getText(pack.name);
            const std::vector<PartRecord>& parts = mSet->packs.emplace_back(readParts(pack));
            mFile.requireArray(pack.animations, pack.animationCount, sizeof(FileAnimation));
            for (int j = 0; j < pack.animationCount; ++j) {
                const auto record = mFile.get<FileAnimation>(pack.animations + j * int64_t(sizeof(FileAnimation)));
                AnimationEntry animation = readAnimation(record, parts);
                std::string key = name + "/" + animation.name;
                // Of several animations with the same key, the first one counts.
                mSet->animations.try_emplace(std::move(key), std::move(animation));
            }
        }
    }

    std::vector<PartRecord> readParts(const FilePack& pack) {
        if (pack.partCount < 1 || pack.partCount > mostParts) throw DamagedFile();
        std::vector<PartRecord> parts;
        mFile.requireArray(pack.parts, pack.partCount, sizeof(FilePart));
        for (int i = 0; i < pack.partCount; ++i) {
            const auto part = mFile.get<FilePart>(pack.parts + i * int64_t(sizeof(FilePart)));
            if (i > 0 && (part.parent < 0 || part.parent >= i)) throw DamagedFile();
            parts.push_back({part.type, i > 0 ? part.parent : 0,
                             part.blendType >= 0 && part.blendType < 8 ? part.blendType : 0, part.maskInfluence != 0,
                             mFile.getText(part.instanceKey), mFile.getText(part.effectName)});
        }
        return parts;
    }

    void readEffects(const Header& header) {
        constexpr size_t recordSize = 20;
        mFile.requireArray(header.effects, header.effectCount, recordSize);
        for (int i = 0; i < header.effectCount; ++i) {
            const int64_t record = header.effects + i * int64_t(recordSize);
            mSet->effects.try_emplace(mFile.getText(mFile.get<int32_t>(record)),
                                      readEffect(mFile, record, mSet->cells));
        }
    }

    // --- animations ---

    AnimationEntry readAnimation(const FileAnimation& record, const std::vector<PartRecord>& parts) {
        AnimationEntry animation;
        animation.parts = &parts;
        animation.name = mFile.getText(record.name);
        animation.framesPerSecond = record.framesPerSecond;
        animation.frameCount = std::max<int>(record.frameCount, 0);
        if (animation.frameCount == 0) return animation;
        animation.startFrame = std::clamp<int>(record.startFrame, 0, animation.frameCount - 1);
        animation.endFrame = std::clamp<int>(record.endFrame, animation.startFrame, animation.frameCount - 1);

        if (std::any_of(parts.begin(), parts.end(), [](const PartRecord& part) { return part.type == part.mesh; }))
            readMeshes(record, parts, &animation);
        mFile.requireArray(record.defaults, int64_t(parts.size()), sizeof(PartDefaults));
        std::vector<PartDefaults> defaults(parts.size());
        mFile.copy(record.defaults, parts.size() * sizeof(PartDefaults), defaults.data());
        mFile.requireArray(record.frames, animation.frameCount, sizeof(int32_t));
        std::vector<int> looks(parts.size(), -1); // index of each part's look in the frame before
        for (int frame = 0; frame < animation.frameCount; ++frame) {
            ByteStream records(mFile, mFile.get<int32_t>(record.frames + frame * int64_t(sizeof(int32_t))));
            std::vector<bool> seen(parts.size());
            for (size_t i = 0; i < parts.size(); ++i) {
                const int part = records.next<int16_t>();
                if (part < 0 || part >= int(parts.size()) || seen[part]) throw DamagedFile();
                seen[part] = true;
                readState(records, part, defaults[part], &animation, &looks[part]);
            }
        }
        return animation;
    }

    void readMeshes(const FileAnimation& record, const std::vector<PartRecord>& parts, AnimationEntry* animation) {
        for (size_t i = 0; i < parts.size(); ++i) {
            Mesh& mesh = animation->meshes.emplace_back();
            if (parts[i].type != PartRecord::mesh) continue;
            const int64_t entry = static_cast<int64_t>(i * sizeof(int32_t));
            const int64_t pointsPlace = mFile.get<int32_t>(record.meshPoints + entry);
            ByteStream points(mFile, pointsPlace);
            mesh.isBound = points.next<int32_t>() != 0;
            const int pointCount = points.next<int32_t>();
            mFile.requireArray(pointsPlace + 8, pointCount, sizeof(Vec2));
            for (int j = 0; j < pointCount; ++j) {
                const float u = points.next<float>(), v = points.next<float>();
                mesh.texture.emplace_back(u, v);
            }

            const int64_t trianglesPlace = mFile.get<int32_t>(record.meshTriangles + entry);
            ByteStream triangles(mFile, trianglesPlace);
            const int triangleCount = triangles.next<int32_t>();
            mFile.requireArray(trianglesPlace + 4, triangleCount, 3 * sizeof(int32_t));
            for (int j = 0; j < triangleCount * 3; ++j) {
                const auto point = static_cast<uint16_t>(triangles.next<int32_t>());
                if (point >= pointCount) throw DamagedFile();
                mesh.triangles.push_back(point);
            }
        }
    }

    void readState(ByteStream& record, int part, const PartDefaults& defaults, AnimationEntry* animation,
                   int* lastLook) {
        const auto flags = record.next<uint32_t>();
        const auto moreFlags = record.next<uint32_t>();
        PartDefaults values = defaults;
        readValues(record, flags, &values);

        const PartRecord& partRecord = (*animation->parts)[part];
        PartLook look = createLook(values, flags, partRecord);
        if (flags & cornerOffsets) readCornerOffsets(record, &look);
        if (flags & partColor) readColors(record, &look);
        if (moreFlags & 1) {
            const size_t count = animation->meshes.empty() ? 0 : animation->meshes[part].texture.size();
            for (size_t i = 0; i < count; ++i) record.read(&look.points.emplace_back());
        }

        PartFrameState state;
        state.transform = Mat4::translation(values.x, values.y, values.z);
        if (values.rotationX != 0) state.transform.rotateX(values.rotationX * radiansPerDegree);
        if (values.rotationY != 0) state.transform.rotateY(values.rotationY * radiansPerDegree);
        if (values.rotationZ != 0) state.transform.rotateZ(values.rotationZ * radiansPerDegree);
        state.transform.scale(values.scaleX, values.scaleY);
        state.part = static_cast<uint16_t>(part);
        state.opacity = toByte(values.opacity);
        state.localOpacity = toByte(values.localOpacity);
        state.hasLocalOpacity = flags & localOpacity;
        const int type = partRecord.type;
        const bool needsCell = type == 0 || type == 1 || type == PartRecord::mask;
        state.visible = !(flags & hidden) && (look.cell || !needsCell);

        if (*lastLook < 0 || animation->looks[*lastLook] != look) {
            *lastLook = static_cast<int>(animation->looks.size());
            animation->looks.push_back(std::move(look));
        }
        state.look = static_cast<unsigned int>(*lastLook);
        animation->states.push_back(state);
    }

    // Reads the values that the frame's flags name, in the order of the file.
    static void readValues(ByteStream& record, uint32_t flags, PartDefaults* values) {
        const auto read = [&](uint32_t flag, auto* value) {
            if (flags & flag) record.read(value);
        };
        read(0x8, &values->cell);
        read(0x10, &values->x);
        read(0x20, &values->y);
        read(0x40, &values->z);
        read(0x80, &values->pivotX);
        read(0x100, &values->pivotY);
        read(0x200, &values->rotationX);
        read(0x400, &values->rotationY);
        read(0x800, &values->rotationZ);
        read(0x1000, &values->scaleX);
        read(0x2000, &values->scaleY);
        read(0x4000, &values->localScaleX);
        read(0x8000, &values->localScaleY);
        read(0x10000, &values->opacity);
        read(0x20000, &values->localOpacity);
        read(0x100000, &values->width);
        read(0x200000, &values->height);
        read(0x400000, &values->shiftU);
        read(0x800000, &values->shiftV);
        read(0x1000000, &values->textureRotation);
        read(0x2000000, &values->textureScaleU);
        read(0x4000000, &values->textureScaleV);
        read(0x8000000, &values->radius);
        read(0x10000000, &values->maskThreshold);
        read(0x20000000, &values->priority);
        read(0x40000000, &values->instance);
        read(0x80000000, &values->effect);
    }

    PartLook createLook(const PartDefaults& values, uint32_t flags, const PartRecord& part) const {
        PartLook look;
        Vec2 pivot(values.pivotX, values.pivotY);
        if (values.cell >= 0) {
            if (values.cell >= int(mSet->cells.size())) throw DamagedFile();
            const CellEntry& cell = mSet->cells[values.cell];
            look.cell = &cell;
            pivot += {flags & flipX ? -cell.pivot.x : cell.pivot.x, flags & flipY ? -cell.pivot.y : cell.pivot.y};
            const float right = (flags & width && cell.size.width > 0 ? values.width : cell.size.width) / 2;
            const float top = (flags & height && cell.size.height > 0 ? values.height : cell.size.height) / 2;
            look.corners = {Corner{{-right, top}, {cell.left, cell.top}}, Corner{{right, top}, {cell.right, cell.top}},
                            Corner{{-right, -top}, {cell.left, cell.bottom}},
                            Corner{{right, -top}, {cell.right, cell.bottom}}};
            if (flags & (flipX | flipY | textureChange)) changeTexture(values, flags, &look);
        }
        for (Corner& corner : look.corners) corner.position -= Vec2(pivot.x * values.width, pivot.y * values.height);
        if (flags & localScale) look.localScale = {values.localScaleX, values.localScaleY};
        if (part.type == PartRecord::mask) look.maskThreshold = float(255 - toByte(values.maskThreshold)) / 255;
        if (!part.instanceKey.empty()) look.instance = values.instance;
        if (!part.effectName.empty()) {
            look.effect = values.effect;
            look.effectScale = {values.scaleX, values.scaleY};
            look.effectRotation = values.rotationZ;
        }
        return look;
    }

    // Changes the texture's place about the middle of the cell. Values without a flag have no effect.
    static void changeTexture(const PartDefaults& values, uint32_t flags, PartLook* look) {
        const bool changes = flags & textureChange;
        const float scaleU = (changes ? values.textureScaleU : 1) * (flags & flipX ? -1.0f : 1.0f);
        const float scaleV = (changes ? values.textureScaleV : 1) * (flags & flipY ? -1.0f : 1.0f);
        const float angle = changes ? values.textureRotation * radiansPerDegree : 0;
        const float cosine = std::cos(angle), sine = std::sin(angle);
        const Vec2 shift = changes ? Vec2(values.shiftU, values.shiftV) : Vec2();
        const CellEntry& cell = *look->cell;
        const Vec2 center((cell.left + cell.right) / 2, (cell.top + cell.bottom) / 2);
        for (Corner& corner : look->corners) {
            const Vec2 from((corner.texture.x - center.x) * scaleU, (corner.texture.y - center.y) * scaleV);
            corner.texture = center + shift + Vec2(from.x * cosine - from.y * sine, from.x * sine + from.y * cosine);
        }
    }

    static void readCornerOffsets(ByteStream& record, PartLook* look) {
        const auto corners = record.next<uint16_t>();
        for (int i = 0; i < 4; ++i) {
            if (!(corners & 1 << i)) continue;
            const float x = record.next<float>(), y = record.next<float>();
            look->corners[i].position += {x, y};
        }
        look->hasMiddle = true;
    }

    static void readColors(ByteStream& record, PartLook* look) {
        const auto kind = record.next<uint16_t>();
        const int blend = kind & 255, corners = kind >> 8;
        look->colorBlend = blend <= PartLook::subtract ? blend : PartLook::none;
        look->isWholeColor = corners & 0x10;
        look->hasMiddle = true;
        const auto readColor = [&](float* rate) {
            record.read(rate);
            return toColor(record.next<uint32_t>());
        };
        if (look->isWholeColor) {
            Color4B color = readColor(&look->colorRate);
            if (blend == PartLook::mix) color.a = 255;
            for (Corner& corner : look->corners) corner.color = color;
            return;
        }
        float unused;
        for (int i = 0; i < 4; ++i) {
            if (corners & 1 << i) look->corners[i].color = readColor(&unused);
        }
    }

    // --- pictures ---

    // Pictures are loaded last, so that a file that is refused leaves none behind.
    void loadPictures(std::string folder, const std::string& ownFolder) {
        if (folder.empty()) folder = ownFolder;
        if (!folder.empty() && folder.back() != '/' && folder.back() != '\\') folder += '/';
        for (const CellMap& map : mMaps) {
            const std::string path = isAbsolutePath(map.image) ? map.image : folder + map.image;
            mSet->textures.emplace_back(loadTexture(path, map.wrapMode, map.filterMode));
        }
        for (size_t i = 0; i < mSet->cells.size(); ++i) mSet->cells[i].texture = mSet->textures[mCellMaps[i]];
    }

    FileBytes mFile;
    RefPtr<ResourceSet> mSet = RefPtr<ResourceSet>::adopt(new ResourceSet);
    std::vector<CellMap> mMaps;
    std::vector<int> mCellMaps; // the map of each cell
};

} // namespace

bool isAbsolutePath(const std::string& path) {
    const bool hasDrive = path.size() > 2 && std::isalpha(static_cast<unsigned char>(path[0])) && path[1] == ':';
    return hasDrive || path.starts_with('/');
}

RefPtr<ResourceSet> readSpriteFile(std::span<const uint8_t> file, const std::string& folder) {
    try {
        return Reader(file).read(folder);
    } catch (const DamagedFile&) {
        return nullptr;
    }
}

} // namespace ss
