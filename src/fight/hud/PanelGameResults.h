#pragma once
#include <vector>

#include "economy/ItemInfo.h"
#include "economy/RewardItem.h"
#include "screens/menu/TabBar.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"

class BeltBonus;
class CharacterDetails;
class PanelGamePauseTeamObject;
class PanelMenuItemObject;

enum class eGameMode : int;

// The end of a fight: won or lost, the rewards one by one, and the way on. After a simulated fight it comes up in the
// menus, with a page of figures first.
class PanelGameResults : public PanelBase {
public:
    static constexpr int INIT_REWARDS = 8;
    HANDLER(OnButton_Continue);
    HANDLER(OnButton_Ad);
    HANDLER(OnButton_Upgrade);

private:
    WIDGET(SceneObject, objTween);
    WIDGET(SceneObject, objNPC);
    WIDGET(UITexture, textureWinner);
    WIDGET(SceneObject, objVictory);
    WIDGET(SceneObject, objDefeat);
    WIDGET(UILabel, labelVictoryTitle);
    WIDGET(UILabel, labelDefeatTitle);
    WIDGET(UILabel, labelDefeat);
    WIDGET(UISprite, spriteBackground);
    WIDGET(UISprite, spriteCover);
    WIDGET(SceneObject, objShade);  // beside the winner, who stands in the arena
    WIDGET(UILabel, labelRewards);
    WIDGET(UIGrid, gridRewards);
    WIDGET(UIScrollView, scrollView);
    WIDGET(UIWidget, objBelt);
    WIDGET(UISprite, spriteBelt);
    WIDGET(UILabel, labelBelt);
    WIDGET(UIWidget, objBeltProgress);
    WIDGET(UISprite, spriteBeltProgress);
    WIDGET(UISprite, spriteBeltProgressBkg);
    WIDGET(ParticleSpawnner, vfxBeltProgress);
    WIDGET(SceneObject, objButtonVictory);
    WIDGET(SceneObject, objButtonDefeat);
    WIDGET(SceneObject, buttonUpgrade);
    WIDGET(UILabel, labelUpgrade);
    WIDGET(UIGrid, gridButtons);
    WIDGET(SceneObject, buttonAd);
    WIDGET(SceneObject, objResultStats);
    WIDGET(SceneObject, objLabelVictoryStats);
    WIDGET(SceneObject, objLabelDefeatStats);
    WIDGET(SceneObject, objButtonResultStats);
    WIDGET(UILabel, labelRobotNamePlayer);  // whose robots won
    WIDGET(UILabel, labelRobotNameOpponent);
    WIDGET(UILabel, labelDamageTaken);
    WIDGET(UIGrid, gridSquad);
    // The background's light, by the kind of arena.
    VALUE(Color, colorCave, Color{0.55f, 0.4f, 1, 1});
    VALUE(Color, colorCity, Color{0.3f, 0.6f, 1, 1});
    VALUE(Color, colorCityStreet, Color{1, 0.55f, 0.25f, 1});
    VALUE(Color, colorCityStreetDay, Color{1, 0.8f, 0.4f, 1});
    VALUE(Color, colorDefault, Color{1, 0.75f, 0.3f, 1});

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void CompleteEnablePanel() override;
    void PrepareDisablePanel(bool instant) override;
    void CompleteDisablePanel() override;

    static bool InFight();
    void ShowVictoryOrDefeat();
    void ShowDelayedObjects(float delay);
    void LoadVictory();
    void LoadDefeat();
    void LoadTitles();
    void OfferUpgrade();
    void LoadResultStats();
    void FillSquadInfo();
    void LoadBelt(eGameMode mode);
    void EnableBelt(const BeltBonus& belt);
    void DisableBelt(bool instant);
    void MoveRewards(float up, float time);
    void LoadRewards(eGameMode mode, const std::vector<RewardItem>& rewards,
                     const std::vector<RewardItem>& beltRewards);
    void ShowTiles(const std::vector<ItemInfo>& display, std::size_t withoutBelt);
    void FitTiles();
    PanelMenuItemObject* GetRewardObject(int i);
    void OfferFilm();
    void LoadAdRewards();

    Routine DelayedDisplayRewards(float delay);
    Routine ShowBeltAward();
    Routine DelayedLoadItem(Ref<PanelMenuItemObject> tile);
    Routine DelayedUpdateBelt();
    Routine DelayedLoadAdItem(int first);

    std::vector<Ref<PanelMenuItemObject>> rewardObjects;
    int rewardCount = 0;  // tiles in use
    std::vector<Ref<PanelGamePauseTeamObject>> squadObjects;
    TabBar tabs;
    bool stateVictory = false;
    bool beltProgress = false;  // the belt was won just now
    bool beltShown = false;
    Ptr<CharacterDetails> upgradeable;  // who lost, and has what makes it stronger waiting
    std::vector<RewardItem> adRewards;  // given a second time for a watched video
};
