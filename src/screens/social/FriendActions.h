#pragma once
#include <string>

#include "engine/base/Event.h"

struct ItemRequest;

// What a player can do with friends. Most functions ask the service, and then show the result.
namespace FriendActions {

// Asks another player for friendship. A player without a user name chooses one first.
void Ask(const std::string& userName, const std::string& name);
void Part(const std::string& userName, const std::string& name);  // ends a friendship
void Answer(const std::string& userName, bool accept);
void Wish(const ItemRequest& wanted);  // asks all friends for an item
void AnswerWish(const std::string& userName, bool gives);
void ShowCode();  // shows the player's friend code; whoever enters it becomes a friend
bool IsCode(const std::string& typed);
// Makes the player friends with the owner of a code. `answer` gets a text to show, and whether they are friends now.
void ComeByCode(const std::string& typed, Callback<const std::string&, bool> answer);

}  // namespace FriendActions
