#pragma once
#include <string>

// What a player does with his friends. Each asks the service, and says how it went.
namespace FriendActions {

void Ask(const std::string& userName, const std::string& name);  // who has no name yet gets one first
void Part(const std::string& userName, const std::string& name);
void Answer(const std::string& userName, bool accept);
void ShowCode();  // the player's own: who types it in is his friend

}  // namespace FriendActions
