#include "screens/versus/PanelMenuVersusProgress.h"

#include <algorithm>
#include <limits>
#include <vector>

#include "config/Localization.h"
#include "player/COwnedCharacter.h"
#include "player/PlayerData.h"
#include "player/items/RewardItem.h"
#include "progression/events/EventData.h"
#include "progression/versus/PvPRivalProgressionData.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharMasterCollection.h"
#include "robots/CharacterDetails.h"
#include "ui/UISounds.h"

LAYOUT_CLASS(PanelMenuVersusStatObject);
LAYOUT_CLASS(PanelMenuVersusProgress);

using engine::TweenScale;

void PanelMenuVersusStatObject::EnableStat(const std::string& title, const std::string& stat) {
    labelTitle->SetText(title);
    labelStat->SetText(stat);
}

void PanelMenuVersusStatObject::ToggleStat(const std::string& stat) {
    if (labelStat->Text() == stat) return;
    labelStat->SetText(stat);
    labelStat->transform().SetLocalScale({1.6f, 1.6f, 1});
    TweenScale::Begin(&labelStat->Object(), 0.35f, 1);
    UISounds::Play("Upgrade_Level");
}

// In an event: the winning streak, its factor, and the fights. Otherwise: the best streak, the present one, and the
// fights.
static std::array<std::string, 3> StatsOf(const VersusRecord& record) {
    const auto& event = VersusBout::Current().event;
    const std::string streak = std::to_string(record.streak);
    if (!event) return {std::to_string(record.best), streak, record.Fights()};
    return {streak, VersusProgressDisplay::Factor(record.streak, *event), record.Fights()};
}

void PanelMenuVersusProgress::ShowSeason() {
    const bool isSponsored = VersusBout::Current().IsSponsored();
    objSeason->EnableSeason(isSponsored ? Ptr<EventData>() : PvPSeasons::Active());
    objSponsor->SetActive(isSponsored);
    gridSeasons->Reposition();
}

void PanelMenuVersusProgress::SetProgress() {
    const VersusBout& bout = VersusBout::Current();
    if (!bout.fighters.empty()) {
        const SquadInfo& first = bout.fighters.front();
        plate->ShowBeside(PlayerData::Instance->GetOwnedCharacterDetails(first.ID, first.Rarity).Get(),
                          eGameMode::PVP_EVENT, !bout.isWon);
    }
    labelVictory->SetActive(bout.isWon);
    labelDefeat->SetActive(!bout.isWon);
    SetActive(labelPoints, false);
    const char* titles[] = {bout.event ? "k_VS_STAT_WINSTREAK" : "k_VS_STAT_WINBEST",
                            bout.event ? "k_VS_STAT_MULTIPLIER" : "k_VS_STAT_WINSTREAK", "k_VS_RECORD"};
    auto stats = StatsOf(bout.before.record);
    for (std::size_t i = 0; i < stats.size(); ++i) statObjects[i]->EnableStat(Localize(titles[i]), stats[i]);
    objEvent->EnableSeason(bout.event);
    ShowSeason();
    if (bout.event) objEvent->ShowScore(bout.before.eventScore);
    if (objSeason->Object().IsActive()) objSeason->ShowScore(bout.before.seasonScore);
    objButtons->Object().SetActive(false);
    buttonRevenge->SetActive(!bout.isWon && bout.mode != eVersusMode::RIVALS && PvPRivalProgressionData::IsOpen());
    objButtons->Reposition();
    RestartRoutine("DelayedUpdateRest", DelayedUpdateRest());
}

// After a defeat there are no pauses, so that the player can go on quickly.
Routine PanelMenuVersusProgress::TallyProgress() {
    const VersusBout& bout = VersusBout::Current();
    VersusProgressDisplay now = VersusProgressDisplay::Now(bout.mode, bout.event.Get());
    const Ptr<EventData> season = PvPSeasons::Active();
    const float pace = bout.isWon ? 1 : 0;
    co_await Seconds(0.5f * pace);
    if (bout.isWon) {
        SetActive(labelPoints, bout.points > 0);
        std::string boosted = " [63E070]" + Localize("k_VS_POINTS_BOOSTED", bout.boosted) + "[-]";
        labelPoints->SetText(Localize("k_VS_POINTS_WON", bout.points - bout.boosted) +
                             (bout.boosted > 0 ? boosted : ""));
        labelPoints->transform().SetLocalScale({2, 2, 1});
        TweenScale::Begin(&labelPoints->Object(), 0.3f, 1);
        (bout.mode == eVersusMode::RIVALS ? vfxComplete : vfxSuccess)->PlayParticle(labelVictory->transform.Position());
        UISounds::Play("Fireworks");
        co_await Seconds(0.6f);
    }
    auto stats = StatsOf(now.record);
    for (std::size_t i = 0; i < stats.size(); ++i) {
        statObjects[i]->ToggleStat(stats[i]);
        co_await Seconds(0.2f * pace);
    }
    if (season == PvPSeasons::Active())  // the points may have arrived from the service meanwhile
        now = VersusProgressDisplay::Now(bout.mode, bout.event.Get());
    // Counts to the expected score, because the leaderboard's answer may still be missing.
    if (bout.event && bout.isWon) co_await objEvent->DelayedTally(bout.before.eventScore, now.eventScore);
    if (objSeason->Object().IsActive() && bout.isWon)
        co_await objSeason->DelayedTally(bout.before.seasonScore, now.seasonScore);
    objButtons->Object().SetActive(true);
}

// Seconds until there are enough rested robots of one gender for a team. 0 if there are enough now, and the largest
// number if there are too few robots.
static std::int64_t UntilOthersAreFree(std::size_t places) {
    std::vector<std::int64_t> waits[2];
    for (const auto& robot : VersusBout::Current().Able()) {
        auto owned = PlayerData::Instance->GetOwnedCharacter(robot->m_eNames, robot->m_characterRarity);
        waits[robot->m_IsMale].push_back(owned->OnCoolDown() ? owned->m_PVPCoolDownTimer.UpdateTime() : 0);
    }
    std::int64_t first = std::numeric_limits<std::int64_t>::max();
    for (auto& ofOneGender : waits) {
        std::ranges::sort(ofOneGender);
        if (ofOneGender.size() >= places) first = std::min(first, ofOneGender[places - 1]);
    }
    return first;
}

static std::string RestText(std::int64_t seconds) {
    const auto& fighters = VersusBout::Current().fighters;
    std::string time = QVAsyncTimer::FormattedTime(seconds);
    if (fighters.size() != 1) return Localize("k_VS_REST", time);
    return Localize(
        "k_VS_REST_ONE",
        CharMasterCollection::Instance().GetCharacter(fighters.front().ID, fighters.front().Rarity)->GetNameDisplay(),
        time);
}

Routine PanelMenuVersusProgress::DelayedUpdateRest() {
    const Ptr<EventData>& event = VersusBout::Current().event;
    for (;; co_await Seconds(0.5f)) {
        buttonNext->SetActive(!event || event->Status() == QV_LeagueStatus::Started);
        objButtons->Reposition();
        std::int64_t longest = 0;
        for (const auto& robot : VersusBout::Current().fighters)
            if (auto owned = PlayerData::Instance->GetOwnedCharacter(robot.ID, robot.Rarity))
                longest = std::max<std::int64_t>(longest, std::int64_t(owned->m_PVPCoolDownTimer.UpdateTime()));
        const VersusBout& bout = VersusBout::Current();
        const std::size_t places =
            bout.mode == eVersusMode::RIVALS ? 1 : std::max<std::size_t>(bout.fighters.size(), 1);
        const std::int64_t wait = UntilOthersAreFree(places);
        // The buttons stay active: on a later page, the player can pay for the end of a robot's resting time.
        buttonNext->Get<UIWidget>()->SetAlpha(wait > 0 ? 0.5f : 1);
        buttonRevenge->Get<UIWidget>()->SetAlpha(UntilOthersAreFree(1) > 0 ? 0.5f : 1);
        labelRest->SetText(
            longest <= 0 ? ""
            : wait > 0   ? Localize(places > 1 ? "k_VS_TEAM_RESTS" : "k_VS_ALL_REST", QVAsyncTimer::FormattedTime(wait))
                         : RestText(longest));
    }
}
