#pragma once
#include <initializer_list>
#include <string>

#include "engine/net/Http.h"

// A secret key by which services recognise the players of this machine, so that no other game can act in their name.
namespace PlayerKey {

std::string Get();  // creates the key if there is none
// Adds the key to a request if it goes to one of `services`. The request then follows no redirects.
void AddTo(engine::HttpRequest& request, std::initializer_list<std::string> services);
void SetForTests(const std::string& key);  // an empty key restores the player's own

}  // namespace PlayerKey
