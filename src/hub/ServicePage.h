#pragma once
#include <string>

#include "engine/base/Event.h"

// Opens a page of the service in the player's browser.
namespace ServicePage {

// The result is false if no browser opens or the service has no such page.
void Open(const std::string& page, Callback<bool> opened);

}  // namespace ServicePage
