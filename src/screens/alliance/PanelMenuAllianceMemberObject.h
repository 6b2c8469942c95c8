#pragma once
#include <cstdint>

#include "engine/widgets/Widgets.h"
#include "online/records/QV_Types.h"

class QV_Clan;
class QV_User;

// A row in the list of members: a member, or the heading of a role.
class PanelMenuAllianceMemberObject : public engine::UIView {
public:
    void EnableRole(::ClanRole role, int count);
    void EnableMember(Ptr<QV_User> user, int rank, std::int64_t loyalty, bool isOnline);
    HANDLER(OnButton_Select);
    HANDLER(OnButton_Info);
    HANDLER(OnButton_SeasonPass);

private:
    WIDGET(SceneObject, objRoleName);
    WIDGET(SceneObject, buttonInfo);
    WIDGET(UILabel, labelRoleName);
    WIDGET(SceneObject, objMemberName);
    WIDGET(UISprite, spriteBkg);
    WIDGET(UISprite, spriteRank);  // a medal for the first three ranks, if the member has points
    WIDGET(UILabel, labelRank);
    WIDGET(UISprite, spriteFrame);
    WIDGET(UITexture, textureCharacter);
    WIDGET(UISprite, spriteRole);
    WIDGET(UILabel, labelName);
    WIDGET(UILabel, labelRole);
    WIDGET(UILabel, labelLoyalty);
    WIDGET(SceneObject, spriteOnline);
    WIDGET(SceneObject, objSeasonPass);

    Ptr<QV_User> _user;
    ::ClanRole cachedRole = ::ClanRole::none;
};

class AllianceMemberList {
public:
    void Show(const QV_Clan& clan, engine::UITable& table, engine::UIScrollView& scroll);

private:
    std::vector<Ref<PanelMenuAllianceMemberObject>> rows_;
};
