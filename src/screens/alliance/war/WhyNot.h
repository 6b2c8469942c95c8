#pragma once
#include <string>

std::string WhyNotFightAt(int node);  // says who has captured this node of the war's map, or is fighting there
