#pragma once
#include <string>

std::string WhyNotFightAt(int node);  // of the war's map: who has taken the place, or fights there now
