#include "screens/nodemap/PanelMenuNodeSelectShardObject.h"

#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/resources/Settings.h"
#include "engine/scene/Time.h"
#include "player/PlayerInventory.h"
#include "player/items/Gacha.h"
#include "player/items/ItemInventory.h"
#include "player/items/Warehouse.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "ui/PanelBase.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/ScreenOrder.h"

LAYOUT_CLASS(PanelMenuNodeSelectShardObject);

void PanelMenuNodeSelectShardObject::Bound() {
    using Navigation = PanelMenuNavigationEvents;
    Navigation::OnRefreshNavigationEvent.Add(this, [this](Navigation::NavigationState changed) {
        if (changed != Navigation::NavigationState::LOOT || tallyActive || !Object().IsActiveInScene()) return;
        total = PlayerInventory::Instance->m_ItemsInventory->GetTotalGachaShards(gameMode);
        ShowCount(total - earned);
    });
}

void PanelMenuNodeSelectShardObject::SetShards(eGameMode mode, int brought) {
    if (tallyActive && brought < 1) return;
    StopAllRoutines();
    tallyActive = false;
    gameMode = mode;
    total = PlayerInventory::Instance->m_ItemsInventory->GetTotalGachaShards(mode);
    Object().SetActive(total >= 0);  // some modes give no shards
    limit = std::max(1, Gacha::GetMaxGachaShardLimit(mode));
    earned = std::min(std::max(total, 0), brought);
    auto loot = Warehouse::Instance().MyGachaWarehouse->GetGachaReference(Gacha::GetGachaType(mode));
    for (auto& sprite : {spriteShard, spriteTween})
        if (loot) ItemLook::ShowLoot(*sprite, nullptr, loot->ShardPicture());
    if (loot) ItemLook::ShowLoot(*spriteLoot, nullptr, loot->Picture());
    SetActive(widgetTween, false);
    ShowCount(total - earned);
    SetActive(spriteShine, false);
    if (earned < 1 && total >= limit) vfxCollect->PlayParticle();
    else vfxCollect->StopParticle(true);
    CallLater("PointAtFirst", 1.5f, [this] { PointAtFirst(); });
}

static constexpr const char* Known = "HasOpenedMapCase";
void PanelMenuNodeSelectShardObject::PointAtFirst() {
    if (!pointsAtFirst || tallyActive || total < limit || Settings::GetInt(Known)) return;
    auto* page = Object().GetInParents<PanelBase>();
    if (!Object().IsActiveInScene() || (page && !page->IsShown())) return;
    if (MayShow(eLayer::NEWS)) PanelTooltipEvents::ShowHint(Object(), Localize("k_STORY_CASE_FULL"));
    else CallLater("PointAtFirst", 0.5f, [this] { PointAtFirst(); });
}

void PanelMenuNodeSelectShardObject::ShowCount(int count, bool isCounting) {
    bool isFull = count >= limit;
    labelCount->SetText(FormatText(isCounting ? "[00FF00]{0}[-]/{1}" : "{0}/{1}", count, limit));
    barCount->SetValue(std::min(1.0f, float(count) / float(limit)));
    objCount->SetActive(!isFull);
    objCollect->SetActive(isFull);
}

void PanelMenuNodeSelectShardObject::TallyShards(glm::vec3 from) {
    if (earned <= 0) return;
    tallyActive = true;
    RestartRoutine("DelayedTallyShards", DelayedTallyShards(from));
}

Routine PanelMenuNodeSelectShardObject::CountUp(float time) {
    const CountingSound sound;
    SetActive(spriteShine, true);
    for (float left = time; left > 0; left -= Time::UnscaledDelta()) {
        ShowCount(total - int(std::ceil(float(earned) * left / time)), true);
        co_await NextFrame();
    }
    SetActive(spriteShine, false);
}

Routine PanelMenuNodeSelectShardObject::DelayedPulseShards() {
    TweenScale::Begin(&Object(), 0.125f, 1.1f);
    co_await RealSeconds(0.125f);
    TweenScale::Begin(&Object(), 0.125f, 1);
}

Routine PanelMenuNodeSelectShardObject::DelayedTallyShards(glm::vec3 from) {
    const bool wasFull = total - earned >= limit;
    labelTween->SetText(FormatText("+{0}", earned));
    co_await Fly(from, spriteShard->transform().Position(),
                 {.rise = 0.4f, .appear = 0.2f, .read = 0.625f, .fly = 0.25f});
    StartRoutine(DelayedPulseShards());
    if (wasFull) {
        co_await RealSeconds(0.25f);
        UISounds::Play("Numbers");
    } else co_await CountUp(0.75f);
    ShowCount(total);
    earned = 0;
    if (total >= limit) vfxCollect->PlayParticle();
    tallyActive = false;
    PointAtFirst();
}

void PanelMenuNodeSelectShardObject::OnButton_Collect() {
    if (tallyActive) return;
    if (total < limit) return PanelTooltipEvents::ShowHint(Object(), Localize(missingKey, limit - total));
    Settings::SetInt(Known, 1);
    UIManager::Instance->ShowLootClaim(Gacha::GetGachaType(gameMode));
}
