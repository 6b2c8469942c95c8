#pragma once
#include <string>
#include <vector>

#include "engine/base/Files.h"
#include "engine/base/Text.h"

// Reads which robots an argument means: "k7r,tavro+gala" (the second one in the outfit gala), "all", or "all+gala" for
// all robots in that outfit.
inline std::vector<std::string> WhichRobots(const std::string& word) {
    if (!word.starts_with("all")) return Split(word, ",");
    std::vector<std::string> names;
    for (const std::string& file : Files::List(Files::ContentFolder() + "/robots"))
        if (auto text = Files::Read(Files::ContentFolder() + "/robots/" + file);
            text && text->find("\nrobot ") != text->npos)
            names.push_back(file.substr(0, file.size() - 4) + word.substr(3));
    return names;
}
