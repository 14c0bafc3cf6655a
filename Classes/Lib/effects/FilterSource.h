#pragma once

namespace norv {

// What gives an object a filter. Of several filters of one kind, only that of the last source in this list is seen. The
// others go on beneath it, and each is seen again when those above it have ended. Only images never hide each other.
enum FilterSource : int { ofCommand, ofInvincibility, ofHit };

} // namespace norv
