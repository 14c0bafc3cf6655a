#include "files/FileUtils.h"
#include "platform/Platform.h"
#include "PlayedGame.h"

#include <gmock/gmock.h>

namespace fs = std::filesystem;
using testing::ContainsRegex;
using testing::HasSubstr;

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
    std::string log;
    cocos2d::setLogReceiver([&log](const std::string& line) { log += line + "\n"; });
    {
        const TestFolder folder;
        PlayedGame game(folder.write("game/data/project.json", projectDocument()));
        ASSERT_TRUE(game.start());
        game.turns(2);
    }
    cocos2d::setLogReceiver(nullptr);
    fs::remove_all(plugins.parent_path());
    EXPECT_THAT(log, HasSubstr("b.DLL is not used: its initialize gives false\n"));
    EXPECT_THAT(log, ContainsRegex("d.dll is not used: .*d.dll: [a-z]")); // and the loader's reason
    EXPECT_EQ(pluginCalls(), "initialize(player 1.0.0) initialize(player 1.0.0) "
                             "update update finalize ");
}
