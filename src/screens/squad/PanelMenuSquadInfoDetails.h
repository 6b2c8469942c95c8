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

// One robot: its stats on the left, itself on the stage, and on the right what makes it stronger. What is chosen there
// shows at once in the stats, in green.
class PanelMenuSquadInfoDetails : public PanelBase, public PanelMenuSquadInfoEvents {
public:
    static constexpr float WIDTH_SIDE = 512;
    static constexpr int INIT_LEVELUP = 10, INIT_RANKUP = 4, INIT_ITEMS = 1, INIT_OUTFITS = 3;
    static constexpr const char* AUDIO_TWEEN = "Transition_Items";

    void InitCharacter(const Ptr<CharacterDetails>& character);
    const Ptr<CharacterDetails>& Character() const { return _character; }
    void SetCharacterOwned(bool owned) { _characterOwned = owned; }
    bool CharacterOwned() const { return _characterOwned; }
    bool FindAgain();  // another save has robots of its own; false where it lacks this one
    void ChangeState(eSquadDetailsState newState, bool instant);
    eSquadDetailsState State() const { return _state; }
    SceneObject* RepairButton() const { return widgetRepair.Get(); }  // with the bar above it
    SceneObject* UpgradeButton() const { return &buttonUpgrade->Object(); }

    static std::vector<std::string> GetSubNavigation();
    bool OnAttemptSubNavigation(int index);

    void RefreshCharacter();                  // the stats, and what the first page offers
    void RefreshUpgradeProjected(bool init);  // what the choice would bring, and its price
    void RefreshLevelUp();                    // nothing stays chosen
    void RefreshRankUp();
    void RefreshItems();
    void RefreshOutfits();
    std::vector<Ref<PanelMenuSquadInfoUpgradeObject>> GetLevelUpObjects() const;  // the shown ones

    HANDLER(OnButton_Upgrade);
    HANDLER(OnButton_Free);  // material for a film
    HANDLER(OnButton_Fill);  // chooses all that helps
    HANDLER(OnButton_Moves);
    HANDLER(OnButton_Abilities);
    HANDLER(OnButton_Synergy);
    HANDLER(OnButton_OverDriveInfo);
    HANDLER(OnButton_Class);
    HANDLER(OnButton_Show);  // says what the badge means
    HANDLER(OnButton_Repair);

private:
    auto Projected() const;  // what the choice makes of the robot; elsewhere he is what he is
    bool IsUp() const;       // it brings a level or a rank

    // --- left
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
    WIDGET(UISprite, spriteExperience);  // the chips of its class
    WIDGET(UIProgressBar, barExperience);
    WIDGET(UIProgressBar, barExperienceProjected);
    WIDGET(SceneObject, OverDriveInfoObject);
    WIDGET(UILabel, labelOverDrive);
    // --- right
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
    WIDGET(SceneObject, objGoal);  // the next level or rank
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
    WIDGET(SceneObject, objItemsAbout);  // where few of them leave room
    WIDGET(UILabel, labelItemsAbout);
    WIDGET(SceneObject, panelRightOutfits);
    WIDGET(UIGrid, gridOutfits);
    // --- below the robot
    WIDGET(SceneObject, widgetRepair);  // of a hurt robot
    WIDGET(UIProgressBar, barRepair);
    WIDGET(UILabel, labelRepair);
    WIDGET(SceneObject, buttonRepair);
    WIDGET(UILabel, labelRepairButton);
    // --- over both
    WIDGET(SceneObject, panelLevelUp);  // materials fly in it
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
    // A robot's figures, and what the choice would make of them.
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
    void ShowBefore(bool rankUp, bool overdrive);  // kept for the page that shows the result
    void OnLevelUpItemSelect(int index);
    int LeftInRank() const;  // what the levels of this rank still take
    bool IsFull() const;
    bool HasChips() const;  // for this robot
    void FillWith(const ChipTiles& tiles, bool mayWaste);
    void DropNeedless();
    void WasteNothing();
    void EnableDisableNonSelected(bool selectable);
    void PopUpHandleMaxProjLvlReached(const std::string& tag, PopupButtonClick button, PopUpBase* popup);
    void OnAttemptLevelUp(const Ptr<CharacterDetails>& before);
    Routine DelayedAttemptLevelUp(Ptr<CharacterDetails> before);
    void TakeBackChips();
    float ExperienceOf(int level) const;  // that the next one takes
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
    bool stateLevelUp = false;  // the result of an upgrade is being shown
    bool tallyLevelUp = false;  // the bar is counting
    int upgradeCost = 0, upgradeExperience = 0;
    bool upgradeRank = false, upgradeMaxed = false;
    ChipTiles upgradeObjects;
    std::vector<Ref<PanelMenuSquadInfoRankObject>> rankUpObjects;
    std::vector<Ref<PanelMenuSquadInfoItemObject>> itemObjects;
    std::vector<Ref<PanelMenuSquadInfoOutfitObject>> outfitObjects;
    eCharOutFitIDs outfitActive{};  // the robot on the stage has it on, maybe only to try it
    Ref<MenuCharacterBase> characterBase;
    float _shownHealth = 1;  // as it stands there
};
