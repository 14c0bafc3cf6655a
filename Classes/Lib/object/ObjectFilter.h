#pragma once

#include "Lib/effects/FilterSource.h"

namespace norv {

class Object;

namespace data {
class FilterEffect;
}

// The filters that damage, invincibility and commands lay over an object's picture. Without a picture these functions
// do nothing.
void showFilter(Object* object, FilterSource source, const data::FilterEffect* filter);
void removeFilter(Object* object, FilterSource source, const data::FilterEffect* filter);
// Removes all filters whose bits are set, of all sources; bit n stands for FilterEffect type n.
void removeFilters(Object* object, int bits, float seconds);

} // namespace norv
