#include "screens/social/PanelMenuSocialFriends.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "alliance/economy/AllianceGifts.h"
#include "alliance/economy/DonationRequestData.h"
#include "config/Localization.h"
#include "core/GameClock.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UISteady.h"
#include "fight/menu/MenuManager.h"
#include "fight/menu/MenuManagerEvents.h"
#include "hub/AsyncFriendNotices.h"
#include "hub/AsyncGameManager.h"
#include "hub/AsyncLoginHandler.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/ChallengeCalls.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/QV_Player.h"
#include "online/service/QV_AsyncChat.h"
#include "online/service/QV_AsyncNotices.h"
#include "platform/internet/QVAsyncTimer.h"
#include "player/PlayerData.h"
#include "progression/PlayerProfileData.h"
#include "screens/alliance/chat/PanelPopupAlliancePrivateChat.h"
#include "screens/alliance/chat/PanelPopupAllianceUserSearch.h"
#include "screens/alliance/treasury/PanelPopupAllianceDonateSelect.h"
#include "screens/home/PanelPopupPlayerProfile.h"
#include "screens/items/ItemLook.h"
#include "screens/social/FriendActions.h"
#include "screens/social/PanelPopupChallenge.h"
#include "screens/squad/SquadLook.h"
#include "ui/TileList.h"

LAYOUT_CLASS(PanelMenuSocialFriendObject);
LAYOUT_CLASS(PanelMenuSocialFriends);

namespace {

const char* SignOf(eFriendDue due) {
    return due == eFriendDue::REQUEST ? "IconFriendAdd" : due == eFriendDue::WISH ? "IconGift" : "IconFist";
}
const char* TaskKey(const FriendCard& card) {
    return card.due == eFriendDue::REQUEST ? "k_FRIENDS_ACCEPT"
           : card.due == eFriendDue::WISH  ? "k_FRIENDS_GIVE"
                                           : card.DuelKey();
}
std::string MoreText(const FriendCard& card) { return fmt::format("+{}", card.more.size()); }

}  // namespace

void PanelMenuSocialFriendObject::EnableFriend(const FriendCard& card, Callback<> select) {
    _select = std::move(select);
    spriteFrame->SetSprite(SquadLook::GetCharacterFrame(card.robot.Rarity, false));
    textureRobot->SetPicture(FriendCard::Face(card.robot));
    SetActive(spriteOnline, card.isOnline);
    labelName->SetText(card.ShownName());
    ShowState(card);
    labelState->SetColor(Theme::GetColor(card.due == eFriendDue::NONE ? "dim" : "cyan"));
    SetActive(spriteDue, card.due != eFriendDue::NONE);
    if (card.due != eFriendDue::NONE) spriteDue->SetSprite(SignOf(card.due));
    objMore->SetActive(!card.more.empty());
    labelMore->SetText(MoreText(card));
}

void PanelMenuSocialFriends::InitializePanel() {
    auto refresh = [this](auto&&...) {
        if (IsShown()) Refresh();
    };
    QV_Friends::OnChangedEvent.Add(this, [this, refresh] {
        auto before = std::ranges::count_if(_friends, &FriendCard::isFriend);
        refresh();
        if (std::ranges::count_if(_friends, &FriendCard::isFriend) > before) FriendCard::SeeWhoIsHere();
    });
    QV_AsyncChat::OnChatChannelsRefreshedEvent.Add(this, refresh);  // somebody has come online or left
}

static std::string challenged;  // user name of the friend whose row is selected again after a duel
static std::string beginsWith;

void PanelMenuSocialFriends::BeginWith(const std::string& userName) { beginsWith = userName, challenged.clear(); }

void PanelMenuSocialFriends::PrepareEnablePanel(bool) {
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::SQUAD);
    if (QV_SignedIn::IsInitialized()) AsyncFriendNotices::AskForAll();
    _friends = FriendCard::All(), _accepted = std::exchange(challenged, {});
    auto first = std::ranges::find(_friends, std::exchange(beginsWith, {}), &FriendCard::userName);
    _chosen = first == _friends.end() ? 0 : std::size_t(first - _friends.begin());
    Refresh();
    scrollFriends->ResetPosition();
    RestartRoutine("DelayedSeeWhoIsHere", DelayedSeeWhoIsHere());
    RestartRoutine("DelayedShowTimes", DelayedShowTimes());
}

Routine PanelMenuSocialFriends::DelayedShowTimes() {
    for (;; co_await RealSeconds(1)) {
        ShowTimes();
        if (!QV_SignedIn::IsInitialized()) continue;
        if (std::ranges::any_of(QV_Friends::Own().challenges, [](auto& one) { return one->IsOver(); }))
            GetChallenges::Refresh();
    }
}

void PanelMenuSocialFriends::ShowTimes() {
    const FriendCard* card = Chosen();
    if (!card) return;
    for (std::size_t i = 0; i < _friends.size(); ++i) _rows[i]->ShowState(_friends[i]);
    if (!card->isMachine) labelMachine->SetText(card->State());
    labelTask->SetText(card->Task());
    const bool isRefused = card->due == eFriendDue::NONE && !PanelPopupChallenge::Refusal(*card).empty();
    buttonDue->Get<UIWidget>()->SetAlpha(isRefused ? 0.5f : 1);
    std::int64_t wait = QV_GiftRequests::Own().mayAskAt - GameClock::Seconds();
    buttonGift->SetActive(AllianceGifts::AreAllowed());
    buttonWish->SetEnabled(wait <= 0 && QV_Friends::Own().IsFriend(card->userName));
    labelWish->SetText(wait > 0 ? Localize("k_FRIENDS_HELP_AGAIN", QVAsyncTimer::FormattedTime(wait))
                                : Localize("k_FRIENDS_HELP"));
}

Routine PanelMenuSocialFriends::DelayedSeeWhoIsHere() {
    for (;; co_await RealSeconds(5)) {
        FriendCard::SeeWhoIsHere();
        if (!QV_SignedIn::IsInitialized()) continue;
        QV_AsyncNotices::Instance->PollNotificationsOnce();
        GetFriendList::RefreshAll();
        GetPendingGiftRequests::RefreshAll();
        GetChallenges::Refresh();
    }
}

void PanelMenuSocialFriends::PrepareDisablePanel(bool) {
    StopRoutine("DelayedSeeWhoIsHere"), StopRoutine("DelayedShowTimes");
    MenuManagerEvents::OnCameraTransitionEvent(eMenuView::DEFAULT);
}

static std::string ThingOf(const FriendCard& card) {
    return card.wish ? card.wish->id : card.challenge ? card.challenge->id : "";
}
// Identifies the friend and the open matter; the account's id stays the same if the user name changes.
static std::string IdOf(const FriendCard& card) {
    return fmt::format("{} {} {}", card.user->ob_id, engine::NameOf(card.due), ThingOf(card));
}

// Finds the chosen friend in a new list. Goes on showing the same open matter, even if its duel has ended meanwhile,
// unless a new matter has come to the first place.
static std::size_t StayWith(const FriendCard& chosen, std::vector<FriendCard>& cards) {
    auto same = std::ranges::find(cards, chosen.user->ob_id, [](auto& card) { return card.user->ob_id; });
    if (same == cards.end()) return 0;
    const std::string first = ThingOf(*same), shown = ThingOf(chosen);
    const bool isNew = first != shown && !std::ranges::count(chosen.more, first, ThingOf);
    for (std::size_t i = 0; !isNew && i <= same->more.size() && ThingOf(*same) != shown; ++i) *same = same->Next();
    return std::size_t(same - cards.begin());
}

void PanelMenuSocialFriends::Refresh() {
    const auto chosen = Chosen() ? std::optional(*Chosen()) : std::nullopt;
    std::size_t before = _friends.size();
    _friends = FriendCard::All();
    const std::size_t place = chosen ? StayWith(*chosen, _friends) : 0;
    ShowTiles(_rows, *gridFriends, _friends.size(), [this](auto& row, std::size_t i) {
        row.EnableFriend(_friends[i], {this, [this, i] { LoadFriend(i); }});
    });
    if (_friends.size() != before) scrollFriends->ResetPosition();
    objEmpty->SetActive(_friends.empty()), objFriend->SetActive(!_friends.empty());
    buttonFind->SetActive(!_friends.empty());
    gridTools->Reposition();
    objPicture->SetActive(!MenuManager::Instance() && !_friends.empty());
    if (_friends.empty()) return LoadNobody();
    auto accepted = std::ranges::find(_friends, _accepted, &FriendCard::userName);
    if (accepted == _friends.end() || accepted->due == eFriendDue::REQUEST) return LoadFriend(place);
    _accepted.clear();
    LoadFriend(std::size_t(accepted - _friends.begin()));
}

void PanelMenuSocialFriends::LoadNobody() {
    MenuManagerEvents::OnUnitPlayerPreviewEvent(PlayerData::Instance->m_bestCharacter, eMenuView::SQUAD, {});
    bool hasAsked = QV_SignedIn::IsInitialized() && !QV_FriendRequests::Own().asked.empty();
    labelEmpty->SetKey(hasAsked                                   ? "k_FRIENDS_NONE_YET"
                       : AsyncLoginHandler::HasFriendsElsewhere() ? "k_FRIENDS_ELSEWHERE"
                                                                  : "k_FRIENDS_NONE");
    objTask->SetActive(false), buttonRefuse->SetActive(false), buttonMore->SetActive(false);
    ShowPrice(nullptr);
    buttonDue->Object().SetActive(true);
    buttonDue->Get<UIWidget>()->SetAlpha(1);
    labelDue->SetText(Localize("k_FRIENDS_FIND"));
}

void PanelMenuSocialFriends::LoadFriend(std::size_t index) {
    _chosen = index;
    const FriendCard& card = _friends[index];
    for (SceneObject* answer : {&buttonDue->Object(), buttonRefuse.Get()}) UISteady::Shows(*answer, IdOf(card));
    for (std::size_t i = 0; i < _rows.size(); ++i) _rows[i]->Highlight(i == index);
    MenuManagerEvents::OnUnitPlayerPreviewEvent(card.robot, eMenuView::SQUAD, {});
    textureRobot->SetPicture(FriendCard::Face(card.robot));

    labelName->SetText(UILabel::Plain(card.name));
    const std::string level = Localize("k_LEVEL_LABEL", card.level) + "  ";
    bool isStranger = !card.isFriend && card.due != eFriendDue::REQUEST;
    bool isAsked = isStranger && QV_FriendRequests::Own().IsAsked(card.userName);
    labelLevel->SetText(level + (isAsked      ? Localize("k_FRIENDS_STRANGER_ASKED")
                                 : isStranger ? Localize("k_FRIENDS_STRANGER")
                                              : UILabel::Plain(card.alliance)));
    if (card.isMachine) labelMachine->SetText(MachineSign::Letter() + " " + Localize("k_MACHINE_TITLE"));
    textureOwn->SetPicture(FriendCard::Face(PlayerProfileData::Face()));
    textureOther->SetPicture(FriendCard::Face(card.robot));
    labelWon->SetNumber(card.won);
    labelLost->SetNumber(card.lost);
    lately->Show(card.userName);
    objTask->SetActive(!card.Task().empty());
    ShowTimes();
    buttonDue->Object().SetActive(card.due != eFriendDue::NONE || card.MayChallenge());
    labelDue->SetText(Localize(TaskKey(card)));
    buttonRefuse->SetActive(card.due != eFriendDue::NONE && card.due != eFriendDue::RESULT);
    const bool isDueElse = card.due == eFriendDue::WISH || card.due == eFriendDue::CHALLENGE;
    const bool mayChallengeToo = isDueElse && !QV_Friends::Own().StandingWith(card.userName);
    objChallenge->SetActive(mayChallengeToo), buttonProfile->SetActive(!mayChallengeToo);
    buttonMore->SetActive(!card.more.empty());
    labelMore->SetText(MoreText(card));
    const ItemRequest* gift = card.due == eFriendDue::WISH ? AllianceGifts::OfferFor(*card.wish) : nullptr;
    ShowPrice(gift);
}

// Shows the price of a gift. If the player owns the item, that one is given, and nothing is paid.
void PanelMenuSocialFriends::ShowPrice(const ItemRequest* gift) {
    const int owned = gift ? AllianceGifts::Owned(*gift) : 0;
    const bool isBought = gift && owned < 1;
    objPrice->SetActive(isBought);
    labelOwn->SetText(owned > 0 ? Localize("k_GIFT_OWN", owned) : "");
    labelDue->SetPlace({isBought ? -70 : 0, owned > 0 ? 14 : 0});
    if (!isBought) return;
    spritePrice->SetSprite(ItemLook::GetCurrencyIcon(gift->Price.Type, true));
    labelPrice->SetNumber(int(gift->Price.Amount));
}

void PanelMenuSocialFriends::OnButton_Due() {
    const FriendCard* card = Chosen();
    if (!card) return OnButton_Find();
    if (card->due == eFriendDue::REQUEST) _accepted = card->userName;
    Answer(*card, true);
}
void PanelMenuSocialFriends::OnButton_Refuse() {
    if (const FriendCard* card = Chosen()) Answer(*card, false);
}
void PanelMenuSocialFriends::OnButton_More() {
    if (Chosen()) _friends[_chosen] = Chosen()->Next(), Refresh();
}
static void Decline(const FriendCard& card) {
    if (card.challenge->IsOver()) return;
    const std::string name = card.ShownName();
    PopupManager::Ask("PanelPopupYesNo", "Decline",
                      {.title = Localize("k_CHALLENGE_DECLINE"),
                       .body = Localize("k_CHALLENGE_DECLINE_INFO", name, card.challenge->theirs),
                       .left = Localize("k_BUTTON_CANCEL"),
                       .right = Localize("k_CHALLENGE_DECLINE_YES"),
                       .isDangerous = true},
                      OnYes([id = card.challenge->id] {
                          AskService(CloseSession{id, QV_SignedIn::Me()});
                      }));
}
void PanelMenuSocialFriends::Answer(const FriendCard& card, bool yes) {
    if (card.due == eFriendDue::REQUEST) FriendActions::Answer(card.userName, yes);
    if (card.due == eFriendDue::WISH) FriendActions::AnswerWish(card.userName, yes);
    const bool isChallenge = card.due == eFriendDue::CHALLENGE;
    if (isChallenge && !yes) return Decline(card);
    if (!isChallenge && card.due != eFriendDue::RESULT && card.due != eFriendDue::NONE) return;
    challenged = card.userName;
    const bool isOver = card.challenge && (!card.challenge->result.empty() || card.challenge->IsOver());
    isOver || card.WaitsForAnswer() ? PanelPopupChallenge::Open(card) : PanelPopupChallenge::Begin(card);
}
void PanelMenuSocialFriends::OnButton_Challenge() {
    if (const FriendCard* card = Chosen()) challenged = card->userName, PanelPopupChallenge::Begin(*card, true);
}
void PanelMenuSocialFriends::OnButton_Gift() {
    if (const FriendCard* card = Chosen()) PanelPopupAllianceDonateSelect::Open(card->user);
}
void PanelMenuSocialFriends::OnButton_Wish() { PanelPopupAllianceDonateSelect::AskFriends(); }
void PanelMenuSocialFriends::OnButton_Message() {
    if (const FriendCard* card = Chosen()) PanelPopupAlliancePrivateChat::Open(card->userName, card->name);
}
void PanelMenuSocialFriends::OnButton_Profile() {
    if (const FriendCard* card = Chosen()) PanelPopupPlayerProfile::Open(card->userName);
    else PanelPopupPlayerProfile::Open();  // no friend is listed, so the robot on the stage is the player's own
}
void PanelMenuSocialFriends::OnButton_Find() {
    if (AsyncGameManager::Instance->IsLoginCreated(&PanelPopupAllianceUserSearch::FindFriends))
        PanelPopupAllianceUserSearch::FindFriends();
}
void PanelMenuSocialFriends::OnButton_Code() { FriendActions::ShowCode(); }
void PanelMenuSocialFriends::OnButton_Machine() {
    if (const FriendCard* card = Chosen(); card && card->isMachine) MachineSign::Explain(card->name);
}
