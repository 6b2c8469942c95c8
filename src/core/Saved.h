#pragma once

// The fields that a record's text holds, in their order: TextRecord writes and reads them by this one list. It calls
// whoever asks with all of them at once; as a tuple each list would be compiled anew in every source that knows the
// record.
#define SAVED(...)                                                                  \
    auto Saved() {                                                                  \
        return [this](auto&& take) -> decltype(auto) { return take(__VA_ARGS__); }; \
    }                                                                               \
    auto Saved() const {                                                            \
        return [this](auto&& take) -> decltype(auto) { return take(__VA_ARGS__); }; \
    }
