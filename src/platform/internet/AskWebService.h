#pragma once
#include "engine/net/Http.h"

// The name of the service in an address, such as "getNews". For the log, because the whole address may contain a key.
std::string NameOfService(const std::string& address);

// Asks one of the small web services that the game's developers run, for example for news or prices. ProjectManager has
// the addresses. `answer` is called once, with the decoded text, or with an empty one after a failure. The default
// timeout is 20 seconds. For the game's main service, use AskService.
void AskWebService(HttpRequest question, engine::Callback<const std::string&> answer);
