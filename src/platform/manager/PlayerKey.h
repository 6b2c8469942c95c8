#pragma once
#include <initializer_list>
#include <string>

#include "engine/net/Http.h"

// By this secret the service knows whose game asks: what one player's game may do, no other can do in his name. It
// stands in the player's folder, beside his saves.
namespace PlayerKey {

std::string Get();  // made at the first call
// If it goes to one of these services, the game's own. Then it is led to no other address.
void AddTo(engine::HttpRequest& request, std::initializer_list<std::string> services);
void SetForTests(const std::string& key);  // empty: the player's own again

}  // namespace PlayerKey
