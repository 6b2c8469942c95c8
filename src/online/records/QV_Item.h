#pragma once
#include <cstdint>
#include <string>

#include "online/records/QV_Types.h"

// Some units of an item of the service's catalogue.
class QV_Item {
public:
    QV_Item() = default;
    // Without a name it takes that of the catalogue.
    QV_Item(std::string id, std::string name, std::int64_t quantity, TextMap attributes = {});

    std::string id, name;
    std::int64_t quantity = 0;
    TextMap attributes;
};
