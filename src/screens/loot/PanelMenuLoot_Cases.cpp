#include "engine/base/Sort.h"
#include "screens/loot/PanelMenuLoot.h"

#include <algorithm>
#include <limits>

#include "config/GameSwitches.h"
#include "config/Localization.h"
#include "core/GameTypes.h"
#include "core/ItemCategory.h"
#include "engine/render/Camera.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "fight/menu/LootController.h"
#include "fight/menu/MenuManagerEvents.h"
#include "fight/menu/VaultController.h"
#include "hub/AsyncGameManager.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/TimedGachaManager.h"
#include "player/items/Warehouse.h"
#include "screens/items/ItemLook.h"
#include "screens/items/PanelPopupItemInfo.h"
#include "screens/loot/LootOpening.h"
#include "screens/loot/PanelMenuLootGachaObject.h"
#include "screens/loot/PanelMenuLootSelectObject.h"
#include "screens/loot/Shelf.h"
#include "screens/store/StoreLook.h"
#include "ui/PopUpBase.h"
#include "ui/TileList.h"
#include "ui/events/TutorialEvents.h"

// Warns before opening a case that could still be upgraded: opened now, it gives only its present content.
class PanelPopupItemGachaEarly : public PopUpBase {
public:
    void ShowPopup(const Gacha& gacha);

protected:
    WIDGET(UILabel, labelTitle);
    WIDGET(UIGrid, gridInfo);
    WIDGETS(SceneObject, objInfo);
};

LAYOUT_CLASS(PanelPopupItemGachaEarly);

void PanelPopupItemGachaEarly::ShowPopup(const Gacha& gacha) {
    labelTitle->SetText(ItemLook::GetTitle({eItemCategory::GACHA, Number(gacha.m_eGachaCollectionType), 0}));
    if (!objInfo.empty()) SetActive(objInfo.front(), gacha.m_UpgradesLeft != 1);
    gridInfo->Reposition();
}

// The list may have two entries for one kind of case: one for free cases, one for others. Makes one entry of them.
static void Join(std::vector<LootSelectData>& list) {
    for (std::size_t i = 0; i < list.size(); ++i)
        for (std::size_t j = i + 1; j < list.size(); ++j)
            if (list[i].Type == list[j].Type) list[i].Count += std::exchange(list[j].Count, 0);
    std::erase_if(list, [](const LootSelectData& data) { return data.Count < 1; });
}

eGachaTabType PanelMenuLoot::Tab() const {
    return _state == eLootState::GACHA_SHARDS ? eGachaTabType::SHARDS : eGachaTabType::MAIN;
}

void PanelMenuLoot::LoadGachaList(bool fromBeginning) {
    auto list = Items().GetGachaList(Tab());
    while (gachaObjects.size() < list.size()) {
        auto& tile = Layout::Make<PanelMenuLootGachaObject>(*gridGacha);
        tile.InitGacha();
        gachaObjects.push_back(&tile);
    }
    const auto before = std::ranges::count_if(gachaObjects, [](auto& tile) { return tile->Object().IsActive(); });
    for (std::size_t i = 0; i < gachaObjects.size(); ++i) {
        if (i < list.size()) gachaObjects[i]->EnableGacha(list[i]);
        else gachaObjects[i]->DisableGacha();
    }
    gridGacha->Reposition();
    if (fromBeginning || std::size_t(before) != list.size()) ShowFromBeginning(*scrollGacha, list.size(), *gridGacha);
}

// Shows the best robot that the cases on this page can hold, or in the tutorial the player's newest robot.
void PanelMenuLoot::ShowPrize() {
    auto& own = PlayerData::Instance->m_ownedCharacters;
    if (TutorialEvents::Tutorial() == eTutorial::LOOT_1 && !own.empty()) {
        const COwnedCharacter& newest = *std::prev(own.end())->second;
        return MenuManagerEvents::ShowBesidePage({{newest.m_CharacterName, newest.m_RarityType}});
    }
    auto list = Items().GetGachaList(Tab());
    auto best = [](const Ptr<Gacha>& gacha) {
        auto robots = StoreLook::RobotsIn(*gacha);
        return robots.empty() ? -1 : robots.front().Subtype2;
    };
    auto loot = std::ranges::max_element(list, {}, best);
    if (loot == list.end() || best(*loot) < 0) return MenuManagerEvents::OnCameraTransitionEvent(eMenuView::LOOT);
    ItemInfo robot = StoreLook::RobotsIn(**loot).front();
    MenuManagerEvents::OnStageBackgroundEvent(eGameMode::NONE);
    MenuManagerEvents::ShowBesidePage({{eCharacterNames(robot.Subtype1), eRarity(robot.Subtype2)}});
    if (auto* vault = VaultController::Instance()) vault->ShowOpen(**loot);
}

Routine PanelMenuLoot::DelayedUpdateGacha() {
    float gachaTimer = TIME_CONTENTS;
    while (true) {
        TimedGachaManager::UpdateTimeGacha();
        FollowDrag();
        bool isAtVault = ShowsCases() && _stateGacha == eLootGachaState::CLAIM;
        if (isAtVault && !Busy() && !lootDrag && Openable() != lootList) LoadGachaLoot();
        bool listed = ShowsCases() && _stateGacha == eLootGachaState::LIST;
        gachaTimer = listed ? gachaTimer - Time::Delta() : TIME_CONTENTS;
        if (gachaTimer <= 0) {
            gachaTimer = TIME_CONTENTS;
            for (auto& tile : gachaObjects) tile->UpdateContents();
        }
        co_await NextFrame();
    }
}

void PanelMenuLoot::OnInfo(GachaType type) {
    if (!Busy() && CaseOf(type)) PanelPopupItemInfo::Open({eItemCategory::GACHA, Number(type), 0});
}

void PanelMenuLoot::OnButton_GachaStore() {
    if (!Busy()) UIManager::Instance->ShowStoreCategory(eItemCategory::GACHA, -1);
}

void PanelMenuLoot::OnClaim(GachaType type, bool instant) {
    if (opening->LootActive() || (InTransition() && !instant)) return;
    if (!instant) _back = {};
    auto gacha = CaseOf(type);
    if (!gacha && type != GachaType::MAX) return;
    if (!gacha || gacha->m_UpgradesLeft < 1) return LootClaim(type, false);
    PopupCallback answer(this, [this, type](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        if (popup) popup->ClosePopup(true);
        if (button == PopupButtonClick::RightButtonClick) LootClaim(type, true);
    });
    PopupManager::Open<PanelPopupItemGachaEarly>(answer).ShowPopup(*gacha);
}

void PanelMenuLoot::LootClaim(GachaType type, bool all) {
    auto gacha = CaseOf(type);
    eGachaTabType tab = gacha ? gacha->m_eGachaTab : eGachaTabType::MAIN;
    gachaClaim = type, gachaClaimAll = all;
    if (tab == eGachaTabType::SHARDS) ChangeState(eLootState::GACHA_SHARDS, true);
    else if (tab == eGachaTabType::MAIN || !ShowsCases()) ChangeState(eLootState::GACHA, true);
    if (Active() && _stateGacha == eLootGachaState::CLAIM) LoadGachaLoot();
    else ChangeGachaState(eLootGachaState::CLAIM);
}

std::vector<LootSelectData> PanelMenuLoot::Openable() const {
    auto gacha = CaseOf(gachaClaim);
    std::vector<LootSelectData> list = Items().GetGachaClaimList(Tab(), gachaClaimAll);
    if (gacha && gacha->m_UsesOnlySharedKeys) list = {{gachaClaim, Items().CalculateQtySharedKeysTypeGacha(*gacha)}};
    Join(list);
    StableSort(list, [](auto& a, auto& b) { return ItemInfo::GetCaseOrder(a.Type) > ItemInfo::GetCaseOrder(b.Type); });
    return list;
}

void PanelMenuLoot::LoadGachaLoot() {
    lootList = Openable();
    if (lootList.empty()) return CallLater("Leave", 0, [this] { LeaveClaim(); });

    while (lootObjects.size() < lootList.size()) {
        auto* tile = Layout::Create<PanelMenuLootSelectObject>("03_UI_Assets/Prefabs/Menu/PanelMenuLootClaimObject",
                                                               &gridClaim->Object());
        if (!tile) return;
        tile->InitLoot(*scrollClaim);
        lootObjects.push_back(tile);
    }
    for (std::size_t i = 0; i < lootObjects.size(); ++i) {
        if (i < lootList.size()) lootObjects[i]->EnableLoot(lootList[i]);
        else lootObjects[i]->DisableLoot();
    }
    gridClaim->Reposition();
    scrollClaim->ResetPosition();
    auto asked = std::ranges::find(lootList, gachaClaim, &LootSelectData::Type);
    if (asked == lootList.end()) asked = lootList.begin();
    // Leaves the row above the chosen case visible.
    const auto above = std::max<std::ptrdiff_t>(asked - lootList.begin() - 1, 0);
    scrollClaim->MoveRelative({0, gridClaim->cellHeight * float(above)});
    scrollClaim->RestrictWithinBounds(true);
    SelectLoot(asked->Type);
}

void PanelMenuLoot::SelectLoot(GachaType type) {
    auto gacha = CaseOf(type);
    if (!gacha || opening->LootActive()) return;
    gachaClaim = type;
    for (auto& tile : lootObjects) tile->SetSelected(tile->ID() == type);
    labelClaimName->SetText(ItemLook::GetTitle({eItemCategory::GACHA, Number(type), 0}));
    ShowOpenTogether();
    auto* vault = VaultController::Instance();
    SetActive(spriteClaimCase, !vault);
    ItemLook::ShowLoot(*spriteClaimCase, nullptr, gacha->Picture());
    if (vault) vault->ShowLoot(*gacha);
}

PanelMenuLootSelectObject* PanelMenuLoot::GetLootSelectObject(GachaType type) const {
    for (auto& tile : lootObjects)
        if (tile->Object().IsActiveInScene() && tile->ID() == type) return tile.Get();
    return nullptr;
}

bool PanelMenuLoot::LootActive() const { return opening && opening->LootActive(); }

bool PanelMenuLoot::IsOverVault() { return UITouch::Current().position.x > WIDTH_LOOT - UIRoot::Screen().x / 2; }

void PanelMenuLoot::FollowDrag() {
    auto* vault = VaultController::Instance();
    if (!lootDrag || !vault || IsOverVault() == isOverVault) return;
    isOverVault = !isOverVault;
    vault->PlayArmsAnim(isOverVault ? "OpenFast" : "CloseFast");
}

void PanelMenuLoot::OnDrag(PanelMenuLootSelectObject* tile, bool begins) {
    if ((begins && Busy()) || begins == bool(lootDrag)) return;
    lootDrag = begins ? tile : nullptr;
    TweenAlpha::Begin(&widgetClaim->Object(), 0.25f, begins ? 0 : 1);
    auto* vault = VaultController::Instance();
    if (begins) {
        isOverVault = false;
        SelectLoot(tile->ID());
        auto* camera = engine::Camera::Main();
        if (vault && vault->Loot() && camera)
            vault->Loot()->FollowLoot([camera = Ref(camera)] {
                return camera ? camera->ToWorld(UITouch::Current().position, 4.2f) : glm::vec3(0);
            });
        return;
    }
    if (IsOverVault()) OnButton_GachaOpen();
    if (LootActive()) return;  // the player has let the case go over the vault, which opens it now
    if (vault && std::exchange(isOverVault, false)) vault->PlayArmsAnim("CloseFast");
    SelectLoot(gachaClaim);
}

// Cases can only be opened online, except in a tutorial, because the player needs robots to play.
static bool CanOpen() { return TutorialEvents::Active() || AsyncGameManager::CheckNetworkAvailable(); }

void PanelMenuLoot::OpenLoot(const std::vector<GachaType>& cases, bool all) {
    if (!Busy() && CanOpen()) opening->Open(cases, all);
}

// The cases that the player can open with one press. Those of the selected kind come first.
std::vector<GachaType> PanelMenuLoot::CasesToOpenTogether() const {
    const int most = GameSwitches::Now().m_LootOpenAllCount;
    auto first = CaseOf(lootList.front().Type);
    if (first && first->m_UsesOnlySharedKeys)
        return std::vector(std::size_t(std::min(lootList.front().Count, most)), lootList.front().Type);
    auto cases = Items().GetOwnedGacha(std::numeric_limits<int>::max(), Tab(), gachaClaimAll);
    std::ranges::stable_partition(cases, [this](GachaType type) { return type == gachaClaim; });
    int offered = 0;  // number of cases that the page shows; a case that has come since isn't opened unseen
    for (auto& data : lootList) offered += data.Count;
    cases.resize(std::min(cases.size(), std::size_t(std::min(offered, most))));
    return cases;
}

void PanelMenuLoot::ShowOpenTogether() {
    const std::vector<GachaType> cases = CasesToOpenTogether();
    buttonClaimAll->SetActive(cases.size() > 1);
    labelClaimAll->SetText(Localize("k_BUTTON_OPEN_C", cases.size()));
    std::string told;
    for (auto& data : lootList)
        if (auto count = std::ranges::count(cases, data.Type); count > 0)
            told += (told.empty() ? "" : "\n") + ItemLook::GetTitle({eItemCategory::GACHA, Number(data.Type), 0}) +
                    FormatText(" x{0}", count);
    labelClaimCases->SetText(told);
}

void PanelMenuLoot::OnButton_GachaClaimAll() {
    if (Busy() || lootList.empty() || !CanOpen()) return;
    const std::vector<GachaType> cases = CasesToOpenTogether();
    // If the player owns second draws, warns that cases opened together don't offer any.
    bool again = Items().GetGachaRerollCountTotal() > 0 &&
                 std::ranges::any_of(cases, [](GachaType type) { return CaseOf(type)->AvailableForReRoll; });
    if (!again) return OpenLoot(cases, true);
    PopupCallback answer(this, [this, cases](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        if (popup) popup->ClosePopup(true);
        if (button == PopupButtonClick::RightButtonClick) OpenLoot(cases, true);
    });
    PopupManager::Ask(
        "PanelPopupYesNo", "",
        {.title = Localize("k_WARNING"), .body = Localize("k_GACHA_REROLL_WARNING_MSG"), .closeButton = true}, answer);
}

void PanelMenuLoot::OnOpenToggle(bool open) {
    SetActive(widgetClaim, !open);
    UIManager::OnMenuSubstateChangeEvent(open ? -1 : 1);
    if (open) return panelOpen->Enable(false);
    panelOpen->Disable(false);
    if (IsShown()) Load();
}
