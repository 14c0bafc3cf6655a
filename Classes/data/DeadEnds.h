#pragma once

#include <atomic>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace norv::data {

// The numbers of a project document that lead to no record, by kind and number: "Object", 77. Other members make many
// of these numbers meaningless, so a number is only reported when the game looks for its record.
class DeadEnds {
public:
    void add(std::string_view kind, int number, const std::string& place);
    void tell(std::string_view kind, int number) const; // once for each number, on any thread

private:
    struct DeadEnd {
        std::vector<std::string> places; // the first places of the number
        int count = 0;
        mutable std::atomic_flag isTold;
    };
    std::map<std::pair<std::string_view, int>, DeadEnd> mDeadEnds;
};

} // namespace norv::data
