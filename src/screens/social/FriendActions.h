#pragma once
#include <string>

#include "engine/base/Event.h"

struct ItemRequest;

// What a player does with his friends. Each asks the service, and says how it went.
namespace FriendActions {

void Ask(const std::string& userName, const std::string& name);  // who has no name yet gets one first
void Part(const std::string& userName, const std::string& name);
void Answer(const std::string& userName, bool accept);
void Wish(const ItemRequest& wanted);  // all friends hear of it
void AnswerWish(const std::string& userName, bool gives);
void ShowCode();  // the player's own: who types it in is his friend
bool IsCode(const std::string& typed);
// By somebody's code. The answer is what to say, and whether they are friends now.
void ComeByCode(const std::string& typed, Callback<const std::string&, bool> answer);

}  // namespace FriendActions
