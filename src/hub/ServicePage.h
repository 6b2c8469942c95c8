#pragma once
#include <string>

#include "engine/base/Event.h"

namespace ServicePage {

// `opened` gets false if no browser opens or the service has no such page.
void Open(const std::string& page, Callback<bool> opened);

}  // namespace ServicePage
