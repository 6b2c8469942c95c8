#pragma once
#include <tuple>

// The fields that a record's text holds, in their order: TextRecord writes and reads them by this one list.
#define SAVED(...)                                    \
    auto Saved() { return std::tie(__VA_ARGS__); }    \
    auto Saved() const { return std::tie(__VA_ARGS__); }
