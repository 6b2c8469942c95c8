#include "screens/alliance/chat/PanelPopupAllianceUserSearch.h"

#include <algorithm>
#include <map>

#include "alliance/AllianceManager.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Sort.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Widgets.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/frontend/MachineSign.h"
#include "online/frontend/PlayerNames.h"
#include "online/records/FriendCalls.h"
#include "online/records/MatchCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/records/QV_User.h"
#include "online/records/ScoreCalls.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "online/service/QV_AsyncSearch.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProfileData.h"
#include "screens/alliance/chat/ChatInput.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/social/FriendActions.h"
#include "ui/TileList.h"
#include "ui/events/PanelNotificationEvents.h"

class PanelMenuSocialUserObject : public engine::UIView {
public:
    void EnableMember(Ptr<QV_User> user, const std::string& allianceTag);
    HANDLER(OnButton_Select);
    HANDLER(OnButton_Message);

private:
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelLevel);
    WIDGET(UILabel, labelTag);
    WIDGET(SceneObject, objSeasonPass);

    Ptr<QV_User> _user;
};

LAYOUT_CLASS(PanelMenuSocialUserObject);

// Another name of this user, in brackets, because the search may have found that name. Empty if there is none.
static std::string OtherName(const QV_User& user) {
    const std::string shown = Trim(PlayerNames::GetUserName(user));
    const bool hasChosen = !user.bIsBot && !QV_AsyncMultiplayer::IsNumeric(user.userName);
    for (const std::string& name : {hasChosen ? user.userName : "", user.firstName})
        if (!Trim(name).empty() && !engine::EqualsIgnoreCase(Trim(name), shown))
            return " (" + UILabel::Plain(name) + ")";
    return "";
}

void PanelMenuSocialUserObject::EnableMember(Ptr<QV_User> user, const std::string& allianceTag) {
    _user = user;
    Object().SetActive(true);
    labelName->SetText(MachineSign::Name(*user) + OtherName(*user));
    int level = user->profileScores ? int(user->profileScores->level) : 0;
    labelLevel->SetText(level > 0 ? Localize("k_LEVEL_LABEL", level) : "");
    labelTag->SetText(allianceTag.empty() ? "[808080]" + Localize("k_ALLIANCE_NO_TAG") + "[-]"
                                          : UILabel::Plain("[" + allianceTag + "]"));
    objSeasonPass->SetActive(PlayerProfileData::HasSeasonPass(user->extras));
}

void PanelMenuSocialUserObject::OnButton_Select() { PanelPopupPlayerProfile::Open(_user->userName); }
void PanelMenuSocialUserObject::OnButton_Message() {
    PanelPopupAlliancePrivateChat::Open(_user->userName, AsyncGameManager::GetUserName(*_user));
}

LAYOUT_CLASS(PanelPopupAllianceUserSearch);

using Service = QV_AsyncMultiplayer;

void PanelPopupAllianceUserSearch::Open() { Open(Purpose::Talk); }
void PanelPopupAllianceUserSearch::FindMembers() { Open(Purpose::Alliance); }
void PanelPopupAllianceUserSearch::FindFriends() { Open(Purpose::Friendship); }

void PanelPopupAllianceUserSearch::Open(Purpose purpose) {
    auto& popup = PopupManager::Open<PanelPopupAllianceUserSearch>();
    popup._purpose = purpose;
    popup.Say("");
    popup.labelFound->SetKey(purpose == Purpose::Friendship ? "k_ALLIANCE_SEARCH_NEAR" : "k_ALLIANCE_SEARCH_FRIENDS");
    // Sends the player's level first, because the service suggests players of a similar level, but may not know a new
    // player's level yet.
    const std::string level = std::to_string(PlayerData::Instance->m_XpLevels->GetCurrentXpLevel());
    AskService(UpdateProfileScores::Own({{"level", level}}),
               {&popup, [&popup](auto&) {
                    // Loads the friends again, because they may have reached new levels.
                    AskService(GetFriendList{Service::Me()}, {&popup, [&popup](auto&) { popup.SuggestUsers(); }});
                }});
    popup.OnUserNameInputChanged();
    popup.inputUserName->Select(true);
    auto refresh = [&popup] {
        if (!popup._found.empty()) popup.Refresh();
    };
    ClanMembership::OnClanMembersEvent.Add(&popup, refresh);
    QV_Friends::OnChangedEvent.Add(&popup, refresh);
    GetProfile::OnProfileEvent.Add(&popup, &PanelPopupAllianceUserSearch::Follow);
    QV_AsyncChat::OnNewNameEvent.Add(&popup, [&popup](const std::string& before, const std::string& now) {
        for (auto& user : popup._found)
            if (user->IsMatched(before)) user->userName = now;
    });
    popup.Filled();
}

void PanelPopupAllianceUserSearch::Appear() { RestartRoutine("DelayedFollow", DelayedFollow()); }

Routine PanelPopupAllianceUserSearch::DelayedFollow() {
    constexpr int MostAtOnce = 10;
    for (;; co_await RealSeconds(3)) {
        int asked = 0;
        for (auto& user : _found)
            if (!user->bIsBot && ++asked <= MostAtOnce) AskService(FollowProfile{GetProfile::Of(user->userName)});
    }
}

static std::string WhyNot() { return Localize(Online() ? "k_POP_ERROR_MISC" : "k_POP_NETWORK_INACTIVE"); }

void PanelPopupAllianceUserSearch::SuggestUsers() {
    constexpr double levels = 6;  // greatest difference between the players' levels
    AskService(FindOpponents{.user = Service::Me(), .delta = levels, .limit = 60},
               {this, [this](auto& near) {
                    if (!inputUserName->Text().empty()) return;
                    if (!near) return labelFound->SetText(""), Say(WhyNot());
                    List<QV_User> strangers = near->all.data;
                    std::erase_if(strangers, [](auto& user) { return QV_Friends::Own().IsFriend(user->userName); });
                    List<QV_User> found;
                    if (_purpose != Purpose::Friendship)
                        for (auto& one : QV_Friends::Own().friendList)
                            if (one->user) found.push_back(one->user);
                    found.insert(found.end(), strangers.begin(), strangers.end());
                    _areSuggested = true;
                    ShowFound(found);
                    bool isAnybodyThere =
                        std::ranges::any_of(memberObjects, [](auto& row) { return row->Object().IsActive(); });
                    if (!isAnybodyThere) labelResult->SetKey("k_ALLIANCE_SEARCH_NOBODY");
                }});
}

void PanelPopupAllianceUserSearch::Say(const std::string& text) {
    labelResult->SetText(text);
    for (auto& row : memberObjects) row->Object().SetActive(false);
}

// Allows more characters than a player may use in a name, because players that the service plays have names like "Bolt
// Baron".
void PanelPopupAllianceUserSearch::OnUserNameInputChanged() {
    ChatInput::Clean(*inputUserName, RegexPatternType::pattern_multi_language_numbers_some_specials_only_for_chat);
    spriteSearch->SetAlpha(RegexCheck::Length(Trim(inputUserName->Text())) < MinimumLetters ? 0.5f : 1);
}

void PanelPopupAllianceUserSearch::OnButton_Search() {
    std::string name = Trim(inputUserName->Text());
    inputUserName->Select(true);
    if (RegexCheck::Length(name) < MinimumLetters)
        return PanelNotificationTextEvents::AttemptShowText(Localize("k_ALLIANCE_USER_SEARCH_ERROR"), 3);
    labelFound->SetText("");
    _found.clear();
    _areSuggested = false;
    Say(Localize("k_CONNECT_FETCH"));
    if (FriendActions::IsCode(name))
        return FriendActions::ComeByCode(name, {this, [this](const std::string& says, bool) { Say(says); }});
    if (GameVariables::Instance().m_allianceData.PredictiveUserSearching) name = "~=" + name;
    // If the service doesn't answer, the text must not say that there is no such player.
    QV_AsyncSearch::Instance->SearchUsers(name,
                                          {this, [this](auto& users) { users ? ShowFound(*users) : Say(WhyNot()); }});
}

// False for the player's own profile, guests, locked profiles, and players from countries without alliances.
static bool IsOfInterest(const QV_User& user) {
    const auto& rules = GameVariables::Instance().m_allianceData;
    bool isHere = rules.AllowInAllCountries ||
                  (!user.country.empty() && rules.AllowedCountries.find(user.country) != std::string::npos);
    return isHere && !user.bIsGuest && !user.IsAbandoned() && !Service::Instance->player->IsMatched(user.userName);
}

// A member of an alliance usually searches for players to invite. So players without an alliance whose level is too low
// for one are hidden, unless they are friends or the search text is their whole name.
static bool IsTooNew(const QV_User& user) {
    return AllianceManager::IsInAlliance() && !user.HasJoinedClan() && !QV_Friends::Own().IsFriend(user.userName) &&
           (!user.profileScores || user.profileScores->level < GameVariables::Instance().AllianceUnlockLevel);
}

static void ReadAlliance(QV_User& user) {
    auto noted = [&](const char* key) { return profile::Text(user.clanMiscData, key); };
    Ptr<QV_Clan> own = Service::Instance->Clan();
    if (own && own->HasMember(user.userName)) {
        user.clanId = own->id, user.clanMiscData["clan_tag"] = own->tag;
        return;
    }
    const bool hasLeft = ParseInt(noted("currently_joined"), 1) < 1;
    const bool isListed = own && own->HasMember(Service::userName);
    const bool isMember = !hasLeft && !(isListed && noted("clan_id") == own->id);
    user.clanId = isMember ? noted("clan_id") : "";
    user.clanName = isMember ? noted("clan_name") : "";
    user.clanRole = isMember ? engine::ParseEnum(noted("clan_role"), ::ClanRole::none) : ::ClanRole::none;
    if (hasLeft) user.clanMiscData.erase("clan_tag");
}

// If several bots (players that the service plays) have the same name, keeps one of them, if possible a member of an
// alliance.
static void NameOnce(List<QV_User>& users) {
    std::map<std::string, const QV_User*> chosen;
    for (auto& user : users)
        if (const QV_User*& one = chosen[user->firstName];
            user->bIsBot && (!one || (user->HasJoinedClan() && !one->HasJoinedClan())))
            one = user.Get();
    std::erase_if(users, [&](auto& user) { return user->bIsBot && chosen[user->firstName] != user.Get(); });
}

// Whether this bot has the same name as another bot that is a friend, or was asked to become one. The player would mix
// them up.
static bool IsNamedLikeFriend(const QV_User& user) {
    const QV_Friends& friends = QV_Friends::Own();
    const QV_FriendRequests& requests = QV_FriendRequests::Own();
    if (!user.bIsBot || friends.IsFriend(user.userName) || requests.IsAsked(user.userName)) return false;
    auto isNamesake = [name = PlayerNames::GetUserName(user)](const Ptr<QV_User>& one) {
        return one && one->bIsBot && PlayerNames::GetUserName(*one) == name;
    };
    return std::ranges::any_of(friends.friendList, isNamesake, [](auto& one) { return one->user; }) ||
           std::ranges::any_of(requests.asked, isNamesake);
}

void PanelPopupAllianceUserSearch::Follow(const QV_User& now) {
    auto user = std::ranges::find_if(_found, [&](auto& one) { return one->IsMatched(now.userName); });
    if (user == _found.end()) return;
    (*user)->name = now.name, (*user)->firstName = now.firstName;
    (*user)->profileScores = now.profileScores, (*user)->extras = now.extras;
    (*user)->clanId = now.clanId, (*user)->clanName = now.clanName, (*user)->clanRole = now.clanRole;
    (*user)->clanMiscData = {
        {"clan_id", now.clanId}, {"clan_name", now.clanName}, {"clan_tag", now.clan ? now.clan->tag : ""}};
    Refresh();
}

void PanelPopupAllianceUserSearch::ShowFound(const List<QV_User>& found) {
    _found = found;
    for (auto& user : _found) ReadAlliance(*user);
    if (_purpose == Purpose::Alliance)
        std::ranges::stable_partition(_found, [](auto& user) { return !user->HasJoinedClan(); });
    Refresh();
    scrollUsers->ResetPosition();
    RestartRoutine("DelayedFollow", DelayedFollow());
}

bool PanelPopupAllianceUserSearch::IsSuggested(const QV_User& user) const {
    Ptr<QV_Clan> own = Service::Instance->Clan();
    if (_purpose == Purpose::Alliance) return !own || !own->HasMember(user.userName);
    return _purpose == Purpose::Talk ||
           !(QV_Friends::Own().IsFriend(user.userName) || QV_FriendRequests::Own().IsAsked(user.userName));
}

// Sorts the players: first one whose whole name was entered, then friends, then other people, and then bots.
void PanelPopupAllianceUserSearch::Refresh() {
    List<QV_User> users = _found;
    auto isWanted = [wanted = Trim(inputUserName->Text())](auto& user) {
        return engine::EqualsIgnoreCase(AsyncGameManager::GetUserName(*user), wanted);
    };
    std::erase_if(users, [](auto& user) { return !IsOfInterest(*user) || IsNamedLikeFriend(*user); });
    if (_areSuggested) std::erase_if(users, [this](auto& user) { return !IsSuggested(*user); });
    bool hidesSome = std::erase_if(users, [=](auto& user) { return IsTooNew(*user) && !isWanted(user); }) > 0;
    NameOnce(users);
    StableSort(users, std::greater(), [=](auto& user) {
        return std::tuple(isWanted(user), QV_Friends::Own().IsFriend(user->userName), !user->bIsBot);
    });
    std::string ofHidden =
        hidesSome ? Localize("k_ALLIANCE_SEARCH_WHOLE_NAME", GameVariables::Instance().AllianceUnlockLevel) : "";
    Say(!users.empty() ? "" : hidesSome ? ofHidden : Localize("k_POP_USER_AL_SEARCH_F"));
    if (!inputUserName->Text().empty()) labelFound->SetText(users.empty() ? "" : ofHidden);
    std::size_t shown = std::min<std::size_t>(users.size(), MAX_SEARCH_RESULTS);
    ShowTiles(memberObjects, *gridUsers, shown, [&](auto& row, std::size_t i) {
        row.EnableMember(users[i], profile::Text(users[i]->clanMiscData, "clan_tag"));
    });
}
