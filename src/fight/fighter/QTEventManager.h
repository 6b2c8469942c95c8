#pragma once
#include <string>
#include <string_view>
#include <vector>

#include <glm/vec2.hpp>

#include "engine/base/Event.h"
#include "engine/base/Fields.h"
#include "engine/base/OrderedMap.h"
#include "engine/scene/Component.h"
#include "fight/FightTypes.h"

struct QTEStructure {
    std::string m_QTEKey;
    eGestureEventTypes m_swipeDirection = eGestureEventTypes::none;
    float m_lifeTime = 0;       // seconds; 0: no end
    float m_progressValue = 0;  // the share of the bar that one input fills, before `m_curveType` changes it
    bool m_depletionStatus = false;
    float m_depletionRate = 0;  // the share of the bar that is lost in a frame
    float m_timeToInit = 0;
    CharacterState m_action{};
    std::string m_curveType;
    FIELDS(m_QTEKey, m_swipeDirection, m_lifeTime, m_progressValue, m_depletionStatus, m_depletionRate, m_timeToInit,
           m_action, m_curveType)
};

// Each input fills a bar. The fuller it is, the more damage the player's special move does, or the less the opponent's.
class QTEventManager : public Component {
public:
    static constexpr float m_fDamagePercent = 50;
    using Curve = std::vector<glm::vec2>;  // factor on an input, by the share of the bar that is already full

    static Event<const std::string& /*key*/, eQTEType, eGestureEventTypes> OnQTEStarted;
    // The event has ended, or leaves too little time to read its prompt.
    static Event<> OnInputOver;
    static Event<const std::string& /*key, empty after a success*/> OnQTEStopped;
    static Event<const std::string& /*key*/> OnFirstInputReceived;

    static QTEventManager& Instance();
    static void Init() { Instance(); }
    static bool IsActive();
    static eGestureEventTypes Asked();  // the input that the running event asks for; none without an event
    static void DoAsAsked();            // makes the input once that the running event asks for

    void StartQTE(const std::string& a_key, eQTEType a_QTEType);  // an unknown key starts nothing
    // Start and end the quick-time event of a special move. `type`: the side that performs the move.
    void StartSpTapping(CharacterState sp, eRobotType type);
    void StopSpTapping(bool isHealthIsZero);
    void ReceiveInputs(eGestureEventTypes gesture);
    void ExitQTE();

    const QTEStructure* RequestQTE(const std::string& key) const { return m_QTECollectoin.Find(key); }
    const Curve& GetCurve(std::string_view name) const;
    void AddQTE(const QTEStructure& definition);
    bool Result() const { return m_result; }
    float InputPercentage() const { return m_inputPercentage; }
    float SpHealthDamageFactor() const { return m_inputPercentage * m_fDamagePercent / 100; }

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void LoadDefinitions();
    void Begin();
    void ReportResult(bool isFull);

    static Ref<QTEventManager> instance;
    OrderedMap<std::string, QTEStructure> m_QTECollectoin;
    Curve m_difficultyCurveSwipe, m_difficultyCurveTap, m_difficultyCurveTapDeplete, m_difficultyCurveLinear;
    const Curve* m_currentCurve = nullptr;
    const QTEStructure* m_QTEStructure = nullptr;  // null if no event is running
    eQTEType m_QTEType{};
    float m_inputPercentage = 0, m_elapsedLifeTime = 0;
    bool m_isActive = false, m_shouldUpdate = false, m_result = false;
};
