#pragma once
#include <cmath>

// A robot's rating as every page writes it. What little it is too high by comes from adding up.
inline int WholeRating(float rating) { return int(std::ceil(rating - 0.01f)); }
