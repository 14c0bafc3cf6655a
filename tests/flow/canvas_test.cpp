#include "FlowGame.h"
#include "HeadlessGame.h"

using namespace cocos2d;

TEST(Canvas, runsTheGameAtHalfTheRateWhenTheProjectWantsIt) {
    FlowGame game("", ", 'mode30Fps': true");
    EXPECT_FLOAT_EQ(Director::getInstance()->getAnimationInterval(), 1 / 30.0f);
    EXPECT_EQ(game.manager()->getFrameProgressScale(), 2);
    const float before = game.manager()->getCurrentScene()->getElapsedTime();
    game.turns(30);
    EXPECT_NEAR(game.manager()->getCurrentScene()->getElapsedTime() - before, 1, 0.001);
}

TEST(Canvas, turnsFlipsAndScalesOverTimeAndComesToRestAtOnce) {
    FlowGame game("");
    GameScene* canvas = game.canvas();
    canvas->setRotation(90, {0, 0}, 1);
    canvas->setFlipX(true, {0, 0}, 0.5f);
    canvas->setScale({2, 3}, 0.5f);
    game.turns(40);
    EXPECT_TRUE(canvas->getFlipX());
    EXPECT_FLOAT_EQ(canvas->getScaleX(), -2);
    EXPECT_FLOAT_EQ(canvas->getScaleY(), 3);
    EXPECT_GT(canvas->getRotation(), 45);
    EXPECT_LT(canvas->getRotation(), 90);

    canvas->reset();
    for (int turn = 0; turn < 2; ++turn) {
        EXPECT_EQ(canvas->getRotation(), 0);
        EXPECT_EQ(canvas->getScaleX(), 1);
        EXPECT_EQ(canvas->getAnchorPoint(), Vec2(0.5f, 0.5f));
        game.turns(60);
    }
}

TEST(Translation, isInTheLanguageOfTheUserInterface) {
    HeadlessGame application;
    const struct {
        const char* locale;
        const char* text;
        const char* context;
        const char* translation;
    } cases[] = {
        {"ja_JP", "Cancel", "", "キャンセル"},        {"zh_CN", "Contorols", "", "操作键"},
        {"ja_JP", "Cancel", "unknown", "キャンセル"}, {"ja_JP", "Cancel", "Menu", "Cancel"},
        {"ja_JP", "Not ours", "", "Not ours"},        {"en_US", "Cancel", "", "Cancel"},
    };
    for (const auto& [locale, text, context, translation] : cases) {
        GameManager::getInstance()->setEditorLocale(locale);
        EXPECT_STREQ(GameManager::tr(text, context), translation) << locale << " " << text << " " << context;
    }
    GameManager::purge();
}
