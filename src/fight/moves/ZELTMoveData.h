#pragma once
#include <string>
#include <vector>

#include "core/MoveTypes.h"
#include "fight/fighter/AnimationInfo.h"

// Something that happens at a moment of a move's clip: an operation of `AnimationEvents` and its parameter.
struct AnimationEventDetail {
    std::string eventName;
    float eventTime = 0;  // seconds
    std::string param;
    FIELDS(eventName, eventTime, param)

    AnimationEventDetail() = default;
    AnimationEventDetail(std::string name, std::string text, int frame)  // `frame`: 30 per second
        : eventName(std::move(name)), eventTime(float(frame) / 30), param(std::move(text)) {}
};

// The numbers and events of one move. All robots that perform the move share them.
struct ZELTMoveData {
    short m_SPCamCount = 1;  // 0: the normal fight camera films the move instead of the special camera
    eZELTMoveName moveName{};
    std::vector<AnimationEventDetail> m_EventList;
    AnimationInfo m_AnimInfo;
    FIELDS(m_SPCamCount, moveName, m_EventList, m_AnimInfo)

    std::string GetLocalizedMoveName(eZELTMoveNameLocalizationAlt m_eLocalizationAltName) const;
};

class ZELTMoveDataCollection {
public:
    std::vector<ZELTMoveData> m_MoveDataList;
    FIELDS(m_MoveDataList)

    void Load();                                                          // a missing or broken file changes nothing
    const ZELTMoveData* GetMoveDataByName(eZELTMoveName moveName) const;  // null if there is none
};
