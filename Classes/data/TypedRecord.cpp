#include "data/TypedRecord.h"

#include "script/JsProperties.h"

namespace norv::data {

void readOlderGroup(void* context, void* object, const char* name, const char* olderName, int* group) {
    int number = 0;
    if (!hasJsProperty(context, object, name) && getJsIntProperty(context, object, olderName, &number))
        *group = static_cast<int>(number - 1u); // unsigned, since no int comes before the least one
}

int getOlderGroupBits(void* context, void* object, const OlderGroupFlags& flags) {
    bool player = !flags.counts, enemy = !flags.counts;
    getJsBoolProperty(context, object, flags.player, &player);
    getJsBoolProperty(context, object, flags.enemy, &enemy);
    return (player == flags.counts ? 1 : 0) | (enemy == flags.counts ? 2 : 0);
}

} // namespace norv::data
