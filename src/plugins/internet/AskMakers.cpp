/*
 * Sends a request to the makers' services and gives the callback nothing but the reply's text. The
 * address is completed and escaped, a deadline of 0 or less becomes 20 seconds, and
 * CryptoUtil::PlainText() has worked on the text before the debug copy and the caller get it.
 */
#include "plugins/internet/AskMakers.h"

#include "core/LocalTime.h"
#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "plugins/manager/ProjectManager.h"
#include "plugins/util/CryptoUtil.h"

// While details are logged, the last answer of each service stays to be read: "Debug_Data/getNews_24_18_05_59.txt".
static void SaveServerResponse(const std::string& address, const std::string& told) {
    if (!Log::isDebugOn || told.empty()) return;
    // The name is what follows the last slash, without the query: "a/getNews?x=1" gives "getNews".
    // Without a slash, rfind() gives npos, npos + 1 is 0, and the whole path is taken.
    std::string path = address.substr(0, address.find('?')), name = Http::EscapePart(path.substr(path.rfind('/') + 1));
    std::string folder = Files::DataFolder() + "/Debug_Data/";
    for (const std::string& file : Files::List(folder, false))
        if (file.starts_with(name + "_")) Files::Remove(folder + file);
    (void)Files::WriteWhole(fmt::format("{}{}_{}.txt", folder, name, LocalTime().Text("dd_HH_mm_ss")), told);
}

void AskMakers(HttpRequest question, engine::Callback<const std::string&> answer) {
    question.url = Http::EscapeAddress(ProjectManager::Full(question.url));
    if (question.deadline <= 0) question.deadline = 20;
    Http::Send(std::move(question), [answer, address = question.url](const HttpReply& reply) {
        std::string told = CryptoUtil::PlainText(reply.Text());
        SaveServerResponse(address, told);
        answer(told);
    });
}
