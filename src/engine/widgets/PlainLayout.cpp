/*
 * Builds a simple layout for a view from nothing but its fields and handlers. Build first sets the
 * frame and title, then makes nodes for the fields, and last a grid of buttons for the handlers.
 * Single labels, bars, inputs, toggles and buttons become rows of caption and control, which wait
 * in rowNodes_ until the other fields are in the root. Box has to run first, because it may
 * replace the whole root and would discard children added earlier.
 */
#include <typeindex>

#include "engine/base/Text.h"
#include "engine/widgets/Layout.h"
#include "engine/widgets/LayoutBuilder.h"
#include "engine/widgets/Widgets.h"

namespace engine {
namespace {

constexpr float RowHeight = 56, ColumnWidth = 560;
constexpr int RowsInColumn = 11;

// Compares exact types, so a class derived from one of these isn't found by its base. Returns null
// for an unknown type, which Field then tries as a nested view.
const char* KindOf(const std::type_info& type) {
    static const std::pair<const std::type_info*, const char*> kinds[] = {
        {&typeid(UILabel), "label"},       {&typeid(UISprite), "sprite"},   {&typeid(UITexture), "texture"},
        {&typeid(UIButton), "button"},     {&typeid(UIProgressBar), "bar"}, {&typeid(UIInput), "input"},
        {&typeid(UIToggle), "toggle"},     {&typeid(UIGrid), "grid"},       {&typeid(UITable), "table"},
        {&typeid(UIScrollView), "scroll"}, {&typeid(UIPanel), "panel"},     {&typeid(UIWidget), "widget"},
        {&typeid(SceneObject), "node"},    {&typeid(UICollider), "widget"}};
    for (auto& [known, kind] : kinds)
        if (*known == type) return kind;
    return nullptr;
}

// "labelGamesPlayed" gives "Games Played", "OnButton_Left" gives "Left".
std::string Readable(std::string_view name) {
    if (name.starts_with("OnButton_")) name.remove_prefix(9);
    // Skips a prefix in small letters. A name without any capital stays whole.
    std::size_t capital = 0;
    while (capital < name.size() && !(name[capital] >= 'A' && name[capital] <= 'Z')) ++capital;
    if (capital < name.size()) name.remove_prefix(capital);
    std::string text;
    for (char c : name) {
        // Each capital starts a new word, so "PlayerID" gives "Player I D". The check for a space
        // before it keeps "Left_Top" from getting two.
        if (c >= 'A' && c <= 'Z' && !text.empty() && text.back() != ' ') text += ' ';
        text += c == '_' ? ' ' : c;
    }
    return text;
}

LayoutNode Node(std::string kind, std::string name, const std::string& file) {
    LayoutNode node;
    node.kind = std::move(kind), node.name = std::move(name), node.file = file;
    return node;
}

// Serves for one Build, since the rows and their count are never reset. Holds references, so the
// view and the root must outlive it.
class PlainLayout {
public:
    PlainLayout(const UIView& view, LayoutNode& root, bool popup) : view_(view), root_(root), popup_(popup) {}

    void Build() {
        Box();
        for (const UIView::Field& field : view_.Fields()) Field(field);
        for (LayoutNode& row : rowNodes_) root_.children.push_back(std::move(row));
        Buttons();
        // Moves the node _close behind all others while these keep their order: a, _close, b
        // becomes a, b, _close.
        auto close =
            std::find_if(root_.children.begin(), root_.children.end(), [](auto& n) { return n.name == "_close"; });
        if (close != root_.children.end()) std::rotate(close, close + 1, root_.children.end());
    }

private:
    void Box() {
        std::vector<LayoutFault> faults;
        const char* frame = popup_ ? "Style/PlainPopup" : "Style/PlainScreen";
        if (const LayoutNode* box = LayoutFiles::Find(frame, faults)) {
            // The copy overwrites the name too, so it is saved and put back. If the style isn't
            // found, the root stays as it is. Faults found on the way are dropped.
            std::string name = root_.name;
            root_ = *box;
            root_.name = name;
        }
        LayoutNode title = Node("label", "_name", root_.file);
        title.Set("font", "head"), title.Set("at", "0,452"), title.Set("size", "1200x72");
        title.Set("text", Readable(root_.name));
        root_.children.push_back(title);
    }

    void Field(const UIView::Field& field) {
        const char* kind = KindOf(*field.type);
        LayoutNode node = Node(kind ? kind : "node", std::string(field.name), root_.file);
        // A field that is neither a known kind nor a nested view gets no node.
        if (!kind && !NestedView(*field.type, node)) return;
        if (field.list) node.count = 6;
        // Points into node.kind, so it must be taken after NestedView, which may change the kind,
        // and not be read once the node has been moved.
        std::string_view is = node.kind;
        bool row = !field.list && (is == "label" || is == "bar" || is == "input" || is == "toggle" || is == "button");
        if (is == "sprite" || is == "texture") node.Set("size", "48x48");
        if (row) return Row(field, std::move(node));
        if (field.need != UIView::Need::OwnHolder) return root_.children.push_back(std::move(node));
        // The field's node goes into a holder of its own, named after it with "_" in front.
        LayoutNode holder = Node("node", "_" + node.name, root_.file);
        holder.children.push_back(std::move(node));
        root_.children.push_back(std::move(holder));
    }

    bool NestedView(const std::type_info& type, LayoutNode& node) {
        for (std::string_view name : UIView::ClassNames())
            if (Layout::ShortName(type) == name) {
                // The fields are read from a live view, so one is made on an inactive object and
                // destroyed once its fields have been copied into nodes. The view must not be used
                // after that.
                SceneObject* scratch = SceneObject::NewInactive("plain");
                UIView* view = UIView::FindClass(name)(*scratch);
                node.kind = "widget";
                node.Set("class", std::string(name));
                // Goes only one level deep: fields of a kind that KindOf doesn't know, such as
                // further views, are left out.
                for (const UIView::Field& field : view->Fields())
                    if (const char* kind = KindOf(*field.type)) {
                        LayoutNode inner = Node(kind, std::string(field.name), root_.file);
                        if (field.list) inner.count = 6;
                        if (inner.kind == "label") inner.Set("size", "240x30");
                        node.children.push_back(std::move(inner));
                    }
                Destroy(scratch);
                return true;
            }
        return false;
    }

    void Row(const UIView::Field& field, LayoutNode node) {
        // Fills columns from top to bottom, with their centers at -584, 0 and 584. Row 12, counted
        // from 0, is in column 12 / 11 = 1 at place 1, which gives x = 0 and y = 360 - 56 = 304.
        float x = (float(rows_ / RowsInColumn) - 1) * (ColumnWidth + 24),
              y = 360 - float(rows_ % RowsInColumn) * RowHeight;
        ++rows_;
        LayoutNode caption = Node("label", "_caption", root_.file);
        caption.Set("font", "small"), caption.Set("align", "R"), caption.Set("color", "dim");
        // Caption and control stand 140 to the left and right of the column's center, each 560 / 2
        // - 24 = 256 wide, which leaves 24 between them.
        caption.Set("at", fmt::format("{},{}", x - ColumnWidth / 4, y));
        caption.Set("size", fmt::format("{}x30", ColumnWidth / 2 - 24)), caption.Set("text", Readable(field.name));
        rowNodes_.push_back(std::move(caption));
        node.Set("at", fmt::format("{},{}", x + ColumnWidth / 4, y));
        node.Set("size", fmt::format("{}x{}", ColumnWidth / 2 - 24, node.kind == "bar" ? 16 : 44));
        if (node.kind == "label") node.Set("align", "L");
        if (node.kind == "bar") node.Set("back", "BarBack"), node.Set("fore", "BarFill");
        if (node.kind == "button" || node.kind == "input") node.Set("name", "Field");
        rowNodes_.push_back(std::move(node));
    }

    void Buttons() {
        LayoutNode grid = Node("grid", "_buttons", root_.file);
        grid.Set("at", "0,-410"), grid.Set("cell", "300x92"), grid.Set("line", "6"), grid.Set("pivot", "C");
        for (std::string_view name : view_.HandlerNames()) {
            // Other handlers get no button. In a popup the one for closing is left out.
            if (!name.starts_with("OnButton_") || (popup_ && name == "OnButton_Close")) continue;
            LayoutNode button = Node("button", "_" + std::string(name), root_.file);
            button.Set("name", "ButtonDark"), button.Set("size", "284x76"), button.Set("press", std::string(name));
            button.Set("text", Readable(name));
            grid.children.push_back(std::move(button));
        }
        root_.children.push_back(std::move(grid));
    }

    const UIView& view_;
    LayoutNode& root_;
    bool popup_;
    std::vector<LayoutNode> rowNodes_;
    // Counts rows over all columns, while rowNodes_ holds two nodes for each.
    int rows_ = 0;
};

}  // namespace

// The word "Popup" anywhere in the resource name, in this spelling, selects the popup style.
void AddPlainContent(const UIView& view, std::string_view resource, LayoutNode& root) {
    PlainLayout(view, root, resource.find("Popup") != resource.npos).Build();
}

}  // namespace engine
