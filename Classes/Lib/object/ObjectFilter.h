#pragma once

namespace norv {

class Object;

namespace data {
class FilterEffect;
}

// The filters that damage, invincibility and commands lay over an object's picture. Without a picture these functions
// do nothing.
void showFilter(Object* object, const data::FilterEffect* filter, int imageOpacity); // opacity: 0 to 255
void removeFilter(Object* object, const data::FilterEffect* filter);
// Removes all filters whose bits are set; bit n stands for FilterEffect type n.
void removeFilters(Object* object, int bits, float seconds);

// Damage and invincibility read an image's transparency as its opacity; games are made to look right that way.
int getOpacityAsHurt(const data::FilterEffect* filter);

} // namespace norv
