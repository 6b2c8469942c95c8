#include "plugins/internet/AskMakers.h"

#include "plugins/manager/ProjectManager.h"
#include "plugins/util/CryptoUtil.h"

void AskMakers(HttpRequest question, engine::Callback<const std::string&> answer) {
    question.url = Http::EscapeAddress(ProjectManager::Full(question.url));
    if (question.deadline <= 0) question.deadline = 20;
    Http::Send(std::move(question), [answer](const HttpReply& reply) { answer(CryptoUtil::PlainText(reply.Text())); });
}
