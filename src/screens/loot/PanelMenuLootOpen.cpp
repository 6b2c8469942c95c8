#include "screens/loot/PanelMenuLootOpen.h"

#include "config/Localization.h"
#include "engine/base/Log.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/MainButton.h"
#include "screens/loot/LootMeaning.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "ui/PanelPopupYesNo.h"
#include "ui/PopupManager.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelMenuLootOpen);
LAYOUT_CLASS(PanelMenuLootReroll);

void PanelMenuLootOpen::InitializePanel() {
    monitor->InitMonitor();
    LootOpenedReset();
}
void PanelMenuLootOpen::PrepareEnablePanel(bool) {
    ShowHint(nullptr);
    LootOpenedReset();
    _isFirstFrame = true;
}

void PanelMenuLootOpen::ShowHint(const char* key) {
    const bool goesOn = key && key == std::string_view("k_TAP_TO_GO_ON");
    SetActive(labelHint, key && !goesOn);
    buttonGoOn->SetActive(goesOn);
    if (key) labelHint->SetText(ControlText(key));
}

void PanelMenuLootOpen::LootOpenedReset() {
    SetActive(widgetCharacter, false);
    buttonSkipAll->SetActive(true);
}

void PanelMenuLootOpen::LootOpened(const Ptr<GachaItem>& item) {
    if (!item->IsRobot()) return;
    auto robot =
        PlayerData::Instance->GetOwnedCharacterDetails(eCharacterNames(item->m_subType1), eRarity(item->m_subType2));
    if (!robot) return Log::Error("Loot", "Invalid Character! {}, {}", item->m_subType1, item->m_subType2);
    labelName->SetText(ToUpper(robot->GetNameDisplay()));
    labelMeaning->SetText(LootMeaning::Of(ItemInfo(*item)));
    buttonSkipAll->SetActive(false);
    labelRating->SetNumber(SquadLook::GetRating(robot->m_CharRating));
    spriteClass->SetSprite(SquadLook::GetTypeSprite(robot->m_characterColors));
    constexpr float Middle = 178;  // usual width of the rating's number
    widgetRating->transform().SetLocalPosition(
        {(Middle - labelRating->PrintedSize().x) / 2, widgetRating->transform().LocalPosition().y, 0});
    int stars = robot->GetCharacterStars();
    RobotHead::ShowStars(stars, *gridStars, spriteStars);
    spriteInlay->SetWidth(std::max(labelName->PrintedSize().x, WIDTH_MIN));
    SetActive(widgetCharacter, true);
    TweenScale::Begin(&widgetCharacter->Object(), 0, 1.1f);
    TweenScale::Begin(&widgetCharacter->Object(), 0.15f, 1);
}

void PanelMenuLootOpen::Update() {
    bool popup = PopupManager::Instance && PopupManager::Instance->PopupActive();
    // In the first frame, a pressed key is the one that has just opened the case.
    bool isOpeningKey = std::exchange(_isFirstFrame, false);
    if (!popup && !isOpeningKey && MainButton::GoOnPressed()) OnButton_Skip();
}

void PanelMenuLootOpen::OnButton_Skip() { PanelMenuLootEvents::OnLootSkipEvent(); }
void PanelMenuLootOpen::OnButton_SkipAll() { PanelMenuLootEvents::OnLootSkipAllEvent(); }

void PanelMenuLootReroll::EnableReroll(Answer callback) {
    Enable(false);
    _callback = std::move(callback);
    LoadRerolls();
}

void PanelMenuLootReroll::LoadRerolls() {
    int count = PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetGachaRerollCountTotal();
    if (count < 1) return Finish(false);
    labelRerolls->SetText("x" + std::to_string(count));
}

void PanelMenuLootReroll::Finish(bool again) {
    if (auto answer = std::exchange(_callback, {})) answer(again);
    Disable(false);
}

void PanelMenuLootReroll::RegisterListeners() {
    PlayerInventory::OnInventoryChangedEvent.Add(this, [this] {
        if (_callback) LoadRerolls();
    });
}
void PanelMenuLootReroll::UnRegisterListeners() { PlayerInventory::OnInventoryChangedEvent.RemoveAll(this); }

void PanelMenuLootReroll::OnButton_Reroll() {
    if (!PopupManager::Instance) return;
    PopupCallback answer(this, [this](const std::string&, PopupButtonClick button, PopUpBase* popup) {
        if (button == PopupButtonClick::CloseButtonClick) return;
        if (button == PopupButtonClick::RightButtonClick && _callback) Finish(true);
        if (popup) popup->ClosePopup(true);
    });
    PopupManager::Open<PanelPopupYesNo>(answer).ShowPopup(Localize("k_POP_REROLL_INFO_TITLE"),
                                                          Localize("k_POP_REROLL_INFO"), false, true);
}
