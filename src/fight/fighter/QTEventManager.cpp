#include "fight/fighter/QTEventManager.h"

#include <algorithm>

#include "config/GameVariableAPI.h"
#include "config/GameVariables.h"
#include "config/Localization.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/base/Result.h"
#include "engine/base/Text.h"
#include "engine/scene/Time.h"
#include "fight/events/PanelGameControlsEvents.h"
#include "fight/events/PanelGameNotificationEvents.h"
#include "fight/fighter/GuidedFight.h"
#include "fight/fighter/InputBuffer.h"
#include "ui/events/FightSoundEvents.h"

Event<const std::string&, eQTEType, eGestureEventTypes> QTEventManager::OnQTEStarted;
Event<const std::string&> QTEventManager::OnQTEStopped, QTEventManager::OnFirstInputReceived;
Event<> QTEventManager::OnInputOver;
Ref<QTEventManager> QTEventManager::instance;

QTEventManager& QTEventManager::Instance() {
    if (!instance) instance = SceneObject::New("QTEManager")->Add<QTEventManager>();
    return *instance;
}
bool QTEventManager::IsActive() { return instance && instance->m_isActive; }

eGestureEventTypes QTEventManager::Asked() {
    return IsActive() ? instance->m_QTEStructure->m_swipeDirection : eGestureEventTypes::none;
}
void QTEventManager::DoAsAsked() {
    if (IsActive()) instance->ReceiveInputs(Asked());
}

void QTEventManager::Created() {
    m_difficultyCurveLinear = {{0, 1}, {1, 1}};
    m_difficultyCurveSwipe = {{0, 1.2f}, {0.6f, 1}, {1, 0.7f}};
    m_difficultyCurveTap = {{0, 1.4f}, {0.5f, 1}, {1, 0.6f}};
    m_difficultyCurveTapDeplete = {{0, 1.6f}, {0.4f, 1.1f}, {1, 0.8f}};
    LoadDefinitions();
}
void QTEventManager::Destroyed() { m_QTEStructure = nullptr; }

// The file with the quick-time events has a line with headings, then one event per line. Reading stops at the first
// invalid line.

namespace {

template <class E>
bool ReadName(const std::string& text, E& value) {
    value = ParseEnum(text, E(-99));
    return value != E(-99);
}

engine::Result<QTEStructure> ReadDefinition(const std::vector<std::string>& fields) {
    if (fields.size() < 9) return Fail("{} fields instead of 9", fields.size());
    QTEStructure event;
    event.m_QTEKey = fields[0];
    if (!ReadName(fields[1], event.m_swipeDirection)) return Fail("unknown gesture {}", fields[1]);
    if (!ReadName(fields[7], event.m_action)) return Fail("unknown action {}", fields[7]);
    for (auto [index, value] : {std::pair(2, &event.m_lifeTime), std::pair(3, &event.m_progressValue),
                                std::pair(5, &event.m_depletionRate), std::pair(6, &event.m_timeToInit)}) {
        auto number = engine::ReadDouble(fields[std::size_t(index)]);
        if (!number) return Fail("{} is no number", fields[std::size_t(index)]);
        *value = float(*number);
    }
    event.m_depletionStatus = fields[4] == "YES";
    event.m_curveType = Trim(fields[8]);
    return event;
}

float ValueAt(const QTEventManager::Curve& curve, float x) {
    for (std::size_t i = 1; i < curve.size(); ++i)
        if (x <= curve[i].x)
            return std::lerp(curve[i - 1].y, curve[i].y, (x - curve[i - 1].x) / (curve[i].x - curve[i - 1].x));
    return curve.back().y;
}

}  // namespace

void QTEventManager::LoadDefinitions() {
    auto lines = Split(GameVariableAPI::GetLocalFileData("qte/QTEventDefinations.txt"), '\n');
    for (std::size_t i = 1; i < lines.size(); ++i) {
        auto fields = Split(lines[i], ',');
        if (Trim(fields[0]).empty()) return;
        engine::Result<QTEStructure> event = ReadDefinition(fields);
        if (!event || m_QTECollectoin.contains(fields[0])) {
            Log::Error("Fight", "quick-time events, line {}: {}", i + 1, event ? "a repeated key" : event.Error());
            return;
        }
        AddQTE(*event);
    }
}

void QTEventManager::AddQTE(const QTEStructure& definition) {
    if (!definition.m_QTEKey.empty() && definition.m_QTEKey != "None")
        m_QTECollectoin[definition.m_QTEKey] = definition;
}

const QTEventManager::Curve& QTEventManager::GetCurve(std::string_view name) const {
    if (name == "Swipe") return m_difficultyCurveSwipe;
    if (name == "Tap") return m_difficultyCurveTap;
    return name == "TabDep" ? m_difficultyCurveTapDeplete : m_difficultyCurveLinear;
}

void QTEventManager::StartQTE(const std::string& a_key, eQTEType a_QTEType) {
    m_inputPercentage = 0;
    const QTEStructure* event = RequestQTE(a_key);
    if (!event) return Log::Error("Fight", "no quick-time event {}", a_key);
    m_QTEStructure = event;
    m_QTEType = a_QTEType;
    m_result = m_shouldUpdate = false;
    m_isActive = true;
    m_currentCurve = &GetCurve(event->m_curveType);
    CancelCall("Begin");
    CallLater("Begin", 0.2f, [this] { Begin(); });
}

void QTEventManager::Begin() {
    m_shouldUpdate = true;
    m_elapsedLifeTime = 0;
    OnQTEStarted(m_QTEStructure->m_QTEKey, m_QTEType, m_QTEStructure->m_swipeDirection);
}

void QTEventManager::StartSpTapping(CharacterState sp, eRobotType type) {
    PanelGameControlsEvents::OnControlEnableEvent(false);
    InputBuffer::bIsSwipeEnable = true;
    StartQTE(std::string(NameOf(sp)), eQTEType(int(type)));
}
void QTEventManager::StopSpTapping(bool isHealthIsZero) {
    InputBuffer::ResetSpecialMoveSwipeData();
    ExitQTE();
    PanelGameControlsEvents::OnControlEnableEvent(!isHealthIsZero);
}

void QTEventManager::ReceiveInputs(eGestureEventTypes gesture) {
    if (!m_shouldUpdate || Time::Scale() == 0) return;
    if (gesture != m_QTEStructure->m_swipeDirection) return;
    float before = m_inputPercentage;
    m_inputPercentage = std::min(1.0f, before + m_QTEStructure->m_progressValue * ValueAt(*m_currentCurve, before));
    if (before == 0) OnFirstInputReceived(m_QTEStructure->m_QTEKey);
}

void QTEventManager::Update() {
    if (!m_shouldUpdate) return;
    constexpr float ReadIn = 0.4f;  // seconds; a player who reads the prompt with less time left is too late
    const float lifeTime = m_QTEStructure->m_lifeTime, last = lifeTime - ReadIn;
    const float before = std::exchange(m_elapsedLifeTime, m_elapsedLifeTime + Time::Delta());
    if (before < last && m_elapsedLifeTime >= last) OnInputOver();
    if (lifeTime > 0 && m_elapsedLifeTime >= lifeTime) return ExitQTE();
    if (m_inputPercentage >= 1) return ExitQTE();
    if (m_QTEStructure->m_depletionStatus && Time::Delta() > 0)
        m_inputPercentage = std::max(0.0f, m_inputPercentage - m_QTEStructure->m_depletionRate);
}

void QTEventManager::ExitQTE() {
    if (!m_QTEStructure) return;
    std::string key = std::exchange(m_QTEStructure, nullptr)->m_QTEKey;
    m_isActive = m_shouldUpdate = false;
    CancelCall("Begin");
    m_result = m_inputPercentage >= 1;
    OnInputOver();
    if (m_result) {
        ReportResult(true);
        CancelCall("Hide");
        CallLater("Hide", 0.5f, [] { OnQTEStopped(""); });
        return;
    }
    if (m_inputPercentage == 0) ReportResult(false);
    OnQTEStopped(key);
}

void QTEventManager::ReportResult(bool isFull) {
    bool isDamage = m_QTEType == eQTEType::DAMAGE_QTE;
    const GameVOData& voices = GameVariables::Instance().m_GameVOData;
    if (!GuidedFight::IsInFirstTutorial() &&
        Random::Show.Range(0.1f, 100.0f) <= (isDamage ? voices.DamageVOProbability : voices.DefenceVOProbability))
        FightSoundEvents::OnPlayVO(
            std::string(isFull ? "Maximum_" : "Minimum_") + (isDamage ? "Damage_VO" : "Defense_VO"), 0);
    std::string text = std::string(isFull ? "qte_max_" : "qte_min_") + (isDamage ? "damage" : "defence");
    PanelGameNotificationEvents::OnUpdateMoveEvent(1, Localize(text), 2);
}
