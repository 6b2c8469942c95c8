#include "screens/versus/PanelMenuVersusMatch.h"

#include "config/Localization.h"
#include "config/QVCountryUtil.h"
#include "engine/base/Text.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/QV_Player.h"
#include "player/AccountLevel.h"
#include "player/PlayerData.h"
#include "player/PlayerInventory.h"
#include "player/items/SeasonPass.h"
#include "player/items/Warehouse.h"
#include "progression/versus/PvPSeasons.h"
#include "progression/versus/VersusBout.h"
#include "progression/versus/VersusResult.h"
#include "robots/CharacterDetails.h"
#include "screens/items/ItemLook.h"
#include "screens/squad/PanelMenuSquadObject.h"
#include "screens/squad/SquadLook.h"
#include "ui/TileList.h"
#include "ui/events/PanelTooltipEvents.h"

LAYOUT_CLASS(PanelMenuVersusSide);
LAYOUT_CLASS(PanelMenuVersusMatch);

void PanelMenuVersusSide::OnButton_SeasonPass() {
    PanelTooltipEvents::AttemptShowTooltip(objSeasonPass.Get(), 1, Localize("k_POP_OBJ_SEASON_TOOLTIP"), 32, 312, 0.15f,
                                           1.5f);
}

void PanelMenuVersusSide::Show(const Person& who, const VersusRecord& record, const Robots& robots,
                               const Robots& mates) {
    const eGameMode mode = VersusBout::Current().GameMode();
    const float width = 610 - 118 * std::min(float(robots.size()), 3.0f);
    labelName->SetWidth(width);
    labelName->SetPlace({310 - width / 2, 64});
    labelName->SetText(who.name);
    // The country is written, because there are no pictures of flags.
    std::string from = who.country.empty() ? "" : "  -  " + ToUpper(who.country);
    labelLevel->SetText(Localize("k_LEVEL_LABEL", who.level) + from);
    ShowSeasonPass(who.hasSeasonPass);
    bool isRival = who.respect >= 0;
    labelWinStreakBestTitle->SetText(Localize(isRival            ? "k_VS_STAT_MILESTONE_CURRENT"
                                              : who.hasOneRecord ? "k_VS_STAT_WINBEST_ALL"
                                                                 : "k_VS_STAT_WINBEST"));
    labelWinStreakBest->SetNumber(isRival ? int(who.respect) : record.best);
    labelWinStreak->SetNumber(record.streak);
    labelWinRateTitle->SetText(Localize(who.isInDuel       ? "k_VS_DUELS"
                                        : who.hasOneRecord ? "k_VS_RECORD_ALL"
                                                           : "k_VS_RECORD"));
    if (who.isInDuel) labelWinRate->SetText("");
    else ShowFights(record.won, record.lost);
    bool isAlone = robots.size() == 1 && robots[0];  // a single robot has the same rating as on its card
    labelRating->SetNumber(isAlone ? SquadLook::GetRating(robots[0]->m_CharRating)
                                   : int(CharacterDetails::GetTeamRating(robots, mates, mode)));
    bool isLine = robots.size() > 3;  // a defence team fills two rows of small cards
    gridSquad->maxPerLine = isLine ? 4 : 0;
    gridSquad->transform().SetLocalScale(glm::vec3(isLine ? 0.55f : 1));
    while (squadObjects.size() < robots.size())
        AddTile(squadObjects, "03_UI_Assets/Prefabs/Menu/PanelMenuVersusRobotObject", *gridSquad);
    ShowTiles(squadObjects, *gridSquad, robots.size(), [&](auto& card, std::size_t i) {
        card.InitSquad(robots[i], false);
        card.EnableSquadInfo(robots[i], StatsOf(*robots[i], mates, mode));
    });
}

void PanelMenuVersusSide::ShowFights(int won, int lost) {
    labelWinRate->SetText(VersusRecord{.won = won, .lost = lost}.Fights());
}

static void ShowOnStage(const std::vector<Ptr<CharacterDetails>>& team, bool player) {
    std::vector<SquadInfo> robots;
    for (auto& robot : team) robots.push_back(robot->Info());
    MenuManagerEvents::ShowTeam(robots, player, eMenuView::FIGHT);
}

void PanelMenuVersusMatch::DisableMatch() {
    Object().SetActive(false);
    ShowOnStage({}, false);
}

void PanelMenuVersusMatch::ShowOpponent(bool shown) {
    SetActive(objOpponent, shown);
    ShowOnStage(shown ? VersusBout::Current().opponent->GetTeamDetails() : std::vector<Ptr<CharacterDetails>>(), false);
    isThere = shown;
}

// In a duel, ignores presses until the opponent has slid in, so that the player can read the points to beat.
void PanelMenuVersusMatch::OnButton_Accept() {
    if (isThere || !VersusBout::Current().isChallenge) OnAccept();
}

static std::string PointsOf(const VersusBout& bout) {
    const std::string sign = bout.opponent->m_bIsBot ? "\n" + Localize("k_VS_MACHINE", MachineSign::Letter()) : "";
    if (!bout.isChallenge) return Localize("k_VS_WIN_POINTS", VersusResult::PointsOfWin(bout)) + sign;
    return bout.toBeat ? Localize("k_CHALLENGE_TO_BEAT", *bout.toBeat) : Localize("k_CHALLENGE_SET_ANY");
}

// The rule of a duel, or the robots that have beaten the player before but aren't in the opponent's defence team now.
static std::string NoteOf(const VersusBout& bout) {
    if (bout.isChallenge) return bout.toBeat ? "" : Localize("k_CHALLENGE_RULE", bout.opponent->ShownName());
    std::vector<std::string> names;
    for (const auto& robot : bout.AbsentWinners())
        names.push_back(FormatText("{0} ({1:n0})", robot->GetNameDisplay(), SquadLook::GetRating(robot->m_CharRating)));
    return names.empty() ? "" : Localize("k_VS_NOT_ON_GUARD", engine::Join(names, ", "));
}

void PanelMenuVersusMatch::Bound() {
    PlayerInventory::OnBoostsChangedEvent.Add(this, [this] {
        if (Object().IsActive()) labelPoints->SetText(PointsOf(VersusBout::Current()));
    });
    PlayerInventory::OnSeasonPassChangedEvent.Add(this, [this](bool isOnOffer, bool isOwned) {
        objPlayer->ShowSeasonPass(isOnOffer && isOwned);
        if (!isOnOffer) objOpponent->ShowSeasonPass(false);
    });
}

void PanelMenuVersusMatch::ShowDuels(const std::string& other) {
    auto show = [this, other](auto& duels) {
        if (!duels || VersusBout::Current().wanted != other) return;
        objPlayer->ShowFights(duels->won, duels->lost);
        objOpponent->ShowFights(duels->lost, duels->won);
    };
    AskService(GetDuels{QV_SignedIn::Me(), {{"username", other}}}, {this, show});
}

static engine::UITween* ComeIn(SceneObject& side, std::optional<glm::vec3>& place, float from) {
    if (!place) place = side.transform.LocalPosition();
    side.transform.SetLocalPosition(*place + glm::vec3(from, 0, 0));
    return engine::TweenPosition::Begin(&side, 0.35f, *place)->With(engine::Ease::Out);
}

static bool IsPassOnOffer() { return Warehouse::Instance().MySeasonPassCollection->GetSeasonPassActive(); }

void PanelMenuVersusMatch::EnableMatch() {
    const VersusBout& bout = VersusBout::Current();
    const bool isNext = !objOpponent->Object().IsActive();  // replaces an opponent that the player has refused
    Object().SetActive(true);
    const PvPOpponentUserData& opponent = *bout.opponent;
    const VersusProgressDisplay own = VersusProgressDisplay::Now(bout.mode, bout.event.Get());
    // Without a season the best winning streak is shown instead of the season's points.
    const bool isScored = bout.mode == eVersusMode::RIVALS && PvPSeasons::Active() &&
                          // The season's points of bots are only on the leaderboard.
                          !opponent.m_bIsBot;
    auto shown = [&](std::int64_t respect) { return isScored ? respect : -1; };
    objPlayer->Show({.name = UILabel::Plain(AsyncGameManager::GetUserName()),
                     .country = QVCountryUtil::GetCountryCode(),
                     .level = AccountLevel::OfPlayer(),
                     .hasSeasonPass = PlayerData::Instance->m_PlayerInventory->GetSeasonPassOwned(),
                     .respect = shown(std::int64_t(own.seasonScore)),
                     .isInDuel = bout.isChallenge},
                    own.record, bout.Squad(), bout.Mates(true));
    objOpponent->Show({.name = opponent.ShownName(),
                       .country = opponent.country,
                       .level = opponent.XpLevel,
                       .hasSeasonPass = opponent.hasSeasonPass && IsPassOnOffer(),
                       .respect = shown(opponent.respect),
                       .isInDuel = bout.isChallenge,
                       .hasOneRecord = opponent.m_bIsBot},
                      opponent.record, opponent.GetTeamDetails(), bout.Mates(false));
    if (bout.isChallenge) ShowDuels(bout.wanted);
    ShowOnStage(bout.Squad(), true);
    ShowOpponent(true);
    MenuManagerEvents::OnStageAnimEvent("Entry");
    buttonFindNew->SetActive(bout.wanted.empty());
    tableMatch->Reposition();
    labelAccept->SetKey(bout.avenges.empty() ? "k_BUTTON_BEGIN" : "k_BUTTON_CONTINUE");
    Currency cost = bout.SearchCost(true);
    objFindCost->SetActive(cost.Valid());
    labelFind->SetPlace({cost.Valid() ? -44 : 0, 2});
    spriteFindCost->SetSprite(ItemLook::GetCurrencyIcon(cost.Type, true));
    labelFindCost->SetNumber(int(cost.Amount));
    labelPoints->SetText(PointsOf(bout));
    labelAbsent->SetText(NoteOf(bout));
    isThere = false;
    if (!isNext) ComeIn(objPlayer->Object(), posPlayerOn, -900);
    ComeIn(objOpponent->Object(), posOpponentOn, 900)->Then(this, [this] { isThere = true; });
}
