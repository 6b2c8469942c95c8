#pragma once
#include "engine/base/Ptr.h"
#include "ui/PanelBase.h"
#include "ui/ParticleSpawnner.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelMenuSquadInfoEvents.h"

class CharacterDetails;
class COwnedCharacter;
class MenuCharacterBase;
class PanelMenuSquadInfo;
class PanelMenuSquadInfoItemObject;
class PanelMenuSquadInfoOutfitObject;
class PanelMenuSquadInfoRankObject;
class PanelMenuSquadInfoUpgradeObject;
using ChipTiles = std::vector<Ref<PanelMenuSquadInfoUpgradeObject>>;

ENUM(eSquadDetailsState, NONE = -1, UPGRADE, ITEMS, OUTFITS)

class PanelMenuSquadInfoDetails : public PanelBase, public PanelMenuSquadInfoEvents {
public:
    static constexpr float WIDTH_SIDE = 512;
    static constexpr int INIT_LEVELUP = 10, INIT_RANKUP = 4, INIT_ITEMS = 1, INIT_OUTFITS = 3;
    static constexpr const char* AUDIO_TWEEN = "Transition_Items";

    void InitCharacter(const Ptr<CharacterDetails>& character);
    const Ptr<CharacterDetails>& Character() const { return _character; }
    void SetCharacterOwned(bool owned) { _characterOwned = owned; }
    bool CharacterOwned() const { return _characterOwned; }
    bool FindAgain();  // finds the robot again after another save was loaded; false if that save doesn't have it
    void ChangeState(eSquadDetailsState newState, bool instant);
    eSquadDetailsState State() const { return _state; }
    SceneObject* RepairButton() const { return widgetRepair.Get(); }
    SceneObject* UpgradeButton() const { return &buttonUpgrade->Object(); }

    static std::vector<std::string> GetSubNavigation();
    bool OnAttemptSubNavigation(int index);

    void RefreshCharacter();
    void RefreshUpgradeProjected(bool init);  // shows the effect and the price of the chosen materials
    void RefreshLevelUp();
    void RefreshRankUp();
    void RefreshItems();
    void RefreshOutfits();
    std::vector<Ref<PanelMenuSquadInfoUpgradeObject>> GetLevelUpObjects() const;

    HANDLER(OnButton_Upgrade);
    HANDLER(OnButton_Free);
    HANDLER(OnButton_Fill);
    HANDLER(OnButton_Moves);
    HANDLER(OnButton_Abilities);
    HANDLER(OnButton_Synergy);
    HANDLER(OnButton_OverDriveInfo);
    HANDLER(OnButton_Class);
    HANDLER(OnButton_Show);
    HANDLER(OnButton_Repair);

private:
    // The robot's stats after the upgrade that the player is choosing; on other pages its present stats.
    auto Projected() const;
    bool IsUp() const;

    WIDGET(SceneObject, widgetLeft);
    WIDGET(UILabel, labelRating);
    WIDGET(UILabel, labelFirstName);
    WIDGET(UILabel, labelLastName);
    WIDGET(UISprite, spriteType);
    WIDGET(UISprite, spriteShow);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UISprite, spriteHero);
    WIDGET(UILabel, labelHealth);
    WIDGET(UILabel, labelFight);
    WIDGET(UILabel, labelRatingNow);
    WIDGET(UILabel, labelHealthNow);
    WIDGET(UILabel, labelFightNow);
    WIDGET(UILabel, labelRank);
    WIDGET(UILabel, labelLevel);
    WIDGET(UISprite, spriteLevelPulse);
    WIDGET(UILabel, labelExperienceUp);
    WIDGET(UILabel, labelRankUp);
    WIDGET(UILabel, labelExperience);
    WIDGET(UISprite, spriteExperience);
    WIDGET(UIProgressBar, barExperience);
    WIDGET(UIProgressBar, barExperienceProjected);
    WIDGET(SceneObject, OverDriveInfoObject);
    WIDGET(UILabel, labelOverDrive);
    WIDGET(SceneObject, panelRightUpgrade);
    WIDGET(UILabel, labelHeader);
    WIDGET(SceneObject, buttonFill);
    WIDGET(SceneObject, objLevelUp);
    WIDGET(UIScrollView, scrollLevelUp);
    WIDGET(UIGrid, gridLevelUp);
    WIDGET(SceneObject, objLevelUpEmpty);
    WIDGET(UILabel, labelLevelUpEmpty);
    WIDGET(SceneObject, objRankUp);
    WIDGET(UIGrid, gridRankUp);
    WIDGET(SceneObject, objGoal);
    WIDGET(UILabel, labelGoal);
    WIDGET(UILabel, labelGain);
    WIDGET(SceneObject, objUpgradeMax);
    WIDGET(UIWidget, buttonUpgrade);
    WIDGET(SceneObject, buttonFree);
    WIDGET(UILabel, labelFree);
    WIDGET(UILabel, labelUpgrade);
    WIDGET(SceneObject, widgetCost);
    WIDGET(UILabel, labelCost);
    WIDGET(SceneObject, panelRightItems);
    WIDGET(UIGrid, gridItems);
    WIDGET(SceneObject, objItemsAbout);
    WIDGET(UILabel, labelItemsAbout);
    WIDGET(SceneObject, panelRightOutfits);
    WIDGET(UIGrid, gridOutfits);
    WIDGET(SceneObject, widgetRepair);
    WIDGET(UIProgressBar, barRepair);
    WIDGET(UILabel, labelRepair);
    WIDGET(SceneObject, buttonRepair);
    WIDGET(UILabel, labelRepairButton);
    WIDGET(SceneObject, panelLevelUp);
    WIDGET(ParticleSpawnner, vfxLevelUp);
    WIDGET(UIWidget, areaUnit);

    void InitializePanel() override;
    void PrepareEnablePanel(bool instant) override;
    void PrepareDisablePanel(bool instant) override;

    template <class Tile>
    Tile* MakeTile(std::vector<Ref<Tile>>& tiles, UIGrid& grid, const char* resource, const char* name);
    SceneObject* SectionOf(eSquadDetailsState state) const;
    void Slide(bool shown, float seconds);
    void SlideSection(eSquadDetailsState state, bool shown, float seconds);
    void Place();
    void ShowFigures(const CharacterDetails& robot, bool withChoice);
    void ShowHead();
    void ShowExperience();
    void ShowDamage();
    void DecideUpgrade();
    void ShowFree();
    enum class Step { GET_CHIPS, GET_GEAR, FILL, PAY };
    Step NextStep() const;
    void ShowNextStep();
    void ShowGoal();
    void ShowMissingGear();

    PanelMenuSquadInfoUpgradeObject* GetLevelUpObject(int index);
    PanelMenuSquadInfoItemObject* GetItemObject(int index);
    void MakeRankUpObjects();
    void MakeOutfitObjects();
    void ShowBefore(bool rankUp, bool overdrive);
    void OnLevelUpItemSelect(int index);
    int LeftInRank() const;  // experience missing until the last level of this rank
    bool IsFull() const;
    bool HasChips() const;
    void FillWith(const ChipTiles& tiles, bool mayWaste);
    void DropNeedless();
    void WasteNothing();
    void EnableDisableNonSelected(bool selectable);
    void PopUpHandleMaxProjLvlReached(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void OnAttemptLevelUp(const Ptr<CharacterDetails>& before);
    Routine DelayedAttemptLevelUp(Ptr<CharacterDetails> before);
    void TakeBackChips();
    float ExperienceOf(int level) const;  // experience needed to rise from this level to the next
    void ShowExperience(int level, float xp);
    Routine DelayedTallyLevelUp(int level, int levelNew, int xp, int xpNew, float time);
    void OnTallyLevelUp();

    void OnAttemptRankUp();
    void OnItemSelect(const ItemInfo& info);
    void OnOutfitSelect(eCharOutFitIDs outfit);
    void DressUp(eCharOutFitIDs outfit, bool forGood);
    void ShowOnStage();
    void OnPopupItemUse(const ItemInfo& info);
    void Teach(COwnedCharacter& robot, const ItemInfo& chip);
    void HasTaken(const ItemInfo& material);
    void OnUnitPreview(MenuCharacterBase* base);

    Ref<PanelMenuSquadInfo> panelInfo;
    Ptr<CharacterDetails> _character;
    bool _characterOwned = false;
    eSquadDetailsState _state = eSquadDetailsState::UPGRADE;
    bool stateLevelUp = false;
    bool tallyLevelUp = false;
    int upgradeCost = 0, upgradeExperience = 0;
    bool upgradeRank = false, upgradeMaxed = false;
    ChipTiles upgradeObjects;
    std::vector<Ref<PanelMenuSquadInfoRankObject>> rankUpObjects;
    std::vector<Ref<PanelMenuSquadInfoItemObject>> itemObjects;
    std::vector<Ref<PanelMenuSquadInfoOutfitObject>> outfitObjects;
    eCharOutFitIDs outfitActive{};  // the outfit that the robot on the stage wears, perhaps only to try it on
    Ref<MenuCharacterBase> characterBase;
    float _shownHealth = 1;
};
