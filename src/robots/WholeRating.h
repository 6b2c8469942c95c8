#pragma once
#include <cmath>

// Rounds a rating up, but ignores small errors from calculating it.
inline int WholeRating(float rating) { return int(std::ceil(rating - 0.01f)); }
