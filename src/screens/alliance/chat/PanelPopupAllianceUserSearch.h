#pragma once
#include <vector>

#include "online/records/QV_Types.h"
#include "ui/PopUpBase.h"

class PanelMenuSocialUserObject;
class QV_User;

// Searches for other players by name. If the player enters another player's friend code instead, the two become
// friends.
class PanelPopupAllianceUserSearch : public PopUpBase {
public:
    static constexpr int MinimumLetters = 3;
    static constexpr std::size_t MAX_SEARCH_RESULTS = 30;
    static void Open();         // finds players to talk to
    static void FindMembers();  // finds players to invite into the alliance
    static void FindFriends();  // finds players to ask for friendship

    HANDLER(OnButton_Search);
    HANDLER(OnUserNameInputChanged);

protected:
    void Appear() override;

private:
    WIDGET(UIInput, inputUserName);
    WIDGET(UISprite, spriteSearch);
    WIDGET(UIScrollView, scrollUsers);
    WIDGET(UIGrid, gridUsers);
    WIDGET(UILabel, labelResult);
    WIDGET(UILabel, labelFound);

    enum class Purpose { Talk, Alliance, Friendship };
    static void Open(Purpose purpose);
    void SuggestUsers();
    bool IsSuggested(const QV_User& user) const;
    void ShowFound(const List<QV_User>& found);
    void Refresh();
    void Follow(const QV_User& now);
    Routine DelayedFollow();
    void Say(const std::string& text);
    std::vector<Ref<PanelMenuSocialUserObject>> memberObjects;
    List<QV_User> _found;
    Purpose _purpose = Purpose::Talk;
    bool _areSuggested = false;
};
