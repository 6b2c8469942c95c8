#pragma once
#include <optional>
#include <string>

#include "config/news/UIFeedNavigation.h"

// What a press on a piece of news, a message or an offer leads to: a screen, in the store also a product there.
struct ScreenTarget {
    UIFeedNavigation screen = UIFeedNavigation::NONE;
    std::string product{};
    std::optional<bool> explains{};  // the product, at once; unset: unless there is something to choose in it

    void Open() const;
    bool IsForSale() const;  // or names no product
};
