#pragma once

#include "proto/ItemPosting.h"

#include <functional>

// Some labels are no part of what a decoder posts when it is made: the names of the units, the blocks of the special
// ones. They come with the values. This lets the decoder post everything once, and hands the wanted items to the view.
void RepostFromDecoder(const std::function<bool(const ITEM_MSG&)>& wanted);
