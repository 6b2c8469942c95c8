#include "screens/alliance/treasury/PanelPopupMultiplier.h"

#include "alliance/economy/AllianceBoostManager.h"
#include "config/Localization.h"
#include "engine/widgets/UISteady.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanDataCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanLocks.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "platform/internet/Online.h"
#include "platform/internet/QVAsyncTimer.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "ui/TileList.h"
#include "ui/events/PanelConnectingEvents.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelPopupMultiplierObject);
LAYOUT_CLASS(PanelPopupMultiplier);

using Items = AllianceBoostManager::Items;

void PanelPopupMultiplierObject::EnableMultiplier(const AllianceBoostItem& item, bool activated) {
    _item = item;
    Object().SetActive(true);
    UISteady::Shows(Object(), item.m_ID);
    bool isOwn = QV_SignedIn::Player()->IsMatched(item.m_UserName);
    spriteBkg->SetSprite(isOwn ? "ButtonBlue" : "ButtonMetalBlack");
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    Ptr<QV_User> member = clan ? clan->GetMember(item.m_UserName) : nullptr;
    labelName->SetText(member ? MachineSign::Name(*member) : UILabel::Plain(item.m_DisplayName));
    objActive->SetActive(activated);
    objInactive->SetActive(!activated);
    UpdateMultiplier();
}
void PanelPopupMultiplierObject::UpdateMultiplier() {
    buttonUse->SetActive(objInactive->IsActive() && AllianceBoostManager::MayUse(_item));
    labelTimer->SetText(QVAsyncTimer::FormattedTime(_item.TimeRemaining()));
}

static void TellThatNoMoreCanRun() {
    PopupManager::TellNow(Localize("k_ALLIANCE_MULTIPLIER_APPLY_LIMIT_TITLE"),
                          Localize("k_ALLIANCE_MULTIPLIER_APPLY_LIMIT"));
}

void PanelPopupMultiplierObject::OnButton_Select() {
    if (!AsyncGameManager::CheckNetworkAvailable())
        return PanelNotificationTextEvents::AttemptShowText(Localize("k_POP_NETWORK_INACTIVE"), Color(1, 0, 0), 3);
    if (AllianceBoostManager::IsFull()) return TellThatNoMoreCanRun();
    PanelConnectingEvents::ShowWaiting();
    AllianceBoostManager::Instance->TryUseBoostItem(_item, &PanelPopupMultiplierObject::OnUsed);
}

// Tells the player if a multiplier couldn't be started. If no popup opens, the list shows the result: the multiplier is
// active now, or has run out.
void PanelPopupMultiplierObject::OnUsed(ClanChange::Outcome outcome) {
    PanelConnectingEvents::OnHideConnectEvent();
    Ptr<QV_Clan> clan = QV_SignedIn::Clan();
    if (outcome == ClanChange::Unneeded && AllianceBoostManager::IsFull()) return TellThatNoMoreCanRun();
    if (outcome == ClanChange::Failed && Online())  // without a connection, the player has been told already
        PopupManager::TellNow(Localize("k_POP_ERROR_HEADER"), Localize("k_ALLIANCE_SERVER_ERROR"));
    if (outcome != ClanChange::Taken || !clan) return;
    Ptr<QV_ClanLock> lock = clan->GetLock(AllianceBoostManager::UpdateBoostItems);
    std::string holder = lock && lock->user ? MachineSign::Name(*lock->user) : "";
    PopupManager::TellNow(Localize("k_ALLIANCE_MULTIPLIER_ACTIVITY_BUSY_ERROR_T"),
                          Localize("k_ALLIANCE_MULTIPLIER_ACTIVITY_BUSY_ERROR", holder));
}

void PanelPopupMultiplier::Open() {
    auto& popup = PopupManager::Open<PanelPopupMultiplier>();
    AllianceBoostManager::OnMultiplierChanged.Add(&popup, &PanelPopupMultiplier::LoadMultipliers);
    AskService(GetClanSavedData::Own());
    popup.LoadMultipliers();
    AllianceActions::CloseWithAlliance(popup);
    popup.Filled();
}

void PanelPopupMultiplier::Appear() { RestartRoutine("DelayedUpdateMultipliers", DelayedUpdateMultipliers()); }

static void Fill(std::vector<Ref<PanelPopupMultiplierObject>>& rows, const Items& items, bool areActive, UIGrid& grid,
                 UIScrollView& scroll, SceneObject& none) {
    ShowTiles(rows, grid, items.size(), [&](auto& row, std::size_t i) { row.EnableMultiplier(items[i], areActive); });
    none.SetActive(items.empty());
    scroll.InvalidateBounds();
    scroll.UpdatePosition();
}

void PanelPopupMultiplier::LoadMultipliers() {
    labelMultiplier->SetText(AllianceBoostManager::ShownMultiplier());
    Fill(active_, AllianceBoostManager::Active(), true, *gridActive, *scrollActive, *objNoneActive);
    Fill(inactive_, AllianceBoostManager::Waiting(), false, *gridInactive, *scrollInactive, *objNoneInactive);
}

Routine PanelPopupMultiplier::DelayedUpdateMultipliers() {
    for (;;) {
        for (auto* rows : {&active_, &inactive_})
            for (auto& row : *rows)
                if (row->Object().IsActiveInScene()) row->UpdateMultiplier();
        co_await RealSeconds(1);
    }
}
