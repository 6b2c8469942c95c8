#include "screens/nodemap/PanelMenuNodeSelectPrizes.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "player/PlayerData.h"
#include "player/items/BeltBonus.h"
#include "progression/EpisodeData.h"
#include "progression/EpisodeProgressionData.h"
#include "progression/MapProgress.h"
#include "progression/PlayedMap.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemLook.h"
#include "screens/rewards/PanelPopupRewards.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "screens/story/PanelPopupRivalChoice.h"
#include "ui/PopUpBase.h"
#include "ui/UISounds.h"

// Explains the bonus of a championship belt, with its remaining time.
class PanelPopupBeltBonus : public PopUpBase {
public:
    static void Open(eGameMode mode);

private:
    WIDGET(UISprite, spriteBelt);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelInfo);
    WIDGET(UILabel, multiplier);
    WIDGET(UILabel, timer);

    void Appear() override { RestartRoutine("DelayedUpdateBelt", DelayedUpdateBelt()); }
    Routine DelayedUpdateBelt();
    eGameMode _mode{};
};

LAYOUT_CLASS(PanelPopupBeltBonus);

static BeltBonus* RunningBelt(eGameMode mode) {
    return PlayerData::Instance->m_activeBeltBonusList->GetActiveBelt(mode);
}

void PanelPopupBeltBonus::Open(eGameMode mode) {
    const BeltBonus* belt = RunningBelt(mode);
    if (!PopupManager::Instance || !belt) return;
    auto& popup = PopupManager::Open<PanelPopupBeltBonus>();
    popup.spriteBelt->SetSprite(BeltBonus::GetBeltSprite(true));
    popup.labelTitle->SetText(belt->GetBeltName());
    popup.labelInfo->SetText(belt->GetBeltInfo());
    popup.multiplier->SetText(FormatText("X{0}", belt->m_multiplier));
    popup._mode = mode;
    popup.Filled();
}

Routine PanelPopupBeltBonus::DelayedUpdateBelt() {
    for (BeltBonus* belt = RunningBelt(_mode); belt; belt = RunningBelt(_mode)) {
        belt->m_beltTimer.UpdateTime();
        timer->SetText(belt->m_beltTimer.TimeStr());
        co_await Seconds(0.5f);
    }
    OnButton_Close();
}

LAYOUT_CLASS(PanelMenuNodeSelectBeltObject);

static BeltBonus* BeltOf(eGameMode mode) { return PlayerData::Instance->m_activeBeltBonusList->GetActiveBelt(mode); }

void PanelMenuNodeSelectBeltObject::InitBelt(eGameMode mode) {
    gameMode = mode;
    const BeltBonus* belt = BeltOf(mode);
    Object().SetActive(belt != nullptr);
    if (!belt) return;
    belt->NoteTold();
    spriteBelt->SetSprite(BeltBonus::GetBeltSprite(true));
    RestartRoutine("DelayedUpdateBelt", DelayedUpdateBelt());
}

Routine PanelMenuNodeSelectBeltObject::DelayedUpdateBelt() {
    for (BeltBonus* belt = BeltOf(gameMode); belt; belt = BeltOf(gameMode)) {
        labelTimer->SetText(ItemLook::GetTimer(std::max<std::int64_t>(belt->m_beltTimer.UpdateTime(), 0)));
        co_await RealSeconds(0.5);
    }
    Object().SetActive(false);
}

void PanelMenuNodeSelectBeltObject::OnButton_Info() { PanelPopupBeltBonus::Open(gameMode); }

LAYOUT_CLASS(PanelMenuNodeSelectBoxObject);

void PanelMenuNodeSelectBoxObject::SetRewardBoxes(int count) {
    StopAllRoutines();
    tweenActive = false;
    total = count;
    labelCount->SetText(FormatText("x{0}", total));
    SetActive(widgetTween, false);
    Object().SetActive(total > 0);
}

void PanelMenuNodeSelectBoxObject::AddRewardBox(glm::vec3 from, const std::string& icon, int amt) {
    if (!Object().IsActive()) {
        Object().SetActive(true);
        TweenAlpha::Begin(&Object(), 0, 0);
        TweenAlpha::Begin(&Object(), 0.5f, 1);
    }
    total += amt;
    labelTween->SetText(FormatText("x{0}", amt));
    spriteTween->SetSprite(icon);
    tweenActive = true;
    RestartRoutine("DelayedAddRewardBox", DelayedAddRewardBox(from));
}

void PanelMenuNodeSelectBoxObject::OnButton_Boxes() {
    MapProgress* progress = PlayedMap::Progress();
    const DifficultyProgressionData* record = progress ? progress->GetDifficultyData() : nullptr;
    if (!record) return;  // the event has ended, and the map is closing
    auto boxes = record->GetRewardBoxItems(PlayedMap::NodeIndex(), *PlayedMap::Episode());
    PopupManager::Open<PanelPopupRewards>().ShowPopup(Localize("k_POP_REWARDS_BOX_TITLE"), boxes, false);
}

Routine PanelMenuNodeSelectBoxObject::DelayedAddRewardBox(glm::vec3 from) {
    co_await Fly(from, labelCount->transform().Position(), {.rise = 0.5f, .appear = 0.25f, .read = 0.75f, .fly = 0.5f});
    vfxCollect->PlayParticle();
    labelCount->SetText(FormatText("x{0}", total));
    tweenActive = false;
}

LAYOUT_CLASS(PanelMenuNodeSelectRivalObject);

void PanelMenuNodeSelectRivalObject::EnableRival(const Ptr<CharacterDetails>& robot) {
    Object().SetActive(bool(robot));
    if (!robot) return;
    TweenAlpha::Begin(&Object(), 0, 1);
    textureCharacter->SetPicture(SquadLook::Portrait(robot->GetCharacterTexture()));
    labelCharacter->SetText(ToUpper(robot->GetNameDisplay()));
    // Robots without stars have one emblem in their place.
    int stars = std::max(1, SquadLook::GetStars(robot->m_characterRarity));
    RobotHead::ShowStars(stars, *gridStars, spriteStars, SquadLook::GetRaritySprite(*robot));
}

void PanelMenuNodeSelectRivalObject::EndAt(float right) {
    auto* touch = Get<engine::UICollider>();
    if (!touch) return;
    UIRect plate = Get<UIWidget>()->LocalRect();
    plate.right = std::min(plate.right, right - transform().Position().x);
    touch->SetArea(plate);
}

void PanelMenuNodeSelectRivalObject::Reveal() {
    if (Object().IsActiveInScene()) RestartRoutine("DelayedReveal", DelayedReveal());
}

Routine PanelMenuNodeSelectRivalObject::DelayedReveal() {
    TweenAlpha::Begin(&Object(), 0, 0);
    while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    TweenAlpha::Begin(&Object(), 0.125f, 1);
    vfxProgress->PlayParticle();
    UISounds::Play("Upgrade_Level");
}

void PanelMenuNodeSelectRivalObject::OnButton_Info() { PanelPopupRivalInfo::Show(false); }
