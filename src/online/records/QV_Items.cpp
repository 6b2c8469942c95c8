/*
 * Reads items and keeps a table, shared by the whole program, from each item's name to its id.
 * Reading an item can take its name from this table, so Add has to come before items that are sent
 * without names.
 */
#include "online/backend/ReadTold.h"
#include "online/backend/WireText.h"
#include "online/records/QV_GlobalInventory.h"

TextMap QV_GlobalInventory::items_;

void QV_Item::ReadFrom(const engine::JsonNode& node, engine::JsonReader& reader) {
    const Json told = node.Copy();
    id = GuidDigits(told["id"].Text());
    ReadTold(told, "name", name, "units", quantity, "attribs", attributes);
    // If `units` isn't a number, Long returns its argument, so the two results differ.
    const bool isCounted = !told["units"] || told["units"].Long(1) == quantity;
    if (id.empty() || !isCounted) return reader.Misfit(node, "an item");
    // The name stays empty if the table doesn't know the id.
    if (name.empty()) name = QV_GlobalInventory::GetItemName(id);
}

void QV_GlobalInventory::Add(const std::vector<QV_Item>& items) {
    // The first id for a name stays; a later item with the same name is ignored until Clear.
    for (const QV_Item& item : items)
        if (!item.id.empty() && !item.name.empty() && !items_.contains(item.name)) items_[item.name] = item.id;
}
std::string QV_GlobalInventory::GetItemID(const std::string& name) {
    const std::string* id = items_.Find(name);
    return id ? *id : "";
}
std::string QV_GlobalInventory::GetItemName(const std::string& id) {
    // The table is ordered for lookup by name, so finding an id means going through the entries.
    for (auto& [name, known] : items_)
        if (known == id) return name;
    return "";
}
Ptr<QV_Item> QV_GlobalInventory::CreateItem(const std::string& name, std::int64_t quantity) {
    std::string id = GetItemID(name);
    return id.empty() || quantity <= 0 ? nullptr : Make<QV_Item>(QV_Item{id, name, quantity});
}
