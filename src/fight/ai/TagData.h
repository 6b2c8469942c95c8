#pragma once
#include "fight/ai/AITaggingController.h"

class ZELTTagPlayer;

// Decides when one robot of the AI's team asks to leave the fight or to come in.
class TagData {
public:
    using AI_Type = AITaggingController::AI_Type;
    using AI_TagMode = AITaggingController::AI_TagMode;

    TagData(AI_Type type_initial, AI_Type type_after)
        : type(type_initial), typeInitial(type_initial), typeAfter(type_after) {}

    // Reads the thresholds for the robot's role. The last line for that role counts. Returns false if there is none.
    bool ReadParameters(const std::vector<std::string>& tagging_params);
    void Init(ZELTTagPlayer* playerRobot, ZELTTagPlayer* opponentRobot) {
        player = playerRobot, opponent = opponentRobot;
    }
    void TagIn();
    void TagOut();
    void Update(const TagData& playingData);
    void SetTagInCount(int count);
    void SetMode(AI_TagMode toMode);
    void Reset();

    AI_Type type, typeInitial, typeAfter;
    AI_TagMode mode = AI_TagMode::TAG_1;
    ZELTTagPlayer* player = nullptr;
    ZELTTagPlayer* opponent = nullptr;
    int tagInCount = 0, tagOutCount = 0;
    float tagOutFac_1 = 0, tagOutFac_2 = 0, tagInNormalFac = 0, tagInForcedFac = 0;
    float tagInHealth = 0, tagInSPP = 0;
    bool bIsPlaying = false, bNeedsToTagIn = false, bNeedsToTagOut = false, bSpecialPending = false;
};
