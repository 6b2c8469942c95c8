#include <algorithm>
#include <cmath>

#include "config/Localization.h"
#include "core/ItemCategory.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "fight/menu/MenuManagerEvents.h"
#include "player/PlayerData.h"
#include "player/SquadUpgrade.h"
#include "player/items/PlayerWallet.h"
#include "player/items/RewardItem.h"
#include "progression/RepairKits.h"
#include "robots/CharacterDetails.h"
#include "screens/films/FilmReward.h"
#include "screens/frame/UIManager.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/PanelMenuSquadInfoDetails.h"
#include "screens/squad/PanelMenuSquadInfoUpgradeObject.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "shop/adverts/Adverts.h"
#include "ui/events/TutorialEvents.h"

namespace {

constexpr const char *Green = "[00FF3C]", *White = "[FFFFFF]";

std::string Whole(float value) { return FormatText("{0}", int(std::ceil(value))); }
std::string Rating(float value) { return FormatText("{0}", SquadLook::GetRating(value)); }

}  // namespace

auto PanelMenuSquadInfoDetails::Projected() const {
    if (_state != eSquadDetailsState::UPGRADE) return _character->ProjectedUpgradeLevel(0);
    return upgradeRank ? _character->ProjectedUpgradeRank() : _character->ProjectedUpgradeLevel(upgradeExperience);
}

bool PanelMenuSquadInfoDetails::IsUp() const {
    return _character->m_currentLevel < Projected().level || _character->m_currentRank < Projected().rank;
}

void PanelMenuSquadInfoDetails::RefreshCharacter() {
    if (!_character) return;
    const CharacterDetails& robot = *_character;
    bool driven = robot.m_OverDriveLevel > 0;
    ShowFigures(robot, true);
    // Robots with one star have no overdrive.
    OverDriveInfoObject->SetActive(robot.m_characterRarity != eRarity::STAR_1);
    labelOverDrive->SetText(driven ? std::string(CharacterDetails::ColorHTMLOverDriveText) +
                                         Localize("k_OVERDRIVE_LEVEL", robot.m_OverDriveLevel)
                                   : White + Localize("k_NO_OVERDRIVE"));
    ShowHead();
    ShowDamage();
    ShowExperience();
    DecideUpgrade();
}

// A stat that rises has its present value beside it. Boosts aren't included, because the next page shows the result
// without them, too.
void PanelMenuSquadInfoDetails::ShowFigures(const CharacterDetails& robot, bool withChoice) {
    const auto now = robot.ProjectedUpgradeLevel(0), projected = withChoice ? Projected() : now;
    const bool driven = robot.m_OverDriveLevel > 0 && robot.m_characterRarity != eRarity::STAR_1;
    std::string usual = driven ? std::string(CharacterDetails::ColorHTMLOverDriveText) : White;
    auto show = [&](UILabel& label, UILabel& before, const std::string& value, const std::string& present) {
        label.SetText((value == present ? usual : Green) + value);
        before.SetText(value == present ? "" : Localize("k_UI_STAT_NOW", present));
    };
    show(*labelRating, *labelRatingNow, Rating(projected.rating), Rating(now.rating));
    show(*labelHealth, *labelHealthNow, Whole(projected.health), Whole(now.health));
    show(*labelFight, *labelFightNow, Whole(projected.damage), Whole(now.damage));

    const CharacterRank* rank = robot.RankAt(projected.rank);
    const bool isRankUp = now.rank < projected.rank, isLevelUp = now.level < projected.level;
    labelRank->SetText(
        fmt::format("{}{}[-] / {}", isRankUp ? Green : White, projected.rank + 1, robot.m_characterRankList.size()));
    labelLevel->SetText(fmt::format("{}{}[-] / {}", isRankUp || isLevelUp ? Green : White, projected.level + 1,
                                    rank ? rank->m_characterLeveList.size() : 0));
    spriteLevelPulse->SetEnabled(isLevelUp);
    SetActive(labelExperienceUp, isLevelUp);
    labelExperienceUp->SetText("+" + std::to_string(projected.level - now.level));
    SetActive(labelRankUp, isRankUp);
}

void PanelMenuSquadInfoDetails::ShowHead() {
    RobotHead::ShowNames(*_character, *labelFirstName, *labelLastName);
    RobotHead::ShowStars(*_character, *gridStars, spriteStars, *spriteHero);
    spriteType->SetSprite(SquadLook::GetTypeSprite(_character->m_characterColors));
    spriteShow->SetSprite(SquadLook::GetShowSprite(_character->m_ShowType));
    const ItemInfo chip(eItemCategory::CHAR_LEVELUP_MATERIAL, Number(eTierType::TIER_1),
                        Number(_character->m_characterColors));
    spriteExperience->SetSprite(ItemLook::GetIcon(chip));
    spriteExperience->SetColor(ItemLook::GetIconColor(chip));
}

void PanelMenuSquadInfoDetails::ShowDamage() {
    if (!_character) return;
    const CharacterDetails& robot = *_character;
    widgetRepair->SetActive(_characterOwned && robot.IsHurt());
    buttonRepair->SetActive(RepairKits::AreAllowedHere());
    barRepair->SetValue(robot.HealthFactor());
    float full = robot.ProjectedUpgradeLevel(0).health;
    labelRepair->SetText(robot.CurrentHealth() > 0 ? FormatText("{0} / {1}", robot.HealthLeft(full), Whole(full))
                                                   : Localize("k_INGAME_KO"));
    labelRepairButton->SetText(Localize(robot.CurrentHealth() > 0 ? "k_UI_REPAIR" : "k_UI_REVIVE"));
    float health = _characterOwned ? robot.HealthFactor() : 1;
    if (characterBase && std::exchange(_shownHealth, health) != health)
        MenuManagerEvents::Stands(health)(characterBase.Get());
}

void PanelMenuSquadInfoDetails::ShowExperience() {
    const CharacterDetails& robot = *_character;
    const auto projected = Projected();
    const CharacterRank* rank = robot.RankAt(projected.rank);
    bool hasLevel = rank && projected.level < int(rank->m_characterLeveList.size());
    int full = hasLevel ? rank->m_characterLeveList[std::size_t(projected.level)].m_upgradeXp : 0;
    bool changed = IsUp() || robot.m_currentXp < projected.xp;
    // Experience that would be lost because the rank is full.
    int lost = full > 0 || !IsUp() ? 0 : upgradeExperience - LeftInRank();
    labelExperience->SetText(full > 0   ? FormatText("{0}{1}[-] / {2}", changed ? Green : White, projected.xp, full)
                             : lost > 0 ? Localize("k_UI_XP_LOST", lost)
                                        : Localize("k_MAX"));
    bool sameLevel = full > 0 && robot.m_currentLevel >= projected.level;
    barExperience->SetValue(sameLevel ? float(robot.m_currentXp) / float(full) : 0);
    barExperienceProjected->SetValue(full > 0 ? float(projected.xp) / float(full) : 1);
}

void PanelMenuSquadInfoDetails::DecideUpgrade() {
    bool levels = _character->HasLevelsLeft();
    upgradeMaxed = !levels && _character->m_currentRank >= _character->MaxRank();
    upgradeRank = !levels && !upgradeMaxed;
    objLevelUp->SetActive(levels);
    objRankUp->SetActive(upgradeRank);
    objUpgradeMax->SetActive(upgradeMaxed);
    ShowFree();
    labelHeader->SetText(Localize(!_characterOwned ? "k_UI_NOT_OWNED"
                                  : levels         ? "k_TAP_SELECT_MAT"
                                                   : "k_RANKUP_REQUIREMENTS"));
}

static int ChipsOfFilm() { return int(std::ceil(Adverts::Factor(Adverts::PLACEMENT_FREE_UPGRADE))); }
void PanelMenuSquadInfoDetails::ShowFree() {
    const bool hasChips = HasChips();
    int free = _characterOwned && objLevelUp->IsActive() && !hasChips ? ChipsOfFilm() : 0;
    buttonFree->SetActive(free > 0);
    labelFree->SetText(Localize("k_UI_FREE_CHIPS", free));
    SetActive(buttonUpgrade, _characterOwned && !upgradeMaxed && free < 1);
    ShowNextStep();
    ShowGoal();
    SetActive(labelHeader,
              !buttonFill->IsActive() && (upgradeRank || (!upgradeMaxed && (hasChips || !_characterOwned))));
}

void PanelMenuSquadInfoDetails::OnButton_Free() {
    RewardItem chips(eItemCategory::CHAR_LEVELUP_MATERIAL, Number(eTierType::TIER_1),
                     Number(eCharacterColors::TRANSPERENT), ChipsOfFilm());
    Adverts::ShowVideoRewardAd(Adverts::PLACEMENT_FREE_UPGRADE, {this, [this, chips](bool seen) {
                                                                     if (seen) FilmReward::Give({chips});
                                                                     RefreshLevelUp();
                                                                     RefreshUpgradeProjected(false);
                                                                 }});
}

void PanelMenuSquadInfoDetails::RefreshUpgradeProjected(bool init) {
    if (!_character) return;
    if (init) RefreshCharacter();
    upgradeCost = upgradeExperience = 0;
    if (upgradeRank) upgradeCost = std::max(1, _character->CurrentRank()->m_rankUpCost);
    else
        for (auto& tile : upgradeObjects)
            if (tile->Chosen() && !upgradeMaxed) {
                upgradeExperience += tile->XP() * tile->Chosen();
                upgradeCost += tile->GetProjUpgradeCost(_character->m_characterColors) * tile->Chosen();
            }
    RefreshCharacter();
}

// The large button leads the player to missing materials first, and then to the payment.
PanelMenuSquadInfoDetails::Step PanelMenuSquadInfoDetails::NextStep() const {
    if (upgradeRank) return SquadUpgrade::HasParts(*_character) ? Step::PAY : Step::GET_GEAR;
    return upgradeCost > 0 ? Step::PAY : HasChips() ? Step::FILL : Step::GET_CHIPS;
}

void PanelMenuSquadInfoDetails::ShowGoal() {
    constexpr int Few = 6;
    const auto chips = std::ranges::count_if(upgradeObjects, [](auto& tile) { return tile->Object().IsActive(); });
    objGoal->SetActive(upgradeRank || (!upgradeMaxed && chips > 0 && chips <= Few));
    if (!objGoal->IsActive()) return;
    const CharacterDetails& robot = *_character;
    if (upgradeRank) {
        const int next = robot.m_currentRank + 1;
        labelGoal->SetText(fmt::format("{} {}", Localize("k_RANK"), next + 1));
        labelGain->SetText(Localize("k_RANK_BRINGS", int(robot.RankAt(next)->m_characterLeveList.size())));
        return;
    }
    const int toNext = robot.GetRequiredXPToLevelFromCurrent(robot.m_currentLevel + 1);
    const auto goal = robot.ProjectedUpgradeLevel(std::max(upgradeExperience, toNext));
    labelGoal->SetText(fmt::format("{} {}", Localize("k_LEVEL"), goal.level + 1));
    labelGain->SetText(Localize("k_LEVEL_BRINGS", SquadLook::GetRating(goal.rating) -
                                                      SquadLook::GetRating(robot.ProjectedUpgradeLevel(0).rating)));
}

void PanelMenuSquadInfoDetails::ShowNextStep() {
    const Step step = NextStep();
    // Whether the chosen chips don't suffice for a level yet.
    const bool isShort = !upgradeRank && Projected().level == _character->m_currentLevel;
    labelUpgrade->SetKey(step == Step::FILL        ? "k_POWER_UP"
                         : step == Step::GET_CHIPS ? "k_GET_CHIPS"
                         : step == Step::GET_GEAR  ? "k_GET_GEAR"
                         : upgradeRank             ? "k_RANK_UP"
                         : isShort                 ? "k_ADD_CHIPS"
                                                   : "k_LEVEL_UP");
    labelUpgrade->SetPlace({0, step == Step::PAY ? 26.0f : 4.0f});
    widgetCost->SetActive(step == Step::PAY);
    labelCost->SetNumber(upgradeCost);
    labelCost->SetColor(Theme::GetColor(upgradeCost > PlayerData::Instance->m_wallet->Cash() ? "redLow" : "ink"));
    const bool isTaught = TutorialEvents::Tutorial() == eTutorial::UPGRADE_1;
    buttonFill->SetActive(_characterOwned && !upgradeRank && step == Step::PAY && !IsFull() && !isTaught);
}

void PanelMenuSquadInfoDetails::OnButton_Upgrade() {
    if (!_character || !_characterOwned) return;
    const Step step = NextStep();
    if (step == Step::FILL) return OnButton_Fill();
    if (step == Step::GET_CHIPS)
        return UIManager::Instance->ShowStoreCategory(eItemCategory::CHAR_LEVELUP_MATERIAL, -1);
    if (step == Step::GET_GEAR) return ShowMissingGear();
    SquadUpgrade order{_character, {}, upgradeCost};
    Ref<PanelMenuSquadInfoDetails> page(this);  // the player may close the page before the wallet answers
    if (upgradeRank) {
        ShowBefore(true, false);
        return order.Pay([page] {
            if (page) page->OnAttemptRankUp();
        });
    }
    for (auto& tile : upgradeObjects)
        order.materials.insert(order.materials.end(), std::size_t(tile->Chosen()), tile->LevelMat());
    if (order.materials.empty()) return;
    ShowBefore(false, false);
    order.Pay([page, before = _character->Copy()] {
        if (page) page->OnAttemptLevelUp(before);
    });
}
