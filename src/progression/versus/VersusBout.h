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

// How the player stood before a fight, to show afterwards what it has changed.
struct VersusProgressDisplay {
    VersusRecord record;
    double eventScore = 0, seasonScore = 0;

    static VersusProgressDisplay Now(eVersusMode mode, const EventData* event);
    static std::string Factor(int winStreak, const EventData& event);  // on the points of its next win: "x1.15"
};

// How heavy a squad is, and how heavy its winning streak asks it to be. One that is too light meets robots that are far
// too strong.
struct SquadWeight {
    float own = 0, expected = 0;
    bool IsTooLight() const { return own < expected; }
};

// The versus fight that the player goes towards, fights and comes back from; against a rival it is one after the other.
// The screens of the menu end with the way into the ring; this stays.
struct VersusBout {
    eVersusMode mode = eVersusMode::NONE;
    Ptr<EventData> event;  // of a tag fight
    Ptr<PvPOpponentUserData> opponent;
    Ptr<EpisodeData> ring;  // where he waits, and for what prize: the same each time the player looks in
    VersusProgressDisplay before;
    bool isFought = false, isWon = false;  // and not told yet
    int points = 0;                        // that the win has brought
    int boosted = 0;                       // of them, by a boost
    std::vector<SquadInfo> fighters;       // who rest now
    std::string wanted;                    // the rival whom the player asks for by name
    std::string wantedName;                // the same as others read it
    std::string avenges;                   // the lost fight for which he looks for him
    SquadInfo seen;                        // the opponent's robot that the player was shown before: it comes
    VersusOpponents::Robots winners;       // of the opponent's, who have beaten the player's in the fight before
    bool isChallenge = false;              // for points, which the other one tries to beat at his own hour
    bool isOwn = false;                    // the player sets points, though the other one waits for an answer, too
    bool isDue = false;                    // the player has not yet been asked for his robot
    // The robot of whom the player challenges, as far as it is known before the search.
    Ptr<CharacterDetails> awaited;
    // Where the player chose whom he challenges; none: in versus.
    std::optional<UIManagerEvents::MenuPlace> metAt;
    std::string session;        // the challenge for which the player's points count, once it is known
    std::optional<int> toBeat;  // what the other one has set there; none: the player sets points for him
    int reached = 0;            // the player's own
    int node = -1;              // of the rival's line, whose fight was entered

    static VersusBout& Current();

    void Choose(eVersusMode newMode, Ptr<EventData> newEvent);
    void Challenge(const QV_User& user, const std::string& shownName, bool asOwn = false);
    Ptr<QV_Challenge> Answered() const;  // that the other one has begun: the player answers it
    bool IsOver() const;                 // its event has ended, or the time for the player's answer
    bool IsOutdated() const;  // that is over, or another one waits now than the player was told before the fight
    std::optional<int> PointsOfOther() const;  // of a challenge; none: he has yet to fight
    // Who has fought for that challenge, each in his own ring. While only the player has, or nobody: his robot, and
    // whom it met, or would meet, of the other one's.
    static std::pair<SquadInfo, SquadInfo> Challengers(const QV_User& other, const QV_Challenge* fought);
    // Whom the player would meet of his, as strong as his page tells; none: it doesn't show that robot.
    static Ptr<CharacterDetails> Awaited(const QV_User& other, const QV_Challenge* open);
    static bool IsFarStronger(const CharacterDetails& other, const CharacterDetails& own);
    static bool IsByPoints();  // the fight that runs or has just ended is one, whoever stands at its end
    std::string Outcome(bool isKnockedOut = false) const;  // of a challenge, in words
    bool HasPrize() const;                                 // for a win in the ring that waits, beside the points
    std::string PrizeRule() const;                         // what a challenge asks for it, or why there is none
    bool IsMissed() const;                                 // the other one has more points
    void GoOn();                                           // with the run against a rival
    void Resume() const;                                   // the player may have been in another event meanwhile
    bool IsSponsored() const;  // it counts points, and gives nothing else but its milestones
    bool IsCounted() const;    // else its event has no list of fights, and a win brings nothing
    // Also who rests, stands on guard or fights for the rivals' team: a sponsor's tag event, and friends.
    bool TakesBusy() const;
    bool IsForPointsAlone() const;  // a challenge with a robot that rests: it brings nothing else, or it had no end
    bool TiresNobody() const { return IsSponsored() || IsForPointsAlone(); }
    int Places() const;                       // robots a side
    Ptr<EntryEligibilty> EntryRules() const;  // none: everybody may come
    eGameMode GameMode() const;
    VersusOpponents::Robots Squad() const;
    VersusOpponents::Robots Mates(bool own) const;  // who help that side's: only a rival's robots know each other
    // Those whom the player has chosen, then the best who may come and don't rest. Who is badly hurt makes room.
    VersusOpponents::Robots Proposal() const;
    void FillTeam();  // with them
    static bool IsBadlyHurt(const CharacterDetails& robot);
    Ptr<CharacterDetails> WhoIsMissing() const;  // because of its wounds, though it is stronger than one of the team
    Ptr<COwnedCharacter> WhoRests() const;       // from its last fight, though it is the strongest of all
    Currency SearchCost(bool again) const;

    // --- the opponent
    OpponentRules Rules() const;
    bool HasTeam(const std::string& summary) const;  // a player with these robots, for this event
    OpponentRules EventRules() const;
    OpponentRules RulesForPeople() const;
    static OpponentRules SingleRules(const PvPStatsData& stats);
    static OpponentRules RulesFor(int form, float spread);  // the better the player, the better his opponents
    SquadWeight Weight() const;
    bool DecideDeathSquad();
    Ptr<QV_Challenge> Accept();  // what waits between the two; an answer never turns into a challenge of his own
    // The same, and his robot for it.
    VersusOpponents::Team TakeUp(const QV_User& user, const std::vector<CharacterDataSummary>& all);
    VersusOpponents::Team KnownOf(const QV_User& user, std::vector<CharacterDataSummary> robots,
                                  std::size_t most) const;
    VersusOpponents::Team LineOf(const QV_User& user, const PvPOpponentUserData& saved) const;  // on his guard
    void Meet(const QV_User& user, std::string_view summary);  // none: his team is made up
    VersusOpponents::Robots AbsentWinners() const;

    VersusOpponents::Robots Able() const;  // who may come, and neither stand on guard nor are on their way to a rival
    VersusOpponents::Robots Free() const;  // of them those who don't rest, the strongest first

    static std::int64_t SeasonRespect(const EventSpecificDataHandler& events);  // 0 between two seasons

    Ptr<EpisodeData> MakeRing() const;
    void EnterRing();  // both teams, the place and the prize: what remains is the player's order
};
