#include "screens/home/PanelPopupPlayerProfile.h"

#include <algorithm>
#include <map>
#include <utility>

#include "alliance/AllianceMembership.h"
#include "alliance/AllianceTexts.h"
#include "alliance/economy/AllianceGifts.h"
#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/render/Font.h"
#include "engine/widgets/Layout.h"
#include "hub/AsyncGameManager.h"
#include "hub/GameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/OBException.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanMembership.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/frontend/MachineSign.h"
#include "online/records/FriendCalls.h"
#include "online/records/GoalCalls.h"
#include "online/records/ProfileCalls.h"
#include "online/records/ProfileText.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_ProfileScores.h"
#include "online/service/QV_AsyncChat.h"
#include "player/items/XpLevels.h"
#include "progression/PlayerProfileData.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/PanelPopupAllianceClanInfo.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"
#include "screens/frame/UIManager.h"
#include "screens/home/PanelPopupBadgeSelect.h"
#include "screens/home/PanelPopupFactions.h"
#include "screens/objectives/PanelMenuObjectivesAchievements.h"
#include "screens/social/FriendActions.h"
#include "screens/social/FriendCard.h"
#include "screens/social/PanelPopupChallenge.h"
#include "screens/squad/PanelMenuSquadListObject.h"
#include "screens/squad/SquadLook.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelMenuHomeEvents.h"
#include "ui/events/PanelMenuObjectivesEvents.h"
#include "ui/events/PanelMenuSocialEvents.h"

LAYOUT_CLASS(PanelPopupPlayerProfile);
LAYOUT_CLASS(PanelPopupPlayerProfileCharacterObject);

static void AddCard(const Ptr<CharacterDetails>& robot, SceneObject& holder) {
    auto& card = Layout::Make<PanelMenuSquadListObject>(holder);
    card.ChangeState(eSquadState::ALL);  // shows the robot's strength without the help of a team
    card.InitSquad(robot, false);
}

static void ShowUpgrades(const CharacterDetails& robot, UILabel& rank, UILabel& level) {
    const CharacterRank* now = robot.CurrentRank();
    rank.SetText(FormatText("{0:00}/{1:00}", robot.m_currentRank + 1, int(robot.m_characterRankList.size())));
    level.SetText(
        FormatText("{0:00}/{1:00}", robot.m_currentLevel + 1, now ? int(now->m_characterLeveList.size()) : 0));
}

void PanelPopupPlayerProfileCharacterObject::EnableObject(const Ptr<CharacterDetails>& robot, Callback<> select) {
    _select = std::move(select);
    AddCard(robot, *objCard);
    ShowUpgrades(*robot, *labelRank, *labelLevel);
}
void PanelPopupPlayerProfileCharacterObject::OnButton_Select() { _select(); }

const std::string& PanelPopupPlayerProfile::UserName() const { return IsOwn() ? QV_SignedIn::userName : _userName; }

void PanelPopupPlayerProfile::Open() {
    PopupManager::Open<PanelPopupPlayerProfile>().Filled();
    if (QV_SignedIn::IsInitialized()) PanelMenuHomeEvents::OnProfileShown(*PlayerProfileData::Mine, "");
}

void PanelPopupPlayerProfile::Appear() {
    if (!IsOwn()) return void(RestartRoutine("DelayedFollow", DelayedFollow()));
    PlayerProfileData& profile = *PlayerProfileData::Mine;
    profile.UpdateMyProfileData();
    ShowPopup(UIManager::GetUserName(), profile);
    ShowOwnAlliance();
    if (QV_SignedIn::IsInitialized()) {
        ShowLevel(*QV_SignedIn::Player(), profile);
        RestartRoutine("DelayedFollow", DelayedFollow());
    }
    buttonName->SetActive(GameManager::IsLocalProfile);
}

void PanelPopupPlayerProfile::Open(const std::string& userName) {
    PopupManager::Open<PanelPopupPlayerProfile>().Ask(userName);
}

static void OpenWanted(const std::string& userName) {
    userName.empty() ? PanelPopupPlayerProfile::Open() : PanelPopupPlayerProfile::Open(userName);
}
[[maybe_unused]] static const bool opens = (PanelMenuSocialEvents::OnProfileWantedEvent.Add(&OpenWanted), true);

// If the service answers that it can't reach a member's profile ("bad gateway"), hides the member from the list. The
// alliance's owner and the player are never hidden.
static void LeaveOut(const std::string& userName, const OBException& error) {
    constexpr const char* BadGateway = "502";
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (!clan || !error.extra_data || (*error.extra_data)["STATUS"].Text() != BadGateway) return;
    const bool isOwner = clan->owner && clan->owner->IsMatched(userName);
    if (isOwner || QV_SignedIn::IsMatched(QV_SignedIn::userName, userName) || !clan->HasMember(userName)) return;
    clan->RemoveMember(userName);
    ClanMembership::OnClanMembersEvent();
}

void PanelPopupPlayerProfile::Ask(const std::string& userName) {
    _userName = userName;
    QV_Friends::OnChangedEvent.Add(this, [this] { LoadFriendButton(); });
    QV_AsyncChat::OnNewNameEvent.Add(this, &PanelPopupPlayerProfile::FollowName);
    if (QV_SignedIn::IsInitialized()) GetFriendList::RefreshAll();
    objStatSection->SetActive(false);
    labelPlayerNameAndAllianceTag->SetText(Localize("k_CONNECT_FETCH"));
    labelPlayerLevel->SetText("");
    AskService(GetProfile::Of(userName), {this, [this](auto& user) {
                                              if (user) return Show(*user);
                                              LeaveOut(_userName, user.Error());
                                              if (user.Error().err_str != "E_PROFILE_LOCKED") return Refuse();
                                              ClosePopup(true);
                                              AllianceActions::TellLocked(_userName);
                                          }});
}

// Whether the player leads this user's alliance. A leader can open a member's profile even if it is empty.
static bool MayManage(const QV_User& user) {
    return AllianceMembership::Leads() && user.IsJoinedToClan(QV_SignedIn::Clan()->id);
}

static bool IsEmpty(const PlayerProfileData& profile) {
    return profile.playerLevel < 1 || profile.totalNumberOfHeroes < 1 || !profile.GetTopCharacters(1)[0];
}

void PanelPopupPlayerProfile::Show(const Ptr<QV_User>& user) {
    PlayerProfileData profile = PlayerProfileData::Of(*user);
    if (IsEmpty(profile) && !MayManage(*user)) return Refuse();
    _userName = user->userName;  // the text or list that led here may have used a former name
    ShowPopup(AsyncGameManager::GetUserName(*user), profile);
    _shownPage = user->extras;
    ShowLevel(*user, profile), ShowAlliance(user);
    LoadButtons(*user);
    Filled();
}

void PanelPopupPlayerProfile::FollowName(const std::string& before, const std::string& now) {
    if (!QV_SignedIn::IsMatched(_userName, before)) return;
    _userName = _name = now;
    labelPlayerNameAndAllianceTag->SetText(UILabel::Plain(now));
    LoadFriendButton();
}

// Updates the popup every few seconds: the shown player may go on playing, or get another role in the alliance.
Routine PanelPopupPlayerProfile::DelayedFollow() {
    for (;; co_await RealSeconds(5)) {
        lately->Show(UserName());
        FollowProfile call{GetProfile::Of(UserName())};
        AskService(call, {this, [this](auto& now) {
                              if (!now) return;
                              labelDuelsWon->SetNumber((*now)->profileScores->wins);
                              if (IsOwn()) return ShowOwnAlliance();
                              PlayerProfileData profile = PlayerProfileData::Of(**now);
                              if (_shownPage != (*now)->extras) _shownPage = (*now)->extras, ShowPage(profile);
                              ShowLevel(**now, profile), ShowAlliance(*now), LoadButtons(**now);
                          }});
    }
}

void PanelPopupPlayerProfile::ShowAllianceRating(std::int64_t rating) {
    SetActive(labelAllianceRating, rating > 0);
    labelAllianceRating->SetText(FormatText("{0:N0}", rating));
}

void PanelPopupPlayerProfile::ShowLevel(const QV_User& user, const PlayerProfileData& profile) {
    std::string line = profile.playerLevel > 0 ? Localize("k_LEVEL_LABEL", profile.playerLevel) : "";
    if (IsEmpty(profile))
        line += (line.empty() ? "[FF5A4C]" : "   [FF5A4C]") + Localize("k_PLAYER_PROFILE_NO_DATA") + "[-]";
    if (user.bIsBot) line += "   " + MachineSign::Letter() + " [3DF0E5]" + Localize("k_MACHINE_TITLE") + "[-]";
    if (std::string faction = profile::Text(user.attributes, "faction"); !faction.empty())
        line += "   " + UILabel::Plain(faction);
    labelPlayerLevel->SetText(line);
}

void PanelPopupPlayerProfile::ShowOwnAlliance() {
    if (QV_SignedIn::IsInitialized()) ShowAlliance(QV_SignedIn::Player());
    objNoAlliance->SetActive(QV_SignedIn::IsInitialized() && !QV_SignedIn::Clan() &&
                             XpLevels::IsModeOpen(eGameMode::ALLIANCE_EVENT));
}

void PanelPopupPlayerProfile::ShowAlliance(const Ptr<QV_User>& user) {
    _user = user;
    Ptr<QV_Clan> clan = GameSwitches::Now().AllianceModeValid() ? user->GetClan() : nullptr, own = QV_SignedIn::Clan();
    objAllianceStats->SetActive(bool(clan));
    if (!clan) return;
    // The strength comes from the service's answer, because the game's copy of the player's own alliance may be old.
    double strength = clan->profileScores->hp;
    if (own && own->id == clan->id) clan = own;
    if (strength < 1) strength = clan->profileScores->hp;
    spriteAllianceIcon->Show(*clan);
    labelAllianceName->SetText(UILabel::Plain((clan->tag.empty() ? "" : "[" + clan->tag + "] ") + clan->name));
    labelPlayerAllianceRole->SetText(AllianceTexts::Role(user->clanRole));
    if (strength >= 1) ShowAllianceRating(std::int64_t(strength));
}

// The leaders may change the roles of members below their own rank. An owner can also make any member the new owner.
void PanelPopupPlayerProfile::LoadButtons(const QV_User& user) {
    using enum ::ClanRole;
    bool leads = AllianceMembership::Leads();
    ::ClanRole own = leads ? QV_SignedIn::Player()->clanRole : none, role = user.clanRole;
    bool isBelow = MayManage(user) && role > own;
    bool isInvited = leads && AllianceMembership::HasInvited(user.userName);
    const bool mayInvite = AllianceMembership::MayInvite(user), hasAlliance = user.HasJoinedClan();
    buttonInvite->Object().SetActive(mayInvite && !hasAlliance);
    buttonInviteAway->SetActive(mayInvite && hasAlliance && !isInvited);
    buttonInvite->SetEnabled(!isInvited);
    labelInvite->SetKey(isInvited ? "k_PLAYER_INVITED" : "k_PROFILE_INVITE");
    buttonPromote->SetActive(isBelow && (role == rookie || (role == member && own == owner)));
    buttonDemote->SetActive(isBelow && role == co_leader);
    buttonTransfer->SetActive(isBelow && own == owner);
    buttonKick->SetActive(isBelow);
    gridAllianceButtons->Reposition();
    LoadFriendButton();
    LoadChallengeButton();
}

void PanelPopupPlayerProfile::LoadChallengeButton() {
    FriendCard card = QV_SignedIn::Player() ? FriendCard::Of(_user) : FriendCard();
    buttonChallenge->SetAlpha(PanelPopupChallenge::Refusal(card).empty() && !card.WaitsForAnswer() ? 1 : 0.5f);
    const std::string duel = card.DuelKey();
    labelChallenge->SetKey(duel == "k_CHALLENGE_SEE" ? "k_CHALLENGE_SEE_LAST" : duel);
}

void PanelPopupPlayerProfile::LoadFriendButton() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    bool isFriend = player && QV_Friends::Own().IsFriend(_userName);
    bool isAsked = player && QV_FriendRequests::Own().IsAsked(_userName);
    buttonFriend->Object().SetActive(!QV_SignedIn::IsMatched(_userName, QV_SignedIn::userName));
    buttonFriend->SetEnabled(isFriend || !isAsked);
    labelFriend->SetText(Localize(isFriend ? "k_FRIENDS_IS" : isAsked ? "k_FRIENDS_ASKED" : "k_FRIENDS_ADD"));
}

void PanelPopupPlayerProfile::Act(void (*action)(Ptr<QV_User>)) {
    if (!_user) return;
    Ptr<QV_User> user = _user;
    ClosePopup(true);
    action(user);
}
void PanelPopupPlayerProfile::OnButton_Kick() { Act(AllianceActions::Kick); }
void PanelPopupPlayerProfile::OnButton_Promote() { Act(AllianceActions::Promote); }
void PanelPopupPlayerProfile::OnButton_Demote() { Act(AllianceActions::Demote); }
void PanelPopupPlayerProfile::OnButton_Transfer() { Act(AllianceActions::Transfer); }
void PanelPopupPlayerProfile::OnButton_Invite() { Act(AllianceActions::Invite); }
void PanelPopupPlayerProfile::OnButton_Gift() { Act(PanelPopupAllianceDonateSelect::Open); }

void PanelPopupPlayerProfile::OnButton_Alliance() {
    if (!_user) return;
    Ptr<QV_Clan> clan = _user->GetClan();
    ClosePopup(true);
    if (clan) PanelPopupAllianceClanInfo::Open(clan, "");
}

void PanelPopupPlayerProfile::OnButton_NavToAlliance() {
    PopupManager::Instance->CloseSeen();
    UIManager::Instance->ShowAlliance(eAlliancePage::JOIN);
}

void PanelPopupPlayerProfile::OnButton_Achievements() {
    if (!IsOwn()) return ClosePopup(true), PanelPopupPlayerAchievements::Open(_userName, _name);
    PopupManager::Instance->CloseSeen();
    UIManager::Instance->ShowObjectives(eObjectivesState::ACHIEVEMENTS);
}

void PanelPopupPlayerProfile::OnButton_Machine() {
    if (_user && _user->bIsBot) MachineSign::Explain(_name);
}

void PanelPopupPlayerProfile::OnButton_Friend() {
    Ptr<QV_Player> player = QV_SignedIn::Player();
    bool isFriend = player && QV_Friends::Own().IsFriend(_userName);
    isFriend ? FriendActions::Part(_userName, _name) : FriendActions::Ask(_userName, _name);
}

void PanelPopupPlayerProfile::OnButton_Challenge() {
    if (!_user) return;
    FriendCard card = FriendCard::Of(_user);
    if (PanelPopupChallenge::Refusal(card).empty()) ClosePopup(true);
    PanelPopupChallenge::Open(card);
}
void PanelPopupPlayerProfile::OnButton_Badges() {
    if (IsOwn()) PanelPopupBadgeSelect::Open();
}
void PanelPopupPlayerProfile::OnButton_Code() { FriendActions::ShowCode(); }
void PanelPopupPlayerProfile::OnButton_Name() { AsyncGameManager::Instance->ShowLoginPopUp(false); }
void PanelPopupPlayerProfile::OnButton_Faction() {
    if (AsyncGameManager::Instance->IsLoginCreated(&PanelPopupFactions::Open)) PanelPopupFactions::Open();
}

void PanelPopupPlayerProfile::OnButton_Message() {
    PanelPopupAlliancePrivateChat::Open(_userName, _name);
    ClosePopup(false);
}

void PanelPopupPlayerProfile::Refuse() {
    ClosePopup(true);
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_ALLIANCE_SERVER_ERROR_TITLE"),
                       .body = Localize("k_PLAYER_PROFILE_DATA_ERROR"),
                       .inFront = true});
}

void PanelPopupPlayerProfile::ShowPopup(const std::string& name, const PlayerProfileData& profile) {
    _name = name;
    objStatSection->SetActive(true);
    objAllianceStats->SetActive(false), objNoAlliance->SetActive(false);
    labelDuelsWon->SetText(QV_SignedIn::IsInitialized() ? "0" : "-");
    buttonMessage->Object().SetActive(!IsOwn());
    buttonGift->SetActive(AllianceGifts::AreAllowed());
    buttonMessage->SetAlpha(PanelPopupAlliancePrivateChat::IsOpenToHim() ? 1 : 0.5f);
    labelPlayerNameAndAllianceTag->SetText(UILabel::Plain(name));
    labelPlayerLevel->SetText(Localize("k_LEVEL_LABEL", profile.playerLevel));
    labelTasksDone->SetText("-");  // until the service has answered
    objActions->SetActive(!IsOwn()), objOwnActions->SetActive(IsOwn());
    ShowPage(profile);
    if (!IsOwn()) PanelMenuHomeEvents::OnProfileShown(profile, _userName);
}

void PanelPopupPlayerProfile::ShowPage(const PlayerProfileData& profile) {
    objSeasonPass->SetActive(GameClock::Seconds() < profile.seasonPassEndTime);
    labelTotalHeadlinerBaseRating->SetText(FormatText("{0:N0}", profile.totalBaseHeroRating));
    const auto all = std::ranges::count_if(CharMasterCollection::Instance().m_CharCollection,
                                           [](auto& robot) { return CharMasterCollection::IsInPlay(*robot); });
    labelTotalHeadliners->SetText(fmt::format("{}/{}", profile.totalNumberOfHeroes, all));
    ShowStory(profile);
    labelPVPFightsWon->SetNumber(int(profile.totalVersusFightsWon));
    labelPVP1V1FightsWon->SetNumber(int(profile.totalVersus1V1FightsWon));
    labelHighestPVPWinStreak->SetNumber(int(profile.highestVersusWinStreak));

    ShowRobots(profile);
    ShowGlory(profile);
    ShowMoreNumbers(profile);
    ShowAllianceRating(profile.allianceRating);
}

// Shows how many fights the player has completed on tours. Before the first, shows the completed story episodes.
void PanelPopupPlayerProfile::ShowStory(const PlayerProfileData& profile) {
    std::int64_t tourFights = profile.totalExtendedStoryFightsCompleted;
    bool isBefore = tourFights == 0;
    labelTotalExtendedStoriesCompleted->SetNumber(isBefore ? profile.storyEpisodes : int(tourFights));
    labelStories->SetText(Localize(isBefore ? "k_PROFILE_OWN_STORY" : "k_PROFILE_STORY"));
}

// The favourite robot is large, with up to five others in a row beside it.
void PanelPopupPlayerProfile::ShowRobots(const PlayerProfileData& profile) {
    Ptr<COwnedCharacter> first = profile.FirstRobot();
    for (SceneObject* holder : {&*bestCharacter, &gridTopCharacters->Object()})
        for (SceneObject* old : holder->Children()) Destroy(old);
    if (first) AddCard(first->m_character, *bestCharacter);
    objFirst->SetActive(bool(first));
    if (first) ShowUpgrades(*first->m_character, *labelRank, *labelLevel);
    constexpr int Others = 5;
    int shown = 0;
    for (const auto& robot : profile.GetTopCharacters(Others + 1)) {
        if (!robot || robot == first || ++shown > Others) continue;
        auto& tile = Layout::Make<PanelPopupPlayerProfileCharacterObject>(*gridTopCharacters);
        tile.EnableObject(robot->m_character, {this, [this, robot = robot->m_character->Info()] {
                                                   if (!IsOwn()) return;
                                                   PlayerProfileData& own = *PlayerProfileData::Mine;
                                                   own.SetFavourite(robot);
                                                   ShowRobots(own);
                                               }});
    }
    gridTopCharacters->Reposition();
}

// For example "3* 4  2* 5": four robots with three stars and five with two. Heroes, which have a crown in place of
// stars, come last. The no-break space keeps each count on the line of its stars.
static std::string RobotsByStars(const std::vector<int>& ofRarity) {
    std::map<int, int, std::greater<>> byStars;
    for (std::size_t i = 0; i < ofRarity.size() && i < std::size_t(eRarity::RISING_STAR); ++i)
        if (ofRarity[i] > 0) byStars[SquadLook::GetStars(eRarity(i))] += ofRarity[i];
    std::string text;
    for (auto& [stars, count] : byStars)
        text += fmt::format("{}[FFC533]{}[-]\u00A0{}", text.empty() ? "" : "   ",
                            stars ? std::to_string(stars) + engine::Font::Icon("star") : engine::Font::Icon("crown"),
                            count);
    return text;
}

void PanelPopupPlayerProfile::ShowMoreNumbers(const PlayerProfileData& profile) {
    labelAllianceNormalEventsCompleted->SetNumber(int(profile.allianceNormalEventsComplete));
    labelLifetimeDonated->SetNumber(int(profile.allianceGiftsGiven));
    labelLifetimePointsEarned->SetNumber(int(profile.allianceLoyaltyEarned));
    // Without the service, the player's own numbers aren't known.
    const bool isTold = !IsOwn() || QV_SignedIn::IsInitialized();
    for (UILabel* ofAlliance : {&*labelAllianceNormalEventsCompleted, &*labelLifetimePointsEarned})
        ofAlliance->Object().Parent()->SetActive(GameSwitches::Now().AllianceModeValid() && isTold);
    labelLifetimeDonated->Object().Parent()->SetActive(isTold);  // friends can give gifts without an alliance
    gridMoreNumbers->Reposition();
    labelRobotsByStars->SetText(RobotsByStars(profile.robotsOfRarity));
    if (!QV_SignedIn::IsInitialized()) return;
    UserId whose{"username", UserName()};
    AskService(GetUserQuests{whose}, {this, [this](auto& quests) {
                                          if (!quests) return;
                                          double tasks = 0;
                                          for (const QV_UserQuest& quest : *quests)
                                              if (auto* done = quest.progress.Find("tasks")) tasks += *done;
                                          labelTasksDone->SetNumber(int(tasks));
                                      }});
}

void PanelPopupPlayerProfile::OnButton_Numbers() {
    bool isMore = objNumbers->IsActive();
    objNumbers->SetActive(!isMore), objMoreNumbers->SetActive(isMore);
}

void PanelPopupPlayerProfile::ShowGlory(const PlayerProfileData& profile) {
    for (std::size_t i = 0; i < spriteBadges.size(); ++i)
        spriteBadges[i]->SetSprite(i < profile.badges.size() ? BadgeSprite(profile.badges[i]) : "BadgeNone");
    objAchievements->SetActive(profile.achievements > 0);
    if (!profile.achievements) return;
    labelAchievements->SetText(FormatText("{0}/{1}", profile.achievementsDone, profile.achievements));
    barAchievements->SetValue(float(profile.achievementsDone) / float(profile.achievements));
    const std::string best = UILabel::Plain(profile.bestAchievement);
    labelAchievement->SetText(best.empty() ? "" : Localize("k_PROFILE_BEST_ACHIEVEMENT", best));
}
