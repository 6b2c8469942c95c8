/*
 * Sorts indices instead of the things themselves, calling back through a plain function pointer,
 * so this sort is compiled once for all types.
 */
#include "engine/base/Sort.h"

#include <algorithm>
#include <numeric>

namespace engine {

std::vector<std::uint32_t> StableOrder(std::size_t count, IsBefore isBefore, const void* things) {
    std::vector<std::uint32_t> order(count);
    std::iota(order.begin(), order.end(), 0u);
    std::stable_sort(order.begin(), order.end(),
                     [=](std::uint32_t a, std::uint32_t b) { return isBefore(things, a, b); });
    return order;
}

}  // namespace engine
