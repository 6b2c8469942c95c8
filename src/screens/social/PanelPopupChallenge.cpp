#include "screens/social/PanelPopupChallenge.h"

#include "config/Localization.h"
#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UISteady.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/QV_Friends.h"
#include "online/records/QV_User.h"
#include "platform/internet/Online.h"
#include "player/PlayerData.h"
#include "player/items/EconomyEvents.h"
#include "player/items/XpLevels.h"
#include "progression/NightlyRepair.h"
#include "progression/versus/VersusBout.h"
#include "robots/CharacterDetails.h"
#include "screens/frame/UIManager.h"
#include "screens/squad/SquadLook.h"
#include "ui/events/PanelMenuVersusEvents.h"
#include "ui/events/PanelNotificationEvents.h"
#include "ui/events/UIManagerEvents.h"

LAYOUT_CLASS(PanelPopupChallenge);

std::string PanelPopupChallenge::Refusal(const FriendCard& card) {
    // A decided duel can be shown without the service.
    const bool isDecided = card.challenge && !card.challenge->result.empty();
    if (!isDecided && IsSharedServiceGone()) return Localize("k_SERVICE_GONE");
    int level = XpLevels::UnlockLevel(eGameMode::PVP_EVENT);
    if (!XpLevels::IsModeOpen(eGameMode::PVP_EVENT)) return Localize("k_CHALLENGE_LEVEL", level);
    return card.challenge || card.MayFight() ? "" : Localize("k_CHALLENGE_TOO_EARLY", card.ShownName(), level);
}

void PanelPopupChallenge::Open(const FriendCard& card) {
    if (std::string refusal = Refusal(card); !refusal.empty())
        return PanelNotificationTextEvents::AttemptShowText(refusal, 4);
    auto& popup = PopupManager::Open<PanelPopupChallenge>();
    popup._card = card;
    popup.ShowPopup();
    QV_Friends::OnChangedEvent.Add(&popup, &PanelPopupChallenge::Follow);
    EconomyEvents::OnRested.Add(&popup, &PanelPopupChallenge::ShowRobots);
    NightlyRepair::OnRepaired.Add(&popup, &PanelPopupChallenge::ShowRobots);
    popup.Filled();
}

void PanelPopupChallenge::Begin(const FriendCard& card, bool asOwn) {
    if (std::string refusal = Refusal(card); !refusal.empty())
        return PanelNotificationTextEvents::AttemptShowText(refusal, 4);
    VersusBout::Current().Challenge(*card.user, card.ShownName(), asOwn);
    if (UIManager::StateMenu() != UIManager::MenuState::VERSUS)
        VersusBout::Current().metAt = UIManager::Instance->Here();
    PopupManager::Instance->CloseSeen();
    UIManager::Instance->LeaveSquads(UIManager::MenuState::VERSUS);
    if (UIManager::StateMenu() != UIManager::MenuState::VERSUS)
        UIManagerEvents::OnMenuUITransitionEvent(UIManagerEvents::MenuState::VERSUS);
    PanelMenuVersusEvents::OnChallengeEvent();  // begins the duel even if the player was already on the versus page
}

void PanelPopupChallenge::Appear() { RestartRoutine("DelayedShowTime", DelayedShowTime()); }

// When the time for an answer is over, asks the service for the result.
Routine PanelPopupChallenge::DelayedShowTime() {
    for (;; co_await RealSeconds(1)) {
        Ptr<QV_Challenge> shown = _card.challenge;
        if (!shown) continue;
        if (!shown->result.empty()) ShowNext();
        else if (shown->IsOver()) GetChallenges::Refresh();
        else ShowOpen(*shown);
    }
}

void PanelPopupChallenge::Follow() {
    const QV_Friends& friends = QV_Friends::Own();
    Ptr<QV_Challenge> shown = _card.challenge;
    if (shown && !shown->result.empty()) return ShowNext();
    Ptr<QV_Challenge> now = shown ? friends.FindChallenge(shown->id) : friends.OpenWith(_card.userName);
    if (now && (!shown || !now->result.empty())) _card = FriendCard::Of(now), ShowPopup();
    else if (now) _card.challenge = now;
    // Shows the poster anew, because the time for an answer is over, or the other player shows another robot now.
    if (!now && (!shown || shown->IsOver())) _card = FriendCard::Of(_card.user), ShowPopup();
}

void PanelPopupChallenge::ShowRobots() {
    auto [own, other] = VersusBout::Challengers(*_card.user, _card.challenge.Get());
    if (other.Valid()) _card.robot = other;
    textureOwn->SetPicture(FriendCard::Face(own));
    textureOther->SetPicture(FriendCard::Face(_card.robot));
    ShowRatings(own);
}

void PanelPopupChallenge::ShowRatings(const SquadInfo& own) {
    const QV_Challenge* open = _card.challenge.Get();
    const bool isAhead = !open || (!open->isMine && open->result.empty());
    objRatings->SetActive(isAhead);
    if (!isAhead) return;
    auto rating = [](auto& robot) {
        return robot ? FormatText("{0:N0}", SquadLook::GetRating(robot->m_CharRating)) : "?";
    };
    auto mine = PlayerData::Instance->GetOwnedCharacterDetails(own.ID, own.Rarity);
    auto theirs = VersusBout::Awaited(*_card.user, open);
    const bool isFarStronger = mine && theirs && VersusBout::IsFarStronger(*theirs, *mine);
    labelOwnRating->SetText(rating(mine));
    labelOtherRating->SetText(rating(theirs));
    labelOtherRating->SetColor(isFarStronger ? Theme::GetColor("red") : Color::White);
    labelStronger->SetText(isFarStronger ? Localize("k_CHALLENGE_STRONGER", theirs->GetNameDisplay()) : "");
}

void PanelPopupChallenge::ShowPopup() {
    const std::string name = _card.ShownName();
    ShowRobots();
    labelOwnName->SetText(UILabel::Plain(AsyncGameManager::GetUserName()));
    labelOtherName->SetText(name);
    buttonLater->SetActive(true);
    labelLater->SetText(Localize("k_BUTTON_MAYBE"));
    labelOwnScore->SetText("");
    labelOtherScore->SetText("");
    labelVersus->SetText("VS");
    labelVersus->SetColor(Theme::GetColor("gold"));
    labelTitle->SetText(Localize("k_CHALLENGE_TO", name));
    labelInfo->SetText(Localize("k_CHALLENGE_RULE", name));
    if (const QV_Challenge* challenge = _card.challenge.Get())
        challenge->result.empty() ? ShowOpen(*challenge) : ShowResult(*challenge);
    ShowGo();
}

// Shows a duel in which only one player has fought.
void PanelPopupChallenge::ShowOpen(const QV_Challenge& open) {
    labelInfo->SetText(_card.State());
    if (!open.isMine) {  // the title says how many points the other player has reached
        labelInfo->SetText(Localize("k_CHALLENGE_FROM", _card.ShownName()) + "\n" + _card.State());
        return labelTitle->SetText(Localize("k_CHALLENGE_TO_BEAT", open.theirs));
    }
    labelOwnScore->SetText(FormatText("{0:N0}", open.own));
    labelOwnScore->SetColor(Theme::GetColor("gold"));
    labelOtherScore->SetText("?");
    labelTitle->SetText(_card.Task());
    buttonLater->SetActive(false);
}

void PanelPopupChallenge::ShowResult(const QV_Challenge& decided) {
    const Color Dark{0.35f, 0.38f, 0.45f, 1};
    AskService(CloseSession{decided.id, QV_SignedIn::Me()});  // tells the service that the player has seen the result
    if (decided.IsUnfought()) {
        const bool isMine = decided.isMine;
        UILabel &fought = isMine ? *labelOwnScore : *labelOtherScore,
                &missed = isMine ? *labelOtherScore : *labelOwnScore;
        fought.SetText(FormatText("{0:N0}", isMine ? decided.own : decided.theirs));
        fought.SetColor(Theme::GetColor("gold"));
        missed.SetText("-");
        labelTitle->SetText(_card.Task());
        labelLater->SetText(Localize("k_BUTTON_CLOSE"));
        return ShowNext();
    }
    bool isWon = decided.result == "win", isLost = decided.result == "loss";
    labelOwnScore->SetText(FormatText("{0:N0}", decided.own));
    labelOtherScore->SetText(FormatText("{0:N0}", decided.theirs));
    labelOwnScore->SetColor(Theme::GetColor(isLost ? "dim" : "gold"));
    labelOtherScore->SetColor(Theme::GetColor(isWon ? "dim" : "gold"));
    if (isLost) textureOwn->SetColor(Dark);
    if (isWon) textureOther->SetColor(Dark);
    labelVersus->SetText(Localize(isWon ? "k_RESULT_VICTORY" : isLost ? "k_RESULT_DEFEAT" : "k_CHALLENGE_TIE"));
    labelVersus->SetColor(Theme::GetColor(isLost ? "red" : "gold"));
    labelTitle->SetText(Localize("k_CHALLENGE_LEAD", decided.won, decided.lost));
    labelLater->SetText(Localize("k_BUTTON_CLOSE"));
    ShowNext();
}

void PanelPopupChallenge::ShowNext() {
    Ptr<QV_Challenge> next = QV_Friends::Own().OpenWith(_card.userName);
    bool isMine = next && next->isMine;
    buttonLater->SetActive(!isMine);
    tableAnswers->Reposition();
    ShowGo();
    // Without a further duel, the text says that these two robots fought, because the other player may show another one
    // now.
    labelInfo->SetText(isMine                          ? Localize("k_CHALLENGE_OTHER", next->own, _card.ShownName())
                       : next && !isMine               ? Localize("k_CHALLENGE_NEXT", next->theirs)
                       : _card.challenge->IsUnfought() ? ""
                                                       : Localize("k_CHALLENGE_MAKERS"));
}

void PanelPopupChallenge::ShowGo() {
    const QV_Challenge* shown = _card.challenge.Get();
    const bool isDecided = shown && !shown->result.empty();
    Ptr<QV_Challenge> next = isDecided ? QV_Friends::Own().OpenWith(_card.userName) : _card.challenge;
    const char* key = next && next->isMine  ? "k_BUTTON_OK"
                      : !isDecided          ? "k_UI_FIGHT"
                      : next                ? "k_FRIENDS_ANSWER"
                      : shown->IsUnfought() ? "k_FRIENDS_CHALLENGE"
                                            : "k_CHALLENGE_AGAIN";
    labelFight->SetText(Localize(key));
    UISteady::Shows(*buttonFight, key + (next ? next->id : ""));
}

void PanelPopupChallenge::OnButton_Go() {
    auto isMine = [](const Ptr<QV_Challenge>& one) { return one && one->isMine && one->result.empty(); };
    if (isMine(_card.challenge) || isMine(QV_Friends::Own().OpenWith(_card.userName))) return ClosePopup(true);
    if (_card.challenge && _card.challenge->IsOver()) return;  // the poster is about to show that the duel is over
    Begin(_card);
}
