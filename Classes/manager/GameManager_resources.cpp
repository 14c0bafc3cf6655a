#include "base/Director.h"
#include "data/AnimationData.h"
#include "data/AnimationOnlyData.h"
#include "data/ImageData.h"
#include "data/LayerData.h"
#include "data/ObjectActionData.h"
#include "data/ObjectCommands.h"
#include "data/ObjectData.h"
#include "data/ObjectSettings.h"
#include "data/ProjectData.h"
#include "data/SceneData.h"
#include "data/ScenePartData.h"
#include "data/Tile.h"
#include "data/TilesetData.h"
#include "external/spriteanimation/ResourceManager.h"
#include "files/FileUtils.h"
#include "manager/AudioManager.h"
#include "manager/GameManager.h"
#include "platform/GLView.h"
#include "render/Texture2D.h"
#include "render/TextureCache.h"

#include <algorithm>
#include <set>

// So that the first frames of a scene don't stall, its pictures are decoded while the scene before it fades out, and
// its sounds when it is made.

using namespace cocos2d;
using namespace norv::data;

namespace {

template<class Function>
void forEachDirection(const AnimationData* animation, Function function) {
    if (!animation) return;
    for (const MotionData* motion : walk<MotionData>(animation->getMotionList())) {
        for (const DirectionData* direction : walk<DirectionData>(motion->getDirectionList())) function(direction);
    }
}

template<class Function>
void forEachCommand(const ObjectData* object, Function function) {
    for (const ObjectActionData* action : walk<ObjectActionData>(object->getActionList())) {
        for (const ObjectCommandData* command : walk<ObjectCommandData>(action->getObjCommandList())) {
            function(command);
        }
    }
}

// The files of the pictures that a scene can show.
class Pictures {
public:
    Pictures(const ProjectData* project, bool withIgnoredCommands)
        : mProject(project), mWithIgnoredCommands(withIgnoredCommands) {}

    void addScene(const SceneData* scene) {
        if (scene->getSetBgImageFlag()) addImage(scene->getBgImageId(), mPaths);
        for (const LayerData* layer : walk<LayerData>(scene->getLayerList())) addTiles(layer);
        for (const ScenePartObjectData* part : walk<ScenePartObjectData>(scene->getScenePartObjectList())) {
            addObject(part->getObjectId());
        }
    }

    void addMenuLayer(int layerId) {
        const SceneData* menus = mProject->getMenuSceneData();
        const LayerData* layer = menus ? menus->getLayer(layerId) : nullptr;
        if (!layer) return;
        addTiles(layer);
        for (const ScenePartObjectData* part : walk<ScenePartObjectData>(menus->getScenePartObjectList())) {
            if (part->getVisible() && part->getLayerIndex() == layerId - 1) addObject(part->getObjectId());
        }
    }

    const std::set<std::string>& getPaths() const { return mPaths; }
    const std::set<std::string>& getLaterPaths() const {
        return mLaterPaths;
    } // pictures that the objects may show later
    const std::set<std::string>& getSpriteFiles() const {
        return mSpriteFiles;
    } // sprite-animation files, which have pictures of their own

private:
    using Paths = std::set<std::string>;

    void addTiles(const LayerData* layer) {
        int last = -1; // neighbouring tiles mostly have the same tileset, and there may be a million tiles
        for (const Tile* tile : walk<Tile>(layer ? layer->getTileList() : nullptr)) {
            if (tile->getTilesetId() == last) continue;
            last = tile->getTilesetId();
            if (const TilesetData* tileset = mProject->getTilesetData(last)) addImage(tileset->getImageId(), mPaths);
        }
    }

    // Adds the object, and all objects that it creates, fires or changes into. Each is added once.
    void addObject(int id) {
        const ObjectData* object = mProject->getObjectData(id);
        if (!object || !mObjects.insert(id).second) return;
        addAnimation(object->getAnimationId(), mPaths);
        for (const auto* setting : walk<ObjectEffectSettingData>(object->getEffectSettingList())) {
            const bool showsEffect = setting->getAnimationType() == ObjectEffectSettingData::ShowEffect;
            if (showsEffect) addAnimation(setting->getEffectId(), mLaterPaths);
        }
        forEachCommand(object, [&](const ObjectCommandData* command) {
            if (command->getIgnored() && !mWithIgnoredCommands) return;
            addObject(getNewObject(object, command));
            addShown(command);
        });
    }

    void addShown(const ObjectCommandData* command) {
        if (command->getCommandType() == ObjectCommandData::EffectShow) {
            addAnimation(static_cast<const ObjectCommandEffectShowData*>(command)->getEffectId(), mLaterPaths);
        } else if (command->getCommandType() == ObjectCommandData::ImageShow) {
            addImage(static_cast<const ObjectCommandImageShowData*>(command)->getImageId(), mLaterPaths);
        }
    }

    void addAnimation(int id, Paths& paths) {
        const AnimationData* animation = mProject->getAnimationData(id);
        forEachDirection(animation, [&](const DirectionData* direction) {
            const ResourceInfoData* resource = animation->getResourceInfoData(direction->getResourceInfoId());
            if (!resource) return;
            for (const int id : resource->getImageIdList()) {
                resource->getImage() ? addImage(id, paths) : addSpriteFile(id);
            }
        });
    }

    void addSpriteFile(int id) {
        AnimationOnlyData* file = mProject->getAnimationOnlyData(id);
        const bool isSpriteFile = file && file->getDataType() == AnimationOnlyData::SpriteAnimation;
        if (isSpriteFile && file->getBinFilename()) mSpriteFiles.insert(file->getBinFilename());
    }

    static int getNewObject(const ObjectData* object, const ObjectCommandData* command) {
        switch (command->getCommandType()) {
        case ObjectCommandData::ObjectCreate:
            return static_cast<const ObjectCommandObjectCreateData*>(command)->getObjectId();
        case ObjectCommandData::ObjectChange:
            return static_cast<const ObjectCommandObjectChangeData*>(command)->getObjectId();
        case ObjectCommandData::BulletFire: {
            const int bullet = static_cast<const ObjectCommandBulletFireData*>(command)->getBulletId();
            const ObjectFireBulletSettingData* setting = object->getFireBulletSettingData(bullet);
            return setting ? setting->getBulletObjectId() : -1;
        }
        default:
            return -1;
        }
    }

    void addImage(int id, Paths& paths) {
        ImageData* image = mProject->getImageData(id);
        if (image && image->getFilename()) paths.insert(image->getFilename());
    }

    const ProjectData* mProject;
    const bool mWithIgnoredCommands;
    std::set<int> mObjects;
    Paths mPaths;
    Paths mLaterPaths;
    Paths mSpriteFiles;
};

// A special player shows GIF images, so they need no texture.
bool isTexture(const std::string& path) {
    return path.find(".gif") == std::string::npos && path.find(".GIF") == std::string::npos &&
           FileUtils::getInstance()->isFileExist(path);
}

TextureCache* getCache() { return Director::getInstance()->getTextureCache(); }

// --- sounds ---

void addSounds(const ProjectData* project, const LayerData* layer, std::set<int>& sounds) {
    const TilesetData* tileset = nullptr;
    for (const Tile* tile : walk<Tile>(layer->getTileList())) {
        if (!tileset || tileset->getId() != tile->getTilesetId()) {
            tileset = project->getTilesetData(tile->getTilesetId());
        }
        const TileData* data = tileset ? tileset->getTileData(tile->getX(), tile->getY()) : nullptr;
        if (data && data->getPlaySe()) sounds.insert(data->getPlaySeId());
    }
}

void addSounds(const ProjectData* project, const ObjectData* object, std::set<int>& sounds) {
    forEachDirection(project->getAnimationData(object->getAnimationId()), [&](const DirectionData* direction) {
        for (const FrameData* frame : walk<FrameData>(direction->getFrameList())) {
            if (frame->getPlaySe()) sounds.insert(frame->getPlaySeId());
        }
    });
    forEachCommand(object, [&](const ObjectCommandData* command) {
        if (command->getIgnored() || command->getCommandType() != ObjectCommandData::SoundPlay) return;
        const auto* play = static_cast<const ObjectCommandSoundPlayData*>(command);
        if (play->getSoundType() == ObjectCommandData::SoundEffect) sounds.insert(play->getSeId());
    });
}

} // namespace

void GameManager::preloadSceneData(SceneData* scene) {
    std::set<int> sounds;
    for (const LayerData* layer : walk<LayerData>(scene->getLayerList())) addSounds(mProjectData, layer, sounds);
    std::set<int> objects;
    for (const ScenePartObjectData* part : walk<ScenePartObjectData>(scene->getScenePartObjectList())) {
        const ObjectData* object = mProjectData->getObjectData(part->getObjectId());
        if (object && objects.insert(part->getObjectId()).second) addSounds(mProjectData, object, sounds);
    }
    for (const int sound : sounds) {
        if (sound > 0) AudioManager::getInstance()->preloadSe(sound);
    }
}

// --- pictures ---

void GameManager::loadResources(int sceneId) { loadResources(mProjectData->getSceneData(sceneId)); }

void GameManager::loadResources(SceneData* scene) {
    if (!scene || mStateLoadResources == resourcesLoading) return;
    Pictures pictures(mProjectData, false);
    pictures.addScene(scene);
    for (const __Integer* layer : walk<__Integer>(scene->getPreloadMenuLayerIdList())) {
        pictures.addMenuLayer(layer->getValue());
    }
    for (const std::string& file : pictures.getSpriteFiles()) ss::ResourceManager::getInstance()->addData(file);
    mStateLoadResources = resourcesLoading;
    mLoadingTextureList.clear();
    for (const std::string& path : pictures.getPaths()) {
        if (isTexture(path)) mLoadingTextureList[path] = false;
    }
    mLaterTextureList.clear();
    for (const std::string& path : pictures.getLaterPaths()) {
        if (!mLoadingTextureList.contains(path) && isTexture(path)) mLaterTextureList.push_back(path);
    }
    for (const auto& [path, answered] : mLoadingTextureList) requestTexture(path);
}

void GameManager::requestTexture(const std::string& path) {
    getCache()->addImageAsync(path, [path](Texture2D* texture) {
        if (texture) texture->setPreloaded(true);
        if (!_gameManager) return;                      // the game has ended in the meantime
        _gameManager->mLoadingTextureList[path] = true; // also for a missing picture, for which the scene must not wait
    });
}

bool GameManager::areResourcesLoaded() const {
    return std::all_of(mLoadingTextureList.begin(), mLoadingTextureList.end(),
                       [](const auto& request) { return request.second; });
}

// With a virtual clock, every picture is loaded by the time it is needed.
bool GameManager::isWaitingForResources() const { return !GLView::isHeadless() && !areResourcesLoaded(); }

void GameManager::removeOldResources() {
    markLoadResources();
    getCache()->removeUnusedVolatileTextures();
    unmarkLoadResources();
}

void GameManager::updateLoadResources() {
    if (!areResourcesLoaded()) return;
    if (mStateLoadResources == resourcesLoading) {
        mStateLoadResources = resourcesLoaded;
    } else if (mStateLoadResources == resourcesLoaded) {
        mStateLoadResources = resourcesIdle;
    } else if (!mLaterTextureList.empty()) { // one picture at a time, because the game runs
        const std::string path = std::move(mLaterTextureList.back());
        mLaterTextureList.pop_back();
        mLoadingTextureList[path] = false;
        requestTexture(path);
    }
}

void GameManager::markLoadResources() {
    const auto mark = [this](const std::string& path) {
        if (Texture2D* texture = getCache()->getTextureForKey(path)) mMarkedTextures.emplace_back(texture);
    };
    for (const auto& [path, answered] : mLoadingTextureList) mark(path);
    for (const std::string& path : mLaterTextureList) mark(path);
}

void GameManager::unmarkLoadResources() { mMarkedTextures.clear(); }

void GameManager::clearLoadResources(int sceneId) { clearLoadResources(mProjectData->getSceneData(sceneId)); }

void GameManager::clearLoadResources(SceneData* scene) {
    if (!scene || mStateLoadResources == resourcesLoading) return;
    Pictures pictures(mProjectData, true);
    pictures.addScene(scene);
    for (const std::string& path : pictures.getPaths()) getCache()->removeTextureForKey(path);
}

void GameManager::clearAllLoadResources() { getCache()->removeAllTextures(); }
