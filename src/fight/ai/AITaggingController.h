#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/Ptr.h"
#include "engine/scene/Component.h"

class TagData;
enum class CharacterState : int;

// Decides which robot of the AI's team fights in a tag match.
class AITaggingController : public Component {
public:
    MEMBER_ENUM(AI_Type, NONE = 0, TANK = 2, DPS = 4, NIGHT_WATCHMAN = 8, NORMAL = 16)
    MEMBER_ENUM(AI_TagMode, NONE, TAG_1, TAG_2, TAG_3)

    static AITaggingController& Instance();
    static void Init() { Instance(); }
    void Clear();

    void AddTagData(const Ptr<TagData>& playerData);
    const std::vector<std::string>& TaggingParams();
    const Ptr<TagData>& Playing() const { return playing; }

    Ptr<TagData> GetNextPlayerToTagIn();  // null if no other robot is alive
    // The leaving robot plays `nextState`. The first call of a fight swaps nobody, it only marks the robot that fights.
    void PerformTagInTagOut(const Ptr<TagData>& tagInData, CharacterState nextState);

    void Update() override;
    void Destroyed() override;

private:
    void EvaluateNonPlaying();
    std::size_t Draw(std::size_t count);
    Ptr<TagData> GetRandomPlayerToTagIn(std::vector<std::size_t> remainingList, bool bLowHealthCheck);
    Ptr<TagData> GetAnotherPlayerToTagIn(std::vector<std::size_t> remainingList, std::size_t tankIndex);
    Ptr<TagData> GetHealthiest(const std::vector<std::size_t>& remainingList) const;
    Ptr<TagData> GetRequester() const;
    void SetPlaying(const Ptr<TagData>& player);
    bool IsSwapPossibleNow() const;

    std::vector<Ptr<TagData>> TagDataList;  // in team order
    Ptr<TagData> playing;
    std::vector<std::size_t> nonPlaying;  // indices in `TagDataList` of the robots that may come in now
    std::vector<std::string> tagging_params;
    bool paramsRead = false;
};
