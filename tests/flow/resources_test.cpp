#include "action/Commands.h"
#include "data/ImageData.h"
#include "data/ProjectData.h"
#include "files/FileUtils.h"
#include "FlowGame.h"
#include "render/Texture2D.h"
#include "render/TextureCache.h"

using namespace cocos2d;

namespace {

// Every scene shows a tile of each picture.
const std::string pictures = R"(, 'imageList': [{'id': 1, 'name': '', 'filename': 'good.png'},
    {'id': 2, 'name': '', 'filename': 'damaged.png'}, {'id': 3, 'name': '', 'filename': 'missing.png'},
    {'id': 4, 'name': '', 'filename': 'moving.gif'}], 'tilesetList': [
    {'id': 1, 'name': '', 'imageId': 1, 'horzTileCount': 1, 'vertTileCount': 1},
    {'id': 2, 'name': '', 'imageId': 2, 'horzTileCount': 1, 'vertTileCount': 1},
    {'id': 3, 'name': '', 'imageId': 3, 'horzTileCount': 1, 'vertTileCount': 1},
    {'id': 4, 'name': '', 'imageId': 4, 'horzTileCount': 1, 'vertTileCount': 1}])";
const std::string tiles = R"(, 'layer2': {'name': '', 'tile': {'0,0': {'tilesetId': 1, 'x': 0, 'y': 0},
    '1,0': {'tilesetId': 2, 'x': 0, 'y': 0}, '2,0': {'tilesetId': 3, 'x': 0, 'y': 0},
    '3,0': {'tilesetId': 4, 'x': 0, 'y': 0}}})";

std::string readFile(const std::string& path) {
    std::ostringstream content;
    content << std::ifstream(path, std::ios::binary).rdbuf();
    return content.str();
}

} // namespace

// The scenes change by way of the loading scene, so that the change waits for all pictures.
TEST(SceneResources, areLoadedAheadAndUnreadablePicturesHoldNothingUp) {
    const std::string leave = "'timeElapsed': true, 'timeElapsed300': 50";
    FlowGame game(link(2, 1, 2, leave), pictures + ", 'loadingSceneId': 3", tiles);
    game.folder.write("game/good.png", readFile(FIXTURES "three_by_two.png"));
    game.folder.write("game/damaged.png", readFile(FIXTURES "three_by_two.png").substr(0, 40));
    game.folder.write("game/moving.gif", "GIF89a");
    FileUtils::clearFileExistCache();
    TextureCache* cache = Director::getInstance()->getTextureCache();
    const auto isLoaded = [&](int image) {
        return cache->getTextureForKey(game.manager()->getProjectData()->getImageData(image)->getFilename()) != nullptr;
    };
    game.turnsUntil([&] { return game.isChanging(); }, 20);
    game.turns(2);
    EXPECT_TRUE(isLoaded(1));
    EXPECT_FALSE(isLoaded(4));
    EXPECT_LT(game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 10), 10);
    EXPECT_EQ(game.manager()->getStateLoadResouces(), GameManager::resourcesIdle);
}

// The background's image, and images that an object may show later, are loaded before any of them is shown.
TEST(SceneResources, knowWhatObjectsMayShowAndForgetUnneededPictures) {
    const std::string leave = "'timeElapsed': true, 'timeElapsed300': 150";
    const std::string shows = action(
        "'id': 1, " + commands({command(34, "wait", "'duration300': 9000"), command(30, "imageShow", "'imageId': 2")}));
    FlowGame game(link(2, 1, 2, leave),
                  ", 'animationList': " + listed({boxAnimation()}) +
                      ", 'objectList': " + listed({object("'actionList': " + listed({shows}))}) +
                      R"(, 'imageList': [{'id': 1, 'name': '', 'filename': 'sky.png'},
                          {'id': 2, 'name': '', 'filename': 'bang.png'}, {'id': 3, 'name': '', 'filename': 'old.png'}])",
                  ", 'setBgImageFlag': true, 'bgImageId': 1, 'scenePartList': " + listed({placed(1, 50, 50)}));
    for (const char* name : {"sky", "bang", "old"}) {
        game.folder.write("game/" + std::string(name) + ".png", readFile(FIXTURES "three_by_two.png"));
    }
    FileUtils::clearFileExistCache();
    TextureCache* cache = Director::getInstance()->getTextureCache();
    const auto getFile = [&](int image) {
        return std::string(game.manager()->getProjectData()->getImageData(image)->getFilename());
    };
    cache->addImage(getFile(3));
    game.turnsUntil([&] { return game.getSceneId() == 2 && !game.isChanging(); }, 60);
    game.turns(5);
    EXPECT_TRUE(cache->getTextureForKey(getFile(1)));
    EXPECT_TRUE(cache->getTextureForKey(getFile(2)));
    EXPECT_FALSE(cache->getTextureForKey(getFile(3)));
}
