#pragma once
#include <cmath>

// A robot's rating as all pages show it: rounded up, but ignoring small errors from adding up.
inline int WholeRating(float rating) { return int(std::ceil(rating - 0.01f)); }
