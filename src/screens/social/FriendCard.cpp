#include "screens/social/FriendCard.h"

#include <algorithm>
#include <tuple>

#include "alliance/economy/AllianceGifts.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "core/GameTypes.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Item.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "platform/internet/Online.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/COwnedCharacter.h"
#include "player/items/RewardItem.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProfileData.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/SquadLook.h"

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
    card.won = card.challenge->won, card.lost = card.challenge->lost;  // newer than the numbers in the list of friends
    if (!card.challenge->result.empty()) card.due = eFriendDue::RESULT;
    else if (!card.challenge->isMine) card.due = eFriendDue::CHALLENGE;
    card.endsAt = card.challenge->endsAt;
    return card;
}

std::string TimeLeft(const QV_Challenge& challenge) {
    std::int64_t left = std::max<std::int64_t>(challenge.endsAt - GameClock::Seconds(), 0);
    return left < 3600 ? QVAsyncTimer::FormattedTime(left) : FormatText("{0}h {1}m", left / 3600, left / 60 % 60);
}

std::string NameOf(const QV_GiftRequest& wish) {
    Ptr<QV_Item> item = wish.Item();
    return item ? ItemLook::GetTitle(ItemInfo(RewardItem::FromItemName(item->name, 1))) : "";
}

// The open matters with friends: those that expire first come first, and results come last.
std::vector<FriendCard> AllDue() {
    std::vector<FriendCard> due;
    if (!QV_SignedIn::IsInitialized()) return due;
    for (auto& request : QV_FriendRequests::Own().requestList) {
        if (!request->IsOpen()) continue;
        due.push_back(CardOf(request->user, request->won, request->lost));
        due.back().due = eFriendDue::REQUEST, due.back().endsAt = request->expiresAt;
    }
    for (auto& one : QV_Friends::Own().friendList) {
        Ptr<QV_GiftRequest> wish = QV_GiftRequests::Own().GetGiftRequest(one->userName);
        if (!wish || !one->user || !AllianceGifts::AreAllowed() || !AllianceGifts::OfferFor(*wish)) continue;
        due.push_back(CardOf(one->user));
        due.back().due = eFriendDue::WISH, due.back().wish = wish, due.back().endsAt = wish->expiryTimeStamp;
    }
    for (auto& challenge : QV_Friends::Own().challenges)
        if (challenge->Waits()) due.push_back(FriendCard::Of(challenge));
    StableSort(due, {}, [](auto& card) {
        const bool isResult = card.due == eFriendDue::RESULT;
        return std::tuple(isResult, isResult && !card.challenge->IsUnfought(), card.endsAt < 1, card.endsAt);
    });
    return due;
}

}  // namespace

std::vector<FriendCard> FriendCard::All() {
    std::vector<FriendCard> cards;
    if (!QV_SignedIn::IsInitialized()) return cards;
    auto find = [&](const QV_User& user) {
        return std::ranges::find_if(cards, [&](auto& card) { return user.IsMatched(card.userName); });
    };
    for (const FriendCard& due : AllDue()) {
        auto known = find(*due.user);
        known == cards.end() ? cards.push_back(due) : known->more.push_back(due);
    }
    auto add = [&](const Ptr<QV_User>& user) {
        if (user && find(*user) == cards.end()) cards.push_back(Of(user));
    };
    for (auto& one : QV_Friends::Own().friendList) add(one->user);
    for (auto& challenge : QV_Friends::Own().challenges) add(challenge->user);  // includes players who are no friends
    StableSort(cards, std::greater(), [](auto& card) { return std::pair(card.due, card.isOnline); });
    return cards;
}

FriendCard FriendCard::Of(const Ptr<QV_User>& anybody) {
    FriendCard card = CardOf(anybody);
    return With(QV_Friends::Own().ChallengeWith(card.userName), card);
}
FriendCard FriendCard::Of(const Ptr<QV_Challenge>& one) { return With(one, CardOf(one->user)); }

// Asks the chat about each friend, because by itself it only reports players who are in the same rooms.
void FriendCard::SeeWhoIsHere() {
    QV_AsyncChat::TellOthers([](QV_ChatHandler& chat) {
        for (const FriendCard& card : All())
            if (!card.isMachine) chat.AskWhetherHere(card.userName);
    });
}

int FriendCard::Waiting() { return int(AllDue().size()); }

FriendCard FriendCard::Next() const {
    if (more.empty()) return *this;
    FriendCard next = more.front(), last = *this;
    last.more.clear();
    next.more.assign(more.begin() + 1, more.end()), next.more.push_back(last);
    return next;
}

std::string FriendCard::ShownName() const { return MachineSign::Name(name, isMachine); }

bool FriendCard::WaitsForAnswer() const { return challenge && challenge->isMine && challenge->result.empty(); }
const char* FriendCard::DuelKey() const {
    return !challenge || WaitsForAnswer() ? "k_FRIENDS_CHALLENGE"
           : challenge->result.empty()    ? "k_FRIENDS_ANSWER"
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
    if (IsSharedServiceGone()) return Localize("k_FRIENDS_SERVICE_GONE");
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
