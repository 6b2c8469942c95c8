#pragma once
#include <string>

#include "engine/base/Event.h"

// A page of the service in the player's browser.
namespace ServicePage {

// False where no browser opens, or the service has none.
void Open(const std::string& page, Callback<bool> opened);

}  // namespace ServicePage
