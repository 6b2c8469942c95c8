#pragma once
#include <optional>
#include <string>

#include "config/news/UIFeedNavigation.h"

// The destination of a press on news, a message or an offer.
struct ScreenTarget {
    UIFeedNavigation screen = UIFeedNavigation::NONE;
    std::string product{};
    // Whether to open the product's explanation at once. Unset: only if the product leaves nothing to choose.
    std::optional<bool> explains{};

    void Open() const;
    bool IsForSale() const;  // false if the product isn't sold now, or if the page of other games is empty
};
