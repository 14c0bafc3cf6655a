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
            mMany.reserve(4 * usual); // the number changes all the time
            mMany.assign(mFew, mFew + usual);
        }
        mMany.push_back(value);
    }

    size_t mSize = 0;
    Value mFew[usual];
    std::vector<Value> mMany; // when there are more, all of them
};

} // namespace cocos2d
