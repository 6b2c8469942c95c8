#pragma once
#include "robots/SquadInfo.h"
#include "screens/home/PanelMenuHomeCards.h"
#include "screens/home/PanelMenuHomeDailyReward.h"
#include "screens/home/PanelMenuHomeNewsFeed.h"
#include "screens/home/PanelPopupMoreGames.h"
#include "screens/nodemap/PanelMenuNodeSelectPrizes.h"
#include "ui/PanelBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuHomeEvents.h"

class CharacterDetails;
class NextStoryFight;
class PanelGamePauseTeamObject;
class PanelMenuItemObject;
class UIFeedController;

class PanelMenuHome : public PanelBase, public PanelMenuHomeEvents {
public:
    static void ResetSessionInitFlag();  // the next visit to the home page counts as a new session

    HANDLER(OnButton_Fight);
    HANDLER(OnButton_Character);
    HANDLER(OnButton_Story);
    HANDLER(OnButton_Rival);
    HANDLER(OnButton_Difficulty);

private:
    WIDGET(UIWidget, widgetCharacter);
    WIDGET(UIWidget, areaRobot);
    WIDGET(SceneObject, objPicture);  // the robot's picture, shown if there is no 3D stage
    WIDGET(UITexture, textureCharacter);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelRatingOutOff);  // the robot's highest possible rating, or that the robot is damaged
    WIDGET(UILabel, labelRatingInfo);    // explains the highest possible rating
    WIDGET(UISprite, spriteClass);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UIGrid, gridExtra);
    WIDGET(PanelMenuHomeObjectives, widgetHomeObjectives);
    WIDGET(PanelMenuHomeQuest, widgetHomeQuest);
    WIDGET(PanelMenuHomeFriends, widgetHomeFriends);
    WIDGET(PanelMenuHomeGameServices, widgetGameServices);
    WIDGET(ButtonMoreGames, moreGames);
    WIDGET(SceneObject, panelRight);
    WIDGET(PanelMenuHomeNewsFeed, featureNews);
    WIDGET(UIGrid, gridWidgets);
    WIDGET(PanelMenuHomeTimedGacha, widgetHomeTimedGacha);
    WIDGET(PanelMenuHomeDailyReward, widgetHomeDailyReward);
    WIDGET(PanelMenuHomeOffer, widgetHomeOffer);
    WIDGET(UILabel, labelSeason);
    WIDGET(UILabel, labelEpisode);
    WIDGET(UILabel, labelNode);
    WIDGET(SceneObject, buttonDifficulty);
    WIDGET(UILabel, labelDifficulty);
    WIDGET(SceneObject, buttonRival);
    WIDGET(UITexture, textureRival);
    WIDGET(PanelMenuNodeSelectBeltObject, beltBonus);
    WIDGET(UIProgressBar, barNode);
    WIDGET(UIGrid, gridOpponents);
    WIDGET(UILabel, labelNothing);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UIGrid, gridSmallRewards);  // used if the large prizes don't fit beside a team of opponents
    WIDGET(SceneObject, buttonFight);
    WIDGET(UILabel, labelFight);
    WIDGET(SceneObject, objCost);
    WIDGET(UILabel, labelCost);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override { RestartRoutine("DelayedSubscriptionCheck", DelayedSubscriptionCheck()); }
    void PrepareDisablePanel(bool instant) override;
    void TellSeenNews();

    void OnFeedSelect(const Feed& feed);
    void OnFeedNext(int dir, bool automatic);
    void OnCharacterFeature(eCharacterNames name, eRarity rarity, const Feed& feed);
    void OnWidgetRefresh();
    void OnGoalsRefresh();
    Routine DelayedSubscriptionCheck();
    Routine DelayedSeeWhoIsHere();
    void TurnRobot(glm::vec2 way);
    void PlaceBlocks(bool shown, bool instant);
    Ptr<CharacterDetails> ShownRobot() const;
    static Ptr<CharacterDetails> LentRobot();
    void ShowCharacter();
    void ShowNextFight();
    void ShowCost();
    void ShowOpponents(const std::vector<Ptr<CharacterDetails>>& robots, bool areHidden);
    void ShowRewards(const NextStoryFight& next, std::size_t room);
    void PrepareFight(int fight);  // `fight`: index among the fights that the story offers at this node
    Routine EnterFight();
    static bool sessionInit;
    // The health with which the page shows the robot, from 0 to 1. If it differs from the robot's health, for example
    // after a repair, the page shows the robot anew.
    float _shownHealth = 1;

    Ref<UIFeedController> feedController;
    Feed characterFeed;
    Ptr<CharacterDetails> featuredRobot;
    glm::vec3 posLeftOn{0}, posRightOn{0}, posExtraOn{0};
    std::vector<Ref<PanelGamePauseTeamObject>> opponents;
    std::vector<Ref<PanelMenuItemObject>> rewards;
};
