#pragma once
#include "fight/fighter/EnhancementData.h"
#include "ui/PopUpBase.h"

class EpisodeNode;

class PanelPopUpEnhancementChoicesObject : public engine::UIView {
public:
    enum class Look { Selectable, Chosen, Locked };
    void EnableEnhancementChoiceObject(const EnhancementData& enhancement, Look look, Callback<> select);
    HANDLER(OnButton_Select) { _select(); }

private:
    WIDGET(UISprite, spriteBkg);
    WIDGET(UILabel, labelTitle);
    WIDGET(UILabel, labelName);
    WIDGET(SceneObject, buttonUse);
    WIDGET(SceneObject, labelActive);
    WIDGET(SceneObject, objLocked);

    Callback<> _select;
};

// Lets the player choose an advantage for the fights at a node. After the first of these fights the choice is final.
class PanelPopUpEnhancementChoices : public PopUpBase {
public:
    static inline Event<> OnChosen;
    // `teamEditable`: the player isn't at this node yet, and can only read what it offers.
    static PanelPopUpEnhancementChoices* Open(Ptr<EpisodeNode> node, bool teamEditable, const std::string& tag = {},
                                              PopupCallback closed = {});
    // Null if the player has no saved choice for this node.
    static const EnhancementData* SavedChoice(const EpisodeNode& node);

private:
    WIDGET(UIGrid, gridActive);

    void LoadEnhancementChoices();

    Ptr<EpisodeNode> epNodeData;
    bool isReadOnly = false;
    std::vector<Ref<PanelPopUpEnhancementChoicesObject>> enhancementObjects;
};
