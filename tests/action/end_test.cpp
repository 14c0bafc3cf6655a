#include "action/Commands.h"

using namespace norv;

namespace {

std::string playSelf(int actionId) { return actionExec(-2, -1, actionId); }

// Pushes whatever is near, in each frame or once.
std::string pushAll(bool once) {
    return command(5, "objectPushPull",
                   "'targettingType': 1, 'targetObjectId': -3, 'circleDistance': 100, 'effectValue': 1, "
                   "'oneTimeEffect': " +
                       std::string(once ? "true" : "false"));
}

// A number that is shown while all objects stand still.
std::string showNumber(const std::string& end) {
    return command(26, "messageShow", "'fontId': 1, 'objectStop': true, " + end);
}

} // namespace

// The object loses its last HP in its first action. The scripts among its commands note their numbers.
TEST(End, isOverWhenTheLastCommandsHaveDoneTheirWork) {
    const struct {
        const char* name;
        std::string rest;                       // of the first action, after a wait of 10 frames
        std::initializer_list<std::string> end; // the commands for the end
        std::string dying;                      // the second action
        const char* seen;
        int least, most; // frames until the object has gone
    } cases[] = {
        {"nothing is left", "", {script()}, "", "1", 10, 13},
        {"a wait is the last command", "", {script(), wait(100)}, "", "1", 30, 33},
        {"the last command begins an action", "", {playSelf(2)}, listed({script(), wait(100), script()}), "13", 30, 34},
        {"last actions in a ring", playSelf(2), {playSelf(2)}, listed({script(), playSelf(1)}), "1", 20, 24},
        {"a field of force never ends", pushAll(false), {script()}, "", "1", 10, 13},
        {"a push is made once", pushAll(true), {pushAll(true), script()}, "", "2", 10, 13},
        {"the action leads on", playSelf(1), {script()}, "", "1", 10, 13},
        {"the action changes the object", changeInto(1), {script()}, "", "1", 10, 13},
        {"the action destroys the object", command(10), {wait(50), script()}, "", "2", 20, 23},
        {"the action disables the object", command(12), {wait(50), script()}, "", "2", 20, 23},
        {"the last words are read", "", {showNumber("'duration300': 100"), script()}, "", "2", 30, 34},
        {"the object disables itself", "", {command(12), wait(100)}, "", "", 10, 13},
        {"words that never end stop no game", "", {showNumber("'durationUnlimited': true"), script()}, "", "2", 10, 13},
    };
    for (const auto& [name, rest, end, dying, seen, least, most] : cases) {
        SCOPED_TRACE(name);
        const std::string first = rest.empty() ? commands({wait(50)}) : commands({wait(50), rest});
        const std::string second = dying.empty() ? "" : "'objCommandList': " + dying;
        SettledWorld world({object(with(atItsEnd(end), "'gravity': 0, 'disappearWhenHp0': true, 'actionList': " +
                                                           listed({action(first), action(second)})))},
                           {placed(1, 100, 100)}, "", "'fontList': [{'id': 1, 'fontName': 'arial', 'fontSize': 20}]");
        const Scripts scripts;
        world.at(1)->getPlayObjectData()->setHp(0);
        int frames = 0;
        while (frames < 100 && world.at(1)) world.frames(1), ++frames;
        EXPECT_EQ(scripts.takeSeen(), seen);
        EXPECT_GE(frames, least);
        EXPECT_LE(frames, most);
    }
}
