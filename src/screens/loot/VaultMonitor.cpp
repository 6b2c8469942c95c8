#include "screens/loot/VaultMonitor.h"

#include "engine/base/Random.h"
#include "engine/input/Feedback.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "screens/items/PanelMenuItemObject.h"
#include "ui/events/FightSoundEvents.h"

LAYOUT_CLASS(VaultMonitor);

namespace {

constexpr std::size_t Tiles = 5;  // pictures that run round in the wall; with three there would be gaps at its sides
constexpr float Side = float(Tiles / 2);
constexpr float Swell = 0.2f;  // the picture in the middle is larger by this share
constexpr glm::vec2 Wide{1160, 290}, Narrow{330, 290};

// How many pictures still pass until the stop, and in how many seconds.
struct VaultMonitorEndAnim {
    int Count;
    float Time;
};
constexpr VaultMonitorEndAnim ends[] = {{8, 1.9f}, {10, 2.3f}, {12, 2.7f}};

// A movement that slows down, goes a little too far, and comes back.
float EndCurve(float t) {
    constexpr float over = 0.5f;
    float left = t - 1;
    return 1 + (over + 1) * left * left * left + over * left * left;
}

}  // namespace

void VaultMonitor::InitMonitor() {
    for (std::size_t i = 0; i < Tiles; ++i) {
        auto& tile = Layout::Make<PanelMenuItemObject>(*objItems);
        tile.ToggleInput(false);
        itemObjects.push_back(&tile);
    }
    Object().SetActive(false);
}

void VaultMonitor::ShowPicture(std::size_t tile, int index) {
    const VaultItem& item = itemOrder[std::size_t(index)];
    itemObjects[tile]->EnableItem(ItemInfo(GachaItem(item.Item, item.Subtype, item.Subtype2, item.Count)));
}

void VaultMonitor::LoadMonitor(std::vector<VaultItem> order) {
    if (order.empty() || itemObjects.empty()) return;
    itemOrder = std::move(order);
    int count = int(itemOrder.size());
    for (std::size_t i = 0; i < Tiles; ++i) {
        itemObjects[i]->transform().SetLocalPosition({(float(i) - Side) * Step, 0, 0});
        ShowPicture(i, ClampIndex(0, int(i), count));
    }
    indexItem = ClampIndex(0, int(Tiles) - 1, count);
    Object().SetActive(true);
    TweenScale::Begin(&Object(), 0, glm::vec3(1, 0.05f, 1));
    TweenScale::Begin(&Object(), 0.25f, glm::vec3(1));
    objItems->SetAlpha(0);
    spriteBorder->SetColor(colorMonitorDefault);
    spriteBackground->SetColor(colorBackgroundOff);
    objArrows->SetActive(false);
    for (auto& frame : {spriteBorder, spriteBackground}) TweenSize::Begin(&frame->Object(), 0, Wide);
    ScrollMonitor(0);
}

void VaultMonitor::SpinScreen() {
    if (itemOrder.empty()) return;
    StopAllRoutines();
    TweenAlpha::Begin(&objItems->Object(), 0.75f, 1);
    TweenColor::Begin(&spriteBorder->Object(), 0.3f, colorMonitorDefault);
    TweenColor::Begin(&spriteBackground->Object(), 0.75f, colorBackgroundOn);
    objArrows->SetActive(true);
    _spinActive = true;
    FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Vault_Loop", true, 0);
    StartRoutine("DelayedSpinScreen", DelayedSpinScreen());
}

Routine VaultMonitor::DelayedSpinScreen() {
    for (float run = 0;; run += Time::Delta()) {
        ScrollMonitor(-monitorScrollSpeed * std::min(run / monitorScrollStartTime, 1.0f) * Time::Delta());
        co_await NextFrame();
    }
}

void VaultMonitor::ScrollMonitor(float scroll) {
    for (std::size_t i = 0; i < itemObjects.size(); ++i) {
        glm::vec3 place = itemObjects[i]->transform().LocalPosition();
        place.x += scroll;
        if (place.x < -(Side + 0.5f) * Step) {
            place.x += Step * float(Tiles);
            int count = int(itemOrder.size());
            indexItem = ClampIndex(indexItem, 1, count);
            ShowPicture(i, _stopActive ? indexItem : Random::Show.Range(0, count));
        }
        itemObjects[i]->transform().SetLocalPosition(place);
        float away = std::abs(place.x) / Step;
        itemObjects[i]->transform().SetLocalScale(glm::vec3(1 + Swell * std::max(1 - away, 0.0f)));
        if (place.x <= 0 && place.x - scroll > 0) Tick();
    }
}

// While the pictures run fast, their clicks would melt into one sound, so only the last ones before the stop are heard.
void VaultMonitor::Tick() {
    Feedback::Trigger(Feedback::Type::SelectionChange);
    if (!_stopActive) return;
    FightSoundEvents::OnPlayAudio(eAudioSource::UI_STATE, "Vault_Tick", false, 0);
    TweenScale::Begin(objArrows.Get(), 0, glm::vec3(1, 1.07f, 1));
    TweenScale::Begin(objArrows.Get(), 0.12f, 1);
    onTick();
}

void VaultMonitor::StopScreen(const VaultItem& item) {
    if (!_spinActive) return;
    StopAllRoutines();
    _pace = 1;
    FightSoundEvents::OnStopAudio(eAudioSource::UI);
    const VaultMonitorEndAnim& end = ends[Random::Show.Range(0, int(std::size(ends)))];
    // The prize is written into the list below. The list must be long enough that the prize doesn't also pass before
    // the stop.
    while (int(itemOrder.size()) <= end.Count + int(Tiles)) itemOrder.push_back(itemOrder[itemOrder.size() / 2]);
    itemOrder[std::size_t(ClampIndex(indexItem, end.Count, int(itemOrder.size())))] = item;
    StartRoutine("DelayedStopMonitor", DelayedStopMonitor(end.Count, end.Time));
}

Routine VaultMonitor::DelayedStopMonitor(int count, float time) {
    _stopActive = true;
    TweenColor::Begin(&spriteBorder->Object(), 1, colorMonitorStop);
    float newest = -1e9f;
    for (auto& tile : itemObjects) newest = std::max(newest, tile->transform().LocalPosition().x);
    float target = float(count) * Step + newest, done = 0;
    for (float left = time; left > 0; left -= Time::Delta() * _pace) {
        float next = EndCurve(1 - left / time) * target;
        ScrollMonitor(done - next);
        done = next;
        co_await NextFrame();
    }
    ScrollMonitor(done - target);
    _stopActive = false;
    ShowStopped();
    co_await Seconds(0.5f);
    _spinActive = false;
}

void VaultMonitor::ShowStopped() {
    objArrows->SetActive(false);
    FightSoundEvents::OnPlayAudio(eAudioSource::UI, "Vault_Stop", false, 0);
    for (auto& tile : itemObjects) {
        if (std::abs(tile->transform().LocalPosition().x) > Step / 2) tile->DisableItem();
        else TweenScale::Begin(&tile->Object(), 0.3f, 1.3f)->With(Ease::Back);
    }
    for (auto& frame : {spriteBorder, spriteBackground}) TweenSize::Begin(&frame->Object(), 0.2f, Narrow);
}

void VaultMonitor::ResetMonitor() {
    StopAllRoutines();
    if (_spinActive) FightSoundEvents::OnStopAudio(eAudioSource::UI);
    _spinActive = _stopActive = false;
    Object().SetActive(false);
}
