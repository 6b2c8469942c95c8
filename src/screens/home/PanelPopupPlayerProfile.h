#pragma once
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceSign.h"
#include "screens/social/Deeds.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
class PlayerProfileData;
class QV_User;

// The card, rank and level of a robot in a player's profile.
class PanelPopupPlayerProfileCharacterObject : public engine::UIView {
public:
    void EnableObject(const Ptr<CharacterDetails>& robot, Callback<> select);
    HANDLER(OnButton_Select);  // in the player's own profile: makes it the robot that other players see first

private:
    WIDGET(SceneObject, objCard);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelLevel);

    Callback<> _select;
};

// A player's profile: name, level, best robots, and what was won with them.
class PanelPopupPlayerProfile : public PopUpBase {
public:
    static void Open();
    static void Open(const std::string& userName);

    HANDLER(OnButton_Message);
    HANDLER(OnButton_Friend);  // sends a friend request, or ends the friendship
    HANDLER(OnButton_Challenge);
    HANDLER(OnButton_Badges);  // in the player's own profile: chooses the badges that other players see
    HANDLER(OnButton_Code);    // shows the player's code; another player who enters it becomes a friend
    HANDLER(OnButton_Faction);
    HANDLER(OnButton_Name);
    HANDLER(OnButton_Alliance);
    HANDLER(OnButton_NavToAlliance);  // leads a player without an alliance to the list of alliances
    HANDLER(OnButton_Numbers);
    HANDLER(OnButton_Achievements);
    HANDLER(OnButton_Machine);  // explains the sign of a player that the service plays
    HANDLER(OnButton_Kick);
    HANDLER(OnButton_Promote);
    HANDLER(OnButton_Demote);
    HANDLER(OnButton_Transfer);
    HANDLER(OnButton_Invite);
    HANDLER(OnButton_Gift);

private:
    WIDGET(UIGrid, gridAllianceButtons);
    WIDGET(UIButton, buttonInvite);
    WIDGET(UILabel, labelInvite);
    WIDGET(SceneObject, buttonInviteAway);
    WIDGET(SceneObject, buttonPromote);
    WIDGET(SceneObject, buttonDemote);
    WIDGET(SceneObject, buttonTransfer);
    WIDGET(SceneObject, buttonKick);
    WIDGET(SceneObject, objAllianceStats);
    WIDGET(AllianceSign, spriteAllianceIcon);
    WIDGET(UILabel, labelAllianceName);
    WIDGET(UILabel, labelPlayerAllianceRole);
    WIDGET(UILabel, labelAllianceRating);
    WIDGET(UILabel, labelPlayerNameAndAllianceTag);
    WIDGET(UIWidget, buttonMessage);
    WIDGET(SceneObject, buttonGift);
    WIDGET(UIButton, buttonFriend);
    WIDGET(UIWidget, buttonChallenge);
    WIDGET(UILabel, labelChallenge);
    WIDGET(UILabel, labelFriend);
    WIDGET(UILabel, labelPlayerLevel);
    WIDGET(SceneObject, objSeasonPass);
    WIDGET(SceneObject, objNoAlliance);
    WIDGET(SceneObject, buttonName);
    WIDGET(SceneObject, objStatSection);
    WIDGET(SceneObject, objNumbers);
    WIDGET(SceneObject, objMoreNumbers);
    WIDGET(UIGrid, gridMoreNumbers);
    WIDGET(UILabel, labelAllianceNormalEventsCompleted);
    WIDGET(UILabel, labelLifetimeDonated);
    WIDGET(UILabel, labelLifetimePointsEarned);
    WIDGET(UILabel, labelTasksDone);
    WIDGET(UILabel, labelDuelsWon);
    WIDGET(UILabel, labelRobotsByStars);
    WIDGETS(UISprite, spriteBadges);
    WIDGET(SceneObject, objAchievements);
    WIDGET(UILabel, labelAchievements);
    WIDGET(UIProgressBar, barAchievements);
    WIDGET(UILabel, labelAchievement);  // the completed achievement with the highest reward
    WIDGET(DeedLines, lately);
    WIDGET(SceneObject, objActions);
    WIDGET(SceneObject, objOwnActions);  // only in the player's own profile
    WIDGET(SceneObject, bestCharacter);
    WIDGET(SceneObject, objFirst);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelLevel);
    WIDGET(UIGrid, gridTopCharacters);
    WIDGET(UILabel, labelTotalHeadlinerBaseRating);
    WIDGET(UILabel, labelTotalHeadliners);
    WIDGET(UILabel, labelTotalExtendedStoriesCompleted);
    WIDGET(UILabel, labelStories);
    WIDGET(UILabel, labelPVPFightsWon);
    WIDGET(UILabel, labelPVP1V1FightsWon);
    WIDGET(UILabel, labelHighestPVPWinStreak);

    bool IsOwn() const { return _userName.empty(); }
    const std::string& UserName() const;  // user name of the player whose profile is shown
    void Appear() override;
    void Ask(const std::string& userName);
    void Show(const Ptr<QV_User>& user);
    void FollowName(const std::string& before, const std::string& now);
    void ShowPopup(const std::string& name, const PlayerProfileData& profile);
    void ShowPage(const PlayerProfileData& profile);
    void ShowRobots(const PlayerProfileData& profile);
    void ShowGlory(const PlayerProfileData& profile);
    void ShowMoreNumbers(const PlayerProfileData& profile);
    void ShowStory(const PlayerProfileData& profile);
    void Refuse();
    Routine DelayedFollow();
    void ShowLevel(const QV_User& user, const PlayerProfileData& profile);
    void ShowOwnAlliance();
    void ShowAlliance(const Ptr<QV_User>& user);
    void ShowAllianceRating(std::int64_t rating);
    void LoadButtons(const QV_User& user);
    void LoadFriendButton();
    void LoadChallengeButton();
    void Act(void (*action)(Ptr<QV_User>));

    Ptr<QV_User> _user;
    // User name of the other player, empty for the player's own profile; and the name that is shown.
    std::string _userName, _name;
    std::string _shownPage;
};
