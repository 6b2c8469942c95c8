#include "screens/social/FriendActions.h"

#include <functional>

#include "alliance/economy/AllianceGifts.h"
#include "config/Localization.h"
#include "engine/base/Json.h"
#include "engine/base/Text.h"
#include "engine/render/Window.h"
#include "hub/AsyncGameManager.h"
#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/frontend/MachineSign.h"
#include "online/records/FriendCalls.h"
#include "online/records/GiftCalls.h"
#include "online/records/QV_Player.h"
#include "screens/alliance/treasury/TreasuryNotice.h"
#include "ui/PopUpBase.h"
#include "ui/PopupManager.h"
#include "ui/events/PanelNotificationEvents.h"

namespace {

std::string WhyNot(const OBException& refusal) {
    if (refusal.err_str == "E_FRIENDS_FULL") return Localize("k_FRIENDS_FULL");
    if (refusal.err_str != "E_GIFT_QUOTA_EXCEEDED") return Localize("k_FRIENDS_TOO_LATE");
    const engine::Json details = refusal.extra_data ? *refusal.extra_data : engine::Json();
    return Localize("k_FRIENDS_HELP_AGAIN", QVAsyncTimer::ToldTime(details["remaining_time"].Long()));
}
// Sends a call, and then shows the text that `done` returns, or why the service has refused. A lost connection is
// reported elsewhere.
template <class Call>
void Send(const Call& call, std::function<std::string(const typename Call::Reply&)> done) {
    AskService(call, {&*AsyncGameManager::Instance, [done](auto& answer) {
                          if (answer.IsLost()) return;
                          std::string text = answer ? done(*answer) : WhyNot(answer.Error());
                          if (!text.empty()) PanelNotificationTextEvents::AttemptShowText(text, 3);
                      }});
}
template <class Call>
void Send(const Call& call, const std::string& done) {
    Send(call, [done](auto&) { return done; });
}

}  // namespace

void FriendActions::Ask(const std::string& userName, const std::string& name) {
    auto done = [=](auto& reply) {
        const bool isKnown = reply.found > 0 || QV_FriendRequests::Own().IsAsked(userName);
        if (!isKnown && reply.agreed == 0) return Localize("k_FRIENDS_TOO_LATE");
        return Localize(reply.agreed ? "k_FRIENDS_NOW" : "k_FRIENDS_ASKED_HIM", MachineSign::NameOf(userName, name));
    };
    auto ask = [=] { Send(SendFriendRequests::To(userName), done); };
    if (AsyncGameManager::Instance->IsLoginCreated(ask)) return ask();
    PanelNotificationTextEvents::AttemptShowText(Localize("k_FRIENDS_NEED_NAME"), 4);
}

void FriendActions::Part(const std::string& userName, const std::string& name) {
    auto question = PopupManager::Ask("PanelPopupYesNo", "Friend",
                                      {.title = Localize("k_FRIENDS_PART"),
                                       .body = Localize("k_FRIENDS_PART_ASK", MachineSign::NameOf(userName, name)),
                                       .inFront = true},
                                      OnYes([userName] { Send(Unfriend::From(userName), ""); }));
    if (!question) return;
    QV_Friends::OnChangedEvent.Add(&*question, [question, userName] {
        if (!QV_Friends::Own().IsFriend(userName)) question->ClosePopup(true);
    });
}

void FriendActions::Answer(const std::string& userName, bool accept) {
    Ptr<QV_FriendRequest> request = QV_FriendRequests::Own().Find(userName);
    if (!request) return;
    Send(ReplyFriendRequest::Own(*request, accept),
         accept ? Localize("k_FRIENDS_NOW", MachineSign::Name(*request->user)) : "");
}

void FriendActions::Wish(const ItemRequest& wanted) {
    Send(SendGiftRequests::Own(AllianceGifts::RequestFor(wanted)), Localize("k_FRIENDS_WISH_TOLD"));
}
void FriendActions::AnswerWish(const std::string& userName, bool gives) {
    Ptr<QV_GiftRequest> wish = QV_GiftRequests::Own().GetGiftRequest(userName);
    auto given = [](AllianceParcels::Outcome outcome) {
        TellOfGift(outcome);
        GetPendingGiftRequests::RefreshAll();
    };
    if (!wish || (gives && !MayGive())) return;
    if (gives) AllianceGifts::Answer(*wish, given, 1);  // gives only one item, because other friends can give one, too
    else Send(RefuseGiftRequest::Own(wish->id), "");
}

static void TellCode(const std::string& code) {
    PopupManager::Ask("PanelPopupOk", "",
                      {.title = Localize("k_FRIENDS_CODE_TITLE"),
                       .body = Localize("k_FRIENDS_CODE_INFO", code),
                       .center = Localize("k_FRIENDS_CODE_COPY"),
                       .closeButton = true,
                       .inFront = true},
                      [code](const std::string&, PopupButtonClick button, PopUpBase* popup) {
                          PopupManager::Instance->DeactivatePopup(popup);
                          if (button == PopupButtonClick::CloseButtonClick) return;
                          engine::Window::CopyText(code);
                          PanelNotificationTextEvents::AttemptShowText(Localize("k_COPIED_CLIPBOARD_NOTIFY"), 3);
                      });
}
void FriendActions::ShowCode() {
    if (!AsyncGameManager::Instance->IsLoginCreated(&ShowCode)) return;
    AskService(InviteUsers{QV_SignedIn::Me()}, {&*AsyncGameManager::Instance, [](auto& answer) {
                                                    if (answer && answer->code) TellCode(*answer->code);
                                                    else if (!answer.IsLost())
                                                        PopupManager::Tell(Localize("k_POP_ERROR_HEADER"),
                                                                           Localize("k_POP_ERROR_MISC"));
                                                }});
}

static const char* AnswerTo(const ServiceAnswer<TrackInvite::Reply>& told) {
    if (told) return "k_FRIENDS_BY_CODE";
    const std::string& why = told.Error().err_str;
    return why == "E_OWN_INVITE"        ? "k_FRIENDS_OWN_CODE"
           : why == "E_FRIENDS_ALREADY" ? "k_FRIENDS_ALREADY"
           : why == "E_FRIENDS_FULL"    ? "k_FRIENDS_FULL"
           : told.IsLost()              ? "k_REDEEM_E000"
                                        : "k_REDEEM_E002";
}
bool FriendActions::IsCode(const std::string& typed) { return TrackInvite::IsCode(ToUpper(Trim(typed))); }
void FriendActions::ComeByCode(const std::string& typed, Callback<const std::string&, bool> answer) {
    if (!AsyncGameManager::Instance->IsLoginCreated()) return answer(Localize("k_FRIENDS_NEED_NAME"), false);
    AskService(TrackInvite{ToUpper(Trim(typed)), QV_SignedIn::Me()},
               {&*AsyncGameManager::Instance, [answer](auto& told) { answer(Localize(AnswerTo(told)), bool(told)); }});
}
