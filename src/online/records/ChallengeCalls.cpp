#include "online/records/ChallengeCalls.h"

#include "online/backend/Ask.h"
#include "online/backend/QV_SignedIn.h"
#include "online/records/FriendCalls.h"
#include "online/records/QV_User.h"
#include "online/service/KeptCalls.h"
#include "online/service/QV_AsyncChat.h"

void ChallengeCall::Keep(const Reply&) const {
    GetChallenges::Refresh();
    QV_AsyncChat::Ring(other.id);
}

void GetChallenges::Refresh() { AskService(GetChallenges{QV_SignedIn::Me()}); }
void GetChallenges::Keep(const Reply& now) const {
    if (!SameFields(user, QV_SignedIn::Me())) return;
    QV_Friends::Own().challenges = now.sessions;
    HideAnswered();
}
void GetChallenges::HideAnswered() {
    for (const ReplyChallenge& answer : KeptCalls::Own().Waiting<ReplyChallenge>())
        std::erase_if(QV_Friends::Own().challenges, [&](auto& open) { return open->id == answer.sess_id; });
    QV_Friends::OnChangedEvent();
}

// Fetches the challenges again, because the service may have given the player more time for the answer.
void JoinSession::Keep(const Reply&) const { GetChallenges::Refresh(); }
void CloseSession::Keep(const Reply&) const {
    for (auto& one : QV_Friends::Own().challenges)
        // Tells the other player, who may be waiting for an answer.
        if (one->id == sess_id && one->result.empty()) QV_AsyncChat::Ring(one->userName);
    GetChallenges::Refresh();
    GetFriendList::RefreshAll();
}
