/*
 * Sorts in two steps: `StableOrder` finds the sorted order as indices, then `StableSort` moves the
 * elements into it. The list stays unchanged until all comparing is done.
 */
#pragma once
#include <cstdint>
#include <functional>
#include <vector>

namespace engine {

using IsBefore = bool (*)(const void* things, std::uint32_t a, std::uint32_t b);
// Returns the sorted order of `count` things, as their indices. Equal things keep their order.
std::vector<std::uint32_t> StableOrder(std::size_t count, IsBefore isBefore, const void* things);

// Like std::ranges::stable_sort, but compiles faster.
template <class List, class Less = std::ranges::less, class Of = std::identity>
void StableSort(List& list, Less less = {}, Of of = {}) {
    auto begin = list.begin();
    struct Things {
        decltype(list.begin()) first;
        Less& less;
        Of& of;
    } things{begin, less, of};
    // Captures nothing, as only then does a lambda convert to a function pointer. What it needs
    // arrives through `all`.
    IsBefore isBefore = [](const void* all, std::uint32_t a, std::uint32_t b) {
        auto& [first, less, of] = *static_cast<const Things*>(all);
        return bool(std::invoke(less, std::invoke(of, first[a]), std::invoke(of, first[b])));
    };
    std::vector<std::uint32_t> order = StableOrder(list.size(), isBefore, &things);
    // Follows each cycle of the order, with one element held aside. For 30, 10, 20 the order is 1,
    // 2, 0: 30 is kept, 10 moves to place 0, 20 to place 1, and 30 fills place 2. Setting
    // `order[at] = at` marks a place as done, so later starts skip it.
    for (std::uint32_t start = 0; start < order.size(); ++start) {
        if (order[start] == start) continue;
        auto kept = std::move(begin[start]);
        std::uint32_t at = start;
        for (std::uint32_t from; (from = order[at]) != start; at = from)
            begin[at] = std::move(begin[from]), order[at] = at;
        begin[at] = std::move(kept), order[at] = at;
    }
}

}  // namespace engine

using engine::StableSort;
