#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/Ptr.h"

class QV_Clan;
class QV_GameScore;
class QV_GameScores;
namespace engine {
class Json;
}

// A duel with another alliance: for some days, what members win in the alliance's events counts for it, too. Who is
// behind gets more for it. There are no fights, teams or opponents of its own that a plan could describe, and its price
// is that of its mode, as in all events. All members take part with whatever robots they play: none are set aside for
// it, so none have to be taken back when it ends or when one is upgraded. How it ended stands beside the past wars.
// The alliance's public numbers don't name it: the calendar says which one runs.
class AllianceRivalData {
public:
    void Read(const engine::Json& plan);                                 // the event's "allianceRivalData"
    void Follow(const QV_GameScores& board, const std::string& clanId);  // the two of them have won points

    // Has the player won points for his alliance? Then nobody leaves before the end.
    bool IsParticipated() const { return fight >= 0; }
    void OnFightWon() { ++fight; }
    void BeginAnew();  // for another alliance, which has another rival

    const Ptr<QV_GameScore>& Own() const { return own_; }  // on the board; none before it is known
    const Ptr<QV_GameScore>& Rival() const { return rival_; }
    const std::string& RivalName() const { return oppnName; }  // also while the board isn't there
    Ptr<QV_Clan> RivalClan() const;                            // likewise: his name and sign; none before he is known
    int FightBonus() const { return bonus; }                   // how often each point counts
    bool isEndTold = false;                                    // he was there, and no news tells it again

    // "league^paid^fights^rival^its id^group^its sign^its privacy^price of leaving^bonus^"
    std::string Pack(const std::string& league, bool hasPaid) const;
    void Load(std::string_view saved);

private:
    std::vector<int> bonusList;  // while the rival is ahead, and while he isn't
    int bonus = 1, fight = -1;
    std::string oppnName, oppnID, oppnIconName;
    std::string groupID, oppnPrivacy;  // these three other versions may have saved: they stay as they are
    int quitCost = 0;
    SAVED(fight, oppnName, oppnID, groupID, oppnIconName, oppnPrivacy, quitCost, bonus)
    Ptr<QV_GameScore> own_, rival_;
};
