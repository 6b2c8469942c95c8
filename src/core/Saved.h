#pragma once

// Lists the fields that a record's text contains, in order. `TextRecord` uses the list to write and read them. The
// fields are passed to a function all at once, because tuples would be slow to compile in every source that includes
// the record.
#define SAVED(...)                                                                  \
    auto Saved() {                                                                  \
        return [this](auto&& take) -> decltype(auto) { return take(__VA_ARGS__); }; \
    }                                                                               \
    auto Saved() const {                                                            \
        return [this](auto&& take) -> decltype(auto) { return take(__VA_ARGS__); }; \
    }
