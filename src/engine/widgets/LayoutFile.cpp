/*
 * Loads UI layouts from indented text files into trees of nodes and keeps each parsed file in a
 * cache under its short name. A lookup turns the resource name into that short name, parses the
 * file on first use and returns its root. A node can start as a copy of another layout, so parsing
 * one file may look up others through the same cache before it has finished. Because of those
 * copies, a changed file also invalidates the files built from it, and they are dropped together
 * and parsed again at the next lookup.
 */
#include "engine/widgets/LayoutFile.h"

#include <filesystem>
#include <map>
#include <set>

#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include "engine/widgets/LineText.h"

namespace engine {
namespace {

constexpr std::string_view Prefix = "03_UI_Assets/Prefabs/";

struct File {
    LayoutNode root;
    std::vector<LayoutFault> faults;
    // Holds short names, the same form as the keys of `files`, because TakeSaved compares the two.
    std::set<std::string> uses;
    std::filesystem::file_time_type saved;
    bool busy = true;  // still being read; detects files that include themselves
};
std::map<std::string, File, std::less<>> files;  // by short name, such as "Popup/PanelPopupOk"
std::map<std::string, std::string, std::less<>> aliases;
bool aliasesRead = false;

std::string Folder() { return Files::ContentFolder() + "/ui/"; }
std::string FileName(std::string_view name) { return Folder() + std::string(name) + ".ui"; }

void ReadAliases() {
    if (std::exchange(aliasesRead, true)) return;
    for (const std::string& name : Files::List(Folder(), true)) {
        if (!name.ends_with(".ui")) continue;
        std::string file = name.substr(0, name.size() - 3);
        // Without a slash, rfind gives npos and adding 1 wraps to 0, so the whole name is kept. If
        // two folders hold the same file name, the one listed later wins.
        aliases[file.substr(file.rfind('/') + 1)] = file;  // so that layouts can be named without their folder
        auto text = Files::Read(Folder() + name);
        if (!text || text->find("alias ") == std::string::npos) continue;
        for (const TextLine& line : ReadLines(*text))
            for (std::size_t i = 1; line.Word(0) == "alias" && i < line.words.size(); ++i)
                aliases[line.words[i]] = file;
    }
}

// A direct match wins over an alias, and the folder scan waits until a name fails to match. An
// unknown name comes back unchanged, so callers must still check that the file exists.
std::string ShortName(std::string_view resource) {
    if (resource.starts_with(Prefix)) resource.remove_prefix(Prefix.size());
    std::string name(resource);
    if (files.contains(name) || Files::Exists(FileName(name))) return name;
    ReadAliases();
    auto alias = aliases.find(name);
    return alias == aliases.end() ? name : alias->second;
}

class FileReader {
public:
    FileReader(std::string name, File& file) : name_(std::move(name)), file_(file) {}

    void Read(const std::string& text) {
        lines_ = ReadLines(text);
        std::erase_if(lines_, [](const TextLine& line) { return line.Word(0) == "alias"; });
        if (lines_.empty()) return Fault(1, "the file is empty");
        std::size_t at = 0;
        file_.root = Node(at);
        if (at < lines_.size()) Fault(lines_[at].number, "only one node may stand at the left edge");
    }

private:
    LayoutNode Node(std::size_t& at) {
        const TextLine& line = lines_[at++];
        // The copy has to come first: the values, children and edits read below are laid over it.
        // Kind, file and line are replaced too, while copied children keep the file and line they
        // came from.
        LayoutNode node = Begin(line);
        node.kind = line.Word(0).empty() ? node.kind : line.Word(0);
        node.file = name_, node.line = line.number;
        ReadName(line, node);
        TakeValues(line, 2, node);
        Inside(line.indent, at, node);
        return node;
    }

    LayoutNode Begin(const TextLine& line) {
        const std::string* like = line.Value("like");
        if (!like) like = line.Value("use");
        if (!like) return {};
        std::vector<LayoutFault> ignored;
        // For "like=Button" in "Popup/Ok" this tries "Button", "Popup/Button" and "Style/Button",
        // and the first that exists is used. If that one has no usable root, for example because
        // it is still being read, the search ends with a fault.
        for (const std::string& name : {*like, name_.substr(0, name_.rfind('/') + 1) + *like, "Style/" + *like}) {
            if (!LayoutFiles::Has(name)) continue;
            const LayoutNode* other = LayoutFiles::Find(name, ignored);
            if (!other) break;
            file_.uses.insert(ShortName(name));
            return *other;
        }
        Fault(line.number, "no layout to begin from: " + *like);
        return {};
    }

    void ReadName(const TextLine& line, LayoutNode& node) {
        std::string name = line.Word(1);
        std::size_t bracket = name.find('[');
        // For "Item[12]" the bracket is at 4 and the size is 8, so 8 - 4 - 2 = 2 characters are
        // parsed and the count is 12. A name without a bracket gets count 0.
        node.count =
            bracket == name.npos ? 0 : ParseInt(std::string_view(name).substr(bracket + 1, name.size() - bracket - 2));
        node.name = name.substr(0, bracket);
        if (node.name.empty()) Fault(line.number, "a node needs a name");
    }

    void TakeValues(const TextLine& line, std::size_t firstWord, LayoutNode& node) {
        // Bare words become keys with an empty value, so test for them with Value() != nullptr,
        // not by their text.
        for (std::size_t i = firstWord; i < line.words.size(); ++i) node.Set(line.words[i], "");
        for (auto& [key, value] : line.values)
            if (key != "like" && key != "use") node.Set(key, value);
    }

    // Consumes the lines indented deeper than `indent` and leaves `at` on the first one that is
    // not, which belongs to a node further out.
    void Inside(int indent, std::size_t& at, LayoutNode& node) {
        while (at < lines_.size() && lines_[at].indent > indent) {
            const TextLine& line = lines_[at];
            std::string kind = line.Word(0);
            if (kind == "set") {
                for (auto& pair : line.values) node.sets.push_back(pair);
                ++at;
            } else if (kind == "drop") {
                for (std::size_t i = 1; i < line.words.size(); ++i) Drop(line, node, line.words[i]);
                ++at;
            } else if (kind == "in") {
                ++at;
                // If the name is not found, the nested lines are still read into a throwaway node,
                // so that they don't end up as children of this one.
                LayoutNode unknown, *inner = node.Find(line.Word(1));
                if (!inner) Fault(line.number, "no node " + line.Word(1) + " here"), inner = &unknown;
                TakeValues(line, 2, *inner);
                Inside(line.indent, at, *inner);
            } else {
                node.children.push_back(Node(at));
            }
        }
    }

    // Removes all direct children with this name. If there are none, it goes down into the first
    // child whose subtree has the name, so equal names in later branches stay.
    void Drop(const TextLine& line, LayoutNode& node, const std::string& name) {
        std::size_t before = node.children.size();
        std::erase_if(node.children, [&](const LayoutNode& child) { return child.name == name; });
        if (node.children.size() != before) return;
        for (LayoutNode& child : node.children)
            if (child.Find(name)) return Drop(line, child, name);
        Fault(line.number, "no node " + name + " to drop");
    }

    void Fault(int line, std::string text) { file_.faults.push_back({name_, line, std::move(text)}); }

    std::string name_;
    File& file_;
    std::vector<TextLine> lines_;
};

}  // namespace

const std::string* LayoutNode::Value(std::string_view key) const {
    for (auto& [name, value] : values)
        if (name == key) return &value;
    return nullptr;
}

void LayoutNode::Set(std::string_view key, std::string value) {
    for (auto& [name, old] : values)
        if (name == key) {
            old = std::move(value);
            return;
        }
    values.emplace_back(key, std::move(value));
}

// Searches depth first and does not test the node itself; with duplicate names, the first in file
// order is returned.
LayoutNode* LayoutNode::Find(std::string_view wanted) {
    for (LayoutNode& child : children) {
        if (child.name == wanted) return &child;
        if (LayoutNode* found = child.Find(wanted)) return found;
    }
    return nullptr;
}

bool LayoutFiles::Has(std::string_view resource) {
    std::string name = ShortName(resource);
    return files.contains(name) || Files::Exists(FileName(name));
}

std::string LayoutFiles::PathOf(std::string_view resource) { return FileName(ShortName(resource)); }

// Returns null for a file that can't be read, is still being read or has no named root. The file's
// faults are appended on each call, not just when it is parsed. The pointer is valid until
// TakeSaved drops the entry.
const LayoutNode* LayoutFiles::Find(std::string_view resource, std::vector<LayoutFault>& faults) {
    std::string name = ShortName(resource);
    auto found = files.find(name);
    if (found == files.end()) {
        auto text = Files::Read(FileName(name));
        if (!text) return nullptr;
        // The entry must exist before parsing, so that a layout that includes itself finds it busy
        // instead of recursing forever. Nested lookups may add entries meanwhile, which is fine
        // because std::map keeps references to its elements valid.
        found = files.emplace(name, File()).first;
        std::error_code error;
        found->second.saved = std::filesystem::last_write_time(FileName(name), error);
        FileReader(name, found->second).Read(*text);
        found->second.busy = false;
    }
    File& file = found->second;
    faults.insert(faults.end(), file.faults.begin(), file.faults.end());
    return file.busy || file.root.name.empty() ? nullptr : &file.root;
}

std::vector<std::string> LayoutFiles::All() {
    std::vector<std::string> all;
    for (const std::string& name : Files::List(Folder(), true))
        if (name.ends_with(".ui")) all.push_back(name.substr(0, name.size() - 3));
    return all;
}

std::vector<std::string> LayoutFiles::TakeSaved() {
    std::set<std::string> changed;
    for (auto& [name, file] : files) {
        std::error_code error;
        auto saved = std::filesystem::last_write_time(FileName(name), error);
        // A file whose time can't be read, such as one that is missing at the moment, keeps its
        // cached tree.
        if (!error && saved != file.saved) changed.insert(name);
    }
    // Repeats until a pass adds nothing. If A uses B, B uses C and C changed, the first pass adds
    // B, the second adds A and the third ends the loop.
    for (std::size_t before = 0; before != changed.size();) {  // adds all files that include a changed one
        before = changed.size();
        for (auto& [name, file] : files)
            for (const std::string& used : file.uses)
                if (changed.contains(used)) changed.insert(name);
    }
    for (const std::string& name : changed) files.erase(name);
    return {changed.begin(), changed.end()};
}

}  // namespace engine
