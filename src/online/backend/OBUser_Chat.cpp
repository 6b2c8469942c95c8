#include "online/backend/BaseRequest.h"
#include "online/backend/ChatConnectionInfo.h"
#include "online/backend/OBUser.h"
#include "online/backend/Reply.h"

void OBUser::JoinChat(const std::vector<std::string>& channels, const std::string& tag) {
    BaseRequest request(GET, "chat/user/{}/{}/join", {mode, id}, tag);
    for (const std::string& channel : channels) request.AddField("sess_id", channel);
    request.Execute(
        [=](const Json& reply) {
            ChatConnectionInfo info;
            const Json &connect = NeedObject(reply, "connect"), &auth = NeedObject(connect, "auth");
            info.server_addr = Need(connect, "server").Text();
            info.username = Need(auth, "username").Text(), info.password = Need(auth, "password").Text();
            info.nick = auth["nick"].Text();
            for (const Json& channel : connect["channels"].Items()) info.channels.push_back(channel.Text());
            Events::Chat::OnChatJoinSuccess(info, tag);
        },
        Events::Chat::OnChatJoinFailed);
}
