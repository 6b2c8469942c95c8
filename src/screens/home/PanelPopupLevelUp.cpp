#include "screens/home/PanelPopupLevelUp.h"

#include <algorithm>
#include <ranges>

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Layout.h"
#include "player/PlayerData.h"
#include "player/PlayerModeEnergy.h"
#include "player/items/ItemLists.h"
#include "player/items/XpLevels.h"
#include "progression/StoryModeManager.h"
#include "screens/items/PanelMenuItemObject.h"
#include "screens/squad/SquadLook.h"
#include "screens/story/PanelPopupModeUnlocked.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelPopupLevelUp);

namespace {
constexpr std::size_t MostInRow = 6, MostAtOnce = 2 * MostInRow;

XpLevels& Levels() { return *PlayerData::Instance->m_XpLevels; }
}  // namespace

bool PanelPopupLevelUp::ShowLevelUp(PopupCallback callback) {
    if (!PopupManager::Instance || !PlayerData::Instance || !Levels().GetXpLevelUp()) return false;
    for (int level = Levels().previousXpLevel + 1; level <= Levels().GetCurrentXpLevel(); ++level)
        OnLevelReached(level);
    PopupManager::Open<PanelPopupLevelUp>(std::move(callback), "LevelUp")
        .ShowPopup(Levels().previousXpLevel, Levels().previousXp, Levels().levelUpRewards);
    Levels().CacheXpLevelUp();
    StoryModeManager::Instance().UnlockNewStoryCheck();
    PanelPopupEpisodeUnlocked::ShowOpened();
    return true;
}

void PanelPopupLevelUp::ShowPopup(int levelPrev, std::int64_t xpPrev, const std::vector<RewardItem>& rewards) {
    InitRewards(rewards);
    const auto& energy = *PlayerData::Instance->m_PlayerModeEnergy->GetModeSpecificEnergy(eEnergyMode::DEFAULT);
    if (const int most = energy.GetMaxEnergy(); most > energy.GetMaxEnergy(levelPrev))
        labelGains->SetText(Localize("k_LEVEL_UP_ENERGY", most));
    textureBest->SetPicture(SquadLook::Portrait(PlayerData::Instance->m_bestCharacter));
    vfxLevelUp->InitParticle(), vfxRewards->InitParticle();
    labelClose->SetActive(false);
    objRewards->SetActive(!itemObjects.empty());
    stateAnim = restrictBackbutton = true;
    _levelPrev = levelPrev, _xpPrev = xpPrev;
    Filled();
}

void PanelPopupLevelUp::InitRewards(const std::vector<RewardItem>& rewards) {
    std::vector<ItemInfo> items = ItemLists::Merge({rewards.begin(), rewards.end()});
    ItemLists::Sort(items);
    for (const ItemInfo& item : items) {
        auto& tile = Layout::Make<PanelMenuItemObject>(*gridRewards);
        tile.Object().name = fmt::format("Reward_{:02}", itemObjects.size());
        tile.InitItem(false);
        tile.EnableItem(item);
        tile.TellName();
        tile.ToggleInput(false);
        itemObjects.push_back(&tile);
    }
    // `fitting`: how many tiles of full size fit into a row. `halfHeight`: scale of the tiles in two rows.
    constexpr float fitting = 4.2f, halfHeight = 0.71f;
    bool isHigh = items.size() > MostInRow;
    gridRewards->maxPerLine = int(isHigh ? std::min((items.size() + 1) / 2, MostInRow) : items.size());
    float columns = float(std::max(gridRewards->maxPerLine, 1));
    gridRewards->transform().SetLocalScale(glm::vec3(std::min(isHigh ? halfHeight : 1, fitting / columns)));
    scrollRewards->contentPivot = items.size() > MostAtOnce ? Pivot::Top : Pivot::Center;
    gridRewards->Reposition();
    scrollRewards->InvalidateBounds();
}

Routine PanelPopupLevelUp::DelayedLevelUp(int level, int levelPrev, std::int64_t xp, std::int64_t xpPrev) {
    co_await DelayedTallyExperience(level, levelPrev, xp, xpPrev);
    co_await DelayedRewards();
    Finish();
}

Routine PanelPopupLevelUp::DelayedTallyExperience(int level, int levelPrev, std::int64_t xp, std::int64_t xpPrev) {
    double gained = double(Levels().GetXpRequired(levelPrev, level) - xpPrev + xp);
    double rate = gained / (double(level - levelPrev) * TIME_TALLY * 0.8 + TIME_TALLY);
    double shown = double(xpPrev);
    ShowLevel(levelPrev);
    ShowExperience(levelPrev, shown);
    co_await RealSeconds(0.5);
    for (int at = levelPrev; at < level;) {
        double limit = double(Levels().GetXpLimit(at));
        shown = std::min(limit, shown + rate * Time::UnscaledDelta());
        ShowExperience(at, shown);
        co_await NextFrame();
        if (shown < limit && rate > 0) continue;
        shown = 0;
        ShowLevel(++at);
        ShowExperience(at, shown);
        vfxLevelUp->PlayParticle();
        UISounds::Play("Upgrade_Level");
        if (at < level) co_await RealSeconds(0.25);
    }
    while (rate > 0 && level < Levels().GetXpLevelMax() && shown < double(xp)) {
        shown = std::min(double(xp), shown + rate * Time::UnscaledDelta());
        ShowExperience(level, shown);
        co_await NextFrame();
    }
}

Routine PanelPopupLevelUp::DelayedRewards() {
    if (itemObjects.empty()) co_return;
    co_await RealSeconds(1);
    ShowRewards();
    for (auto& tile : itemObjects | std::views::take(MostAtOnce)) {
        if (tile) vfxRewards->PlayParticle(tile->transform().Position());
        co_await NextFrame();
    }
    UISounds::Play("Upgrade_Level");
    co_await RealSeconds(0.5);
}

void PanelPopupLevelUp::ShowLevel(int level) {
    labelLevel->SetNumber(level);
    float title = labelLevelTitle->PrintedSize().x, number = labelLevel->PrintedSize().x, half = (title + number) / 2;
    auto place = [](UILabel& label, float x) {
        glm::vec3 at = label.transform().LocalPosition();
        label.transform().SetLocalPosition({x, at.y, at.z});
    };
    place(*labelLevelTitle, -half - 10 + title / 2);
    place(*labelLevel, half + 10 - number / 2);
}

void PanelPopupLevelUp::ShowExperience(int level, double xp) {
    bool isTop = level >= Levels().GetXpLevelMax();
    std::int64_t limit = Levels().GetXpLimit(level);
    barExperience->SetValue(isTop || limit <= 0 ? 1 : float(xp / double(limit)));
    labelExperience->SetText(isTop ? Localize("k_MAX") : FormatText("{0} / {1}", std::int64_t(xp), limit));
}

void PanelPopupLevelUp::ShowRewards() {
    scrollRewards->ResetPosition();
    for (auto& tile : itemObjects)
        if (tile) tile->ToggleInput(true);
}

void PanelPopupLevelUp::Finish() {
    ShowExperience(Levels().m_CurrentXpLevel, double(Levels().m_CurrentXp));
    labelClose->SetActive(true);
    stateAnim = restrictBackbutton = false;
}

// If the popup was hidden during its animation, it reappears with the animation completed.
void PanelPopupLevelUp::Appear() {
    int level = Levels().m_CurrentXpLevel;
    if (!std::exchange(stateInit, true)) {
        scrollRewards->ResetPosition();
        StartRoutine("DelayedLevelUp", DelayedLevelUp(level, _levelPrev, Levels().m_CurrentXp, _xpPrev));
    } else if (stateAnim) {
        ShowLevel(level);
        if (!itemObjects.empty()) ShowRewards();
        Finish();
    }
}

void PanelPopupLevelUp::OnButton_Close() {
    if (!stateAnim) PopUpBase::OnButton_Close();
}
void PanelPopupLevelUp::OnButton_Center() {
    if (!stateAnim) PopUpBase::OnButton_Center();
}
bool PanelPopupLevelUp::EscapeKeyHandler() { return !stateAnim && PopUpBase::EscapeKeyHandler(); }
