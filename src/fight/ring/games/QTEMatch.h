#pragma once
#include <vector>

#include "fight/ring/games/QTEGame.h"

// A row of arrows, to be swiped one after another while a clock runs. In a hold that makes somebody give up each row
// lengthens the hold, or shortens it for who is held, and none comes when no time is left for it; at the ladder a row
// must be done in its turn.
class QTEMatch : public QTEGame {
public:
    static QTEMatch OfSubmission(bool isPlayerHeld);
    static QTEMatch OfLadder();  // the player pulls at the ladder on which the opponent stands

    void Step(float seconds) override;
    void Swipe(ANALOG_STATE direction) override;
    void End() { isOver_ = true, row_.clear(); }  // who was to do it can't any more

    const std::vector<ANALOG_STATE>& Row() const { return row_; }  // none at the end of a hold
    std::size_t Next() const { return next_; }                     // in the row
    ANALOG_STATE Wanted() const;                                   // that one; none when the row is done
    bool IsBlocked() const { return blockedFor_ > 0; }             // after a wrong swipe
    float TimeLeft() const { return time_ / longest_; }            // from 0 to 1
    int Rows() const { return rows_; }                             // done so far
    int MissedTurns() const { return missed_; }                    // each costs a blow of the climber's
    int Gone() const { return gone_; }                             // arrows that were met, or missed with their turn

private:
    using QTEGame::QTEGame;
    void LoadRow();
    void EndTurn(bool isDone);

    std::vector<ANALOG_STATE> row_;
    // Swiped while it is blocked; they count afterwards, if they fit: who is quick isn't punished twice.
    std::vector<ANALOG_STATE> kept_;
    std::size_t next_ = 0;
    float time_ = 0, longest_ = 1, blockedFor_ = 0, shownFor_ = 0, look_ = 0;
    int rows_ = 0, turn_ = 0, missed_ = 0, gone_ = 0;
};
