#include "screens/squad/PanelMenuSquadInfoLevelUp.h"

#include <cmath>

#include "config/Localization.h"
#include "engine/scene/Time.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"
#include "robots/CharacterDetails.h"
#include "screens/squad/RobotHead.h"
#include "screens/squad/SquadLook.h"
#include "ui/UISounds.h"
#include "ui/events/PanelMenuSubNavigationEvents.h"
#include "ui/settings/ControlText.h"

LAYOUT_CLASS(PanelMenuSquadInfoLevelUp);

void PanelMenuSquadInfoLevelUp::InitializePanel() {
    Place();
    objLeft->transform.SetLocalPosition(posLeftOff);
    heightAdd = labelAdd[0]->transform().LocalPosition().y;
    UIRoot::OnResize.Add(this, &PanelMenuSquadInfoLevelUp::Place);
}

void PanelMenuSquadInfoLevelUp::Place() {
    float y = objLeft->transform.LocalPosition().y;
    posLeftOn = {256 - UIRoot::Screen().x / 2, y, 0};
    posLeftOff = posLeftOn - glm::vec3(512, 0, 0);
    if (Active()) objLeft->transform.SetLocalPosition(posLeftOn);
}

void PanelMenuSquadInfoLevelUp::PrepareEnablePanel(bool instant) {
    PanelMenuSubNavigationEvents::HideTabs();
    labelSkip->SetText(ControlText("k_UI_TAP_TO_SKIP"));
    for (auto& label : labelAdd) TweenAlpha::Begin(&label->Object(), 0, 0);
    TweenPosition::Begin(objLeft.Get(), instant ? 0 : delayOn, posLeftOn);
}

void PanelMenuSquadInfoLevelUp::PrepareDisablePanel(bool instant) {
    StopAllRoutines();
    statTallyActive = false;
    TweenPosition::Begin(objLeft.Get(), instant ? 0 : delayOff, posLeftOff);
}

UILabel* PanelMenuSquadInfoLevelUp::LabelOf(int stat) const {
    return std::array{labelRating, labelHealth, labelPower, labelLevel}[std::size_t(stat)].Get();
}

void PanelMenuSquadInfoLevelUp::ShowStat(int stat, int value) {
    LabelOf(stat)->SetText((stat == Stats - 1 ? "" : colour) + FormatText("{0}", value));
}

int PanelMenuSquadInfoLevelUp::LevelOf(const CharacterDetails& details) const {
    return (statRankUp ? details.m_currentRank : details.m_currentLevel) + 1;
}

// The robot's stats without boosts, as on the page where the player has upgraded the robot.
std::array<int, PanelMenuSquadInfoLevelUp::Stats> PanelMenuSquadInfoLevelUp::ValuesOf(
    const CharacterDetails& details) const {
    const CharacterDetails::Projected plain = details.ProjectedUpgradeLevel(0);
    return {SquadLook::GetRating(plain.rating), int(std::ceil(plain.health)), int(std::ceil(plain.damage)),
            LevelOf(details)};
}

void PanelMenuSquadInfoLevelUp::SetLevelUp(const CharacterDetails& details, bool rankUp, bool overdrive) {
    statRankUp = rankUp, statOverdrive = overdrive;
    colour = details.m_OverDriveLevel < 1 ? "[-]" : std::string(CharacterDetails::ColorHTMLOverDriveText);
    RobotHead::ShowNames(details, *labelFirstName, *labelLastName);
    RobotHead::ShowStars(details, *gridStars, spriteStars, *spriteHero);
    spriteType->SetSprite(SquadLook::GetTypeSprite(details.m_characterColors));
    objStatLevel->SetActive(!overdrive);
    labelLevelTitle->SetText(Localize(rankUp ? "k_SQUAD_STAT_RANK" : "k_SQUAD_STAT_LEVEL"));
    auto values = ValuesOf(details);
    for (int i = 0; i < Stats; ++i) {
        stats[i].before = values[std::size_t(i)];
        ShowStat(i, stats[i].before);
    }
}

void PanelMenuSquadInfoLevelUp::TallyLevelUp(const Ptr<CharacterDetails>& details, bool rankUp, bool overdrive) {
    statTallyActive = true, statSkip = false, statRankUp = rankUp, statOverdrive = overdrive;
    colour = details->m_OverDriveLevel < 1 ? "[-]" : std::string(CharacterDetails::ColorHTMLOverDriveText);
    auto values = ValuesOf(*details);
    for (int i = 0; i < Stats; ++i) {
        stats[i].after = values[std::size_t(i)];
        labelAdd[std::size_t(i)]->SetText(FormatText("+ {0}", stats[i].after - stats[i].before));
        labelAdd[std::size_t(i)]->SetColor(overdrive ? Color{0, 217 / 255.0f, 1, 0} : Color{1, 1, 1, 0});
        labelAdd[std::size_t(i)]->SetGradient(!overdrive, Color::White, Theme::GetColor("green"));
    }
    StopAllRoutines();
    StartRoutine("DelayedTallyLevelUp", DelayedTallyLevelUp());
}

Routine PanelMenuSquadInfoLevelUp::DelayedTallyLevelUp() {
    for (int i = 0; i < Stats - 1; ++i)
        if (stats[i].after != stats[i].before) co_await DelayedTallyStat(i, TIME_TALLY);
    if (!statOverdrive) co_await DelayedTallyStat(Stats - 1, TIME_TALLY / 2);
    statSkip = true;
    co_await Seconds(0.75f);
    statTallyActive = false;
}

Routine PanelMenuSquadInfoLevelUp::DelayedTallyStat(int stat, float time) {
    SceneObject* badge = &labelAdd[std::size_t(stat)]->Object();
    float shown = float(stats[stat].before), target = float(stats[stat].after), speed = (target - shown) / time;
    glm::vec3 place = LabelOf(stat)->transform().Position();
    badge->transform.SetLocalPosition({-objLeft->transform.LocalPosition().x, heightAdd, 0});
    TweenScale::Begin(badge, 0, 1.0f);
    TweenAlpha::Begin(badge, 0.375f, 1)->With(Ease::Out);
    co_await Seconds(TIME_ADD_DELAY);
    TweenPosition::Begin(badge, TIME_ADD, place, true)->With(Ease::Out);
    TweenScale::Begin(badge, TIME_ADD, 0.1f)->With(Ease::Out);
    co_await Seconds(TIME_ADD);
    (statOverdrive ? vfxOverdrive : vfxStat)->PlayParticle(place);
    TweenAlpha::Begin(badge, 0, 0);
    const CountingSound sound;
    while (shown < target) {
        shown = std::min(shown + Time::Delta() * speed, target);
        ShowStat(stat, int(std::ceil(shown)));
        co_await NextFrame();
    }
    ShowStat(stat, stats[stat].after);
}

void PanelMenuSquadInfoLevelUp::OnButton_Skip() {
    if (!statTallyActive || statSkip) return;
    statSkip = true;
    StopAllRoutines();
    StartRoutine("DelayedSkipTally", DelayedSkipTally());
}

Routine PanelMenuSquadInfoLevelUp::DelayedSkipTally() {
    for (int i = 0; i < Stats; ++i) {
        ShowStat(i, stats[i].after);
        TweenAlpha::Begin(&labelAdd[std::size_t(i)]->Object(), 0, 0);
    }
    co_await Seconds(0.75f);
    statTallyActive = false;
}
