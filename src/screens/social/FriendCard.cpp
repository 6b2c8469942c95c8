#include "screens/social/FriendCard.h"

#include <algorithm>

#include "app/GameTypes.h"
#include "characters/COwnedCharacter.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "economy/RewardItem.h"
#include "economy/XpLevels.h"
#include "engine/base/Text.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_SignedIn.h"
#include "plugins/internet/QVAsyncTimer.h"
#include "save/PlayerProfileData.h"
#include "screens/items/ItemLook.h"
#include "ui/SquadLook.h"

namespace {

FriendCard CardOf(const Ptr<QV_User>& who, int won, int lost) {
    const QV_User& user = *who;
    FriendCard card{.userName = user.userName, .name = AsyncGameManager::GetUserName(user), .user = who};
    PlayerProfileData profile = PlayerProfileData::Of(user);
    if (auto first = profile.FirstRobot()) card.robot = first->m_character->Info();
    card.level = std::max(profile.playerLevel, 1), card.won = won, card.lost = lost;
    bool hasLeft = profile::Text(user.clanMiscData, "currently_joined") == "0";
    if (std::string tag = profile::Text(user.clanMiscData, "clan_tag"); !tag.empty() && !hasLeft)
        card.alliance = "[" + tag + "]";
    card.isMachine = user.bIsBot;
    card.isOnline = !user.bIsBot && QV_AsyncChat::IsConnected() &&
                    QV_AsyncChat::Instance->ChatHandler()->IsUserConnected(user.userName);
    return card;
}

FriendCard CardOf(const Ptr<QV_User>& anybody) {
    Ptr<QV_Friend> known = QV_Friends::Own().Find(anybody->userName);
    FriendCard card = known && known->user ? CardOf(known->user, known->won, known->lost) : CardOf(anybody, 0, 0);
    card.isFriend = bool(known);
    return card;
}

FriendCard With(const Ptr<QV_Challenge>& challenge, FriendCard card) {
    card.challenge = challenge;
    if (!challenge) return card;
    card.won = card.challenge->won, card.lost = card.challenge->lost;  // told later than the list of friends
    if (!card.challenge->result.empty()) card.due = eFriendDue::RESULT;
    else if (!card.challenge->isMine) card.due = eFriendDue::CHALLENGE;
    return card;
}

// Short enough for a row.
std::string TimeLeft(const QV_Challenge& challenge) {
    std::int64_t left = std::max<std::int64_t>(challenge.endsAt - GameClock::Seconds(), 0);
    return left < 3600 ? QVAsyncTimer::FormattedTime(left) : FormatText("{0}h {1}m", left / 3600, left / 60 % 60);
}

std::string NameOf(const QV_GiftRequest& wish) {
    Ptr<QV_Item> item = wish.Item();
    return item ? ItemLook::GetTitle(ItemInfo(RewardItem::FromItemName(item->name, 1))) : "";
}

// What a friend needs and what there is to fight out with him wait side by side: each has a time of its own.
void AddCards(std::vector<FriendCard>& cards, const Ptr<QV_User>& user) {
    const std::size_t before = cards.size();
    for (auto& one : QV_Friends::Own().challenges)
        if (one->user->IsMatched(user->userName) && one->Waits()) cards.push_back(FriendCard::Of(one));
    FriendCard card = FriendCard::Of(user);
    card.wish = QV_GiftRequests::Own().GetGiftRequest(card.userName);
    if (card.wish) card.due = eFriendDue::WISH;
    if (card.wish || cards.size() == before) cards.push_back(card);
}

}  // namespace

std::vector<FriendCard> FriendCard::All() {
    std::vector<FriendCard> cards;
    if (!QV_SignedIn::IsInitialized()) return cards;
    for (auto& one : QV_Friends::Own().friendList)
        if (one->user) AddCards(cards, one->user);
    for (auto& challenge : QV_Friends::Own().challenges)  // also with who is no friend
        if (!challenge->IsOver() &&
            std::ranges::none_of(cards, [&](auto& card) { return challenge->user->IsMatched(card.userName); }))
            AddCards(cards, challenge->user);
    for (auto& request : QV_FriendRequests::Own().requestList) {
        if (!request->IsOpen()) continue;
        cards.push_back(CardOf(request->user, request->won, request->lost)), cards.back().due = eFriendDue::REQUEST;
    }
    std::ranges::stable_sort(cards, std::greater(), [](auto& card) { return std::pair(card.due, card.isOnline); });
    return cards;
}

FriendCard FriendCard::Of(const Ptr<QV_User>& anybody) {
    FriendCard card = CardOf(anybody);
    return With(QV_Friends::Own().ChallengeWith(card.userName), card);
}
FriendCard FriendCard::Of(const Ptr<QV_Challenge>& one) { return With(one, CardOf(one->user)); }

// Who is in the player's own rooms is known anyway; friends may be in none of them.
void FriendCard::SeeWhoIsHere() {
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) {
        for (const FriendCard& card : All())
            if (!card.isMachine) chat.AskWhetherHere(card.userName);
    });
}

int FriendCard::Waiting() {
    if (!QV_SignedIn::IsInitialized()) return 0;
    return QV_FriendRequests::Own().PendingReplies() + QV_GiftRequests::Own().PendingReplies() +
           int(std::ranges::count_if(QV_Friends::Own().challenges, [](auto& one) { return one->Waits(); }));
}

std::string FriendCard::ShownName() const { return MachineSign::Name(name, isMachine); }

bool FriendCard::WaitsForHim() const { return challenge && challenge->isMine && challenge->result.empty(); }
const char* FriendCard::DuelKey() const {
    return !challenge || WaitsForHim() ? "k_FRIENDS_CHALLENGE"
           : challenge->result.empty() ? "k_FRIENDS_ANSWER"
                                       : "k_CHALLENGE_SEE";
}

bool FriendCard::MayFight() const { return level >= XpLevels::UnlockLevel(eGameMode::PVP_EVENT); }

std::string FriendCard::State() const {
    if (due == eFriendDue::REQUEST) return Localize("k_FRIENDS_ASKS");
    if (due == eFriendDue::WISH) return Localize("k_FRIENDS_NEEDS");
    if (due == eFriendDue::RESULT)
        return challenge->IsUnfought()
                   ? Localize("k_CHALLENGE_UNFOUGHT")
                   : Localize("k_CHALLENGE_OVER_" + ToUpper(challenge->result), challenge->own, challenge->theirs);
    if (due == eFriendDue::CHALLENGE) return Localize("k_CHALLENGE_TURN", TimeLeft(*challenge));
    if (challenge) return Localize("k_CHALLENGE_WAITS", TimeLeft(*challenge));
    if (isMachine && !MayFight()) return Localize("k_FRIENDS_YOUNG", XpLevels::UnlockLevel(eGameMode::PVP_EVENT));
    return Localize(isMachine ? "k_FRIENDS_READY" : isOnline ? "k_FRIENDS_HERE" : "k_FRIENDS_AWAY");
}
std::string FriendCard::Task() const {
    if (due == eFriendDue::WISH)
        return Localize("k_FRIENDS_NEEDS_LEFT", NameOf(*wish), int(wish->itemsReceived), int(wish->quantity));
    if (due == eFriendDue::RESULT)
        return Localize((challenge->IsUnfought() ? "k_CHALLENGE_" : "k_CHALLENGE_END_") + ToUpper(challenge->result),
                        ShownName(), challenge->own, challenge->theirs);
    if (due == eFriendDue::CHALLENGE) {
        Ptr<QV_Challenge> own = QV_Friends::Own().StandingWith(userName);
        return own ? Localize("k_CHALLENGE_BOTH", ShownName(), challenge->theirs, own->own)
                   : Localize("k_CHALLENGE_SET", ShownName(), challenge->theirs, TimeLeft(*challenge));
    }
    if (challenge) return Localize("k_CHALLENGE_STANDS_STILL", challenge->own, ShownName());
    if (due != eFriendDue::REQUEST) return "";
    return won + lost ? Localize("k_FRIENDS_FOUGHT", won, lost) : Localize("k_FRIENDS_WANTS", ShownName());
}

std::string FriendCard::Face(const SquadInfo& robot) { return robot.Valid() ? SquadLook::Portrait(robot) : ""; }
