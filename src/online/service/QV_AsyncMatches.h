#pragma once
#include "online/service/QV_AsyncTopic.h"

class QV_League;
class QV_Session;
class QV_Sessions;
class QV_User;
struct OBSession;

// Fights against other players' teams: choose an opponent, fight, write the result into the session, send it.
class QV_AsyncMatches : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncMatches> Instance;

    void GetUsers(int limit, const TextMap& query, Tag tag);  // opponents, at random
    void SelectOpponent(Text userName, Ptr<QV_League> league, Tag tag);
    void SelectOpponent(Ptr<QV_User> opponent, Ptr<QV_Session> revenge, Ptr<QV_League> league, Tag tag);
    void TakeRevenge(Ptr<QV_Session> lost, bool looping, Tag tag);  // selects the one who won it
    Ptr<QV_Session> CreateSession(Ptr<QV_User> opponent, Ptr<QV_Session> revenge, Ptr<QV_League> league);
    void SendSession(Ptr<QV_Session> session, Tag tag);  // none: the current one
    void GetSessions(int limit, Tag tag);                // the player's history
    Ptr<QV_User> opponent;
    Ptr<QV_Session> currentSession;

    static inline SuccessEvent<const List<QV_User>&> OnGetUsersSuccessEvent;
    static inline SuccessEvent<Ptr<QV_Session>, int /*index*/> OnSendSessionSuccessEvent;
    static inline SuccessEvent<Ptr<QV_Sessions>, const List<QV_Session>&> OnGetSessionsSuccessEvent;
    static inline SuccessEvent<Ptr<QV_Session>, Ptr<QV_User>> OnOpponentSelectedSuccessEvent;
    static inline FailureEvent OnGetUsersFailureEvent, OnSendSessionFailureEvent, OnGetSessionsFailureEvent,
        OnOpponentSelectedFailureEvent;

    void Created() override;

private:
    void SignedOut() override;
    void OnSessionSent(const OBSession& session, Tag tag);

    List<QV_User> matchMakingUsers_;
    Ptr<QV_Session> revengeSession_;
    std::string revengeTag_;  // of the profile that was asked for to take revenge; empty: of none
};
