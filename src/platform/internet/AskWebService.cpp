#include "platform/internet/AskWebService.h"

#include "core/LocalTime.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "platform/manager/ProjectManager.h"
#include "platform/manager/QVZuvioManager.h"
#include "platform/util/CryptoUtil.h"

std::string NameOfService(const std::string& address) {
    std::string path = address.substr(0, address.find('?'));
    return Http::EscapePart(path.substr(path.rfind('/') + 1));
}

// If debug logging is on, saves the last answer of each service: "Debug_Data/getNews_24_18_5_59.txt".
static void SaveServerResponse(const std::string& name, const std::string& told) {
    if (!Log::isDebugOn || told.empty()) return;
    std::string folder = QVZuvioManager::GetQVPluginsDataFolderPath() + "/Debug_Data/";
    for (const std::string& file : Files::List(folder, false))
        if (file.starts_with(name + "_")) Files::Remove(folder + file);
    Files::Keep(fmt::format("{}{}_{}.txt", folder, name, LocalTime().Text("d_H_m_s")), told);
}

void AskWebService(HttpRequest question, engine::Callback<const std::string&> answer) {
    question.url = Http::EscapeAddress(ProjectManager::Full(question.url));
    if (question.deadline <= 0) question.deadline = 20;
    std::string name = NameOfService(question.url);
    Http::Send(std::move(question), [answer, name](const HttpReply& reply) {
        Log::Debug("Makers", "{}: status {} after {:.1f} s {}", name, reply.status, reply.seconds, reply.error);
        std::string told = CryptoUtil::PlainText(reply.Text());
        SaveServerResponse(name, told);
        answer(told);
    });
}
