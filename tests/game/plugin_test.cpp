#include "files/FileUtils.h"
#include "PlayedGame.h"

#include <gtest/gtest.h>

namespace fs = std::filesystem;

std::string& pluginCalls() {
    static std::string calls;
    return calls;
}

// The first copy of the plug-in runs, the second one doesn't want to.
TEST(Plugins, areCalledFromTheStartOfTheProjectToTheEndOfTheGame) {
    const fs::path plugins = cocos2d::FileUtils::getInstance()->getDefaultResourceRootPath() + "plugins/win32";
    fs::create_directories(plugins / "c.dll");
    fs::copy_file(PLUGIN, plugins / "a.dll", fs::copy_options::overwrite_existing);
    fs::copy_file(PLUGIN, plugins / "b.DLL", fs::copy_options::overwrite_existing);
    std::ofstream(plugins / "d.dll") << "no library";
    pluginCalls().clear();
    {
        const TestFolder folder;
        PlayedGame game(folder.write("game/data/project.json", projectDocument()));
        ASSERT_TRUE(game.start());
        game.turns(2);
    }
    fs::remove_all(plugins.parent_path());
    EXPECT_EQ(pluginCalls(), "initialize(player 1.0.0) initialize(player 1.0.0) "
                             "update update finalize ");
}
