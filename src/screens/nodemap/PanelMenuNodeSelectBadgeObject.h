#pragma once
#include "engine/widgets/Widgets.h"
#include "progression/EnhancementData.h"
#include "progression/MatchTypes.h"

class EpisodeNode;

ENUM(eNodeBadgeType, NONE = -1, MATCH_COOP, MATCH_GIANT, MATCH_GIANT_HEALTH, MATCH_GIANT_DAMAGE, MATCH_HANDICAP_1v2,
     MATCH_HANDICAP_1v3, MATCH_HANDICAP_2v3, MATCH_LADDER, MATCH_SPECIAL_LADDER, MATCH_TAG, MATCH_ELIMINATION,
     MATCH_SUBMISSION, MATCH_OVER_THE_EDGE, MATCH_OUT_OF_THE_RING, MATCH_TAG_MIX, MOD_NODQ, MOD_MELEE, ENHANCE,
     ENHANCE_PLAYER, ENHANCE_AI, USER_ENHANCEMENT_CHOICES, MATCH_TIMEBASE = 22, MATCH_BEST_OF_3, MATCH_BEST_OF_5)

// The round badge that tells one special rule of a fight, and more about it when it is pressed. A fight without special
// rules has none.
class PanelMenuNodeSelectBadgeObject : public engine::UIView {
public:
    void EnableBadge(eMatchType matchType, eArenaType arenaType);
    void EnableBadge(eFightType fightType);
    void EnableBadge(const EnhancementData& data);
    void EnableBadge(eNodeBadgeType type, int subtype, float value);
    void EnableChoices(Ptr<EpisodeNode> node);  // the advantages that it offers
    void DisableBadge() { Object().SetActive(false); }
    void SetInactive(bool inactive);

    static std::string GetIcon(eNodeBadgeType type);
    static std::string GetBorder(eNodeBadgeType type);
    static Color GetColorBackground(eNodeBadgeType type, float value, bool completed);
    static Color GetColorBorder(eNodeBadgeType type, bool completed);
    static Color GetColorIcon(eNodeBadgeType type, bool completed);

    HANDLER(OnButton_Select);

protected:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteBorder);
    WIDGET(UISprite, spriteIcon);

private:
    eNodeBadgeType _type = eNodeBadgeType::NONE;
    Ptr<EpisodeNode> _node;
    int _subtype = -1;  // of an enhancement: what it changes
    float _value = 1;   // and the factor
};
