#include "Lib/tiles/Slope.h"
#include "walls/Room.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <random>

using namespace cocos2d;
using namespace norv;

// Plays random small levels at 60 and at 30 frames a second, and checks what holds in every game: no object gets into a
// wall or under the ground, and an object that is alone neither leaps nor stands still where there is room. A level
// that shows a fault is printed when nothing more can be left out of it.

namespace {

constexpr int columns = 20, rowCount = 15;
constexpr float tile = 32;

struct Order {
    int tick;
    float x, y;
    bool jumps;
};

struct Member {
    enum Kind { walker, crate, post, lift } kind = walker;
    Vec2 feet;
    int width = 32, height = 48;
    float speed = 2;
    bool accelerates = false;
    std::vector<Order> orders;

    Box at(Vec2 place) const {
        const auto half = static_cast<float>(width) / 2;
        return {place.x - half, place.y, place.x + half, place.y + static_cast<float>(height)};
    }
};

bool isSolid(char cell) { return cell == '#' || cell == 'x'; } // the latter are belts

struct Level {
    bool isFromAbove = false;
    float gravity = 0.5f, jump = 9;
    float belt = 0; // how fast belts lead to the right
    int ticks = 400;
    std::vector<std::string> rows{rowCount, std::string(columns, '.')};
    std::vector<std::pair<Vec2, Vec2>> slopes;          // from left to right
    bool areSlopesInAir = false, areSlopesOpen = false; // the latter can be passed from below
    std::vector<Member> members;

    char& cell(int column, int row) { return rows[rowCount - 1 - row][column]; } // from below
    // Whether solid tiles overlap an area by more than a depth.
    bool isWall(const Box& area, float depth) const {
        for (int row = 0; row < rowCount; ++row) {
            for (int column = 0; column < columns; ++column) {
                if (!isSolid(rows[rowCount - 1 - row][column])) continue;
                const float x = static_cast<float>(column) * tile, y = static_cast<float>(row) * tile;
                const Vec2 gap = area.gapTo({x, y, x + tile, y + tile});
                if (gap.x < -depth && gap.y < -depth) return true;
            }
        }
        return false;
    }
    bool isUnderground(Vec2 feet) const {
        if (isFromAbove || areSlopesInAir) return false;
        return std::any_of(slopes.begin(), slopes.end(), [feet](const auto& slope) {
            const auto& [start, end] = slope;
            return feet.x > start.x && feet.x < end.x &&
                   feet.y < start.y + (end.y - start.y) * (feet.x - start.x) / (end.x - start.x) - 2;
        });
    }
    float getSteepness(const Box& area, float way) const { // of slopes over or under it that rise on this way
        float most = 0;
        for (const auto& [start, end] : slopes) {
            if (start.x > area.right + 3 || end.x < area.left - 3 || start.x == end.x) continue;
            most = std::max(most, (end.y - start.y) / (end.x - start.x) * way);
        }
        return most;
    }
};

// --- playing ---

std::string describeProject(const Level& level) {
    std::vector<std::string> animations, objects;
    for (const Member& member : level.members) {
        const std::string size = std::to_string(member.width) + ", " + std::to_string(member.height);
        const std::string areas = "'timelineInfoList': " + listed({area(0, key(0, "0, 0, " + size))}) +
                                  ", 'imageWidth': " + std::to_string(member.width) +
                                  ", 'imageHeight': " + std::to_string(member.height);
        animations.push_back(
            boxAnimation("'motionList': " + listed({boxMotion("'directionList': " + listed({boxDirection(areas)}))})));
        const std::string speed = std::to_string(member.speed);
        std::string members = "'animationId': " + std::to_string(animations.size()) + ", 'horizontalMove': " + speed +
                              ", 'verticalMove': " + speed + ", 'jumpInitialSpeed': " + std::to_string(level.jump) +
                              ", 'fallOnCollideWithWall': true";
        if (member.kind == Member::lift) members += ", 'gravity': 0, 'collideWithTileGroupBit': 0";
        if (member.kind >= Member::post) members += ", 'pushedbackByObject': false";
        if (member.accelerates) {
            members += ", 'normalAccelMove': true, 'horizontalAccel': 0.17, 'verticalAccel': 0.17,"
                       "'horizontalDecel': 0.3, 'verticalDecel': 0.3, 'horizontalMaxMove': " +
                       speed + ", 'verticalMaxMove': " + speed;
        }
        objects.push_back(solid(members));
    }
    return "'gameType': " + std::to_string(level.isFromAbove ? data::TopView : data::SideView) +
           ", 'animationList': " + listed(animations) + ", 'objectList': " + listed(objects);
}

std::string describeSlopes(const Level& level) {
    std::string text;
    for (const auto& [start, end] : level.slopes) {
        text += (text.empty() ? "" : ", ") + slope(static_cast<int>(text.size()) + 1, start, end, false,
                                                   level.areSlopesOpen ? "'passableFromLower': true" : "");
    }
    return text;
}

std::string describeBelts(const Level& level) {
    return "'tileData': {'4': {'tileGroup': 0, 'conditionType': 0, 'objectGroupBit': 7, 'moveXFlag': true, 'moveX': " +
           std::to_string(level.belt) + "}}";
}

class Game : public Play {
public:
    Game(const Level& level, int scale)
        : Play(level.rows, {}, false, scale, describeSlopes(level), describeBelts(level), describeProject(level)),
          mLevel(level) {
        scene->getGravity()->setGravity({0, level.isFromAbove ? 0 : -level.gravity});
        for (const Member& member : level.members) {
            mObjects.push_back(put(static_cast<int>(mObjects.size()) + 1, member.feet));
            mPlaces.push_back(member.feet);
        }
        mStill.resize(mObjects.size());
        mRises.resize(mObjects.size());
    }

    // Plays a frame and says what is wrong after it.
    std::string play(int tick) {
        std::vector<Order> orders;
        for (size_t i = 0; i < mObjects.size(); ++i) orders.push_back(follow(i, tick));
        ticks(scale);
        std::string fault;
        for (size_t i = 0; i < mObjects.size() && fault.empty(); ++i) {
            const Vec2 from = std::exchange(mPlaces[i], feetOf(mObjects[i]));
            if (mLevel.members[i].kind != Member::lift && tick > 2) fault = judge(i, orders[i], from);
        }
        return fault;
    }

private:
    Order follow(size_t i, int tick) {
        Order order{};
        for (const Order& next : mLevel.members[i].orders) {
            if (next.tick <= tick) order = next;
        }
        walk(mObjects[i], order.x, order.y);
        mObjects[i]->setInputDirectionId(order.x != 0 || order.y != 0 ? 6 : -1);
        if (order.jumps && order.tick + scale > tick && mObjects[i]->getFloor()) mObjects[i]->setJumpActionFlag(true);
        return order;
    }

    bool isFree(const Box& area) const {
        if (mLevel.isWall(area, 0.6f)) return false;
        std::vector<Slope*> near;
        layer()->getCollisionSlopeList(area.origin(), {area.right, area.top}, {}, near);
        return std::none_of(near.begin(), near.end(),
                            [&](const Slope* slope) { return slope->checkHitRect(area.grown(-0.6f, -0.6f).rect()); });
    }

    // For a whole step: who is faster than that may stop a little before a wall. On the ground it has to be so long
    // that even gentle slopes have risen.
    bool hasRoomAhead(const Member& member, Vec2 place, Vec2 way) const {
        const float step = std::max(member.speed * static_cast<float>(scale) + 1.5f, mLevel.isFromAbove ? 0 : 8.0f);
        const auto isFreeAlong = [&](float rise, float play) {
            for (float far = 2; far < step + 2; far += 2) {
                if (!isFree(member.at(place + way * far + Vec2(0, rise * far + play)))) return false;
            }
            return true;
        };
        if (mLevel.isFromAbove) return isFreeAlong(0, 0);
        return isFreeAlong(0, 0.5f) || isFreeAlong(mLevel.getSteepness(member.at(place), way.x), 0.5f);
    }

    std::string judge(size_t i, const Order& order, Vec2 from) {
        const Member& member = mLevel.members[i];
        const Vec2 place = mPlaces[i];
        if (mLevel.isWall(member.at(place), 2)) return "is in a wall";
        // Smaller ones fit under the open edge of a ledge.
        if (static_cast<float>(member.height) > tile && mLevel.isUnderground(place)) return "is under the ground";
        if (mObjects.size() > 1) return "";
        const auto steps = static_cast<float>(scale);
        const float rise = place.y - from.y, lastRise = std::exchange(mRises[i], rise);
        if (std::abs(place.x - from.x) > (member.speed + mLevel.jump) * steps) return "leaps";
        if (!mLevel.isFromAbove && leapsUp(member, order, from, lastRise, place)) return "leaps up";
        const bool walks = mLevel.isFromAbove
                               ? order.x != 0 || order.y != 0
                               : order.x != 0 && mObjects[i]->getFloor() && member.speed > std::abs(mLevel.belt);
        const bool stands = walks && place.distance(from) < 0.01f && hasRoomAhead(member, place, {order.x, order.y});
        mStill[i] = stands ? mStill[i] + 1 : 0;
        return mStill[i] > 30 ? "is stuck" : "";
    }

    // Only a jump or a slope lifts an object faster than it rose before.
    bool leapsUp(const Member& member, const Order& order, Vec2 from, float lastRise, Vec2 place) const {
        constexpr float play = 3; // objects step onto a floor that is so little above their feet
        const auto steps = static_cast<float>(scale);
        const float byJump = order.jumps ? mLevel.jump * steps : 0;
        const float slopeRise = mLevel.getSteepness(member.at(from).merged(member.at(place)), place.x - from.x);
        // On a steep slope a wall may end the way forward sooner than the way up.
        const float bySlope = slopeRise > 0 ? std::max(slopeRise, member.speed * steps) : 0;
        return place.y - from.y > std::max(lastRise, byJump) + bySlope + play;
    }

    const Level& mLevel;
    std::vector<Object*> mObjects;
    std::vector<Vec2> mPlaces;
    std::vector<float> mRises; // of the last frame
    std::vector<int> mStill;   // frames
};

struct Fault {
    std::string what;
    int tick = 0;
};

Fault findFault(const Level& level) {
    for (const int scale : {1, 2}) {
        Game game(level, scale);
        for (int tick = 0; tick < level.ticks; tick += scale) {
            const std::string fault = game.play(tick);
            if (!fault.empty()) return {fault + (scale > 1 ? " at 30 frames a second" : ""), tick};
        }
    }
    return {};
}

// --- making levels ---

struct Dice {
    std::minstd_rand random;
    int roll(int least, int most) { return least + static_cast<int>(random() % (most - least + 1)); }
    bool chance(int percent) { return roll(1, 100) <= percent; }
    template<class Value>
    Value pick(std::initializer_list<Value> values) {
        return *(values.begin() + roll(0, static_cast<int>(values.size()) - 1));
    }
};

enum Kind { platforms, hills, ledges, fromAbove, crowds, lifts, kindCount };
const char* const kindNames[] = {"platforms", "hills", "ledges", "seen from above", "crowd", "lifts"};

void buildPlatforms(Level& level, Dice& dice) {
    if (dice.chance(30)) level.belt = dice.pick({-1.25f, -0.75f, 0.75f, 1.25f});
    for (int i = dice.roll(3, 12); i > 0; --i) {
        const int column = dice.roll(1, 17), row = dice.roll(1, 9), length = dice.roll(1, 6);
        const char kind = level.belt != 0 && dice.chance(50) ? 'x' : dice.pick({'#', '#', '-'});
        const bool isStair = dice.chance(25);
        for (int step = 0; step < length && column + step < columns - 1; ++step) {
            for (int below = isStair ? step : 0; below >= 0; --below) {
                level.cell(column + step, isStair ? 1 + below : row) = isStair ? '#' : kind;
            }
        }
    }
}

// Filled below with tiles, or lines alone.
void buildHills(Level& level, Dice& dice) {
    const bool isFilled = dice.chance(75);
    int height = 1;
    for (int column = 1; column < columns - 1;) {
        const int length = std::min(dice.roll(1, 5), columns - 1 - column);
        const int next = dice.chance(30) ? height : std::clamp(height + dice.pick({-1, 1}) * dice.roll(1, 4), 1, 8);
        const auto heightAt = [&](int step) {
            return static_cast<float>(height) + static_cast<float>((next - height) * step) / static_cast<float>(length);
        };
        for (int step = 0; isFilled && step < length; ++step) {
            const float ground = std::min(heightAt(step), heightAt(step + 1)) + 0.001f;
            for (int row = 1; row < static_cast<int>(ground); ++row) level.cell(column + step, row) = '#';
        }
        if (next != height || !isFilled) {
            level.slopes.push_back({Vec2(static_cast<float>(column), static_cast<float>(height)) * tile,
                                    Vec2(static_cast<float>(column + length), static_cast<float>(next)) * tile});
        }
        column += length;
        height = next;
        if (isFilled && dice.chance(10)) height = std::clamp(height + dice.pick({-1, 1}), 1, 8); // a ledge
    }
    if (dice.chance(50)) return;
    for (int i = dice.roll(1, 4); i > 0; --i) { // ceilings
        const int first = dice.roll(1, 16), last = std::min(first + dice.roll(0, 5), columns - 2);
        float ground = 0;
        for (const auto& [start, end] : level.slopes) {
            if (start.x <= static_cast<float>(last + 1) * tile && end.x >= static_cast<float>(first) * tile)
                ground = std::max({ground, start.y, end.y});
        }
        int row = static_cast<int>(ground / tile);
        for (int column = first; column <= last; ++column) {
            while (level.cell(column, row) == '#') ++row;
        }
        row = std::min(row + dice.roll(1, 3), rowCount - 1);
        for (int column = first; column <= last; ++column) level.cell(column, row) = '#';
    }
}

// Floors in the air with slopes at their ends. Objects also get to them from below.
void buildLedges(Level& level, Dice& dice) {
    level.areSlopesInAir = true;
    level.areSlopesOpen = dice.chance(50);
    std::vector<Box> taken;
    for (int i = dice.roll(4, 12); i > 0; --i) {
        const Vec2 place(static_cast<float>(dice.roll(2, 17)), static_cast<float>(dice.roll(2, 8)));
        const int length = dice.roll(0, 4);
        const char kind = dice.pick({'#', '-', '-'});
        std::vector<std::pair<Vec2, Vec2>> slopes;
        Box all(place.x, place.y - 1, place.x + static_cast<float>(length), place.y);
        for (const int side : {-1, 1}) {
            Vec2 end(side < 0 ? all.left : all.right, place.y);
            for (int count = dice.roll(0, 2); count > 0; --count) {
                const Vec2 next =
                    end + Vec2(static_cast<float>(side * dice.roll(1, 4)), static_cast<float>(dice.roll(-2, 2)));
                slopes.push_back(side < 0 ? std::pair(next * tile, end * tile) : std::pair(end * tile, next * tile));
                all = all.merged({next.x, next.y, next.x, next.y});
                end = next;
            }
        }
        const bool fits = all.left >= 1 && all.right <= columns - 1 && all.bottom >= 1 && all.top < rowCount - 1;
        if (!fits || std::any_of(taken.begin(), taken.end(), [&](const Box& other) { return other.meets(all); }))
            continue;
        taken.push_back(all);
        level.slopes.insert(level.slopes.end(), slopes.begin(), slopes.end());
        for (int step = 0; step < length; ++step) {
            level.cell(static_cast<int>(place.x) + step, static_cast<int>(place.y) - 1) = kind;
        }
    }
}

// Slanted walls where two walls of tiles meet.
void cutCorners(Level& level, Dice& dice) {
    for (int column = 1; column < columns - 1; ++column) {
        for (int row = 1; row < rowCount - 1; ++row) {
            const bool isLeft = level.cell(column - 1, row) == '#', isBelow = level.cell(column, row - 1) == '#';
            if (level.cell(column, row) == '#' || isLeft == (level.cell(column + 1, row) == '#') ||
                isBelow == (level.cell(column, row + 1) == '#') || !dice.chance(50)) {
                continue;
            }
            const Vec2 corner(static_cast<float>(column), static_cast<float>(row));
            const bool falls = isLeft == isBelow;
            level.slopes.push_back(
                {(corner + Vec2(0, falls ? 1 : 0)) * tile, (corner + Vec2(1, falls ? 0 : 1)) * tile});
        }
    }
}

Member makeMember(Kind kind, bool isFirst, Dice& dice, int ticks) {
    Member member;
    const bool isAlone = kind <= fromAbove;
    if (!isAlone && !isFirst)
        member.kind = kind == lifts ? Member::lift : dice.pick({Member::walker, Member::crate, Member::post});
    member.width = dice.pick({16, 24, 32, 32, 48});
    member.height = dice.pick({16, 32, 32, 48, 64});
    member.speed = isAlone ? dice.pick({0.5f, 1.0f, 2.0f, 3.0f, 5.0f, 8.0f}) : dice.pick({1.0f, 2.0f, 3.0f, 4.0f});
    member.accelerates = isAlone && dice.chance(15);
    if (member.kind == Member::lift) {
        member.width = 64;
        member.height = 16;
    }
    if (member.kind == Member::crate || member.kind == Member::post) return member;
    const bool isVertical = dice.chance(60);
    for (int tick = dice.roll(0, 20), way = 1; tick < ticks; tick += 2 * dice.roll(5, 45), way = -way) {
        const auto side = static_cast<float>(way);
        if (member.kind == Member::lift) {
            member.orders.push_back({tick & ~1, isVertical ? 0 : side, isVertical ? side : 0, false});
        } else {
            const float x = dice.chance(25) ? 0 : dice.pick({-1.0f, 1.0f});
            const float y = kind == fromAbove && dice.chance(60) ? dice.pick({-1.0f, 1.0f}) : 0;
            member.orders.push_back({tick & ~1, x, y, dice.chance(kind == ledges ? 70 : 35)});
        }
    }
    return member;
}

Level makeLevel(Kind kind, unsigned seed) {
    Dice dice{std::minstd_rand(seed * kindCount + kind + 1)};
    dice.random.discard(10);
    Level level;
    level.isFromAbove = kind == fromAbove || (kind == crowds && dice.chance(30));
    level.gravity = dice.pick({0.3f, 0.5f, 0.7f, 1.0f});
    level.jump = dice.pick({6.0f, 9.0f, 11.0f});
    for (std::string& row : level.rows) row.front() = row.back() = '#';
    level.rows.front() = level.rows.back() = std::string(columns, '#');
    if (kind == hills) {
        buildHills(level, dice);
    } else if (kind == ledges) {
        buildLedges(level, dice);
    } else if (kind == fromAbove) {
        for (int i = dice.roll(5, 60); i > 0; --i) level.cell(dice.roll(1, 18), dice.roll(1, 13)) = '#';
        if (dice.chance(50)) cutCorners(level, dice);
    } else {
        buildPlatforms(level, dice);
    }
    const int count = kind <= fromAbove ? 1 : dice.roll(2, 5);
    for (int tries = 0; tries < 200 && static_cast<int>(level.members.size()) < count; ++tries) {
        Member member = makeMember(kind, level.members.empty(), dice, level.ticks);
        member.feet = {static_cast<float>(dice.roll(20, 310) * 2) + 0.25f, static_cast<float>(dice.roll(40, 440))};
        const Box area = member.at(member.feet);
        const auto isNear = [&](const Member& other) { return other.at(other.feet).meets(area.grown(2, 2)); };
        const auto isUnderground = [&](const auto& slope) {
            const auto [low, high] = std::minmax(slope.first.y, slope.second.y);
            return slope.first.x < area.right && slope.second.x > area.left && area.bottom < high + 1 &&
                   (!(level.isFromAbove || level.areSlopesInAir) || area.top > low - 1);
        };
        if (level.isWall(area, 0) || std::any_of(level.members.begin(), level.members.end(), isNear) ||
            std::any_of(level.slopes.begin(), level.slopes.end(), isUnderground)) {
            continue;
        }
        level.members.push_back(member);
    }
    return level;
}

// --- what is left of a faulty one ---

Level shrink(Level level) {
    const std::string what = findFault(level).what;
    const auto attempt = [&](auto change) {
        Level smaller = level;
        change(smaller);
        if (smaller.members.empty() || findFault(smaller).what != what) return false;
        level = smaller;
        return true;
    };
    const auto leaveOut = [&](auto getList) {
        bool isSmaller = false;
        for (size_t i = getList(level).size(); i-- > 0;) {
            isSmaller |= attempt(
                [&](Level& smaller) { getList(smaller).erase(getList(smaller).begin() + static_cast<long>(i)); });
        }
        return isSmaller;
    };
    // Without the tiles round it a slope is none that authors draw.
    const auto isAtSlope = [&](int column, int row) {
        const Vec2 place = Vec2(static_cast<float>(column), static_cast<float>(row)) * tile;
        return std::any_of(level.slopes.begin(), level.slopes.end(), [&](const auto& slope) {
            const auto [low, high] = std::minmax(slope.first.y, slope.second.y);
            return Box{slope.first.x, low, slope.second.x, high}.meets(
                {place.x, place.y, place.x + tile, place.y + tile});
        });
    };
    for (bool isSmaller = true; isSmaller;) {
        isSmaller = leaveOut([](Level & l) -> auto& { return l.members; });
        isSmaller |= leaveOut([](Level & l) -> auto& { return l.slopes; });
        for (size_t i = 0; i < level.members.size(); ++i) {
            isSmaller |= leaveOut([i](Level & l) -> auto& { return l.members[i].orders; });
        }
        for (int cell = 0; cell < columns * rowCount; ++cell) {
            if (level.cell(cell % columns, cell / columns) == '.' || isAtSlope(cell % columns, cell / columns))
                continue;
            isSmaller |= attempt([cell](Level& smaller) { smaller.cell(cell % columns, cell / columns) = '.'; });
        }
    }
    return level;
}

void print(const Level& level) {
    for (const std::string& row : level.rows) std::printf("%s\n", row.c_str());
    std::printf("gravity %g, jumps with %g, belts with %g%s%s\n", level.gravity, level.jump, level.belt,
                level.isFromAbove ? ", seen from above" : "", level.areSlopesOpen ? ", slopes open from below" : "");
    for (const auto& [start, end] : level.slopes) {
        std::printf("slope (%g, %g) to (%g, %g)\n", start.x, start.y, end.x, end.y);
    }
    for (const Member& member : level.members) {
        const char* const names[] = {"walker", "crate", "post", "lift"};
        std::printf("%s at (%g, %g), %d x %d, speed %g%s:", names[member.kind], member.feet.x, member.feet.y,
                    member.width, member.height, member.speed, member.accelerates ? ", accelerates" : "");
        for (const Order& order : member.orders) {
            std::printf(" %d (%g, %g)%s", order.tick, order.x, order.y, order.jumps ? " jump" : "");
        }
        std::printf("\n");
    }
}

} // namespace

// levels [levels of each kind, 1000 when left out] [first seed]
int main(int argc, char** argv) {
    const int count = argc > 1 ? std::atoi(argv[1]) : 1000, first = argc > 2 ? std::atoi(argv[2]) : 1;
    int faults = 0;
    for (int kind = 0; kind < kindCount; ++kind) {
        for (int seed = first; seed < first + count; ++seed) {
            const Level level = makeLevel(static_cast<Kind>(kind), static_cast<unsigned>(seed));
            if (level.members.empty() || findFault(level).what.empty()) continue;
            ++faults;
            const Level smallest = shrink(level);
            const Fault fault = findFault(smallest);
            std::printf("\n%s, seed %d: an object %s after %d ticks\n", kindNames[kind], seed, fault.what.c_str(),
                        fault.tick);
            print(smallest);
        }
    }
    std::printf("%d levels of each kind, %d with a fault\n", count, faults);
    return faults ? 1 : 0;
}
