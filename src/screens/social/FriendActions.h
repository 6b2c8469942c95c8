#pragma once
#include <string>

#include "engine/base/Event.h"

struct ItemRequest;

namespace FriendActions {

// Asks another player for friendship.
void Ask(const std::string& userName, const std::string& name);
void Part(const std::string& userName, const std::string& name);
void Answer(const std::string& userName, bool accept);
void Wish(const ItemRequest& wanted);
void AnswerWish(const std::string& userName, bool gives);
void ShowCode();
bool IsCode(const std::string& typed);
// Makes the player friends with the owner of a code. `answer` gets a text to show, and whether they are friends now.
void ComeByCode(const std::string& typed, Callback<const std::string&, bool> answer);

}  // namespace FriendActions
