#pragma once

namespace norv {

class Object;

namespace data {
class FilterEffect;
}

// What damage and invincibility lay over an object's picture. Without picture nothing happens.
void showFilter(Object* object, const data::FilterEffect* filter);
void removeFilter(Object* object, const data::FilterEffect* filter);

} // namespace norv
