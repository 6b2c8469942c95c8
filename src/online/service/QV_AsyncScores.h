#pragma once
#include "online/service/QV_AsyncTopic.h"

class QV_ProfileScores;

// The numbers that players show: level, strength, points in leagues.
class QV_AsyncScores : public QV_AsyncTopic {
public:
    static inline Ref<QV_AsyncScores> Instance;

    void UpdateProfileScores(Text userName, TextMap scores, Text leagueId, Tag tag);  // "+5" adds
    void GetProfileScores(Text userName, Tag tag);

    static inline SuccessEvent<Ptr<QV_ProfileScores>> OnUpdateProfileScoresSuccessEvent, OnGetProfileScoresSuccessEvent;
    static inline FailureEvent OnUpdateProfileScoresFailureEvent, OnGetProfileScoresFailureEvent;

    void Created() override;
};
