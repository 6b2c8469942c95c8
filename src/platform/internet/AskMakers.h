#pragma once
#include "engine/net/Http.h"

// What is asked for, "getNews". The whole address is no business of a log: it may hold the service's key.
std::string NameOfService(const std::string& address);

// Asks one of the makers' small services, at an address from ProjectManager. The answer comes once, as plain text,
// within 20 seconds if the question says nothing else; it is empty when there is none. The game's own service is asked
// with AskService.
void AskMakers(HttpRequest question, engine::Callback<const std::string&> answer);
