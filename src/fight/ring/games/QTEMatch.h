#pragma once
#include <vector>

#include "fight/ring/games/QTEGame.h"

// A row of arrows that the player swipes one after another while a clock runs. In a hold, each finished row makes the
// hold longer, or shorter if the player is held.
class QTEMatch : public QTEGame {
public:
    static QTEMatch OfSubmission(bool isPlayerHeld);
    static QTEMatch OfLadder();  // the player pulls at the climbing opponent

    void Step(float seconds) override;
    void Swipe(ANALOG_STATE direction) override;
    void End() { isOver_ = true, row_.clear(); }

    const std::vector<ANALOG_STATE>& Row() const { return row_; }  // empty when no further row comes
    std::size_t Next() const { return next_; }
    ANALOG_STATE Wanted() const;                         // none when the row is done
    bool IsBlocked() const { return blockedFor_ > 0; }   // after a wrong swipe
    float TimeLeft() const { return time_ / longest_; }  // from 0 to 1
    int Rows() const { return rows_; }
    int MissedTurns() const { return missed_; }  // each failed row lets the climber kick once
    int Gone() const { return gone_; }           // arrows that the player has swiped, plus one for each failed row

private:
    using QTEGame::QTEGame;
    void LoadRow();
    void EndTurn(bool isDone);

    std::vector<ANALOG_STATE> row_;
    // Swipes that came during the pause after a mistake. They count afterwards if they fit.
    std::vector<ANALOG_STATE> kept_;
    std::size_t next_ = 0;
    float time_ = 0, longest_ = 1, blockedFor_ = 0, shownFor_ = 0, look_ = 0;
    int rows_ = 0, turn_ = 0, missed_ = 0, gone_ = 0;
};
