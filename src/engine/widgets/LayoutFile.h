#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

// One node of a layout, with what it takes from other files already in it.
struct LayoutNode {
    std::string kind, name;
    int count = 0;                                            // name[6]: so many siblings
    std::vector<std::pair<std::string, std::string>> values;  // of equal keys the last holds; a bare word has no text
    std::vector<std::pair<std::string, std::string>> sets;
    std::vector<LayoutNode> children;
    std::string file;
    int line = 0;

    const std::string* Value(std::string_view key) const;
    bool Has(std::string_view key) const { return Value(key); }
    void Set(std::string_view key, std::string value);
    LayoutNode* Find(std::string_view wanted);  // among all below
};

struct LayoutFault {
    std::string file;
    int line;
    std::string text;
};

// A layout file, read once. Null when there is none.
class LayoutFiles {
public:
    static const LayoutNode* Find(std::string_view resource, std::vector<LayoutFault>& faults);
    static bool Has(std::string_view resource);
    static std::vector<std::string> All();  // resources
    static std::string PathOf(std::string_view resource);
    static std::vector<std::string>
    TakeSaved();  // resources whose files, or those they use, were saved since; reads anew
    static void Forget();
};

}  // namespace engine
