#pragma once
#include <string>
#include <vector>

#include "core/MoveTypes.h"
#include "fight/fighter/AnimationInfo.h"

// What happens at a moment of a move's clip: an operation of the fighter's `AnimationEvents`, and its text.
struct AnimationEventDetail {
    std::string eventName;
    float eventTime = 0;  // seconds
    std::string param;
    FIELDS(eventName, eventTime, param)

    AnimationEventDetail() = default;
    AnimationEventDetail(std::string name, std::string text, int frame)  // frames count 30 a second
        : eventName(std::move(name)), eventTime(float(frame) / 30), param(std::move(text)) {}
};

// The numbers and events of one move, the same for all robots that perform it.
struct ZELTMoveData {
    short m_SPCamCount = 1;  // 0: the special camera leaves it to that of the fight. Films need no clips of their own
    eZELTMoveName moveName{};
    std::string m_localizationKey;
    std::vector<AnimationEventDetail> m_EventList;
    AnimationInfo m_AnimInfo;
    FIELDS(m_SPCamCount, moveName, m_localizationKey, m_EventList, m_AnimInfo)

    std::string GetLocalizedMoveName(eZELTMoveNameLocalizationAlt m_eLocalizationAltName) const;
};

// The moves of all robots.
class ZELTMoveDataCollection {
public:
    std::vector<ZELTMoveData> m_MoveDataList;
    FIELDS(m_MoveDataList)

    void Load();                                                          // a missing or broken file changes nothing
    const ZELTMoveData* GetMoveDataByName(eZELTMoveName moveName) const;  // the first, or null
};
