#include "graph/Actions.h"
#include "graph/Node.h"
#include "Lib/values/Sequence.h"
#include "Lib/values/Timer.h"
#include "Lib/values/ValueTimers.h"

#include <gtest/gtest.h>

using namespace cocos2d;
using norv::EventTimer;

TEST(EventTimer, callsItsFunctionsInTheOrderOfARun) {
    std::string calls;
    const RefPtr<EventTimer> timer = EventTimer::create();
    timer->setStartFunc([&] { calls += 's'; });
    timer->setProcessingFunc([&](float) { calls += 'p'; });
    const auto run = [&](float seconds) {
        calls.clear();
        timer->start(seconds, [&] { calls += 'e'; });
        for (int i = 0; i < 6; ++i) {
            timer->update(0.2f);
            calls += '.';
        }
        return calls;
    };
    EXPECT_EQ(run(0.5f), "sp.p.p.e...");
    EXPECT_EQ(run(0), "se.e.....") << "a run of no length ends twice";
    EXPECT_FALSE(timer->isProcessing());
}

TEST(EventTimer, ofTwoFunctionsFromOnePlaceTheFirstStays) {
    int last = 0;
    const RefPtr<EventTimer> timer = EventTimer::create();
    for (int number : {1, 2}) {
        timer->start(0.1f, [&last, number] { last = number; });
        timer->update(1);
        timer->update(1);
    }
    EXPECT_EQ(last, 1);
}

TEST(EventTimer, mayBeReleasedByItsOwnFunction) {
    auto timer = RefPtr<norv::TimerFlip>::adopt(new norv::TimerFlip);
    timer->init();
    timer->setProcessingFunc([&](float) { timer = nullptr; });
    timer->start(false, true, 1);
    timer->update(0.5f);
    EXPECT_EQ(timer, nullptr);
}

TEST(Tweens, numbersEaseOutAndColoursMoveEvenly) {
    const RefPtr<norv::TimerFloat> number = norv::TimerFloat::create(0);
    number->setValue(10, 1);
    for (float expected : {4.375f, 7.5f, 9.375f, 10.0f, 10.0f}) {
        number->setValue(10, 9); // a move with the same target goes on
        number->update(0.25f);
        EXPECT_FLOAT_EQ(number->getValue(), expected);
    }
    EXPECT_FALSE(number->isChanged());

    const RefPtr<norv::TimerVec2> place = norv::TimerVec2::create({0, 100});
    place->setValue({10, 0}, 1);
    place->update(0.25f);
    EXPECT_EQ(place->getValue(), Vec2(4.375f, 56.25f));

    const RefPtr<norv::TimerColor> color = norv::TimerColor::create({100, 0, 0});
    color->addValue({200, 10, 100}, 1);
    EXPECT_EQ(color->getNextValue(), Color3B(44, 10, 100)) << "bytes wrap";
    color->update(0.5f);
    EXPECT_EQ(color->getValue(), Color3B(72, 5, 50));
}

TEST(Tweens, aNewMoveBeginsWhereTheLastOneHasGotTo) {
    const RefPtr<norv::TimerFloat> number = norv::TimerFloat::create(0);
    number->setValue(8, 1);
    number->update(0.5f);
    number->setValue(0, 0);
    EXPECT_EQ(number->getPreValue(), 6);
    number->update(0.5f);
    EXPECT_EQ(number->getValue(), 0);
}

TEST(Tweens, aFlipPassesThroughZero) {
    const RefPtr<norv::TimerFlip> flip = norv::TimerFlip::create();
    flip->start(false, true, 1);
    flip->update(0.5f);
    EXPECT_EQ(flip->getScale(), 0);
    flip->update(0.5f);
    EXPECT_TRUE(flip->getFlip());
    flip->start(true, false, 0);
    flip->update(0.5f);
    EXPECT_EQ(flip->getScale(), 1);
}

TEST(ValueTimer, restsWhilePausedAndEasesAsItIsTold) {
    using Timer = norv::ValueTimer<float>;
    const RefPtr<Timer> timer = Timer::create(0);
    timer->ease = [](float from, float to, float seconds, float elapsed) {
        return from + (to - from) * elapsed / seconds;
    };
    timer->setValue(10, 1);
    const struct {
        int stateBefore;
        float value;
        int stateAfter;
    } updates[] = {{Timer::startRequested, 2.5f, Timer::running},
                   {Timer::paused, 2.5f, Timer::paused},
                   {Timer::resuming, 2.5f, Timer::running},
                   {Timer::running, 5, Timer::running},
                   {Timer::running, 7.5f, Timer::running},
                   {Timer::running, 10, Timer::ending},
                   {Timer::ending, 10, Timer::idle}};
    for (const auto& [before, value, after] : updates) {
        timer->setState(before);
        timer->update(0.25f);
        EXPECT_EQ(timer->getValue(), value);
        EXPECT_EQ(timer->getState(), after);
    }
}

TEST(Stopwatch, countsOnlyWhileStarted) {
    const RefPtr<norv::Timer> watch = norv::Timer::create();
    watch->stop();
    watch->laptime();
    EXPECT_EQ(watch->getCount(), 0u);
    watch->start();
    watch->laptime();
    watch->laptime();
    watch->stop();
    watch->stop();
    EXPECT_EQ(watch->getCount(), 3u);
    EXPECT_LE(watch->getMinSeconds(), watch->getAverageSeconds());
    EXPECT_LE(watch->getAverageSeconds(), watch->getMaxSeconds());
}

TEST(WaitingSequence, asksOnceAFrameAndGoesOnAsSoonAsTheAnswerIsYes) {
    const RefPtr<Node> node = Node::create();
    int asked = 0, called = 0;
    bool answer = false;
    const RefPtr<norv::Sequence> sequence =
        norv::Sequence::create(DelayTime::create(1), DelayTime::create(0.7f), norv::IfCallFunc::create([&] {
                                   ++asked;
                                   return answer;
                               }),
                               CallFunc::create([&] { ++called; }), nullptr);
    sequence->startWithTarget(node);
    int frame = 0;
    for (; frame < 200 && !sequence->isDone(); ++frame) {
        const int before = asked;
        answer = frame >= 150;
        sequence->step(1 / 60.0f);
        EXPECT_LE(asked, before + 1);
        EXPECT_EQ(asked > 0, frame >= 102) << frame; // the wait ends 1.7 seconds after the first step
        EXPECT_EQ(called, answer) << frame;
    }
    EXPECT_EQ(frame, 151);
}

TEST(WaitingSequence, endsWhenItsLastTimedStepBegins) {
    const RefPtr<Node> node = Node::create();
    const RefPtr<norv::Sequence> sequence = norv::Sequence::create(DelayTime::create(1), MoveBy::create(1, {10, 0}));
    sequence->startWithTarget(node);
    for (int i = 0; i <= 4; ++i) {
        EXPECT_FALSE(sequence->isDone());
        sequence->step(0.25f);
    }
    EXPECT_TRUE(sequence->isDone());
    EXPECT_EQ(norv::Sequence::create(nullptr), nullptr);
}
