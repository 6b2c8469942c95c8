#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/Currency.h"
#include "core/VersusMode.h"
#include "progression/versus/PvPOpponentUserData.h"
#include "progression/versus/VersusOpponents.h"
#include "robots/SquadInfo.h"
#include "ui/events/UIManagerEvents.h"

class COwnedCharacter;
class EntryEligibilty;
class EpisodeData;
class EventData;
class QV_Challenge;

// The player's record and scores before a fight.
struct VersusProgressDisplay {
    VersusRecord record;
    double eventScore = 0, seasonScore = 0;

    static VersusProgressDisplay Now(eVersusMode mode, const EventData* event);
    // Factor on the points of the next win, such as "x1.15".
    static std::string Factor(int winStreak, const EventData& event);
};

// How much the player's squad weighs in versus events, and how much it should weigh at its winning streak.
struct SquadWeight {
    float own = 0, expected = 0;
    bool IsTooLight() const { return own < expected; }
};

// The current versus fight, from the choice of the mode to the result. Against a rival, it is each fight of the run in
// turn.
struct VersusBout {
    eVersusMode mode = eVersusMode::NONE;
    Ptr<EventData> event;  // the event of a tag fight; null for other fights
    Ptr<PvPOpponentUserData> opponent;
    Ptr<EpisodeData> ring;  // the map of the fight, with its arena and reward
    VersusProgressDisplay before;
    bool isFought = false, isWon = false;  // `isFought`: the fight has ended, and its result hasn't been shown
    int points = 0;
    int boosted = 0;                  // the part of `points` that a boost has added
    std::vector<SquadInfo> fighters;  // the player's robots in the last fight
    std::string wanted;               // user name of an opponent that the player asks for
    std::string wantedName;           // the name of that opponent as other players see it
    std::string avenges;              // id of the lost defence that the player wants to avenge
    SquadInfo seen;                   // the opponent's robot that the player has seen before the fight
    VersusOpponents::Robots winners;  // the opponent's robots that have beaten the player's in the fight before
    bool isChallenge = false;         // a duel for points with another player
    bool isOwn = false;               // the player starts a new duel, even if the other player waits for an answer
    bool isDue = false;               // the player hasn't been asked to choose a robot yet
    // The robot of the challenged player; null if it isn't known before the search.
    Ptr<CharacterDetails> awaited;
    // Where in the menu the player chose whom to challenge. None: on the versus page.
    std::optional<UIManagerEvents::MenuPlace> metAt;
    std::string session;        // id of the duel for which the player's points count, once it is known
    std::optional<int> toBeat;  // the other player's points; none: the player fights first
    int reached = 0;            // the player's own points
    int node = -1;              // the node on the rival's map where the fight was entered

    static VersusBout& Current();

    void Choose(eVersusMode newMode, Ptr<EventData> newEvent);
    void Challenge(const QV_User& user, const std::string& shownName, bool asOwn = false);
    Ptr<QV_Challenge> Answered() const;  // the other player's open duel, which the player answers
    bool IsOver() const;                 // the event is over, or the time for an answer to the duel
    // Whether the duel is over, or the other player has opened a new one since this opponent was found.
    bool IsOutdated() const;
    // Points of the other player in this duel; none until that player has fought.
    std::optional<int> PointsOfOther() const;
    // The robots that have fought or would fight for this duel, the player's first.
    static std::pair<SquadInfo, SquadInfo> Challengers(const QV_User& other, const QV_Challenge* fought);
    // The other player's robot that would fight. Null if that player's profile doesn't show it.
    static Ptr<CharacterDetails> Awaited(const QV_User& other, const QV_Challenge* open);
    static bool IsFarStronger(const CharacterDetails& other, const CharacterDetails& own);
    static bool IsByPoints();
    // Text about the result of a duel. `isKnockedOut`: the player's robot was knocked out.
    std::string Outcome(bool isKnockedOut = false) const;
    bool HasPrize() const;          // a win gives a reward besides the points
    std::string PrizeRule() const;  // text about the reward of a duel
    bool IsMissed() const;          // the other player has more points
    void GoOn();                    // continues the run against a rival
    void Resume() const;            // restores the mode and the event, which the player may have left meanwhile
    // The fight is part of a sponsored event, which gives points and milestones, but no other reward.
    bool IsSponsored() const;
    bool IsCounted() const;  // false: the service keeps no list of the event's fights, and a win gives nothing
    // Whether robots may fight that rest, defend, or are on a run against a rival.
    bool TakesBusy() const;
    // A duel with a robot that rests gives no reward, as players could repeat it without end.
    bool IsForPointsAlone() const;
    bool TiresNobody() const { return IsSponsored() || IsForPointsAlone(); }
    int Places() const;                       // robots on each side
    Ptr<EntryEligibilty> EntryRules() const;  // null: all robots may fight
    eGameMode GameMode() const;
    VersusOpponents::Robots Squad() const;
    // The squad whose robots strengthen each other, on the player's side or on the opponent's. Empty for an opponent
    // who isn't a rival. The player's squad has null for empty slots.
    VersusOpponents::Robots Mates(bool own) const;
    // The proposed team: first robots that the player has chosen, then the strongest ones. Damaged robots join only if
    // there are too few others.
    VersusOpponents::Robots Proposal() const;
    void FillTeam();
    static bool IsBadlyHurt(const CharacterDetails& robot);
    // A badly damaged robot that is stronger than one of the proposed team; null if there is none.
    Ptr<CharacterDetails> WhoIsMissing() const;
    // The player's strongest robot if it rests, and so can't fight or gets no reward for a duel; otherwise null.
    Ptr<COwnedCharacter> WhoRests() const;
    Currency SearchCost(bool again) const;

    OpponentRules Rules() const;
    bool HasTeam(const std::string& summary) const;  // whether a player with these robots has a team for the event
    OpponentRules EventRules() const;
    OpponentRules RulesForPeople() const;
    static OpponentRules SingleRules(const PvPStatsData& stats);
    // `form` grows with wins and falls with defeats. The better it is, the better the opponents.
    static OpponentRules RulesFor(int form, float spread);
    SquadWeight Weight() const;
    bool DecideDeathSquad();
    Ptr<QV_Challenge> Accept();  // takes up the open duel between the two players, if the player is to answer it
    // Like Accept(), but returns the other player's robot for the duel.
    VersusOpponents::Team TakeUp(const QV_User& user, const std::vector<CharacterDataSummary>& all);
    VersusOpponents::Team KnownOf(const QV_User& user, std::vector<CharacterDataSummary> robots,
                                  std::size_t most) const;
    VersusOpponents::Team LineOf(const QV_User& user, const PvPOpponentUserData& saved) const;
    void Meet(const QV_User& user, std::string_view summary);
    VersusOpponents::Robots AbsentWinners() const;

    VersusOpponents::Robots Able() const;  // robots that may fight, without busy ones unless TakesBusy()
    // Like Able(), but without robots that rest, unless TakesBusy(); the strongest first.
    VersusOpponents::Robots Free() const;

    static std::int64_t SeasonRespect(const EventSpecificDataHandler& events);  // 0 between two seasons

    Ptr<EpisodeData> MakeRing() const;
    void EnterRing();
};
