#include "action/Commands.h"
#include "data/ImageData.h"
#include "Lib/display/ImageManager.h"
#include "Lib/display/MovieManager.h"
#include "Lib/display/ShownPicture.h"
#include "render/Sprite.h"
#include "video/VideoStream.h"

#include <chrono>
#include <thread>

using namespace norv;
using cocos2d::Size;
using cocos2d::Vec2;

namespace {

// Image 1 measures 3 × 2; movie 1 is red for half a second, movie 2 is no movie.
const std::string resources =
    "'imageList': [{'id': 1, 'name': '', 'filename': '" FIXTURES "three_by_two.png'}],"
    "'movieList': [{'id': 1, 'name': '', 'filename': '" FIXTURES "red.mp4', 'width': 64, 'height': 48,"
    "'volume': 100}, {'id': 2, 'name': '', 'filename': '" FIXTURES "whole_project.json', 'width': 64,"
    "'height': 48}]";

class ShownPictures : public testing::Test {
protected:
    SettledWorld world{{object("'actionList': " + listed({action(), action()}))},
                       {placed(1, 100, 200), placed(1, 300, 200)},
                       "",
                       resources};

    void show(int type, const char* member, const std::string& fields) {
        run(world.at(1), command(type, member, fields));
    }
    ShownPicture* image(int place = 0) const {
        cocos2d::__Array* list = ImageManager::getInstance()->getImageList();
        return place < list->count() ? static_cast<ShownPicture*>(list->getObjectAtIndex(place)) : nullptr;
    }
};

} // namespace

TEST_F(ShownPictures, standWhereTheirCommandSays) {
    show(30, "imageShow",
         "'imageId': 1, 'defaultSize': true, 'positionType': 0, 'adjustX': 10, 'durationUnlimited': true");
    show(30, "imageShow",
         "'imageId': 1, 'width': 100, 'height': 40, 'positionType': 2, 'horzAlign': 2, 'vertAlign': 1,"
         "'durationUnlimited': true");
    ASSERT_TRUE(image(1));
    EXPECT_EQ(image(0)->getSprite()->getContentSize(), Size(3, 2));
    EXPECT_EQ(image(1)->getSprite()->getPosition(), Vec2(590, 460)) << "in the upper right corner";
    Object* owner = world.at(1);
    owner->setPosition(Vec2(120, 210));
    world.frames(1);
    EXPECT_EQ(image(0)->getSprite()->getPosition(), Vec2(130, 480 - (210 - 24)));
    world.layer(2)->takeObjectOver(owner);
    world.frames(1);
    ASSERT_TRUE(image(1));
    EXPECT_EQ(image(0)->getSprite()->getParent(), world.layer(2));
    EXPECT_EQ(image(0)->getSprite()->getPosition(), Vec2(130, 480 - (210 - 24)));
    owner->removeSelf(false, false, 0);
    EXPECT_FALSE(image()) << "they leave with their object";
}

// A frame or a sign over a film is seen whichever command comes first.
TEST_F(ShownPictures, lieOverTheMoviesOfTheirPlace) {
    for (const char* place : {"", ", 'priority': true, 'priorityType': 0", ", 'priority': true, 'priorityType': 1",
                              ", 'priority': true, 'priorityType': 2"}) {
        show(30, "imageShow", std::string("'imageId': 1, 'defaultSize': true, 'durationUnlimited': true") + place);
        show(29, "movieShow", std::string("'movieId': 1, 'defaultSize': true") + place);
        const auto* movie =
            static_cast<ShownPicture*>(MovieManager::getInstance()->getMovieList()->getObjectAtIndex(0));
        ASSERT_TRUE(movie) << place;
        const cocos2d::Sprite* image = this->image()->getSprite();
        EXPECT_EQ(movie->getSprite()->getParent(), image->getParent()) << place;
        EXPECT_LT(movie->getSprite()->getLocalZOrder(), image->getLocalZOrder()) << place;
        ImageManager::getInstance()->removeImage(world.at(1));
        MovieManager::getInstance()->removeMovie(world.at(1));
    }
}

TEST_F(ShownPictures, holdTheGameUntilTheirTimeIsOver) {
    const std::string still = "'imageId': 1, 'defaultSize': true, 'positionType': 2, 'stopGame': true, 'duration300': ";
    show(30, "imageShow", still + "30");
    show(30, "imageShow", still + "30");
    EXPECT_EQ(world.scene->getWaitDuration300(), -1);
    world.frames(8);
    EXPECT_TRUE(image(0));
    EXPECT_FALSE(image(1)) << "the first is over";
    world.frames(8);
    EXPECT_FALSE(image(0)) << "and the second has run only since then";
    EXPECT_EQ(world.scene->getWaitDuration300(), 0);
}

// The next image can follow in the next frame, or at once when the object has changed its action.
TEST_F(ShownPictures, areSeenUntilTheNextOneCanFollow) {
    Object* owner = world.at(1);
    for (const bool changesAction : {false, true}) {
        show(30, "imageShow", "'imageId': 1, 'defaultSize': true, 'hideOnObjectActionChange': true, 'duration300': 10");
        ASSERT_TRUE(image());
        const cocos2d::RefPtr<cocos2d::Sprite> sprite = image()->getSprite();
        world.frames(1);
        owner->setPosition(owner->getPosition() + Vec2(5, 0));
        if (changesAction) owner->playAction(2, -1, -1);
        world.frames(1);
        EXPECT_FALSE(image()) << "for the game it is over";
        EXPECT_EQ(sprite->getParent() != nullptr, !changesAction);
        EXPECT_EQ(sprite->getPosition().x, owner->getPosition().x) << "it goes with its object";
        world.frames(1);
        EXPECT_FALSE(sprite->getParent());
    }
}

// Movies play on threads of their own and in real time.
template<class Condition>
bool waitFor(Condition condition) {
    const auto start = std::chrono::steady_clock::now();
    while (!condition() && std::chrono::steady_clock::now() - start < std::chrono::seconds(30)) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    return condition();
}

class SeenMovies : public testing::Test {
protected:
    SeenMovies() { unsetenv("PLAYER_HEADLESS"); }
    ~SeenMovies() override { setenv("PLAYER_HEADLESS", "1", 1); }
};

TEST_F(SeenMovies, giveThePicturesOfAFile) {
    EXPECT_FALSE(cocos2d::VideoStream::open(FIXTURES "missing.mp4", 64, 48, false));
    EXPECT_FALSE(cocos2d::VideoStream::open(FIXTURES "red.mp4", 64, 1 << 20, false));
    const auto movie = cocos2d::VideoStream::open(FIXTURES "\\Red.MP4", 64, 48, false);
    ASSERT_TRUE(movie) << "found like every other file of a game";
    movie->play();
    const uint8_t* pixels = nullptr;
    ASSERT_TRUE(waitFor([&] { return pixels || (pixels = movie->takePicture()); }));
    EXPECT_GT(pixels[0], 240);
    EXPECT_LT(pixels[1], 10);
    EXPECT_TRUE(waitFor([&] { return movie->hasEnded(); }));
}

TEST_F(SeenMovies, repeatUnlessTheyHaveNoPictures) {
    const struct {
        const char* file;
        int later; // than its length, in milliseconds
    } cases[] = {{FIXTURES "red.mp4", 1100}, {FIXTURES "red.ogv", 3000}};
    for (const auto& [file, later] : cases) {
        const auto movie = cocos2d::VideoStream::open(file, 64, 48, true);
        movie->play();
        const auto start = std::chrono::steady_clock::now();
        bool isSeenLater = false;
        EXPECT_TRUE(waitFor([&] {
            movie->advance(0);
            const bool isLater = std::chrono::steady_clock::now() - start > std::chrono::milliseconds(later);
            return isSeenLater = isSeenLater || (movie->takePicture() && isLater);
        })) << file;
        EXPECT_FALSE(movie->hasEnded());
    }
    const auto none = cocos2d::VideoStream::open(FIXTURES "whole_project.json", 64, 48, true);
    none->play();
    EXPECT_TRUE(waitFor([&] {
        none->advance(0);
        return none->hasEnded();
    }));
}

TEST_F(ShownPictures, holdTheGameNoLongerThanAMovieLasts) {
    const struct {
        const char* movie;
        int frames;
    } cases[] = {{"1", 30}, {"2", 1}}; // the second is no movie at all
    for (const auto& [movie, frames] : cases) {
        show(29, "movieShow",
             std::string("'defaultSize': true, 'positionType': 2, 'stopGame': true, 'movieId': ") + movie);
        world.frames(frames - 1);
        EXPECT_EQ(world.scene->getWaitDuration300(), -1);
        world.frames(1);
        EXPECT_EQ(MovieManager::getInstance()->getMovieList()->count(), 0);
        EXPECT_EQ(world.scene->getWaitDuration300(), 0);
    }
}

// Other things on the menu can cover an image, but a movie can be shown over everything.
TEST(ShownPicturesOfMenus, belongToTheirObject) {
    const std::string scene = "'horzScreenCount': 1, 'vertScreenCount': 1, 'layer1': {}";
    World world(resources + ", 'animationList': " + listed({boxAnimation()}) + ", 'objectList': " + listed({object()}) +
                ", 'sceneList': [{'id': 1, " + scene + "}, {'id': 99999999, " + scene +
                ", 'scenePartList': " + listed({placed(1, 10, 20)}) + "}]");
    auto* menu = world.enter(1)->showMenuLayer(1);
    world.frames(1);
    auto* object = static_cast<Object*>(menu->getObjectList()->getObjectAtIndex(0));
    const std::string fields = "'defaultSize': true, 'positionType': 2, 'priority': true, 'priorityType': 2, ";
    run(object, command(30, "imageShow", fields + "'imageId': 1, 'durationUnlimited': true"));
    run(object, command(29, "movieShow", fields + "'movieId': 1"));
    const auto parentOfFirst = [](const cocos2d::__Array* list) -> const cocos2d::Node* {
        return list->count() ? static_cast<ShownPicture*>(list->getObjectAtIndex(0))->getSprite()->getParent()
                             : nullptr;
    };
    EXPECT_EQ(parentOfFirst(ImageManager::getInstance()->getImageList()), object);
    EXPECT_EQ(parentOfFirst(MovieManager::getInstance()->getMovieList()),
              world.scene->getMenuLayer(Scene::topMostLayerId));
}
