#pragma once
#include "engine/net/Http.h"

// Returns the end of an address, such as "getNews", for the log. The whole address may contain a key.
std::string NameOfService(const std::string& address);

// `answer` gets the decoded text, which is empty if nothing arrived.
void AskWebService(HttpRequest question, engine::Callback<const std::string&> answer);
