#pragma once

#include <string>

namespace cocos2d {

// The program's start-up derives from this class. Its destructor ends the engine.
class Application {
public:
    Application();
    virtual ~Application();
    static Application* getInstance();

    // Starts the program, runs turns until the director ends and gives 0; or 1 when the start-up failed.
    int run();

    virtual void initGLContextAttrs() {}
    virtual bool applicationDidFinishLaunching() = 0;
    virtual void applicationDidEnterBackground() {}  // the window was minimised
    virtual void applicationWillEnterForeground() {} // the window is back

    // The user's language as games name it: "en_US" in Britain, too. A language that no game is made in is given as it
    // is.
    static std::string getCurrentLanguageShortName();
    static int getCurrentLanguage(); // its row in the list of languages, else -1
};

} // namespace cocos2d
