#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Ptr.h"
#include "engine/base/Text.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/items/RewardAnalyser.h"
#include "screens/items/PanelPopupItemReward.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "ui/ParticleSpawnner.h"
#include "ui/UISounds.h"

// Shown when the player wins a robot that is already owned. The owned one gets an overdrive level instead, if it can
// rise further.
class PanelPopupOverdriveReward : public PanelPopupItemReward {
public:
    void ShowPopup(const OverdriveInfo& squad, const std::vector<ItemInfo>& info);
    void OnButton_Center() override;

private:
    WIDGET(SceneObject, objCharacter);
    WIDGET(UIWidget, widgetCharacter);
    WIDGET(UILabel, labelName);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UISprite, spriteHero);
    WIDGET(UIGrid, gridStars);
    WIDGETS(UISprite, spriteStars);
    WIDGET(UILabel, labelOverdrive);
    WIDGET(ParticleSpawnner, vfxInit);
    WIDGET(ParticleSpawnner, vfxStar);
    WIDGET(ParticleSpawnner, vfxOverdrive);
    void Appear() override;
    void ForceLoadItems() override;

    // False if the robot had the highest overdrive level already.
    bool Rises() const { return overdriveDetails->m_OverDriveLevel > levelBefore; }
    void ShowCard();
    void ShowLevel(int level) { labelOverdrive->SetText(Localize("k_OVERDRIVE_RWD_LEVEL", level)); }
    Routine DelayedLoadCharacter();
    Routine WakeStars();
    void Flash(UIWidget& widget, ParticleSpawnner& effect);

    Ptr<CharacterDetails> overdriveDetails;
    bool stateInit = false;
    int levelBefore = 0;
};

LAYOUT_CLASS(PanelPopupOverdriveReward);

static constexpr float Aside = -330;  // position of the card beside the reward
static constexpr float Lower = -32;   // vertical position of a card without an overdrive level below it

[[maybe_unused]] static const bool shows =
    (RewardAnalyser::OnShowOverdriveReward.Add(
         [](const OverdriveInfo& robot, const std::vector<ItemInfo>& items, const PopupCallback& callback) {
             PopupManager::Open<PanelPopupOverdriveReward>(callback).ShowPopup(robot, items);
         }),
     true);

void PanelPopupOverdriveReward::ShowPopup(const OverdriveInfo& squad, const std::vector<ItemInfo>& info) {
    auto owned = PlayerData::Instance->GetOwnedCharacter(squad.ID, squad.Rarity);
    if (!owned || !owned->m_character) return ClosePopup(true);
    overdriveDetails = owned->m_character;
    levelBefore = owned->OverDriveWith(owned->Quantity() - squad.Count);
    const bool hasLevels = squad.Rarity != eRarity::STAR_1;  // robots with one star have no overdrive levels
    const bool rises = hasLevels && Rises();
    ShowCard();
    SetActive(labelOverdrive, hasLevels);
    PanelPopupItemReward::ShowPopup(
        Localize(rises ? "k_OVERDRIVE_RWD_TITLE" : "k_OVERDRIVE_DUPE_TITLE"),
        rises ? Localize("k_OVERDRIVE_RWD_INFO", GameVariables::Instance().CharData.OVERDRIVE_LEVEL_PERCENT) : "",
        info);
}

void PanelPopupOverdriveReward::Appear() {
    if (!std::exchange(stateInit, true)) StartRoutine("DelayedLoadCharacter", DelayedLoadCharacter());
    else if (_stage == eStage::WAIT) ForceLoadItems();
    else PanelPopupItemReward::Appear();
}

void PanelPopupOverdriveReward::ShowCard() {
    eRarity rarity = overdriveDetails->m_characterRarity;
    labelName->SetText(ToUpper(overdriveDetails->GetNameDisplay()));
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(rarity, true));
    spriteFrame->SetColor(SquadLook::GetCharacterFrameColor(rarity, false));
    spriteFrame->SetSheen(SquadLook::HasFrameSheen(rarity));
    textureCharacter->SetPicture(SquadLook::Portrait(overdriveDetails->GetCharacterTexture()));
    RobotHead::ShowStars(*overdriveDetails, *gridStars, spriteStars, *spriteHero);
    std::string before = SquadLook::GetRaritySprite(rarity, levelBefore > 0);
    spriteHero->SetSprite(before);
    for (auto& star : spriteStars) star->SetSprite(before);
    ShowLevel(levelBefore);
    const float height = rarity == eRarity::STAR_1 ? Lower : objCharacter->transform.LocalPosition().y;
    objCharacter->transform.SetLocalPosition({0, height, 0});
    for (UIWidget* widget :
         {static_cast<UIWidget*>(labelName.Get()), widgetCharacter.Get(), static_cast<UIWidget*>(labelOverdrive.Get())})
        TweenAlpha::Begin(&widget->Object(), 0, 0);
    gridItems->Object().SetActive(false);
}

void PanelPopupOverdriveReward::Flash(UIWidget& widget, ParticleSpawnner& effect) {
    effect.PlayParticle(widget.transform().Position());
    UISounds::Play("Upgrade_Level");
    TweenScale::Begin(&widget.Object(), 0, 1.2f);
    TweenScale::Begin(&widget.Object(), 0.125f, 1.0f);
}

Routine PanelPopupOverdriveReward::DelayedLoadCharacter() {
    TweenAlpha::Begin(&labelName->Object(), 0.5f, 1);
    TweenAlpha::Begin(&labelOverdrive->Object(), 0.5f, 1);
    TweenAlpha::Begin(&widgetCharacter->Object(), 0.25f, 1);
    TweenScale::Begin(&widgetCharacter->Object(), 0, 2.0f);
    TweenScale::Begin(&widgetCharacter->Object(), 0.25f, 1.0f);
    co_await Seconds(0.25f);
    vfxInit->PlayParticle(widgetCharacter->transform().Position());
    UISounds::Play("Upgrade_Level");
    co_await Seconds(0.5f);
    if (Rises() && levelBefore == 0) co_await WakeStars();
    co_await Seconds(0.75f);
    if (Rises() && labelOverdrive->Object().IsActive()) {
        ShowLevel(overdriveDetails->m_OverDriveLevel);
        Flash(*labelOverdrive, *vfxOverdrive);
        co_await Seconds(0.5f);
    }
    TweenPosition::Begin(objCharacter.Get(), 0.5f, {Aside, objCharacter->transform.LocalPosition().y, 0});
    co_await Seconds(0.5f);
    gridItems->Object().SetActive(true);
    Reveal();
}

// The stars turn blue one by one. Robots with an emblem instead of stars get the same effect on the emblem.
Routine PanelPopupOverdriveReward::WakeStars() {
    std::string awake = SquadLook::GetRaritySprite(overdriveDetails->m_characterRarity, true);
    int count = overdriveDetails->GetCharacterStars();
    if (count < 0) {
        spriteHero->SetSprite(awake);
        Flash(*spriteHero, *vfxStar);
    }
    for (int i = 0; i < count; ++i) {
        if (i > 0) co_await Seconds(0.25f);
        spriteStars[std::size_t(i)]->SetSprite(awake);
        Flash(*spriteStars[std::size_t(i)], *vfxStar);
    }
}

void PanelPopupOverdriveReward::ForceLoadItems() {
    for (UIWidget* widget : {static_cast<UIWidget*>(labelName.Get()), widgetCharacter.Get(),
                             static_cast<UIWidget*>(labelOverdrive.Get())}) {
        TweenAlpha::Begin(&widget->Object(), 0, 1);
        TweenScale::Begin(&widget->Object(), 0, 1.0f);
    }
    RobotHead::ShowStars(*overdriveDetails, *gridStars, spriteStars, *spriteHero);
    ShowLevel(overdriveDetails->m_OverDriveLevel);
    TweenPosition::Begin(objCharacter.Get(), 0, {Aside, objCharacter->transform.LocalPosition().y, 0});
    gridItems->Object().SetActive(true);
    PanelPopupItemReward::ForceLoadItems();
}

void PanelPopupOverdriveReward::OnButton_Center() {
    if (_stage == eStage::WAIT) return ForceLoadItems();
    PanelPopupItemReward::OnButton_Center();
}
