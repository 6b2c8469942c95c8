#pragma once

struct CommentaryMemory {
    float m_fidelTime = 0;  // seconds without a hit; starts again after the second comment on the lack of action
    bool isShortTimeIdelVoTrigger = false;
    int TagInAttemptCount = 0;
    bool isUserTagInOut = false, isNoTagVOPlayed = false;
    bool isOpponentTagInOut = false, isNoTagVOPlayedForOpponent = false;
    bool T2T_OutOfNowhereIsPlaying = false, T2T_More_InterestingVOPlayed = false;
    bool T2T_RoundLossCatastrophicVOPlayed = false;
    bool TriggerPerfectKoVO = false, TriggerFlowLessVictoryVO = false;
    int DashMoveCounter = 4, SucessfullCounterHitCount = 3;

    void ResetIdelVoTriggerData() { m_fidelTime = 0, isShortTimeIdelVoTrigger = false; }
    void BeginRound() {
        *this = {
            .m_fidelTime = m_fidelTime, .isShortTimeIdelVoTrigger = isShortTimeIdelVoTrigger, .DashMoveCounter = 3};
    }
};
