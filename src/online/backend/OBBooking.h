#pragma once
#include <cstdint>
#include <string>

#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"

// What a member put into the wallet of his alliance; below zero: took out for it.
struct OBBooking {
    std::string user;
    std::int64_t time = 0;  // seconds since 1970
    OrderedMap<std::string, double> currencies;
    FIELDS(user, time, currencies)
};
