#include "online/frontend/AsyncMessageManager.h"

using M = AsyncMessageManager;

Event<Callback<M::Text>, bool> M::ShowLoginPopUpEvent;
Event<M::Text, M::Text> M::ShowLoginMessageEvent, M::ShowDisplayNameChoiceEvent;
Event<M::Text, M::Text, M::Tag> M::ShowLoginMessageEventWithTag;
Event<const List<QV_Login>&> M::ShowProfileSelectionEvent;
Event<Ptr<QV_Login>> M::ShowUserChoiceSelectionEvent;
Event<QV_Login_Type, Ptr<QV_Login>> M::SyncSocialAccount;
Event<QV_Login_Type, M::Tag, bool> M::LinkingSocialAccount;
Event<M::Text> M::AsyncUserNameEvent;
Event<> M::AsyncLoginCreatedEvent;
Event<M::Text, M::Tag> M::MatchMakingFailureEvent, M::GetMatchLogsFailureEvent, M::SendsessionFailureEvent;
Event<Ptr<QV_User>, M::Tag> M::MatchMakingSuccessEvent;
Event<const List<QV_Session>&, M::Tag> M::GetMatchLogsSuccessEvent;
Event<bool, M::Tag> M::SendsessionSuccessEvent;
Event<Ptr<QV_Session>> M::SelectOpponentEvent;
Event<Ptr<QV_User>, const TextMap&, M::Text, M::Tag> M::GetUserSaveDataSuccessEvent;
Event<M::Text, M::Tag> M::GetUserSaveDataFailureEvent, M::UpdateUserSaveDataFailureEvent;
Event<M::Text, M::Tag> M::UpdateUserSaveDataSuccessEvent;
Event<bool, M::Tag> M::UpdateProfileScoresSuccessEvent;
Event<Ptr<QV_ProfileScores>, M::Tag> M::GetProfileScoresSuccessEvent;
Event<M::Text, M::Tag> M::UpdateProfileScoresFailureEvent, M::GetProfileScoresFailureEvent;
Event<eInventoryAPI, bool, Ptr<QV_UserInventory>, Ptr<QV_Item>> M::AsyncUserInventoryEvent;
