#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/Saved.h"
#include "engine/base/JsonForward.h"
#include "engine/base/Ptr.h"

class QV_Clan;
class QV_GameScore;
class QV_GameScores;

// A duel with another alliance for points. Each point may count several times for the alliance that is behind.
class AllianceRivalData {
public:
    void Read(const engine::Json& plan);
    void Follow(const QV_GameScores& board, const std::string& clanId);

    void OnFightWon() { ++fight; }
    void BeginAnew();  // forgets the rival, because the player has joined another alliance

    // The alliance's entry on the leaderboard; null before it is known.
    const Ptr<QV_GameScore>& Own() const { return own_; }
    const Ptr<QV_GameScore>& Rival() const { return rival_; }
    const std::string& RivalName() const { return oppnName; }  // known without the leaderboard, too
    Ptr<QV_Clan> RivalClan() const;                            // with the name and icon; null before these are known
    int FightBonus() const { return bonus; }                   // factor on each point
    bool isEndTold = false;                                    // the player has seen the end of the duel

    // "league^paid^fights^rival^rival's id^group^rival's icon^rival's privacy^price of leaving^bonus^"
    std::string Pack(std::string league, bool hasPaid) const;
    void Load(std::string_view saved);
    void Saved(TextRecord::Fields& text, std::string& league, bool& hasPaid);

private:
    std::vector<int> bonusList;  // factors on each point: while the rival is ahead, and while it isn't
    int bonus = 1, fight = -1;
    std::string oppnName, oppnID, oppnIconName;
    std::string groupID, oppnPrivacy;  // part of the saved text, but unused, as is `quitCost`
    int quitCost = 0;
    Ptr<QV_GameScore> own_, rival_;
};
