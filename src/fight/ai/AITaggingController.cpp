#include "fight/ai/AITaggingController.h"

#include <algorithm>

#include "config/GameVariableAPI.h"
#include "core/CharacterTypes.h"
#include "engine/base/Random.h"
#include "engine/base/Text.h"
#include "fight/FightTypes.h"
#include "fight/ai/TagData.h"
#include "fight/events/PanelGamePlayerEvents.h"
#include "fight/fighter/BattleGaugeSystem.h"
#include "fight/fighter/ZELTHealthManager.h"
#include "fight/match/Fight.h"
#include "fight/match/GameStateMachine.h"
#include "fight/tag/ZELTTagManager.h"
#include "fight/tag/ZELTTagPlayer.h"

namespace {

Ref<AITaggingController> instance;

eRobotType SideOf(const TagData& data) {
    return data.player->m_isPlayer ? eRobotType::USER_ROBOT : eRobotType::OPPONENT_ROBOT;
}

}  // namespace

AITaggingController& AITaggingController::Instance() {
    if (!instance) instance = SceneObject::New("AITaggingController")->Add<AITaggingController>();
    return *instance;
}

void AITaggingController::Destroyed() { Clear(); }

void AITaggingController::Clear() {
    for (auto& data : TagDataList) data->Reset();
    TagDataList.clear();
    nonPlaying.clear();
    playing = nullptr;
}

const std::vector<std::string>& AITaggingController::TaggingParams() {
    if (!paramsRead) tagging_params = Split(GameVariableAPI::GetLocalFileData("AITagging/tagging_params.txt"), '\n');
    paramsRead = true;
    return tagging_params;
}

void AITaggingController::AddTagData(const Ptr<TagData>& playerData) { TagDataList.push_back(playerData); }

void AITaggingController::EvaluateNonPlaying() {
    nonPlaying.clear();
    for (std::size_t i = 0; i < TagDataList.size(); ++i)
        if (!TagDataList[i]->bIsPlaying && TagDataList[i]->player->IsAlive()) nonPlaying.push_back(i);
}

Ptr<TagData> AITaggingController::GetNextPlayerToTagIn() {
    EvaluateNonPlaying();
    std::vector<std::size_t> fresh;
    for (std::size_t i : nonPlaying)
        if (TagDataList[i]->tagInCount == 0) fresh.push_back(i);
    return fresh.empty() ? GetRandomPlayerToTagIn(nonPlaying, true) : GetRandomPlayerToTagIn(fresh, false);
}

// Of three robots, the first has a chance of 34 %, the others have 33 % each.
std::size_t AITaggingController::Draw(std::size_t count) {
    int drawn = Random::Game.Range(0, 100), width = 100 / int(count);
    for (std::size_t k = 0; k < count; ++k)
        if (drawn <= width * int(k + 1)) return k;
    return 0;
}

Ptr<TagData> AITaggingController::GetRandomPlayerToTagIn(std::vector<std::size_t> remainingList, bool bLowHealthCheck) {
    if (remainingList.empty()) return {};
    if (remainingList.size() == 1) return TagDataList[remainingList[0]];
    if (bLowHealthCheck)
        if (auto healthiest = GetHealthiest(remainingList)) return healthiest;
    std::size_t drawn = remainingList[Draw(remainingList.size())];
    const Ptr<TagData>& data = TagDataList[drawn];
    bool isUnchargedTank =
        data->type == AI_Type::TANK && data->player->BattleGague()->mCurrentSplevel == eSP_LEVEL::LEVEL_1;
    return isUnchargedTank ? GetAnotherPlayerToTagIn(std::move(remainingList), drawn) : data;
}

Ptr<TagData> AITaggingController::GetAnotherPlayerToTagIn(std::vector<std::size_t> remainingList,
                                                          std::size_t tankIndex) {
    if (remainingList.size() > 1) std::erase(remainingList, tankIndex);
    return TagDataList[remainingList[remainingList.size() == 1 ? 0 : Draw(remainingList.size())]];
}

// Null if two robots are equally healthy or if the weakest is a tank, because chance decides then.
Ptr<TagData> AITaggingController::GetHealthiest(const std::vector<std::size_t>& remainingList) const {
    auto health = [&](std::size_t i) { return TagDataList[i]->player->HealthMgr()->m_CurrentHealth; };
    auto sorted = remainingList;
    std::sort(sorted.begin(), sorted.end(), [&](auto a, auto b) { return health(a) < health(b); });
    auto sameHealth = [&](auto a, auto b) { return health(a) == health(b); };
    bool isLevel = std::adjacent_find(sorted.begin(), sorted.end(), sameHealth) != sorted.end();
    if (isLevel || TagDataList[sorted.front()]->type == AI_Type::TANK) return {};
    return TagDataList[sorted.back()];
}

void AITaggingController::SetPlaying(const Ptr<TagData>& player) {
    player->bIsPlaying = true;
    playing = player;
    EvaluateNonPlaying();
}

void AITaggingController::PerformTagInTagOut(const Ptr<TagData>& tagInData, CharacterState nextState) {
    if (playing) {
        eRobotType side = SideOf(*tagInData);
        bool isPlayer = side == eRobotType::USER_ROBOT;
        auto activeIndex = [=] {
            return isPlayer ? Fight::Current().teams.GetActivePlayerIndex()
                            : Fight::Current().teams.GetActiveOpponentIndex();
        };
        Ptr<TagData> leaving = playing;
        Fight::Current().teams.SwapRobot(side, tagInData->player->index, nextState);
        if (activeIndex() != tagInData->player->index || leaving == tagInData) return;
        leaving->TagOut();
        tagInData->TagIn();
        SetPlaying(tagInData);
        PanelGamePlayerEvents::OnTagCharacterEvent3v3(
            isPlayer, activeIndex(),
            isPlayer ? Fight::Current().teams.GetPrevPlayerIndex() : Fight::Current().teams.GetPrevOpponentIndex());
    } else {
        tagInData->TagIn();
        SetPlaying(tagInData);
    }
}

bool AITaggingController::IsSwapPossibleNow() const {
    bool isPlayer = playing->player->m_isPlayer;
    return Fight::Current().teams.CanSwap(isPlayer) && !Fight::Current().teams.IsSwapLocked(isPlayer);
}

void AITaggingController::Update() {
    if (!playing || GameStateMachine::State != ZELTGameState::Fight_With_AI || !playing->player->IsAlive()) return;
    if (!Fight::Current().teams.IsFighterFree(SideOf(*playing))) return;
    for (auto& data : TagDataList) data->Update(*playing);
    if (!IsSwapPossibleNow()) return;
    Ptr<TagData> next = playing->bNeedsToTagOut ? GetNextPlayerToTagIn() : GetRequester();
    if (next) PerformTagInTagOut(next, CharacterState::GetOut);
}

// The robot that asks to come in. If several do, a TANK counts first, then a DPS, a NIGHT_WATCHMAN and a NORMAL robot.
// While a NIGHT_WATCHMAN fights, a DPS or NORMAL robot is refused.
Ptr<TagData> AITaggingController::GetRequester() const {
    bool watchmanPlays = playing->type == AI_Type::NIGHT_WATCHMAN;
    for (AI_Type role : {AI_Type::TANK, AI_Type::DPS, AI_Type::NIGHT_WATCHMAN, AI_Type::NORMAL})
        for (auto& data : TagDataList) {
            if (!data->bNeedsToTagIn || data->type != role) continue;
            bool refused = watchmanPlays && (role == AI_Type::DPS || role == AI_Type::NORMAL);
            return refused ? Ptr<TagData>() : data;
        }
    return {};
}
