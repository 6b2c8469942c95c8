/*
 * Builds scene objects and widgets from a tree of layout nodes. For each node, `AddWidget` adds
 * the components and applies the properties, then `AddChildren` adds views, connects values and
 * handlers, makes parts and children, and joins the parts to their widget. A `Scope` collects the
 * named objects below a view until `BindFields` matches them with its fields. Mistakes in a file
 * are collected as faults while building goes on. `Refresh` applies a changed file to existing
 * objects, matched by name, and neither makes nor removes objects.
 */
#include "engine/widgets/LayoutBuilder.h"

#include <set>

#include "engine/base/Text.h"
#include "engine/widgets/LayoutHost.h"
#include "engine/widgets/LineText.h"
#include "engine/widgets/Theme.h"
#include "engine/widgets/UIPin.h"
#include "engine/widgets/ViewWires.h"
#include "engine/widgets/WidgetTable.h"
#include "engine/widgets/Widgets.h"

namespace engine {
namespace {

// "tween" and "fill" are absent because `AddChildren` handles them before a node gets to
// `AddWidget`.
const std::set<std::string_view> Kinds = {"node", "widget", "panel", "label",  "sprite", "texture", "button",
                                          "bar",  "slider", "input", "toggle", "grid",   "table",   "scroll"};

// A key that is missing here is reported as a fault. The keys of tweens, such as "from" and
// "time", aren't checked against this list.
const std::set<std::string_view> Keys = {
    "at",           "size",     "pin",      "pivot",     "turn",    "scale",   "color",   "alpha",     "hidden",
    "class",        "press",    "change",   "submit",    "swipe",   "touch",   "depth",   "clip",      "text",
    "font",         "letters",  "fit",      "align",     "lines",   "spacing", "sample",  "name",      "fill",
    "dir",          "gradient", "sheen",    "tiled",     "picture", "cover",   "gray",    "fade",      "needs",
    "icon",         "fore",     "back",     "thumb",     "value",   "inset",   "steps",   "cell",      "line",
    "hideInactive", "sort",     "columns",  "padding",   "bar",     "hint",    "limit",   "password",  "digits",
    "mark",         "group",    "on",       "sound",     "label",   "off",     "natural", "iconColor", "iconSize",
    "textColor",    "outline",  "disabled", "foreColor", "keeps",   "shows",   "key",     "cut"};

bool ReadPivot(std::string_view text, Pivot& pivot) {
    // Must have the same order as the enumerators of `Pivot`, because the index is converted
    // directly: "TR" has index 2 and becomes `Pivot(2)`.
    static constexpr std::string_view shorts[] = {"TL", "T", "TR", "L", "C", "R", "BL", "B", "BR"};
    for (int i = 0; i < 9; ++i)
        if (text == shorts[i] || text == NameOf(Pivot(i))) return pivot = Pivot(i), true;
    return false;
}

// Reads lengths such as "100%", "100%-40" and "340".
bool ReadLength(std::string_view text, float& part, float& rest) {
    // "340" gives part 0 and rest 340, "100%-40" gives part 1 and rest -40, and "100%" gives part
    // 1 and rest 0.
    part = rest = 0;
    std::size_t percent = text.find('%');
    if (percent == text.npos) return ReadNumbers(text, &rest, 1);
    if (!ReadNumbers(text.substr(0, percent), &part, 1)) return false;
    part /= 100;
    text.remove_prefix(percent + 1);
    // Only a plus is dropped. A minus stays, as the sign of the number.
    if (text.starts_with('+')) text.remove_prefix(1);
    return text.empty() || ReadNumbers(text, &rest, 1);
}

// Finds the member of an enumeration with this name, in upper or lower case.
template <class E>
bool ReadName(std::string_view text, E& value) {
    // Without a match, `value` stays as it was, which lets `LayoutBuilder::Name` return its
    // fallback.
    for (E candidate : EnumValues<E>())
        if (EqualsIgnoreCase(NameOf(candidate), text)) return value = candidate, true;
    return false;
}

}  // namespace

// Generated parts carry the file and line of the node they were made for, so their faults point
// there, too.
void LayoutBuilder::Fault(const LayoutNode& node, std::string text) {
    faults_.push_back({node.file, node.line, std::move(text)});
}

float LayoutBuilder::Number(const LayoutNode& node, std::string_view key, float fallback) {
    const std::string* text = node.Value(key);
    // `fallback` is a copy that the number read replaces, so without the key it is returned
    // unchanged.
    if (text && !ReadNumbers(*text, &fallback, 1)) Fault(node, fmt::format("{}={} is no number", key, *text));
    return fallback;
}

// Reads a number or a named depth, optionally with an addition: POPUP+1.
int LayoutBuilder::Depth(const LayoutNode& node) {
    // The node must have a depth, because the value is used without a check. "POPUP+1" gives the
    // name "POPUP", and the "1" after the plus is added to its depth. Without a plus, `name`
    // equals `text` and nothing is added.
    std::string text = *node.Value("depth"), name = text.substr(0, text.find('+'));
    std::optional<int> base = LayoutHost::DepthOf(name);
    // Not a known name, so the text must be a plain number such as "5".
    if (!base) return int(Number(node, "depth", 0));
    return *base + (name == text ? 0 : ParseInt(text.substr(name.size() + 1)));
}

glm::vec2 LayoutBuilder::Pair(const LayoutNode& node, std::string_view key, glm::vec2 fallback) {
    const std::string* text = node.Value(key);
    float both[3];
    int read = 0;
    if (!text) return fallback;
    // A single number counts for both axes: "2" gives {2, 2}, and "2,3" gives {2, 3}.
    if (!ReadNumbers(*text, both, 3, &read)) Fault(node, fmt::format("{}={} is no pair of numbers", key, *text));
    else fallback = {both[0], read > 1 ? both[1] : both[0]};
    return fallback;
}

template <class E>
E LayoutBuilder::Name(const LayoutNode& node, std::string_view key, E fallback) {
    const std::string* text = node.Value(key);
    if (text && !ReadName(*text, fallback)) Fault(node, fmt::format("{}={} is unknown", key, *text));
    return fallback;
}

// Accepts the beginning of a name, so "H" is enough for `Horizontal`. The first enumerator that
// fits wins, and an empty text is a fault.
template <class E>
E LayoutBuilder::Way(const LayoutNode& node, E fallback) {
    const std::string* text = node.Value("dir");
    if (!text) return fallback;
    for (E way : EnumValues<E>())
        if (!text->empty() && EqualsIgnoreCase(NameOf(way).substr(0, text->size()), *text)) return way;
    Fault(node, fmt::format("dir={} is unknown", *text));
    return fallback;
}

Color LayoutBuilder::ColorOf(const LayoutNode& node, std::string_view key, const Color& fallback) {
    const std::string* text = node.Value(key);
    Color color = fallback;
    if (text && !Theme::FindColor(*text, color)) Fault(node, "no colour " + *text);
    return color;
}

std::string LayoutBuilder::PreviewText(const std::string& samples, int index) const {
    std::vector<std::string> all = Split(samples, '|');
    // Wraps around when there are more copies than samples: of "a|b|c", index 4 shows "b", because
    // 4 % 3 is 1. `fillIndex_` shifts the choice for each copy of a filled layout.
    return all[std::size_t(index + fillIndex_) % all.size()];
}

SceneObject* LayoutBuilder::Build(const LayoutNode& node, SceneObject* parent) {
    // The root is inactive, so no component below it gets `Created` before the caller activates
    // it.
    SceneObject* object = SceneObject::NewInactive(node.name, parent);
    // Collects the names that stand below no view. They are bound to nothing.
    Scope none;
    AddWidget(node, *object);
    AddChildren(node, *object, none);
    return object;
}

SceneObject* LayoutBuilder::Make(const LayoutNode& node, SceneObject* parent, Scope& scope, int index) {
    SceneObject* object = SceneObject::New(node.name, parent);
    // The scope keeps the address of the node, so the node must stay in place until `BindFields`
    // has run for this scope.
    scope.nodes.emplace_back(&node, object);
    AddWidget(node, *object);
    // `AddWidget` has applied the node with index 0. A further copy applies it again, to get the
    // sample or picture for its own index.
    if (index) Apply(node, *object, index);
    AddChildren(node, *object, scope);
    if (node.Has("hidden")) object->SetActive(false);
    return object;
}

void LayoutBuilder::AddWidget(const LayoutNode& node, SceneObject& object) {
    std::string_view kind = node.kind;
    // An unknown kind still gives an object, so that its children are built and checked as well.
    if (!Kinds.contains(kind)) Fault(node, fmt::format("no kind of node: {}", kind));
    for (auto& [key, value] : node.values)
        if (!Keys.contains(key)) Fault(node, fmt::format("no such property: {}", key));
    // The first matching case adds the one widget of the object. A "node", "grid" or "table" gets
    // one only if it has a size.
    if (kind == "panel" || kind == "scroll") object.Add<UIPanel>();
    else if (kind == "label") object.Add<UILabel>();
    else if (kind == "sprite" || kind == "button" || kind == "input" || kind == "toggle") object.Add<UISprite>();
    else if (kind == "texture") object.Add<UITexture>();
    else if (kind == "bar" || kind == "slider") object.Add<UIProgressBar>();
    else if (kind == "widget" || node.Has("size")) object.Add<UIWidget>();
    // `Wire` relies on each button having a collider.
    if (kind == "button") object.Add<UICollider>(), object.Add<UIButton>();
    if (kind == "input") object.Add<UIInput>();
    if (kind == "toggle") object.Add<UIToggle>();
    if (kind == "grid") object.Add<UIGrid>();
    if (kind == "table") object.Add<UITable>();
    if (kind == "scroll") object.Add<UIScrollView>();
    // Comes after all components are added, because the steps of `Apply` look them up on the
    // object.
    Apply(node, object, 0);
}

void LayoutBuilder::AddChildren(const LayoutNode& node, SceneObject& object, Scope& outer) {
    Scope own{nullptr, &outer, {}};
    AddViews(node, object, own);
    // A node with a class opens a scope of its own for everything below it. Without one, its
    // children belong to the nearest view above.
    Scope& scope = own.view ? own : outer;
    // Comes before `Connect`, so that a changed value is stored before other handlers read it.
    Wire(node, object, scope);
    // A view on this very object is asked for the handler first, since the scope is already its
    // own.
    Connect(node, object, scope);
    parts_.push_back(PartsOf(node));  // kept in memory, because the scope points to the nodes
    // `Make` adds to `parts_` as well, but the loop took its range at the start and stays with the
    // parts of this node.
    for (const LayoutNode& part : parts_.back()) Make(part, &object, scope, 0);
    for (const LayoutNode& child : node.children) {
        if (child.kind == "tween") AddTween(child, object);
        else if (child.kind == "fill") {
            // Another layout is filled in only for previews. A count of 0 means one copy.
            for (int i = 0; preview_ && i < std::max(child.count, 1); ++i)
                if (const LayoutNode* other = LayoutFiles::Find(child.name, faults_)) {
                    // Has neither a view nor an outer scope, so names in the other layout aren't
                    // matched with the fields of this view, and its handlers aren't looked up
                    // here.
                    Scope apart;
                    fillIndex_ = i;
                    Make(*other, &object, apart, 0);
                    fillIndex_ = 0;
                }
        } else
            for (int i = 0; i < std::max(child.count, 1); ++i) Make(child, &object, scope, i);
    }
    // Grids and tables are arranged only now, because their cells didn't exist before.
    if (auto* grid = object.Get<UIGrid>()) grid->Reposition();
    if (auto* table = object.Get<UITable>()) table->Reposition();
    // Must follow the loops above, since it looks for the parts among the children.
    JoinParts(node, object);
    // An empty scroll view has nothing to place yet.
    if (auto* scroll = object.Get<UIScrollView>(); scroll && object.ChildCount()) {
        scroll->ResetPosition();
        if (scroll->movement == ScrollMovement::Vertical && !node.Has("bar"))
            SceneObject::New("_mark", &object)->Add<UIScrollMark>();
    }
    // Runs when everything below the view exists. Views further down have finished their own
    // binding by then. Their own objects are listed in this scope, but what lies below them is
    // not.
    if (own.view) BindFields(node, own);
}

void LayoutBuilder::AddViews(const LayoutNode& node, SceneObject& object, Scope& own) {
    const std::string* names = node.Value("class");
    if (!names) return;
    // "class" can list several views, separated by commas. They all sit on the same object, but
    // the first one owns the scope and gets its fields bound.
    for (const std::string& name : Split(*names, ',')) {
        if (UIView::Maker make = UIView::FindClass(name)) {
            UIView* view = make(object);
            if (!own.view) own.view = view;
        } else {
            Fault(node, "no class " + name);
        }
    }
}

void LayoutBuilder::BindFields(const LayoutNode& node, Scope& scope) {
    UIView& view = *scope.view;
    std::set<std::string_view> known;
    for (const UIView::Field& field : view.Fields()) {
        known.insert(field.name);
        int bound = 0;
        for (auto& [from, object] : scope.nodes) {
            if (from->name != field.name) continue;
            // `set` stores the object in the field and returns false if the object doesn't fit the
            // field's type. Only a list may take several nodes of one name, except that a node
            // with a count repeats on purpose and isn't reported.
            if (!field.set(field.at, *object))
                Fault(*from, fmt::format("{} is another kind than the code's", field.name));
            else if (++bound > 1 && !field.list && from->count == 0)
                Fault(*from, fmt::format("{} stands here twice", field.name));
            // With `OwnHolder`, the view's code acts on the parent of the object. The parent
            // therefore can't be the view itself, and it may have other children only if the field
            // is a list.
            SceneObject* holder = object->Parent();
            if (field.need == UIView::Need::OwnHolder &&
                (holder == &view.Object() || (holder->ChildCount() > 1 && !field.list)))
                Fault(*from, fmt::format("{} needs a holder of its own, which the code hides or moves", field.name));
        }
        // A field with another need may stay unbound without a fault.
        if (!bound && field.need == UIView::Need::Always)
            Fault(node, fmt::format("{} is missing, which {} needs", field.name, *node.Value("class")));
    }
    // Finds names in the file that the code doesn't know, such as misspelled ones. A leading
    // underscore, as in "_icon", marks a name that needs no field.
    for (auto& [from, object] : scope.nodes)
        if (!from->name.starts_with('_') && !known.contains(from->name))
            Fault(*from, fmt::format("{} has no {}", *node.Value("class"), from->name));
    for (auto& [key, text] : node.sets) {
        bool set = false;
        // The first view on the object that accepts the value gets it, and the views after it
        // aren't asked.
        for (UIView* each : view.Object().GetAll<UIView>()) set = set || each->SetValue(key, text);
        if (!set) Fault(node, fmt::format("set {}={}: no such value in {}", key, text, *node.Value("class")));
    }
    // Comes last, so that `Bound` finds the fields bound and the values set.
    for (UIView* each : view.Object().GetAll<UIView>()) each->Bound();
}

// Runs once when the object is made, again for further copies, and on each refresh, so its steps
// must cope with an object that is already set up. The index matters only to the steps that choose
// between samples or pictures.
void LayoutBuilder::Apply(const LayoutNode& node, SceneObject& object, int index) {
    ApplyWidget(node, object);
    ApplyPlace(node, object);
    ApplyLabel(node, object, index);
    ApplyPicture(node, object, index);
    ApplyGroup(node, object);
    ApplyBar(node, object);
}

void LayoutBuilder::ApplyPlace(const LayoutNode& node, SceneObject& object) {
    glm::vec2 at = Pair(node, "at", {0, 0}), part(0), rest(0);
    std::optional<Pivot> pin;
    if (const std::string* text = node.Value("pin")) {
        Pivot pivot = Pivot::Center;
        if (!ReadPivot(*text, pivot)) Fault(node, "pin=" + *text + " is unknown");
        pin = pivot;
    }
    const std::string* given = node.Value("size");
    // Panels and scroll views fill their parent unless the file gives a size.
    std::string size = given ? *given : node.kind == "panel" || node.kind == "scroll" ? "100%x100%" : "";
    UIWidget* widget = WidgetOn(object);
    if (!size.empty()) {
        // "100%-40x80" is cut at the "x" and gives part {1, 0} and rest {-40, 80}. Without an "x",
        // the one length counts for both axes.
        std::size_t x = size.find('x');
        if (!ReadLength(size.substr(0, x), part.x, rest.x) ||
            !ReadLength(x == size.npos ? size : size.substr(x + 1), part.y, rest.y))
            Fault(node, "size=" + size + " is no size");
        // This is the size if it has no percentages. Otherwise the `UIPin` below gets both `part`
        // and `rest`.
        if (widget) widget->SetSize(rest);
    }
    auto* tied = object.Get<UIPin>();
    float needs = Number(node, "needs", 0);
    // Only a pin, a percentage or `needs` calls for a `UIPin`. Other objects simply stand at their
    // local position.
    if (pin || part != glm::vec2(0) || needs > 0) {
        if (!tied) tied = object.Add<UIPin>();
        tied->pin = pin, tied->at = at, tied->part = part, tied->rest = rest, tied->needs = needs;
        // Here the `UIPin` is only there for the size or for `needs`, so "at" remains the plain
        // local position.
        if (!pin) object.transform.SetLocalPosition({at, 0});
        tied->Resolve();
    } else {
        // Reached with a `UIPin` only on a refresh, when the file no longer asks for one.
        if (tied) Destroy(tied);
        object.transform.SetLocalPosition({at, 0});
    }
    // The z axis keeps its scale of 1, so "2" gives {2, 2, 1}.
    if (node.Has("scale")) object.transform.SetLocalScale({Pair(node, "scale", {1, 1}), 1});
    if (node.Has("turn")) object.transform.SetLocalAngles({0, 0, Number(node, "turn", 0)});
}

void LayoutBuilder::ApplyWidget(const LayoutNode& node, SceneObject& object) {
    UIWidget* widget = WidgetOn(object);
    // Stands before the check for a widget, so that an object without one can be touched, too.
    // "100" gives an area from -50 to 50 on both axes, and an empty value adds the collider
    // without setting its area.
    if (const std::string* touch = node.Value("touch")) {
        auto* collider = object.GetOrAdd<UICollider>();
        glm::vec2 half = touch->empty() ? glm::vec2(0) : Pair(node, "touch", {0, 0}) / 2.0f;
        if (!touch->empty()) collider->SetArea({-half.x, -half.y, half.x, half.y});
    }
    if (!widget) return;
    if (const std::string* text = node.Value("pivot")) {
        Pivot pivot = Pivot::Center;
        if (!ReadPivot(*text, pivot)) Fault(node, "pivot=" + *text + " is unknown");
        widget->SetPivot(pivot);
    }
    if (node.Has("color")) widget->SetColor(ColorOf(node, "color", Color::White));
    if (node.Has("alpha")) widget->SetAlpha(Number(node, "alpha", 1));
    // The cast below isn't checked, so it relies on `IsPanel` being true only for a `UIPanel`.
    if (!widget->IsPanel()) return;
    auto& panel = static_cast<UIPanel&>(*widget);
    if (node.Has("depth")) panel.SetDepth(Depth(node));
    // Set on each call, so a refresh also turns clipping off when "clip" was removed. A scroll
    // view clips in any case.
    panel.SetClipping(node.Has("clip") || node.kind == "scroll");
}

void LayoutBuilder::ApplyLabel(const LayoutNode& node, SceneObject& object, int index) {
    auto* label = dynamic_cast<UILabel*>(WidgetOn(object));
    if (!label) return;
    const std::string* font = node.Value("font");
    if (font && !Theme::HasFont(*font)) Fault(node, "no font " + *font);
    label->SetFont(font ? *font : "text");
    // `ApplyWidget` has set colour and alpha before. Setting them after `SetFont` gives the file
    // the last word.
    if (node.Has("color")) label->SetColor(ColorOf(node, "color", Color::White));
    if (node.Has("alpha")) label->SetAlpha(Number(node, "alpha", 1));
    label->SetLetterSize(Number(node, "letters", 0));
    label->SetFit(Name(node, "fit", Fit::Shrink));
    label->SetMaxLines(int(Number(node, "lines", 0)));
    label->SetLineSpacing(Number(node, "spacing", 0));
    // -1 is left, 0 is the centre and 1 is right. A value other than "L" or "R" centres the text.
    if (const std::string* align = node.Value("align")) label->SetAlign(*align == "L" ? -1 : *align == "R" ? 1 : 0);
    if (node.Has("outline")) label->SetEffect(true, ColorOf(node, "outline", Color::Black));
    const std::string *text = node.Value("text"), *sample = node.Value("sample");
    // In a preview, the sample wins over the text. Otherwise "@ok" sets the key "ok", and other
    // text is shown as it stands.
    if (preview_ && sample) label->SetText(PreviewText(*sample, index));
    else if (text && text->starts_with('@')) label->SetKey(text->substr(1));
    else label->SetText(text ? *text : "");
    // Checked even if a sample is shown, so that a preview reports missing texts as well.
    if (text && text->starts_with('@') && !LayoutHost::HasText(text->substr(1))) Fault(node, "no text for " + *text);
}

void LayoutBuilder::ApplyPicture(const LayoutNode& node, SceneObject& object, int index) {
    // Stays null outside previews, so the samples never get into the game.
    const std::string* sample = preview_ ? node.Value("sample") : nullptr;
    if (auto* texture = dynamic_cast<UITexture*>(WidgetOn(object))) {
        const std::string* picture = sample ? sample : node.Value("picture");
        // Separates alternatives outside previews, too: "a|b" gives the first copy "a" and the
        // second one "b".
        if (picture) texture->SetPicture("03_UI_Assets/TexturesUI/" + PreviewText(*picture, index));
        texture->SetCover(node.Has("cover"));
        texture->SetGray(node.Has("gray"));
        texture->SetFade(node.Has("fade") ? 0.18f : 0);
        texture->SetCut(Number(node, "cut", 0));
        return;
    }
    auto* sprite = dynamic_cast<UISprite*>(WidgetOn(object));
    if (!sprite) return;
    // Only for a plain sprite does the sample name a picture. For a button or an input it is text,
    // which `PartsOf` passes on to the label.
    const std::string* name = sample && node.kind == "sprite" ? sample : node.Value("name");
    if (name) {
        std::string wanted = PreviewText(*name, index);
        // An empty name is allowed and isn't reported.
        if (!wanted.empty() && !Theme::HasSprite(wanted)) Fault(node, "no sprite " + wanted);
        sprite->SetSprite(wanted);
    }
    // A sprite without a size in the file takes the size of its picture. "natural" asks for that
    // even if a size is given.
    if (node.Has("natural") || (!node.Has("size") && name)) sprite->SizeToSprite();
    if (node.Has("tiled")) sprite->SetDraw(SpriteDraw::Tiled);
    if (node.Has("sheen")) sprite->SetSheen(true);
    if (node.Has("dir")) sprite->SetFillDirection(Name(node, "dir", FillDirection::LeftToRight));
    if (node.Has("fill")) sprite->SetFill(Number(node, "fill", 1));
    if (const std::string* gradient = node.Value("gradient")) {
        // The colour before the comma is the top one, and the one after it is the bottom one.
        std::size_t comma = gradient->find(',');
        Color top, bottom;
        if (comma == gradient->npos || !Theme::FindColor(gradient->substr(0, comma), top) ||
            !Theme::FindColor(gradient->substr(comma + 1), bottom))
            Fault(node, "gradient=" + *gradient + " needs two colours");
        sprite->SetGradient(true, top, bottom);
    }
}

void LayoutBuilder::ApplyGroup(const LayoutNode& node, SceneObject& object) {
    // The default for grids and tables. A scroll view chooses its own default below.
    Pivot pivot = Pivot::TopLeft;
    const std::string* text = node.Value("pivot");
    if (text) ReadPivot(*text, pivot);
    glm::vec2 cell = Pair(node, "cell", {100, 100});
    if (auto* grid = object.Get<UIGrid>()) {
        grid->cellWidth = cell.x, grid->cellHeight = cell.y;
        grid->pivot = pivot;
        grid->maxPerLine = int(Number(node, "line", 0));
        grid->hideInactive = node.Has("hideInactive");
        grid->sortByName = node.Has("sort");
        // Uses `Way`, so "V" is enough to arrange the cells vertically.
        grid->arrangement = Way(node, Arrangement::Horizontal);
    }
    if (auto* table = object.Get<UITable>()) {
        table->columns = int(Number(node, "columns", 1));
        table->padding = Pair(node, "padding", {0, 0});
        table->pivot = pivot;
        // Tables always leave out inactive children, while a grid does so only with
        // "hideInactive".
        table->hideInactive = true;
        table->sortByName = node.Has("sort");
    }
    if (auto* scroll = object.Get<UIScrollView>()) {
        scroll->movement = Way(node, ScrollMovement::Vertical);
        scroll->margin = Number(node, "padding", 0);
        // Without a given pivot, the content starts at the top, or at the left if the view scrolls
        // horizontally.
        scroll->contentPivot = text ? pivot : Pivot::Top;
        if (!text && scroll->movement == ScrollMovement::Horizontal) scroll->contentPivot = Pivot::Left;
        // For a scroll view, "pivot" means the content. `ApplyWidget` has already put it on the
        // panel, so this sets the panel back to its centre.
        static_cast<UIPanel&>(*WidgetOn(object)).SetPivot(Pivot::Center);
    }
}

void LayoutBuilder::ApplyBar(const LayoutNode& node, SceneObject& object) {
    auto* bar = dynamic_cast<UIProgressBar*>(WidgetOn(object));
    if (!bar) return;
    bar->SetDirection(Name(node, "dir", FillDirection::LeftToRight));
    bar->SetInset(Number(node, "inset", 0));
    bar->SetSteps(int(Number(node, "steps", 0)));
    // Without a value, a preview shows the bar at 0.7, so that both its filled and its empty part
    // can be seen.
    bar->SetValue(Number(node, "value", preview_ ? 0.7f : 1), false);
}

// Describes the pieces of a bar, slider, button, toggle or input as nodes, so that they are built
// like nodes from a file. `Refresh` calls this again and matches the result by name, so the same
// node must give the same names.
std::vector<LayoutNode> LayoutBuilder::PartsOf(const LayoutNode& node) {
    std::vector<LayoutNode> parts;
    auto add = [&](std::string kind, std::string name) -> LayoutNode& {
        // The returned reference holds only until the next `add`, which may move the vector's
        // elements.
        parts.push_back({std::move(kind), std::move(name), 0, {}, {}, {}, node.file, node.line});
        return parts.back();
    };
    // Copies a property to the part, where it may have another name. With neither a value nor a
    // fallback, the key stays unset and the part uses its own default.
    auto pass = [&](LayoutNode& part, std::string_view from, std::string_view to, std::string fallback = "") {
        const std::string* value = node.Value(from);
        if (value || !fallback.empty()) part.Set(to, value ? *value : fallback);
    };
    const std::string* icon = node.Value("icon");
    bool letters = node.Has("text") || node.Has("label");
    if (node.kind == "bar" || node.kind == "slider") {
        // Makes only the pieces that the file gives a sprite for.
        for (auto [key, name] : {std::pair("back", "_back"), std::pair("fore", "_fore"), std::pair("thumb", "_thumb")})
            if (const std::string* sprite = node.Value(key)) {
                LayoutNode& part = add("sprite", name);
                part.Set("name", *sprite);
                // `key` is a plain character pointer, so it is compared as a `string_view` to
                // compare the text and not the address.
                if (key == std::string_view("fore")) pass(part, "foreColor", "color");
            }
    } else if (node.kind == "button" && icon) {
        float size = Number(node, "iconSize", 48);
        LayoutNode& part = add("sprite", "_icon");
        part.Set("name", *icon);
        part.Set("size", fmt::format("{}x{}", size, size));
        pass(part, "iconColor", "color");
        // Beside a text, the icon moves to the left edge. Alone it stays in the centre.
        if (letters) part.Set("pin", "L"), part.Set("at", "28,0");
    } else if (node.kind == "toggle") {
        pass(add("sprite", "_mark"), "mark", "name", "Check");
    }
    // An input always gets a label, but a button only if it has a text or a name for the label.
    if (node.kind == "input" || (node.kind == "button" && letters)) {
        // A name given by "label" lets a field of the view bind to the text. The default starts
        // with an underscore, so `BindFields` doesn't expect a field for it.
        const std::string* name = node.Value("label");
        bool field = node.kind == "input";
        LayoutNode& part = add("label", name ? *name : "_text");
        // With an icon of 48 and an inset of 24, `left` is 84 and `edge` is 24. The size becomes
        // "100%-108x100%-24" and "at" becomes "30,0". In a button 300 wide, the label is then 192
        // wide, with 84 free on the left and 24 on the right.
        float edge = Number(node, "inset", 24), left = icon ? Number(node, "iconSize", 48) + 36 : edge;
        part.Set("size", fmt::format("100%-{}x100%-{}", left + edge, field ? 8 : 24));
        part.Set("at", fmt::format("{},0", (left - edge) / 2));
        pass(part, "text", "text");
        pass(part, "font", "font", field ? "text" : "button");
        pass(part, "textColor", "color");
        pass(part, "letters", "letters");
        // Text starts at the left in an input or beside an icon, and is centred in other buttons.
        pass(part, "align", "align", field || icon ? "L" : "C");
        if (preview_) pass(part, "sample", "sample");
    }
    return parts;
}

void LayoutBuilder::JoinParts(const LayoutNode& node, SceneObject& object) {
    auto part = [&](std::string_view name) -> UISprite* {
        // Looks only at direct children, and the first one with the name counts, whether it was
        // generated or comes from the file.
        for (std::size_t i = 0; i < object.ChildCount(); ++i)
            if (object.Child(i)->name == name) return object.Child(i)->Get<UISprite>();
        return nullptr;
    };
    if (auto* bar = dynamic_cast<UIProgressBar*>(WidgetOn(object))) {
        // A piece that no child provides is passed as null.
        bar->SetParts(part("_fore"), part("_back"), part("_thumb"));
        bar->SetSlider(node.kind == "slider");
    }
    if (auto* toggle = object.Get<UIToggle>()) {
        toggle->SetMark(part("_mark"));
        toggle->group = int(Number(node, "group", 0));
        toggle->SetOn(node.Has("on"), false);
    }
    if (auto* input = object.Get<UIInput>()) {
        const std::string* hint = node.Value("hint");
        // A hint such as "@name" is translated once, at this point, and stored as text.
        if (hint) input->hint = hint->starts_with('@') ? LayoutHost::Translate(hint->substr(1)) : *hint;
        input->characterLimit = int(Number(node, "limit", 0));
        input->password = node.Has("password"), input->digitsOnly = node.Has("digits");
        // Must include inactive objects, because the layout isn't active yet while it is built.
        input->SetLabel(object.GetInChildren<UILabel>(true));
    }
    if (auto* button = object.Get<UIButton>()) {
        if (const std::string* sound = node.Value("sound")) button->sound = *sound;
        if (node.Has("disabled")) button->SetEnabled(false);
    }
}

void LayoutBuilder::Connect(const LayoutNode& node, SceneObject& object, Scope& scope) {
    for (std::string_view key : {"press", "change", "submit", "swipe"}) {
        const std::string* name = node.Value(key);
        if (!name) continue;
        UIView* owner = nullptr;
        const std::function<void()>* handler = nullptr;
        // Asks the nearest view first and then the views around it. The first one that has the
        // handler becomes the owner.
        for (Scope* at = &scope; at && !handler; at = at->outer)
            if (at->view && (handler = at->view->FindHandler(*name))) owner = at->view;
        std::function<void()> opens;
        // If no view has a handler of that name, "press" may also name a view class, which is then
        // opened as a popup. The name is copied, since the function outlives the node.
        if (!handler && key == "press" && scope.view && UIView::FindClass(*name)) {
            opens = [popup = *name] { LayoutHost::Open(popup); };
            handler = &opens, owner = scope.view;
        }
        if (!handler) {
            // Without a view in this scope, there is nobody who should have the handler, so that
            // isn't reported.
            if (scope.view) Fault(node, fmt::format("no handler {}", *name));
            continue;
        }
        // Copies the function, because `handler` may point to `opens`, which ends with this round
        // of the loop. A change is passed on even if the view can't hear at the moment, and the
        // other events are dropped then. The arguments of the event are ignored.
        auto call = [handler = *handler, from = &object, always = key == "change"](auto&&...) {
            if (always || UIView::CanHear(*from)) UITouch::Send(from, handler);
        };
        auto* bar = dynamic_cast<UIProgressBar*>(WidgetOn(object));
        // A button reports the press itself. Another object gets a collider for it if it has none.
        if (key == "press" && object.Get<UIButton>()) object.Get<UIButton>()->OnClick.Add(owner, call);
        else if (key == "press") object.GetOrAdd<UICollider>()->OnClick.Add(owner, call);
        else if (key == "swipe") object.GetOrAdd<UICollider>()->OnSwipe.Add(owner, call);
        else if (key == "submit" && object.Get<UIInput>()) object.Get<UIInput>()->OnSubmit.Add(owner, call);
        else if (key == "change" && object.Get<UIInput>()) object.Get<UIInput>()->OnChange.Add(owner, call);
        else if (key == "change" && object.Get<UIToggle>()) object.Get<UIToggle>()->OnChange.Add(owner, call);
        else if (key == "change" && bar) bar->OnChange.Add(owner, call);
        else Fault(node, fmt::format("a {} has no {}", node.kind, key));
        if (auto* collider = object.Get<UICollider>(); collider && key == "press") collider->handler = *name;
    }
}

void LayoutBuilder::Wire(const LayoutNode& node, SceneObject& object, Scope& scope) {
    for (std::string_view word : {"keeps", "shows"}) {
        const std::string* text = node.Value(word);
        if (!text) continue;
        // "mode:hard" gives the value "mode" and the text "hard" to compare it with. Without a
        // colon, "shows" compares with "true".
        std::vector<std::string> parts = Split(*text, ':');
        UIView* view = nullptr;
        // The nearest view that has the value wins, as with handlers.
        for (Scope* at = &scope; at && !view; at = at->outer)
            if (at->view && at->view->HasValue(parts[0])) view = at->view;
        if (!view) Fault(node, fmt::format("{}={}: no such value", word, *text));
        else if (preview_) continue;  // previews show what the file says
        else if (word == "shows")
            ViewWires::Of(*view).Show(*view, parts[0], parts.size() > 1 ? parts[1] : "true", object);
        else if (!ViewWires::Of(*view).Keep(*view, parts[0], object))
            Fault(node, fmt::format("a {} keeps no value", node.kind));
    }
    // An unknown name is reported and gives `None`, so nothing is connected below.
    engine::Key key = Name(node, "key", Key::None);
    if (key == Key::None) return;
    if (!scope.view || !object.Get<UIButton>()) return Fault(node, "only the button of a view has a key");
    ViewWires::Of(*scope.view).Press(key, *object.Get<UICollider>());
}

void LayoutBuilder::AddTween(const LayoutNode& node, SceneObject& object) {
    UITween* tween = nullptr;
    bool color = node.name == "color";
    // For a colour tween, "from" and "to" name colours. Reading them as numbers would report a
    // fault.
    glm::vec2 from = color ? glm::vec2(0) : Pair(node, "from", {0, 0}),
              to = color ? glm::vec2(0) : Pair(node, "to", {0, 0});
    if (node.name == "alpha") {
        auto* made = object.Add<TweenAlpha>();
        // Alpha needs a single number, so only the first one is used.
        made->from = from.x, made->to = to.x, tween = made;
    } else if (node.name == "scale") {
        auto* made = object.Add<TweenScale>();
        made->from = {from, 1}, made->to = {to, 1}, tween = made;
    } else if (node.name == "position") {
        auto* made = object.Add<TweenPosition>();
        made->from = {from, 0}, made->to = {to, 0}, tween = made;
    } else if (node.name == "rotation") {
        auto* made = object.Add<TweenRotation>();
        // The angle turns about the z axis, like "turn" does for an object.
        made->from = {0, 0, from.x}, made->to = {0, 0, to.x}, tween = made;
    } else if (color) {
        auto* made = object.Add<TweenColor>();
        made->from = ColorOf(node, "from", Color::White), made->to = ColorOf(node, "to", Color::White), tween = made;
    } else {
        // Returns here, because `tween` would still be null below.
        return Fault(node, "no tween " + node.name);
    }
    tween->duration = Number(node, "time", 1), tween->delay = Number(node, "delay", 0);
    tween->ease = Name(node, "ease", Ease::InOut), tween->style = Name(node, "style", TweenStyle::Once);
    // The tween exists but is disabled until something enables it.
    if (node.Has("off")) tween->SetEnabled(false);
}

// Applies properties only. Handlers, wired values, bound fields, tweens and "hidden" stay as they
// were built, so a change to those shows only in a newly created layout.
void LayoutBuilder::Refresh(const LayoutNode& node, SceneObject& object) {
    Apply(node, object, 0);
    // The parts are worked out anew, because a button's text or icon gets to its label or sprite
    // only through them. The temporary nodes may go afterwards, since no scope keeps their
    // addresses here.
    RefreshChildren(PartsOf(node), object);
    RefreshChildren(node.children, object);
    JoinParts(node, object);
    // Comes after the children, whose sizes may have changed.
    if (auto* grid = object.Get<UIGrid>()) grid->Reposition();
    if (auto* table = object.Get<UITable>()) table->Reposition();
}

void LayoutBuilder::RefreshChildren(const std::vector<LayoutNode>& nodes, SceneObject& object) {
    // Ensures that each child is refreshed by one node only. If two nodes have the same name, the
    // first takes the first such child and the second takes the next one.
    std::set<SceneObject*> done;
    for (const LayoutNode& node : nodes)
        for (SceneObject* child : object.Children())
            if (child->name == node.name && done.insert(child).second) {
                Refresh(node, *child);
                // A node with a count made several objects, so it goes on to refresh the others of
                // that name.
                if (!node.count) break;
            }
}

}  // namespace engine
