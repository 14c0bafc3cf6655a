#pragma once

#include <cstddef>
#include <vector>

namespace cocos2d {

// A list of plain values that keeps the usual few in itself. Who has thousands of lists and reads them in every frame
// mostly waits for memory: so there is none of their own to fetch.
template<class Value, size_t usual>
class ShortList {
public:
    size_t size() const { return mSize; }
    bool empty() const { return mSize == 0; }
    const Value* begin() const { return mSize <= usual ? mFew : mMany.data(); }
    const Value* end() const { return begin() + mSize; }
    const Value& operator[](size_t index) const { return begin()[index]; }

    void clear() { mSize = 0; }
    void assign(const std::vector<Value>& values) {
        mSize = values.size();
        if (mSize <= usual) {
            for (size_t i = 0; i < mSize; ++i) mFew[i] = values[i];
        } else {
            if (mMany.empty()) mMany.reserve(4 * usual); // the number changes all the time
            mMany = values;
        }
    }

private:
    size_t mSize = 0;
    Value mFew[usual];
    std::vector<Value> mMany; // when there are more, all of them
};

} // namespace cocos2d
