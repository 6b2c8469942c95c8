#include "screens/alliance/PanelMenuAllianceHome.h"

#include <map>

#include "alliance/AllianceSeason.h"
#include "alliance/AllianceTexts.h"
#include "config/Localization.h"
#include "core/MatchTypes.h"
#include "engine/base/Text.h"
#include "engine/widgets/Theme.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/clan/ClanWalletCalls.h"
#include "online/clan/QV_Clan.h"
#include "online/clan/QV_ClanActivities.h"
#include "online/clan/QV_ClanProfileScores.h"
#include "online/frontend/MachineSign.h"
#include "online/records/QV_GameScore.h"
#include "online/records/QV_GameScores.h"
#include "online/records/QV_League.h"
#include "online/records/QV_Player.h"
#include "online/records/QV_User.h"
#include "online/service/QV_AsyncMultiplayer.h"
#include "player/TutorialProgressionData.h"
#include "progression/PlayerProgressionData.h"
#include "progression/events/EventData.h"
#include "progression/events/EventManager.h"
#include "save/PlayerSaveData.h"
#include "screens/alliance/AllianceActions.h"
#include "screens/alliance/AllianceForm.h"
#include "screens/alliance/PanelPopupAllianceLeaderboard.h"
#include "screens/alliance/chat/UIChatMessage.h"
#include "screens/alliance/events/PanelMenuAllianceSeasonObject.h"
#include "ui/PopUpBase.h"
#include "ui/events/PanelMenuAllianceTabEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/PanelTooltipEvents.h"
#include "ui/events/TutorialEvents.h"

// Lets the owner edit the alliance's description, emblem, country and admission.
class PanelPopupAllianceEdit : public PopUpBase {
public:
    static void Open();
    HANDLER(OnButton_Update);

protected:
    WIDGET(AllianceForm, form);
};

LAYOUT_CLASS(PanelPopupAllianceEdit);

void PanelPopupAllianceEdit::Open() {
    auto& popup = PopupManager::Open<PanelPopupAllianceEdit>();
    popup.form->Load(*QV_SignedIn::Clan());
}

void PanelPopupAllianceEdit::OnButton_Update() {
    if (form->Check()) AllianceActions::Edit(form->Attributes(), {this, [this] { ClosePopup(true); }});
}

LAYOUT_CLASS(PanelMenuAllianceHome);

void PanelMenuAllianceHome::InitializePanel() {
    EventData::OnScoreUpdatedEvent.Add(this, [this](EventData& event, auto&&...) {
        if (event.mode == eGameMode::ALLIANCE_SEASONS && IsShown()) ShowSeason();
    });
}

void PanelMenuAllianceHome::AskForSeason() {
    if (Ptr<EventData> season = AllianceSeason::Shown()) EventManager::Instance->GetLeaderboards(*season);
}

void PanelMenuAllianceHome::PrepareEnablePanel(bool) {
    // Removes the notice about joining, because the player sees the new alliance here.
    PanelNotificationEvents::Forget("Joined");
    AskForSeason();
    AskService(GetClanProfileScores{QV_SignedIn::ClanId(), QV_SignedIn::Me()});
    shardObject->SetShards(eGameMode::ALLIANCE_EVENT, 0);
    beside.reset();
    Refresh();
    RestartRoutine("DelayedShowNews", DelayedShowNews());
    if (!TutorialEvents::Active() && !TutorialProgressionData::HasLearnt(eTutorial::ALLIANCE_2))
        RestartRoutine("DelayedExplain", DelayedExplain());
}

Routine PanelMenuAllianceHome::DelayedExplain() {
    while (PopupManager::Instance->PopupActive()) co_await NextFrame();
    PanelMenuAllianceSeasonObject::Explain(true);
    PlayerProgressionData::Instance->m_tutorial->SetTutorialComplete(eTutorial::ALLIANCE_2);
    PlayerSaveData::Instance->Save();
}

void PanelMenuAllianceHome::Refresh() {
    Ptr<QV_Clan> clan = QV_AsyncMultiplayer::Instance->Clan();
    if (!clan) return;
    sign->Show(*clan);
    labelAllianceName->SetText(UILabel::Plain("[" + clan->tag + "] " + clan->name));
    labelDescription->SetText(UILabel::Plain(clan->description));
    auto leader = std::ranges::find(clan->members, ::ClanRole::owner, [](auto& user) { return user->clanRole; });
    labelLeader->SetText(leader == clan->members.end() ? "" : MachineSign::Name(**leader));
    labelMembers->SetText(AllianceTexts::Members(*clan));
    // The strength of the alliance's robots.
    labelRating->SetText(FormatText("{0:N0}", std::int64_t(clan->profileScores->hp)));
    labelAllianceType->SetText(AllianceTexts::Admission(clan->privacy));
    labelCountry->SetText(AllianceTexts::Country(clan->country));
    ShowSeason();
    labelDateCreated->SetText(clan->creationTime.Text("yyyy/MM/dd"));
    bool isOwner = QV_AsyncMultiplayer::Instance->player->bIsClanOwner;
    buttonEdit->SetActive(isOwner);
    SetActive(buttonDissolve, isOwner);
    buttonDissolve->SetAlpha(clan->CanBeDissolved() ? 1 : 0.5f);
    buttonLeave->SetActive(!isOwner);
    gridButtons->Reposition();
    ShowNews();
    ShowRobots(*clan);
}

// The best robots of other members. Two robots of a kind only stand there if there aren't three kinds.
std::vector<SquadInfo> PanelMenuAllianceHome::RobotsOf(const QV_Clan& clan) {
    std::multimap<std::pair<int, eCharacterNames>, SquadInfo> robots;
    for (auto& member : clan.members)
        if (SquadInfo best = BestRobotOf(member->customData);
            best.Valid() && (clan.members.size() == 1 || !member->IsMatched(QV_SignedIn::userName)))
            robots.emplace(std::pair(-Number(best.Rarity), best.ID), best);
    std::vector<SquadInfo> shown, alike;
    for (auto& [order, robot] : robots)
        (std::ranges::count(shown, robot.ID, &SquadInfo::ID) ? alike : shown).push_back(robot);
    shown.insert(shown.end(), alike.begin(), alike.end());
    if (shown.size() > 3) shown.resize(3);
    return shown;
}

// Can be called again, because the members of a new alliance may arrive a little later than this page opens.
void PanelMenuAllianceHome::ShowRobots(const QV_Clan& clan) {
    std::vector<SquadInfo> shown = RobotsOf(clan);
    if (beside == shown || IsLeaving()) return;
    beside = shown;
    MenuManagerEvents::ShowBesidePage(shown);
}

void PanelMenuAllianceHome::ShowSeason() {
    Ptr<EventData> season = AllianceSeason::Shown();
    auto board = season ? season->GetLeaderboardWith_lb_tag("alliance") : nullptr;
    const Ptr<QV_GameScore> own = board && board->gameScores ? board->gameScores->Own() : nullptr;
    const bool isPlaced = own && own->score > 0;
    labelSeasonLoyalty->SetText(isPlaced ? Localize("k_UI_EVENT_POINTS", FormatText("{0:N0}", std::int64_t(own->score)))
                                         : AllianceTexts::NoSeasonPoints());
    labelSeasonRank->SetText(isPlaced                   ? Localize("k_UI_EVENT_RANK", own->rank)
                             : AllianceSeason::Active() ? Localize("k_ALLIANCE_NO_RANK")
                                                        : "");
    for (auto& label : {labelSeasonLoyalty, labelSeasonRank})
        label->SetColor(Theme::GetColor(isPlaced ? "gold" : "dim"));
}

Routine PanelMenuAllianceHome::DelayedShowNews() {
    for (;; co_await RealSeconds(5)) ShowNews();
}

void PanelMenuAllianceHome::ShowNews() {
    Ptr<QV_Clan> clan = QV_AsyncMultiplayer::Instance->Clan();
    if (!clan) return;
    const List<QV_ClanActivity> news = AllianceTexts::News(clan->activities->Activities());
    std::size_t shown = 0;
    for (auto activity = news.rbegin(); activity != news.rend() && shown < labelsNews.size(); ++activity) {
        (*activity)->isRead = true;
        labelsNews[shown]->SetText(UILabel::Plain(AllianceTexts::Activity(**activity)));
        labelsNews[shown]->SetColor(Theme::GetColor(AllianceTexts::Color(**activity)));
        labelsNewsTime[shown++]->SetText(UIChatMessage::Ago(AllianceTexts::When(**activity)));
    }
    objNoNews->SetActive(shown == 0);
    for (; shown < labelsNews.size(); ++shown) labelsNews[shown]->SetText(""), labelsNewsTime[shown]->SetText("");
}

void PanelMenuAllianceHome::OnButton_Fight() { PanelMenuAllianceTabEvents::OnPageWantedEvent(eAlliancePage::EVENTS); }
void PanelMenuAllianceHome::OnButton_Leaderboard() {
    PanelMenuAllianceTabEvents::OnRankingPressed();
    PanelPopupAllianceLeaderboard::Open();
}
void PanelMenuAllianceHome::OnButton_Edit() { PanelPopupAllianceEdit::Open(); }
void PanelMenuAllianceHome::OnButton_Icon() {
    if (QV_SignedIn::Player()->bIsClanOwner) return OnButton_Edit();
    PanelTooltipEvents::AttemptShowTooltip(&sign->Object(), 0, Localize("k_ALLIANCE_ICON_INFO"), 0, 304, 0, 1.5f);
}
void PanelMenuAllianceHome::OnButton_Leave() { AllianceActions::Leave(); }
void PanelMenuAllianceHome::OnButton_Dissolve() { AllianceActions::Dissolve(); }
