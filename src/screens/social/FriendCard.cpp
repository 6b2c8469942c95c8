#include "screens/social/FriendCard.h"

#include <algorithm>

#include "characters/COwnedCharacter.h"
#include "characters/CharMasterCollection.h"
#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "engine/widgets/UILabel.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/AsyncGameManager.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_SignedIn.h"
#include "save/PlayerProfileData.h"

namespace {

FriendCard CardOf(const QV_User& user, eFriendDue due, int won, int lost) {
    FriendCard card{.userName = user.userName, .name = AsyncGameManager::GetUserName(user)};
    PlayerProfileData profile;
    profile.Load(user.extras);
    if (auto best = profile.GetTopCharacters(1)[0]) card.robot = {best->m_CharacterName, best->m_RarityType};
    card.level = std::max(profile.playerLevel, 1), card.won = won, card.lost = lost;
    if (std::string tag = user.clanMiscData.contains("clan_tag") ? user.clanMiscData.at("clan_tag") : ""; !tag.empty())
        card.alliance = "[" + tag + "]";
    card.isMachine = user.bIsBot;
    card.isOnline = !user.bIsBot && QV_AsyncChat::IsConnected() &&
                    QV_AsyncChat::Instance->ChatHandler()->IsUserConnected(user.userName);
    card.due = due;
    return card;
}

}  // namespace

std::vector<FriendCard> FriendCard::All() {
    std::vector<FriendCard> cards;
    if (!QV_SignedIn::IsInitialized()) return cards;
    for (auto& request : QV_FriendRequests::Own().requestList)
        cards.push_back(CardOf(*request->user, eFriendDue::REQUEST, request->won, request->lost));
    for (auto& one : QV_Friends::Own().friendList)
        if (one->user) cards.push_back(CardOf(*one->user, eFriendDue::NONE, one->won, one->lost));
    std::ranges::stable_sort(cards, std::greater(), [](auto& card) { return std::pair(card.due, card.isOnline); });
    return cards;
}

int FriendCard::Waiting() {
    return QV_SignedIn::IsInitialized() ? QV_FriendRequests::Own().PendingReplies() : 0;
}

std::string FriendCard::State() const {
    if (due == eFriendDue::REQUEST) return Localize("k_FRIENDS_ASKS");
    return Localize(isMachine ? "k_FRIENDS_READY" : isOnline ? "k_FRIENDS_HERE" : "k_FRIENDS_AWAY");
}
std::string FriendCard::Task() const {
    if (due != eFriendDue::REQUEST) return "";
    return won + lost ? Localize("k_FRIENDS_FOUGHT", won, lost) : Localize("k_FRIENDS_WANTS", UILabel::Plain(name));
}

std::string FriendCard::Face(const SquadInfo& robot) {
    auto details = CharMasterCollection::Instance().GetCharacter(robot.ID, robot.Rarity);
    return details ? "03_UI_Assets/TexturesUI/Characters/" + details->GetCharacterTexture() : "";
}
