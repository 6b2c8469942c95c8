#include "screens/squad/PanelPopupRepair.h"

#include "app/GameManager.h"
#include "characters/CharacterDetails.h"
#include "config/Localization.h"
#include "economy/HealReviveKits.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "fight/audio/AudioManager.h"
#include "screens/events/PanelMenuSquadInfoEvents.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/PanelMenuSquadCardObject.h"
#include "screens/squad/RepairKits.h"
#include "ui/TileList.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupRepair);
LAYOUT_CLASS(PanelPopupRepairObject);

namespace {

// The tile at that place; made when there was none yet.
template <class Tile>
Tile* TileAt(std::vector<Ref<Tile>>& tiles, std::size_t index, UIGrid& grid, const char* resource) {
    return index == tiles.size() ? AddTile(tiles, resource, grid) : tiles[index].Get();
}

}  // namespace

// ---- a kit ----

void PanelPopupRepairObject::EnableKit(const Ptr<OwnedHealReviveKit>& kit, Callback<> chosen) {
    _chosen = std::move(chosen);
    ItemInfo info = kit->Info();
    spriteIcon->SetSprite(ItemLook::GetIcon(info.Item, info.Subtype1, info.Subtype2));
    spriteIcon->SetColor(ItemLook::GetIconColor(info.Item, info.Subtype1, info.Subtype2));
    bool percent = kit->m_HealthKitRef->m_HealReviveKitValueType == eHealKitValueType::HEALTH_PERCENTAGE;
    labelAmount->SetText(fmt::format("+{}{}", info.Value, percent ? "%" : ""));
    labelCount->SetText(fmt::format("x{}", kit->Quantity()));
    Object().SetActive(true);
}

void PanelPopupRepairObject::OnButton_Select() { _chosen(); }

// ---- the popup ----

void PanelPopupRepair::ShowPopup(const Ptr<CharacterDetails>& robot) {
    UISounds::Play("Popup");
    _robot = robot;
    Refresh();
}

void PanelPopupRepair::Refresh() {
    _kits = RepairKits::For(_robot);
    for (std::size_t i = 0; i < _kits.size(); ++i)
        TileAt(kitObjects, i, *gridKits, "03_UI_Assets/Prefabs/Popup/PanelPopupRepairObject")
            ->EnableKit(_kits[i], {this, [this, i] { Choose(i); }});
    for (std::size_t i = _kits.size(); i < kitObjects.size(); ++i) kitObjects[i]->DisableKit();
    gridKits->Reposition();

    labelTitle->SetText(ToUpper(_robot->GetNameDisplay()));
    buttonUse->SetActive(!_kits.empty());
    SetActive(labelEmpty, _kits.empty());
    if (!_kits.empty()) {
        auto same = std::ranges::find(_kits, _chosen);
        return Choose(same == _kits.end() ? 0 : std::size_t(same - _kits.begin()));
    }
    _chosen = {};
    ShowRobots({_robot}, nullptr);
    labelKit->SetText("");
    labelEmpty->SetText(Localize(RepairKits::IsHurt(*_robot) ? "k_UI_NO_KITS" : "k_WRESTLER_HEALED"));
}

void PanelPopupRepair::ChooseKit(eHealKitType type) {
    auto kit = std::ranges::find(_kits, type, [](auto& held) { return held->m_eHealthKitType; });
    if (kit != _kits.end()) Choose(std::size_t(kit - _kits.begin()));
}

void PanelPopupRepair::Choose(std::size_t index) {
    _chosen = _kits[index];
    for (std::size_t i = 0; i < _kits.size(); ++i) kitObjects[i]->Select(i == index);
    labelKit->SetText(ItemLook::GetTitle(_chosen->Info()));
    ShowRobots(RepairKits::Targets(_chosen->m_eHealthKitType, _robot), _chosen.Get());
}

void PanelPopupRepair::ShowRobots(const std::vector<Ptr<CharacterDetails>>& robots, const OwnedHealReviveKit* kit) {
    for (std::size_t i = 0; i < robots.size(); ++i) {
        auto* card = TileAt(robotObjects, i, *gridRobots, "03_UI_Assets/Prefabs/Menu/PanelMenuSquadCardObject");
        card->EnableSquadInfo(robots[i]);
        card->UpdateHeal(kit ? RepairKits::HealthAfter(*kit->m_HealthKitRef, *robots[i]) / robots[i]->m_Health : 0);
    }
    for (std::size_t i = robots.size(); i < robotObjects.size(); ++i) robotObjects[i]->DisableSquad();
    gridRobots->Reposition();
}

void PanelPopupRepair::OnButton_Use() {
    if (InTransition() || !_chosen || !RepairKits::Use(_chosen, _robot)) return;
    UISounds::Play("Healing");
    if (AudioManager::Instance() && !std::exchange(GameManager::Instance->isHealVOPlayed, true))
        AudioManager::Instance()->PlayVO(eAudioSource::VOICE_COMM2, "Heal", false, false, 0);
    PanelMenuSquadInfoEvents::OnItemsRefreshEvent();
    Refresh();
}
