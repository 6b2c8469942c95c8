#include "screens/alliance/events/PanelMenuAllianceProgress.h"

#include <cmath>

#include "alliance/AllianceSeason.h"
#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "progression/events/EventData.h"
#include "screens/frame/UIManager.h"
#include "ui/UISounds.h"
#include "ui/events/PanelNotificationEvents.h"

LAYOUT_CLASS(PanelMenuAlliancePointsObject);
LAYOUT_CLASS(PanelMenuAllianceProgress);

void PanelMenuAlliancePointsObject::EnablePoints(const std::string& title, int points) {
    Object().SetActive(true);
    labelTitle->SetText(title);
    labelPoints->SetText(FormatText("+ {0:n0}", points));
    TweenAlpha::Begin(&Object(), 0, 0);
    TweenAlpha::Begin(&Object(), 0.25f, 1);
}

static const AllianceProgressDisplay& Won() { return *AllianceSeason::LastFight(); }

Routine PanelMenuAllianceProgress::TallyProgress(Ptr<EventData> season) {
    NotificationPause quiet;
    double before = Won().SeasonScore, now = std::max(season->Score(), before + Won().Total());
    Object().SetActive(true);
    canClose = false;
    buttonClose->SetActive(false);
    for (auto& line : pointsObjects) SetActive(line, false);
    labelPointsTotal->SetText("");
    objSeason->EnableSeason(season);
    objSeason->UpdateStanding();
    objSeason->ShowScore(before);
    co_await Seconds(0.5f);
    co_await DelayedTallyPoints();
    // The bar also counts beyond the last milestone, since the alliance's rank depends on these points.
    co_await objSeason->DelayedTally(before, now);
    buttonClose->SetActive(true);
    UIManager::Instance->HideBlocker();
    auto standing = [&] { return std::pair(std::max(season->Score(), now), season->Place()); };
    for (auto shown = standing(); !canClose; co_await NextFrame())
        if (auto next = standing(); std::exchange(shown, next) != next)
            objSeason->UpdateStanding(), objSeason->ShowScore(next.first);
    UIManager::Instance->ShowBlocker();
    Object().SetActive(false);
}

// Shows the points line by line, with short pauses. Lines without points are left out.
Routine PanelMenuAllianceProgress::DelayedTallyPoints() {
    const AllianceProgressDisplay won = Won();
    const std::string factor = won.PointsMultiplier > 1 ? FormatText(" x{0:0.0#}", won.PointsMultiplier) : "";
    std::pair<std::string, int> lines[] = {
        {Localize(won.IsForDamage ? "k_ALLIANCE_AL_POINTS_DAMAGE" : "k_ALLIANCE_AL_POINTS_BASE", won.MapName) + factor,
         won.PointsBase},
        {Localize("k_SEASON_STARS") + factor, won.PointsHeadliner},
        {Localize("k_ALLIANCE_AL_POINTS_BONUS"), won.PointsBonus},
        {Localize("k_ALLIANCE_AL_POINTS_COMPLETE"), won.PointsComplete}};
    int total = 0;
    std::size_t shown = 0;
    for (auto& [title, points] : lines) {
        if (points < 1 || shown == pointsObjects.size()) continue;
        pointsObjects[shown++]->EnablePoints(title, points);
        gridPointsTally->Reposition();
        co_await DelayedTallyPointsTotal(total, total + points);
        total += points;
        co_await Seconds(0.25f);
    }
}

Routine PanelMenuAllianceProgress::DelayedTallyPointsTotal(int from, int to) {
    const CountingSound sound;
    for (float time = 0; time < TIME_TALLY_POINTS; time += Time::UnscaledDelta()) {
        labelPointsTotal->SetText(
            FormatText("{0:n0}", std::floor(std::lerp(float(from), float(to), time / TIME_TALLY_POINTS))));
        co_await NextFrame();
    }
    labelPointsTotal->SetText(FormatText("{0:n0}", to));
}
