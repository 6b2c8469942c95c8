#include "screens/home/PanelPopupBadgeSelect.h"

#include <algorithm>

#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/ItemInventory.h"
#include "player/items/TimedItems.h"
#include "progression/PlayerProfileData.h"

LAYOUT_CLASS(PanelPopupBadgeSelect);
LAYOUT_CLASS(PanelPopupBadgeSelectObject);

namespace {

std::string BadgeText(const char* part, eBadgeType type) {
    return Localize("k_BADGE_" + std::string(part) + "_" + std::to_string(Number(type)));
}
// Null if the player doesn't have the badge, or if it has expired.
Ptr<OwnedBadgeItem> Owned(eBadgeType type) {
    auto badge = PlayerData::Instance->m_PlayerInventory->m_ItemsInventory->GetBadge(type);
    return badge && badge->IsValid() ? badge : nullptr;
}
std::string TimeLeft(eBadgeType type) {
    auto badge = Owned(type);
    bool ends = badge && badge->HasExpiry();
    return ends ? QVAsyncTimer::FormattedTime(badge->ExpiresAt() - GameClock::Seconds()) : "";
}
PlayerProfileData& Profile() { return *PlayerProfileData::Mine; }
bool IsWorn(eBadgeType type) { return std::ranges::count(Profile().badges, type) > 0; }

}  // namespace

std::string BadgeSprite(eBadgeType type) { return "Badge" + std::to_string(Number(type)); }

void PanelPopupBadgeSelectObject::EnableBadge(eBadgeType type, Callback<> select) {
    _select = std::move(select);
    bool isOwned = bool(Owned(type));
    spriteIcon->SetSprite(BadgeSprite(type));
    spriteIcon->SetColor(isOwned ? Color{1, 1, 1, 1} : Color{0.16f, 0.19f, 0.25f, 1});
    labelName->SetText(BadgeText("TITLE", type));
    labelName->SetColor(Theme::GetColor(isOwned ? "white" : "faint"));
    engine::SetActive(spriteWorn, isOwned && IsWorn(type));
    labelTimer->SetText(TimeLeft(type));
}

void PanelPopupBadgeSelect::Open() { PopupManager::Open<PanelPopupBadgeSelect>().ShowPopup(); }

void PanelPopupBadgeSelect::ShowPopup() {
    eBadgeType first = eBadgeType::Badge_01;
    for (int i = Number(eBadgeType::Badge_01); i < Number(eBadgeType::Max); ++i) {
        auto& badge = Layout::Make<PanelPopupBadgeSelectObject>(*gridBadges);
        badgeObjects.push_back(&badge);
        if (Owned(eBadgeType(i))) first = eBadgeType(i);
    }
    gridBadges->Reposition();
    LoadInfo(first);
    Filled();
}

void PanelPopupBadgeSelect::Appear() { RestartRoutine("UpdateTime", UpdateTime()); }

void PanelPopupBadgeSelect::LoadInfo(eBadgeType type) {
    badgeInfo = type;
    for (std::size_t i = 0; i < badgeObjects.size(); ++i) {
        eBadgeType each = eBadgeType(int(i) + 1);
        badgeObjects[i]->EnableBadge(each, {this, [this, each] { LoadInfo(each); }});
        badgeObjects[i]->Highlight(each == type);
    }
    Ptr<OwnedBadgeItem> owned = Owned(type);
    spriteBadgeInfo->SetSprite(BadgeSprite(type));
    labelBadgeName->SetText(BadgeText("TITLE", type));
    labelBadgeDesc->SetText(BadgeText("DESCP", type));
    buttonWear->SetEnabled(bool(owned));
    labelWear->SetText(Localize(owned && IsWorn(type) ? "k_BADGES_OFF" : "k_BADGES_WEAR"));
    labelInfoTimer->SetText(TimeLeft(type));
}

Routine PanelPopupBadgeSelect::UpdateTime() {
    for (;; co_await engine::RealSeconds(1)) LoadInfo(badgeInfo);
}

void PanelPopupBadgeSelect::OnButton_Apply() {
    if (!Owned(badgeInfo)) return;
    Profile().Wear(badgeInfo, !IsWorn(badgeInfo));
    LoadInfo(badgeInfo);
}
