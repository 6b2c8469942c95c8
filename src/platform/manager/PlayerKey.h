#pragma once
#include <initializer_list>
#include <string>

#include "engine/net/Http.h"

// The player's secret key. Services use it to recognise the player's game, so that no other game can act in the
// player's name. It is stored in the player's folder, beside the saves.
namespace PlayerKey {

std::string Get();  // creates the key on the first call
// Adds the key to a request if it goes to one of `services`. The request then follows no redirects.
void AddTo(engine::HttpRequest& request, std::initializer_list<std::string> services);
void SetForTests(const std::string& key);  // an empty key restores the player's own

}  // namespace PlayerKey
