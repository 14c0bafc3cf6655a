#pragma once

namespace norv {

class Object;

namespace data {
class FilterEffect;
}

// The filters that damage, invincibility and commands lay over an object's picture. Without picture nothing happens.
void showFilter(Object* object, const data::FilterEffect* filter, int imageOpacity); // 0 to 255, if it is an image
void removeFilter(Object* object, const data::FilterEffect* filter);
// All whose bits are set, bit n for the n-th row of the author's list.
void removeFilters(Object* object, int bits, float seconds);

// Damage and invincibility read an image's transparency as its opacity; games are made to look right that way.
int getOpacityAsHurt(const data::FilterEffect* filter);

} // namespace norv
