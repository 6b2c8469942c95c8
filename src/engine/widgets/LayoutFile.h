#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One node of a layout file. What it takes over from other files is already included.
struct LayoutNode {
    std::string kind, name;
    int count = 0;  // 6 for a node called name[6], which stands for six nodes
    // If a key occurs twice, the last one counts. Words without "=" have an empty value.
    std::vector<std::pair<std::string, std::string>> values;
    std::vector<std::pair<std::string, std::string>> sets;
    std::vector<LayoutNode> children;
    std::string file;
    int line = 0;

    const std::string* Value(std::string_view key) const;
    bool Has(std::string_view key) const { return Value(key); }
    void Set(std::string_view key, std::string value);
    LayoutNode* Find(std::string_view wanted);
};

struct LayoutFault {
    std::string file;
    int line;
    std::string text;
};

class LayoutFiles {
public:
    static const LayoutNode* Find(std::string_view resource, std::vector<LayoutFault>& faults);
    static bool Has(std::string_view resource);
    static std::vector<std::string> All();
    static std::string PathOf(std::string_view resource);
    // Forgets changed files and those that use them. Returns their names.
    static std::vector<std::string> TakeSaved();
};

}  // namespace engine
