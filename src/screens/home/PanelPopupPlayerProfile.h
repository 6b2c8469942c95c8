#pragma once
#include "online/records/QV_Types.h"
#include "screens/alliance/AllianceSign.h"
#include "screens/social/Deeds.h"
#include "ui/PopUpBase.h"

class CharacterDetails;
class PlayerProfileData;
class QV_User;

// One of the best robots: its card, its rank and its level.
class PanelPopupPlayerProfileCharacterObject : public engine::UIView {
public:
    void EnableObject(const Ptr<CharacterDetails>& robot, Callback<> select);
    HANDLER(OnButton_Select);  // of the player's own: others see it first

private:
    WIDGET(SceneObject, objCard);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelLevel);

    Callback<> _select;
};

// Who a player is: name, level, the best robots and what was won with them. It may stand before another popup.
class PanelPopupPlayerProfile : public PopUpBase {
public:
    static void Open();                             // the player's own
    static void Open(const std::string& userName);  // asks the service about somebody else

    HANDLER(OnButton_Message);
    HANDLER(OnButton_Friend);  // asks him, or parts with him
    HANDLER(OnButton_Challenge);
    HANDLER(OnButton_Badges);  // the player's own: which of them others see
    HANDLER(OnButton_Code);    // who types it in is his friend
    HANDLER(OnButton_Faction);
    HANDLER(OnButton_Name);  // whoever has none yet
    HANDLER(OnButton_Alliance);
    HANDLER(OnButton_NavToAlliance);  // who has none
    HANDLER(OnButton_Numbers);        // the other ones
    HANDLER(OnButton_Achievements);
    HANDLER(OnButton_Machine);  // what its sign means
    // --- what the leaders of his alliance may do with a member, and with others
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
    WIDGET(SceneObject, buttonInviteAway);  // from another alliance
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
    WIDGET(UILabel, labelAchievement);  // the last one
    WIDGET(DeedLines, lately);
    WIDGET(SceneObject, objActions);     // with another player
    WIDGET(SceneObject, objOwnActions);  // what others see of him
    WIDGET(SceneObject, bestCharacter);
    WIDGET(SceneObject, objFirst);  // its rank and level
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
    const std::string& UserName() const;  // of whoever is shown
    void Appear() override;               // the player's own may have changed in what he opened from here
    void Ask(const std::string& userName);
    void Show(const Ptr<QV_User>& user);
    void FollowName(const std::string& before, const std::string& now);
    void ShowPopup(const std::string& name, const PlayerProfileData& profile);
    void ShowPage(const PlayerProfileData& profile);  // what his game tells of him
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
    std::string _userName, _name;  // of another player
    std::string _shownPage;        // as the service has it
};
