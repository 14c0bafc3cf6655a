#include "platform/Platform.h"
#include "scene/AppDelegate.h"

using namespace cocos2d;

namespace {

// Testers start the player with an argument. Only then does a crash write a dump. Otherwise the system's own report
// comes.
void guardAgainstCrashes() {
    if (platform::commandLine().size() < 2) return;
    const int number = AppDelegate::getLogNumber();
    platform::installCrashHandler(platform::applicationFolder() + "player" +
                                  (number > 0 ? std::to_string(number) : "") + ".dmp");
}

} // namespace

int main(int argc, char** argv) {
    platform::setCommandLine(argc, argv);
    guardAgainstCrashes();
    AppDelegate application;
    return application.run();
}
