/*
 * Turns a resource name into widgets on the screen. `FindRoot` reads the node tree from a file or
 * makes one from a view class, `LayoutBuilder` builds it, and `Create` names, records and shows
 * the result. The records hold a `Ref`, so they don't keep a layout alive. `Shown` lists the
 * active ones, and `LookForSaved` applies saved files to those that still exist.
 */
#include "engine/widgets/Layout.h"

#include <cxxabi.h>

#include <filesystem>

#include "engine/base/Files.h"
#include "engine/base/Log.h"
#include "engine/render/Window.h"
#include "engine/scene/Time.h"
#include "engine/widgets/LayoutBuilder.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIRoot.h"

namespace engine {
namespace {

bool preview = false;

struct Made {
    std::string name;
    Ref<SceneObject> object;
};
std::vector<Made> made;

// Without a slash, `rfind` returns npos, and adding 1 wraps to 0, so the whole name remains.
// "Popup/PanelOk" gives "PanelOk".
std::string_view LastPart(std::string_view resource) { return resource.substr(resource.rfind('/') + 1); }

bool FindRoot(std::string_view resource, std::string_view plainClass, LayoutNode& root,
              std::vector<LayoutFault>& faults) {
    if (const LayoutNode* node = LayoutFiles::Find(resource, faults)) {
        root = *node;
        return true;
    }
    std::string_view name = UIView::FindClass(LastPart(resource)) ? LastPart(resource) : plainClass;
    UIView::Maker make = UIView::FindClass(name);
    if (!make) return false;
    // The class needs an instance to take the content from. Its object is inactive, so `Created`
    // isn't called on it.
    SceneObject* scratch = SceneObject::NewInactive("plain");
    root.kind = "panel", root.name = LastPart(resource), root.file = resource;
    AddPlainContent(*make(*scratch), resource, root);
    root.Set("class", std::string(name));
    Destroy(scratch);
    return true;
}

}  // namespace

SceneObject* Layout::Create(std::string_view resource, SceneObject* parent, std::string_view plainClass) {
    std::vector<LayoutFault> faults;
    LayoutNode root;
    if (!FindRoot(resource, plainClass, root, faults)) {
        Log::Warn("Layout", "no layout {}", resource);
        return nullptr;
    }
    if (!parent) parent = &UIRoot::Get().Object();
    SceneObject* object = LayoutBuilder(faults, preview).Build(root, parent);
    object->name = LastPart(resource);
    object->layer = parent->layer;
    for (std::size_t i = 0; i < std::min<std::size_t>(faults.size(), 5); ++i)
        Log::Error("Layout", "{}:{}: {}", faults[i].file, faults[i].line, faults[i].text);
    // Drops records of destroyed layouts whenever the list holds 255, 511 and so on, instead of
    // searching it on each call.
    if (made.size() % 256 == 255) std::erase_if(made, [](const Made& each) { return !each.object; });
    made.push_back({std::string(resource), object});
    // `Build` returns an inactive object, so its components get `Created` only here, when the
    // whole tree, its name and its layer are set.
    if (!root.Has("hidden")) object->SetActive(true);
    return object;
}

std::vector<std::string> Layout::All() { return LayoutFiles::All(); }
std::vector<std::string> Layout::Shown() {
    std::vector<std::string> names;
    for (const Made& each : made)
        if (each.object && each.object->IsActiveInScene()) names.push_back(each.name);
    return names;
}

std::vector<LayoutFault> Layout::Check(std::string_view resource) {
    std::vector<LayoutFault> faults;
    LayoutNode root;
    if (!FindRoot(resource, {}, root, faults))
        return {{std::string(resource), 0, "no layout and no class of that name"}};
    SceneObject* scratch = SceneObject::NewInactive("check", &UIRoot::Get().Object());
    // Built without preview, because a preview skips the wiring of `keeps` and `shows` and would
    // miss some of its faults.
    LayoutBuilder(faults, false).Build(root, scratch);
    Destroy(scratch);
    return faults;
}

void Layout::LookForSaved() {
    static std::filesystem::file_time_type themeSaved;
    std::error_code error;
    std::filesystem::file_time_type newest;
    for (auto& entry : std::filesystem::directory_iterator(Files::ContentFolder() + "/ui/theme", error))
        newest = std::max(newest, entry.last_write_time(error));
    // The first call only stores the time, since there is nothing to compare it with yet.
    if (themeSaved != std::filesystem::file_time_type() && newest != themeSaved) Theme::Reload();
    themeSaved = newest;
    // Loops over a copy of `made`, so that a layout created during a refresh can't invalidate the
    // loop.
    for (const std::string& name : LayoutFiles::TakeSaved())
        for (const Made& each : std::vector<Made>(made)) {
            // Compares paths, because different resource names can stand for the same file.
            if (!each.object || LayoutFiles::PathOf(each.name) != LayoutFiles::PathOf(name)) continue;
            std::vector<LayoutFault> faults;
            if (const LayoutNode* root = LayoutFiles::Find(name, faults))
                LayoutBuilder(faults, preview).Refresh(*root, *each.object);
            for (const LayoutFault& fault : faults)
                Log::Warn("Layout", "{}:{}: {}", fault.file, fault.line, fault.text);
        }
}

// The variable exists only for its initialiser, which adds the handler before any root is created.
// The comma operator supplies its value.
[[maybe_unused]] static const bool updatesSaved = (UIRoot::OnCreated.Add([](UIRoot& root) {
    // `next` lives in the handler. It counts real time, so the search goes on while the game is
    // paused.
    Window::OnDraw.Add(&root, [next = 0.0](Canvas&) mutable {
        if (Time::Wall() < next) return;
        next = Time::Wall() + 1;
        Layout::LookForSaved();
    });
}),
                                                   true);

void Layout::SetPreview(bool on) { preview = on; }

std::string Layout::ShortName(const std::type_info& type) {
    int status = 0;
    char* name = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string text = status == 0 && name ? name : type.name();
    // The demangled name was allocated with malloc. Freeing null is allowed.
    std::free(name);
    return text;
}

}  // namespace engine
