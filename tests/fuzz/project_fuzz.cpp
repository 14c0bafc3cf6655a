#include "data/Json.h"
#include "fuzz/exercise_project.h"
#include "platform/Platform.h"

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <random>
#include <rapidjson/stringbuffer.h>
#include <rapidjson/writer.h>

#ifdef __SANITIZE_ADDRESS__
#include <sanitizer/common_interface_defs.h>
#endif
#ifndef WITH_LIBFUZZER
#include <csignal>
#include <unistd.h>
#endif

using rapidjson::Document;
using rapidjson::Value;

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t length) {
    cocos2d::setLogReceiver([](const std::string&) {});
    std::string text(reinterpret_cast<const char*>(data), length);
    Document document;
    if (norv::data::json::parse(document, text)) exerciseProject(document);
    return 0;
}

#ifndef WITH_LIBFUZZER
namespace {

using Random = std::minstd_rand;

size_t below(Random& random, size_t count) { return random() % count; }

void collect(Value& value, std::vector<Value*>& all) {
    all.push_back(&value);
    if (value.IsObject()) {
        for (auto& member : value.GetObject()) collect(member.value, all);
    } else if (value.IsArray()) {
        for (Value& element : value.GetArray()) collect(element, all);
    }
}

// Any value takes the place of another, or something that no project holds does.
void damage(Document& document, Random& random) {
    std::vector<Value*> all;
    collect(document, all);
    for (size_t changes = 1 + below(random, 4); changes > 0; --changes) {
        Value* victim = all[1 + below(random, all.size() - 1)];
        switch (below(random, 8)) {
        case 0:
            victim->SetNull();
            break;
        case 1:
            *victim = Value(-1);
            break;
        case 2:
            *victim = Value(1e300);
            break;
        case 3:
            *victim = Value(2147483647);
            break;
        case 4:
            victim->SetArray();
            break;
        case 5:
            victim->SetObject();
            break;
        default: {
            Value other(*all[1 + below(random, all.size() - 1)], document.GetAllocator());
            *victim = other;
        }
        }
    }
}

std::string damagedText(const Document& document, Random& random) {
    rapidjson::StringBuffer buffer;
    rapidjson::Writer<rapidjson::StringBuffer> writer(buffer);
    document.Accept(writer);
    std::string text = buffer.GetString();
    for (size_t changes = 1 + below(random, 3); changes > 0; --changes) {
        const size_t place = below(random, text.size());
        if (below(random, 4) == 0) {
            text.erase(place, below(random, 10));
        } else {
            text[place] = "{}[],:\"\\-0e.tn \xff"[below(random, 17)];
        }
    }
    return text;
}

volatile sig_atomic_t currentCase = 0; // its number is all that is needed to see a failure again

void tellCase() {
    char line[60];
    const int length = std::snprintf(line, sizeof line, "\nfailed at: fuzz_project 1 %d\n", int(currentCase));
    if (write(STDERR_FILENO, line, length) < 0) return;
}

void giveUp(int) {
    tellCase();
    _exit(1);
}

void runCase(const Document& whole, int number) {
    // What the player can't do without, and one part of the rest: small documents are quick.
    Random random(static_cast<unsigned>(number) + 1);
    Document document(rapidjson::kObjectType);
    auto& allocator = document.GetAllocator();
    const auto& part = *(whole.MemberBegin() + below(random, whole.MemberCount()));
    for (const auto& member : whole.GetObject()) {
        const bool isSetting = !member.value.IsArray() || member.name == "playerCharacter";
        if (&member == &part || isSetting || member.name == "transitionPortalList")
            document.AddMember(Value(member.name, allocator), Value(member.value, allocator), allocator);
    }
    if (below(random, 4) == 0) {
        const std::string text = damagedText(document, random);
        LLVMFuzzerTestOneInput(reinterpret_cast<const uint8_t*>(text.data()), text.size());
    } else {
        damage(document, random);
        exerciseProject(document);
    }
}

} // namespace

int main(int argc, char** argv) {
    const double seconds = argc > 1 ? std::atof(argv[1]) : 60;
    const int first = argc > 2 ? std::atoi(argv[2]) : 0;
#ifdef __SANITIZE_ADDRESS__
    __sanitizer_set_death_callback(tellCase);
#else
    std::signal(SIGSEGV, giveUp);
    std::signal(SIGABRT, giveUp);
#endif
    std::signal(SIGALRM, giveUp); // a case that hangs

    std::ifstream file(FIXTURES "whole_project.json");
    const std::string text{std::istreambuf_iterator<char>(file), {}};
    Document whole;
    whole.Parse(text.c_str());
    if (whole.HasParseError()) return 1;
    cocos2d::setLogReceiver([](const std::string&) {});

    const auto start = std::chrono::steady_clock::now();
    const auto elapsed = [start] { return std::chrono::duration<double>(std::chrono::steady_clock::now() - start); };
    currentCase = first;
    do {
        alarm(20);
        runCase(whole, currentCase);
        currentCase = currentCase + 1;
    } while (elapsed().count() < seconds);
    std::printf("%d damaged documents were read or refused.\n", int(currentCase) - first);
}
#endif
