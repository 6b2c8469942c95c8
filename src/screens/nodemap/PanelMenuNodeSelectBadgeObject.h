#pragma once
#include "engine/widgets/Widgets.h"

class EnhancementData;
class EpisodeNode;
enum class eArenaType : int;
enum class eFightType : int;
enum class eMatchType : int;
enum class eNodeBadgeType : int;

// A round badge for a special rule of a fight.
class PanelMenuNodeSelectBadgeObject : public engine::UIView {
public:
    void EnableBadge(eMatchType matchType, eArenaType arenaType);
    void EnableBadge(eFightType fightType);
    void EnableBadge(const EnhancementData& data);
    void EnableBadge(eNodeBadgeType type, int subtype, float value);
    void EnableChoices(Ptr<EpisodeNode> node);  // the node offers a choice of advantages
    void SetInactive(bool inactive);
    void ShowWord(bool isShown) { SetActive(labelWord, isShown); }
    void SetWidthOfWord(float width) {
        if (labelWord) labelWord->SetWidth(width);
    }

    static std::string GetIcon(eNodeBadgeType type);
    static std::string GetBorder(eNodeBadgeType type);
    static Color GetColorBackground(eNodeBadgeType type, float value, bool completed);
    static Color GetColorBorder(eNodeBadgeType type, bool completed);
    static Color GetColorIcon(eNodeBadgeType type, bool completed);

    HANDLER(OnButton_Select);

private:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteBorder);
    WIDGET(UISprite, spriteIcon);
    WIDGET(UILabel, labelWord, Optional);  // name of the rule

    void ShowChoice();

    eNodeBadgeType _type{-1};  // -1: none
    Ptr<EpisodeNode> _node;
    int _subtype = -1;  // what an enhancement changes
    float _value = 1;   // factor by which an enhancement changes the robots
};
