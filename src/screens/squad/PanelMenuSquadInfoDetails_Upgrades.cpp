#include <algorithm>
#include <cmath>
#include <tuple>

#include "config/GameVariables.h"
#include "config/Localization.h"
#include "core/SaveChanges.h"
#include "engine/base/Sort.h"
#include "engine/input/Feedback.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/EconomyEvents.h"
#include "player/items/ItemFamily.h"
#include "player/items/ItemInventory.h"
#include "player/items/PlayerWallet.h"
#include "player/items/UpgradeMaterials.h"
#include "player/items/Wardrobe.h"
#include "robots/OutfitIds.h"
#include "robots/Outfits.h"
#include "save/PlayerSaveData.h"
#include "screens/items/PanelPopupItemUse.h"
#include "screens/squad/PanelMenuSquadInfo.h"
#include "screens/squad/PanelMenuSquadInfoDetails.h"
#include "screens/squad/PanelMenuSquadInfoLevelUp.h"
#include "screens/squad/PanelMenuSquadInfoTiles.h"
#include "screens/squad/PanelMenuSquadInfoUnlock.h"
#include "screens/squad/PanelMenuSquadInfoUpgradeObject.h"
#include "screens/squad/PanelPopupOutfitUse.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/widgets/NewsBadge.h"

template <class Tile>
Tile* PanelMenuSquadInfoDetails::MakeTile(std::vector<Ref<Tile>>& tiles, UIGrid& grid, const char* resource,
                                          const char* name) {
    Tile* tile = Layout::Create<Tile>(std::string("03_UI_Assets/Prefabs/Menu/") + resource, &grid.Object());
    if (!tile) return nullptr;
    tile->Object().name = fmt::format("{:04}{}", tiles.size(), name);
    tile->Object().SetActive(false);
    tiles.push_back(tile);
    return tile;
}

PanelMenuSquadInfoUpgradeObject* PanelMenuSquadInfoDetails::GetLevelUpObject(int index) {
    if (index < int(upgradeObjects.size())) return upgradeObjects[std::size_t(index)].Get();
    return MakeTile(upgradeObjects, *gridLevelUp, "PanelMenuSquadInfoUpgradeObject", "_List");
}
PanelMenuSquadInfoItemObject* PanelMenuSquadInfoDetails::GetItemObject(int index) {
    if (index < int(itemObjects.size())) return itemObjects[std::size_t(index)].Get();
    return MakeTile(itemObjects, *gridItems, "PanelMenuSquadInfoItemObject", "_Item");
}
void PanelMenuSquadInfoDetails::MakeRankUpObjects() {
    for (int i = 0; i < INIT_RANKUP; ++i)
        MakeTile(rankUpObjects, *gridRankUp, "PanelMenuSquadInfoRankObject", "_RankUp");
}

void PanelMenuSquadInfoDetails::MakeOutfitObjects() {
    for (int i = 0; i < INIT_OUTFITS; ++i)
        MakeTile(outfitObjects, *gridOutfits, "PanelMenuSquadInfoOutfitObject", "_Outfit")->onSelect =
            [this](eCharOutFitIDs outfit) { OnOutfitSelect(outfit); };
}

std::vector<Ref<PanelMenuSquadInfoUpgradeObject>> PanelMenuSquadInfoDetails::GetLevelUpObjects() const {
    auto shown = upgradeObjects;
    std::erase_if(shown, [](auto& tile) { return !tile->Object().IsActiveInScene(); });
    return shown;
}

void PanelMenuSquadInfoDetails::RefreshLevelUp() {
    if (!_character) return;
    std::vector<Ptr<LevelUpMaterial>> materials;
    if (_characterOwned) materials = PlayerData::Instance->m_PlayerInventory->GetOwnedLevelUpMaterial();
    std::erase_if(materials, [this](auto& unit) {
        return unit->m_color != eCharacterColors::TRANSPERENT && unit->m_color != _character->m_characterColors;
    });
    StableSort(materials, {}, [](auto& unit) { return std::tuple(unit->m_tier, unit->m_xp, unit->m_color); });
    auto kinds = materials;
    kinds.erase(std::unique(kinds.begin(), kinds.end()), kinds.end());
    int count = int(kinds.size());
    for (int i = 0; i < count; ++i) {
        auto& kind = kinds[std::size_t(i)];
        if (auto* tile = GetLevelUpObject(i))
            tile->EnableUpgrade(i, kind, int(std::ranges::count(materials, kind)), _character->m_characterColors);
    }
    for (int i = count; i < int(upgradeObjects.size()); ++i) upgradeObjects[std::size_t(i)]->DisableUpgrade();
    gridLevelUp->Reposition();
    scrollLevelUp->ResetPosition();
    labelLevelUpEmpty->SetText(Localize(_characterOwned ? "k_UI_NO_LEVELUP" : "k_UI_ROBOT_SOURCE"));
    objLevelUpEmpty->SetActive(count == 0);
    ShowFree();
}

void PanelMenuSquadInfoDetails::RefreshRankUp() {
    const CharacterRank* rank = _character ? _character->CurrentRank() : nullptr;
    if (!rank) return;
    for (std::size_t i = 0; i < rankUpObjects.size(); ++i) {
        if (i < rank->m_rankUpReq.size()) rankUpObjects[i]->EnableRank(rank->m_rankUpReq[i], *_character);
        else rankUpObjects[i]->DisableRank();
    }
    gridRankUp->Reposition();
}

void PanelMenuSquadInfoDetails::RefreshItems() {
    if (!_character) return;
    using enum eItemCategory;
    int count = 0;
    eRarity rarity = _character->m_characterRarity;
    eCharacterColors own = _character->m_characterColors;
    bool takes = _characterOwned && rarity != eRarity::STAR_1;  // robots with one star have no overdrive
    std::vector<Thing> things = ItemInventory::CoresFor(*_character);
    for (eItemCategory chip : {SKILL_MATERIAL_SMASH, SKILL_MATERIAL_STYLE, SKILL_MATERIAL_STEAL})
        things.emplace_back(chip, rarity, own);
    for (const Thing& thing : things) {
        ItemInfo material = ItemFamily::Unit(thing);
        if (takes && material.Item != NONE) GetItemObject(count++)->EnableItem(*_character, material);
    }
    for (int i = count; i < int(itemObjects.size()); ++i) itemObjects[std::size_t(i)]->DisableItem();
    constexpr int Few = 2;
    const float row = gridItems->cellHeight;
    gridItems->transform().SetLocalPosition({0, count <= Few ? -326 : -row / 2 * float(count - 1), 0});
    gridItems->Reposition();
    objItemsAbout->SetActive(count <= Few);
    labelItemsAbout->SetText(Localize(count ? "k_OVERDRIVE_BRINGS" : "k_UI_NO_ITEMS_FOR_ROBOT",
                                      GameVariables::Instance().CharData.OVERDRIVE_LEVEL_PERCENT));
    const ItemInventory& held = *PlayerData::Instance->m_PlayerInventory->m_ItemsInventory;
    if (IsShown())
        PanelMenuSubNavigationEvents::OnRefreshSubNavigationBadgeCount(
            1, NewsBadge::Of(0, takes ? held.GetValidCharacterItems(_character) : 0));
}

void PanelMenuSquadInfoDetails::RefreshOutfits() {
    if (!_character) return;
    std::vector<eCharOutFitIDs> outfits = Outfits::Of(_character->m_prefabName);
    outfits.insert(outfits.begin(), eCharOutFitIDs::None);
    for (std::size_t i = 0; i < outfitObjects.size(); ++i)
        if (i < outfits.size())
            outfitObjects[i]->EnableOutfit(*_character, outfits[i], !Wardrobe::IsOwned(outfits[i]),
                                           outfits[i] == outfitActive);
        else outfitObjects[i]->DisableOutfit();
    gridOutfits->Reposition();
}

void PanelMenuSquadInfoDetails::OnOutfitSelect(eCharOutFitIDs outfit) {
    if (!InTransition() && _character)
        PanelPopupOutfitUse::Open(*_character, outfit, {this, &PanelMenuSquadInfoDetails::DressUp});
}

// Puts an outfit on the robot, only to try it or for good.
void PanelMenuSquadInfoDetails::DressUp(eCharOutFitIDs outfit, bool forGood) {
    outfitActive = outfit;
    if (forGood && _characterOwned) {
        _character->m_eAppliedOutFit = outfit;
        PlayerData::Instance->SetTopCharacter();
        PanelMenuPlayerEvents::OnFaceChangedEvent();
        SaveChanges::ProfileChanged();
        PlayerSaveData::Changed(PlayerSaveData::MY_CHARACTERS);
    }
    OnOutfitTried(*_character, outfit, forGood);
    RefreshOutfits();
    ShowOnStage();
}

// Each press on a tile chooses one more chip of that kind. If no more can be chosen, the press puts all chips of that
// kind back.
void PanelMenuSquadInfoDetails::OnLevelUpItemSelect(int index) {
    if (InTransition() || !_character || index < 0 || index >= int(upgradeObjects.size())) return;
    auto& tile = *upgradeObjects[std::size_t(index)];
    if (!tile.Selectable()) return;
    bool isMore = tile.Chosen() < tile.Held() && !IsFull();
    tile.Choose(isMore ? tile.Chosen() + 1 : 0);
    RefreshUpgradeProjected(false);
    EnableDisableNonSelected(!IsFull());
    if (!IsFull() || !isMore) return;
    // The usual text promises a next rank, which the last rank doesn't have.
    bool hasRanks = _character->m_currentRank < _character->MaxRank();
    PopupManager::Ask("PanelPopupOk", "Notification",
                      {.title = Localize("k_HEADER_MAX_PROJ_LVLUP"),
                       .body = Localize(hasRanks ? "k_MSG_MAX_PROJ_LVLUP" : "k_MSG_MAX_PROJ_LVLUP_LAST"),
                       .center = Localize("k_BUTTON_OK"),
                       .closeButton = true},
                      {this, &PanelMenuSquadInfoDetails::PopUpHandleMaxProjLvlReached});
}

int PanelMenuSquadInfoDetails::LeftInRank() const {
    return _character->GetRequiredXPToLevelFromCurrent(_character->CurrentRank()->MaxLevel());
}
bool PanelMenuSquadInfoDetails::IsFull() const { return upgradeExperience >= LeftInRank(); }
bool PanelMenuSquadInfoDetails::HasChips() const {
    return std::ranges::any_of(upgradeObjects, [](auto& tile) { return tile->Object().IsActive(); });
}

static ChipTiles InOrder(ChipTiles tiles, bool ownClassFirst) {
    std::ranges::stable_partition(tiles, [=](auto& tile) { return tile->IsForOneClass() == ownClassFirst; });
    return tiles;
}

void PanelMenuSquadInfoDetails::FillWith(const ChipTiles& tiles, bool mayWaste) {
    for (auto& tile : tiles) {
        const int price = tile->GetProjUpgradeCost(_character->m_characterColors);
        while (!IsFull() && tile->Chosen() < tile->Held() &&
               (mayWaste || upgradeExperience + tile->XP() <= LeftInRank()) &&
               upgradeCost + price <= PlayerData::Instance->m_wallet->Cash()) {
            tile->Choose(tile->Chosen() + 1);
            RefreshUpgradeProjected(false);
        }
    }
}

// Chooses chips until the robot's rank is full or the cash is used up: first those that fit without wasting experience,
// then the smallest.
void PanelMenuSquadInfoDetails::OnButton_Fill() {
    if (!_character || !_characterOwned || !objLevelUp->IsActive()) return;
    FillWith(InOrder(upgradeObjects, true), false);
    FillWith(upgradeObjects, true);
    DropNeedless();
    WasteNothing();
    // If the player can't pay for any chip, one is chosen to show its price.
    if (upgradeExperience == 0) return OnLevelUpItemSelect(0);
    EnableDisableNonSelected(!IsFull());
}

// Puts back chips without which the others still fill the rank.
void PanelMenuSquadInfoDetails::DropNeedless() {
    if (!IsFull()) return;
    for (auto& tile : InOrder(upgradeObjects, false))
        while (tile->Chosen()) {
            tile->Choose(tile->Chosen() - 1);
            RefreshUpgradeProjected(false);
            if (IsFull()) continue;
            tile->Choose(tile->Chosen() + 1);
            RefreshUpgradeProjected(false);
            break;
        }
}

// If the chips give more experience than the rank can take, tries to replace one of them by others that fit exactly.
void PanelMenuSquadInfoDetails::WasteNothing() {
    if (upgradeExperience <= LeftInRank()) return;
    std::vector<int> before;
    for (auto& tile : upgradeObjects) before.push_back(tile->Chosen());
    for (auto& tile : upgradeObjects) {
        if (!tile->Chosen()) continue;
        ChipTiles others = upgradeObjects;
        std::erase(others, tile);
        tile->Choose(tile->Chosen() - 1);
        RefreshUpgradeProjected(false);
        FillWith(InOrder(others, true), false);
        if (upgradeExperience == LeftInRank()) return;
        for (std::size_t i = 0; i < before.size(); ++i) upgradeObjects[i]->Choose(before[i]);
        RefreshUpgradeProjected(false);
    }
}

void PanelMenuSquadInfoDetails::EnableDisableNonSelected(bool selectable) {
    for (auto& tile : upgradeObjects)
        if (!tile->Chosen()) tile->EnableDisableUpgradeSelection(selectable);
}

void PanelMenuSquadInfoDetails::PopUpHandleMaxProjLvlReached(const std::string&, PopupButtonClick button,
                                                             PopUpBase* popup) {
    if (button != PopupButtonClick::CloseButtonClick) PopupManager::Instance->DeactivatePopup(popup);
}

void PanelMenuSquadInfoDetails::ShowBefore(bool rankUp, bool overdrive) {
    panelInfo->LevelUp().SetLevelUp(*_character, rankUp, overdrive);
}

// The robot has its new level already, so this only plays the animation.
void PanelMenuSquadInfoDetails::OnAttemptLevelUp(const Ptr<CharacterDetails>& before) {
    if (!Object().IsActiveInScene()) return;
    stateLevelUp = _character->m_currentLevel > before->m_currentLevel;
    StopAllRoutines();
    StartRoutine("DelayedAttemptLevelUp", DelayedAttemptLevelUp(before));
}

Routine PanelMenuSquadInfoDetails::DelayedAttemptLevelUp(Ptr<CharacterDetails> before) {
    if (UIManager::Instance) UIManager::Instance->ShowBlocker();
    ShowFigures(*before, false);  // the next page counts from the old stats to the new ones
    ShowExperience(before->m_currentLevel, float(before->m_currentXp));
    std::vector<Ref<PanelMenuSquadInfoUpgradeObject>> flying;
    for (auto& tile : upgradeObjects)
        if (tile->Chosen()) flying.push_back(tile);
        else tile->Object().SetActive(false);
    gridLevelUp->Reposition();
    co_await Seconds(0.25f);
    int gained = _character->m_currentLevel - before->m_currentLevel;
    StartRoutine("DelayedTallyLevelUp",
                 DelayedTallyLevelUp(before->m_currentLevel, _character->m_currentLevel, before->m_currentXp,
                                     _character->m_currentXp, 0.05f * float(flying.size()) + 0.25f));
    glm::vec3 target = barExperience->transform().Position();
    for (std::size_t i = 0; i < flying.size(); ++i) {
        flying[i]->Object().SetParent(panelLevelUp.Get());
        flying[i]->ClaimUpgrade(target, 0.15f, 0.5f, {this, &PanelMenuSquadInfoDetails::OnTallyLevelUp});
        co_await Seconds(0.05f);
        if (i % std::size_t(std::max(1, gridLevelUp->maxPerLine)) == 0) gridLevelUp->Reposition();
    }
    while (tallyLevelUp) co_await NextFrame();
    TakeBackChips();
    if (gained > 0) {
        panelInfo->AttemptLevelUp(_character, gained);
        co_return;
    }
    RefreshLevelUp();
    RefreshUpgradeProjected(false);
    if (UIManager::Instance) UIManager::Instance->HideBlocker();
}

void PanelMenuSquadInfoDetails::OnTallyLevelUp() {
    vfxLevelUp->PlayParticle(barExperience->transform().Position());
    Feedback::Trigger(Feedback::Type::Failure);
}

void PanelMenuSquadInfoDetails::TakeBackChips() {
    for (auto& tile : upgradeObjects) {
        if (tile->Object().Parent() == &gridLevelUp->Object()) continue;
        tile->Object().SetParent(&gridLevelUp->Object());
        tile->ResetUpgrade();
        tile->DisableUpgrade();
    }
}

float PanelMenuSquadInfoDetails::ExperienceOf(int level) const {
    return float(_character->CurrentRank()->m_characterLeveList[std::size_t(level)].m_upgradeXp);
}
void PanelMenuSquadInfoDetails::ShowExperience(int level, float xp) {
    const float full = ExperienceOf(level);
    labelExperience->SetText(FormatText("{0} / {1}", int(std::ceil(xp)), int(full)));
    barExperience->SetValue(full > 0 ? xp / full : 1);
    barExperienceProjected->SetValue(0);
}

Routine PanelMenuSquadInfoDetails::DelayedTallyLevelUp(int level, int levelNew, int xp, int xpNew, float time) {
    float target = level < levelNew ? ExperienceOf(level) : float(xpNew), shown = float(xp);
    const float speed = (target - shown) / time;
    tallyLevelUp = true;
    co_await Seconds(0.5f);
    for (; shown < target; shown += Time::Delta() * speed) {
        ShowExperience(level, shown);
        co_await NextFrame();
    }
    ShowExperience(level, target);
    tallyLevelUp = false;
}

void PanelMenuSquadInfoDetails::ShowMissingGear() {
    auto missing = std::ranges::find_if(rankUpObjects, [](auto& tile) { return tile->IsMissing(); });
    if (missing != rankUpObjects.end()) (*missing)->Get();
}

void PanelMenuSquadInfoDetails::OnAttemptRankUp() {
    if (!Object().IsActiveInScene()) return;
    if (_character->m_characterRarity > eRarity::STAR_1)
        panelInfo->Unlock().SetUnlock(Localize("k_RANK_UP"), Localize("k_SQUAD_ABILITY_UPGRADE"), "IconAbilities",
                                      1.1f);
    stateLevelUp = true;
    panelInfo->AttemptRankUp(_character);
}

void PanelMenuSquadInfoDetails::OnItemSelect(const ItemInfo& info) {
    if (InTransition() || !_characterOwned) return;
    int count = PlayerData::Instance->m_PlayerInventory->Count(info);
    PopupManager::Open<PanelPopupItemUse>().ShowPopup(info, *_character, count,
                                                      {this, &PanelMenuSquadInfoDetails::OnPopupItemUse});
}

void PanelMenuSquadInfoDetails::OnPopupItemUse(const ItemInfo& info) {
    PlayerData& player = *PlayerData::Instance;
    auto owned = player.GetOwnedCharacter(_character->m_eNames, _character->m_characterRarity);
    if (!owned || player.m_PlayerInventory->Count(info) < 1) return;
    if (info.Item != eItemCategory::OVERDRIVE_MATERIAL) return Teach(*owned, info);
    ShowBefore(false, true);
    int applied = _character->AppliedODMats();
    owned->ApplyOverDriveMatOnOwnedChar(ItemFamily::Find(info).As<OverDriveMaterial>());
    if (_character->AppliedODMats() == applied) return;  // the robot hasn't taken the material, so the player keeps it
    HasTaken(info);
    player.SetTopCharacter();
    stateLevelUp = true;
    panelInfo->AttemptOverdrive(_character);
}

void PanelMenuSquadInfoDetails::Teach(COwnedCharacter& robot, const ItemInfo& chip) {
    if (!robot.ApplySkillMatOnOwnedChar(chip)) return;
    HasTaken(chip);
    RefreshItems();
    UISounds::Play("Upgrade_Level");
    MenuManagerEvents::OnUnitAnimEvent(eMenuUnitAnim::OnUpgrade, _character->m_characterColors);
}

void PanelMenuSquadInfoDetails::HasTaken(const ItemInfo& material) {
    PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->Take(material);
    EconomyEvents::OnRobotOverdriven(*_character, material);
    PlayerSaveData::Changed(PlayerSaveData::MY_PLAYER | PlayerSaveData::MY_CHARACTERS | PlayerSaveData::PROGRESSION,
                            true);
}
