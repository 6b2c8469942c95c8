#pragma once
#include <string>
#include <vector>

#include "engine/base/Enum.h"
#include "engine/base/OrderedMap.h"
#include "engine/base/Ptr.h"

// The service uses most of these names, too, some of them in lower case.
ENUM(QV_Login_Type, None, UserName, Guest, Facebook, Twitter, Google, Email, QV_ID, Max)
ENUM(QV_Result_Type, None, Win, Loss, Tie, Max)
ENUM(QV_Friend_Status, None = -1, All, Playing, NonPlaying, Max)
ENUM(QV_Session_State, None, CanTakeRevenge, CannotTakeRevenge, RevengeTaken, RevengeTakenAgainst, Max)
ENUM(QV_Score_Save_Type, None, Replace, Add, Max)
ENUM(QV_LeagueStatus, None, Started, Completed, UpComing, Max)
ENUM(QV_LeagueCategory, none, ob, inhouse, max)
ENUM(ClanRole, none, owner, co_leader, member, rookie, max)
ENUM(ClanPrivacy, none, open, invite, closed, max)  // invite: only with an invitation; closed: on request

using TextMap = OrderedMap<std::string, std::string>;
template <class T>
using List = std::vector<Ptr<T>>;
