#pragma once
#include "engine/net/Http.h"

// The name of the service in an address, such as "getNews". The log shows only this, because the whole address may
// contain a key.
std::string NameOfService(const std::string& address);

// Asks one of the small web services that the game's developers run, for example for news or prices. `answer` is called
// once, with the decoded text, or with an empty one after a failure.
void AskWebService(HttpRequest question, engine::Callback<const std::string&> answer);
