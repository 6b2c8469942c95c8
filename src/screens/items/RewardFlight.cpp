#include "screens/items/RewardFlight.h"

#include <algorithm>

#include "core/Currency.h"
#include "core/ItemCategory.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/UIRoot.h"
#include "engine/widgets/UITouch.h"
#include "player/items/RewardAnalyser.h"
#include "screens/frame/UIManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/PanelBase.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuNavigationEvents.h"
#include "ui/events/PanelMenuPlayerEvents.h"
#include "ui/events/ScreenOrder.h"

LAYOUT_CLASS(RewardFlight);

using Category = eItemCategory;

namespace {

Ref<RewardFlight> newest;
// While rewards fly to their places on the screen, lessons and offers wait. Screens that the player opens don't.
[[maybe_unused]] const bool isSeen = HasAttention(eLayer::POPUP, &RewardFlight::IsUnderWay);

SceneObject* OnScreen(SceneObject* object) { return object && object->IsActiveInScene() ? object : nullptr; }

SceneObject* PlaceInBar(const ItemInfo& info) {
    const char* node = nullptr;
    if (info.Item == Category::XP) node = "barExperience";
    if (info.Item == Category::SEASON_PASS) node = "_objectives";
    if (info.IsMoney())
        node = eCurrency(info.Subtype1) == eCurrency::Gold ? "spriteCurrencyHard" : "spriteCurrencySoft";
    PanelBase* bar = node ? UIManager::Instance->_pnlMenuPlayer.Get() : nullptr;
    return bar ? bar->Object().FindChild(node) : nullptr;
}

SceneObject* PlaceOf(const ItemInfo& info) {
    if (!UIManager::Instance) return nullptr;
    if (SceneObject* place = PlaceInBar(info)) return OnScreen(place);
    using Tab = PanelMenuNavigationEvents::NavigationState;
    bool alliance = info.Item == Category::ALLIANCE_LOYALTY_POINTS || info.Item == Category::ALLIANCE_POINT_MULTIPLIER;
    Tab tab = info.IsRobot() ? Tab::SQUAD : alliance ? Tab::ALLIANCE : Tab::LOOT;
    PanelBase* tabs = UIManager::Instance->_pnlMenuNavigation.Get();
    return tabs ? OnScreen(tabs->Object().FindChild("Nav_" + std::to_string(Number(tab)))) : nullptr;
}

void TellBar(const ItemInfo& info) {
    using Bar = PanelMenuPlayerEvents;
    if (info.Item == Category::XP) return Bar::OnExperienceToggleEvent(true, true);
    if (info.IsMoney())
        Bar::OnCurrencyToggleEvent(eCurrency(info.Subtype1),
                                   RewardAnalyser::WithBoosts(info, info.Value * info.Quantity));
}

}  // namespace

bool RewardFlight::IsUnderWay() { return bool(newest); }

void RewardFlight::Begin(const Tiles& tiles, bool isLast) {
    auto& flight = Layout::Make<RewardFlight>(engine::UIRoot::Get());
    newest = &flight;
    flight.holdsBar_ = isLast;
    PanelMenuPlayerEvents::OnToggleTallyEvent.Add(&flight, [&flight](bool tally) { flight.holdsBar_ &= tally; });
    SetActive(flight.spriteCover, isLast);
    SetActive(flight.areaSecondClick, isLast);
    if (isLast) flight.StartRoutine(flight.CloseWindow());
    for (auto& tile : tiles) {
        tile->ToggleInput(false);
        tile->Object().SetParent(&flight.Object());
    }
    flight.StartRoutine(flight.Fly(tiles));
}

Routine RewardFlight::CloseWindow() {
    TweenAlpha::Begin(&spriteCover->Object(), 0.05f, 0);
    areaSecondClick->SetPlace(UITouch::Current().position);
    co_await RealSeconds(0.35);
    SetActive(areaSecondClick, false);
}

Routine RewardFlight::Fly(Tiles tiles) {
    float pause = std::min(0.125f, 0.8f / float(std::max<std::size_t>(tiles.size(), 1)));
    for (auto& tile : tiles) {
        StartRoutine(FlyOne(tile));
        co_await RealSeconds(pause);
    }
    co_await RealSeconds(0.35);
    if (holdsBar_) PanelMenuPlayerEvents::OnToggleTallyEvent(true);
    if (newest == this) newest = nullptr;
    co_await RealSeconds(0.65);
    Destroy(&Object());
}

Routine RewardFlight::FlyOne(Ref<PanelMenuItemObject> tile) {
    SceneObject* place = PlaceOf(tile->Info());
    if (place) TweenPosition::Begin(&tile->Object(), 0.25f, place->transform.Position(), true)->With(Ease::In);
    else TweenAlpha::Begin(&tile->Object(), 0.25f, 0);
    TweenScale::Begin(&tile->Object(), 0.25f, place ? 0.1f : 0.8f)->With(Ease::In);
    co_await RealSeconds(0.25);
    if (place) vfxClaim->PlayParticle(tile->transform().Position());
    UISounds::Play("Upgrade_Level");
    TellBar(tile->Info());
    tile->DisableItem();
}
