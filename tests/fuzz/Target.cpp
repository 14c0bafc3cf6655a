#include "fuzz/Target.h"

#include "animation/GifFile.h"
#include "external/spriteanimation/SpriteFile.h"
#include "external/spriteanimation/SSPlayerControl.h"
#include "fuzz/exercise_project.h"
#include "KeyReplay.h"
#include "Lib/animation/GifAnimation.h"
#include "manager/FileUtilsRuntime.h"
#include "PlayedGame.h"
#include "render/Font.h"
#include "render/Image.h"
#include "spriteanimation/SpriteFile.h"

#include <rapidjson/pointer.h>
#include <stb/stb_image_write.h>

using namespace cocos2d;

namespace {

constexpr const char* wholeProject = FIXTURES "whole_project.json"; // every member that the player reads
const std::string sampleGame = SOURCE_FOLDER "sample/Resources/";

std::string anyOf(const std::vector<std::string>& files, Random& random) {
    return damagedBytes(files[below(random, files.size())], random);
}

// --- records ---

std::string makeRecords(Random& random) {
    static DocumentDamage damage(wholeProject, wholeProject);
    const std::string file = damage(5, random);
    return below(random, 4) == 0 ? damagedBytes(file, random) : file;
}

void readRecords(const std::string& file) {
    std::string text = file;
    rapidjson::Document document;
    if (norv::data::json::parse(document, text)) exerciseProject(document);
}

// --- whole games ---

std::string makeGame(Random& random) {
    static DocumentDamage damage(sampleGame + "data/project.json", wholeProject);
    constexpr int scenes = 5; // one of them is chosen as the first scene
    rapidjson::Pointer("/transitionFlow/flowLinkList/0/typeIdPair/1/1")
        .Set(damage.document, static_cast<int>(1 + below(random, scenes)));
    return damage(40, random);
}

void playGame(const std::string& file) {
    const TestFolder folder;
    const std::string document = folder.write("game/data/project.json", file);
    std::filesystem::create_directory_symlink(sampleGame + "img", folder.path / "game/img");
    {
        PlayedGame game(document);
        if (!game.start()) return;
        constexpr int frames = 200;
        Random random(static_cast<unsigned>(file.size()) + 1);
        KeyReplay(randomPresses(random, frames)).turns(frames);
    }
}

// --- files of other kinds ---

std::string makePicture(Random& random) {
    static const std::vector<std::string> files = [] {
        std::string jpeg;
        const std::vector<uint8_t> texels(40 * 30 * 3, 99);
        const auto append = [](void* file, void* data, int size) {
            static_cast<std::string*>(file)->append(static_cast<char*>(data), size);
        };
        stbi_write_jpg_to_func(append, &jpeg, 40, 30, 3, texels.data(), 80);
        return std::vector{jpeg, readFile(sampleGame + "img/heart.png"), readFile(FIXTURES "three_by_two.png")};
    }();
    return anyOf(files, random);
}

void readPicture(const std::string& file) {
    Image().initWithImageData(reinterpret_cast<const uint8_t*>(file.data()), file.size());
}

std::string makeAnimation(Random& random) {
    static const std::vector<std::string> files = {
        makeGif(20, 15, {{0, 0, 20, 15, 0}, {3, 3, 9, 9, 1, 0, 2}, {8, 0, 12, 15, 2, 3, 3}, {1, 1, 1, 1, 3}})};
    return anyOf(files, random);
}

void playAnimation(const std::string& file) {
    const TestFolder folder;
    const RefPtr<norv::GifAnimation> animation = norv::GifAnimation::create(folder.write("a.gif", file));
    AutoreleasePool::getInstance().clear();
    if (!animation) return;
    animation->play(0);
    for (int i = 0; i < 20; ++i) animation->update(0.07f);
    animation->getCurrentTexture();
}

std::string makeSprites(Random& random) {
    static const std::vector<std::string> files = {makeSpriteFile(wholeSpriteFile)};
    return anyOf(files, random);
}

void playSprites(const std::string& file) {
    const auto* bytes = reinterpret_cast<const uint8_t*>(file.data());
    const RefPtr<ss::ResourceSet> set = ss::readSpriteFile({bytes, file.size()}, "");
    if (!set) return;
    Renderer* renderer = Director::getInstance()->getRenderer();
    for (const auto& [key, animation] : set->animations) {
        const auto control = RefPtr<ss::SSPlayerControl>::adopt(new ss::SSPlayerControl);
        control->getPlayer()->setData(set);
        control->getPlayer()->play(key);
        for (int i = 0; i < 20; ++i) {
            control->update(0.07f);
            control->visit(renderer, Mat4::IDENTITY, 0);
            renderer->render();
        }
    }
}

std::string makeFont(Random& random) {
    static const std::vector<std::string> files = {
        readFile("/usr/share/fonts/truetype/liberation/LiberationSansNarrow-Regular.ttf"),
        readFile("/usr/share/fonts/truetype/liberation/LiberationMono-Regular.ttf")};
    return anyOf(files, random);
}

void drawLetters(const std::string& file) {
    const TestFolder folder;
    if (Font* font = Font::get(folder.write("a.ttf", file))) {
        for (const float size : {9.0f, 40.0f, Font::largestSize}) {
            for (const char32_t letter : U"Aj%\u00e9\u3042") font->getGlyph(letter, size, -1);
            font->getAscender(size);
            font->getDescender(size);
        }
    }
    Font::purge();
}

std::string makeEnciphered(Random& random) {
    FileUtilsRuntime::setResourceKey("0123456789abcdef");
    return damagedBytes(FileUtilsRuntime::encipher(std::string(below(random, 100), 'x')), random);
}

void decipher(const std::string& file) {
    const TestFolder folder;
    FileUtilsRuntime::setResourceKey("0123456789abcdef");
    const std::unique_ptr<FileUtils> files(FileUtilsRuntime::create());
    files->getStringFromFile(folder.write("a", file));
}

constexpr Target targets[] = {
    {"records", 15, makeRecords, readRecords}, {"games", 55, makeGame, playGame},
    {"pictures", 5, makePicture, readPicture}, {"animations", 5, makeAnimation, playAnimation},
    {"fonts", 5, makeFont, drawLetters},       {"enciphered", 5, makeEnciphered, decipher},
    {"sprites", 5, makeSprites, playSprites},
};

} // namespace

std::span<const Target> Target::all() { return targets; }
