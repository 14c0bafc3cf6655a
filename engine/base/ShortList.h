#pragma once

#include <cstddef>
#include <vector>

namespace cocos2d {

// A list of plain values that keeps the usual few in itself. A crowd has thousands of lists that are read in every
// frame, and fetching a block of memory for each would take most of the time.
template<class Value, size_t usual>
class ShortList {
public:
    size_t size() const { return mSize; }
    bool empty() const { return mSize == 0; }
    const Value* begin() const { return mSize <= usual ? mFew : mMany.data(); }
    const Value* end() const { return begin() + mSize; }
    const Value& operator[](size_t index) const { return begin()[index]; }

    void clear() { mSize = 0; }
    void push_back(const Value& value) {
        if (mSize < usual) {
            mFew[mSize] = value;
        } else {
            addToMany(value);
        }
        ++mSize;
    }
    void assign(const std::vector<Value>& values) {
        clear();
        for (const Value& value : values) push_back(value);
    }

private:
    void addToMany(const Value& value) {
        if (mSize == usual) {
            mMany.reserve(4 * usual); // with room to grow, because the number changes all the time
            mMany.assign(mFew, mFew + usual);
        }
        mMany.push_back(value);
    }

    size_t mSize = 0;
    Value mFew[usual];
    std::vector<Value> mMany; // all values, when there are more than the usual few
};

} // namespace cocos2d
