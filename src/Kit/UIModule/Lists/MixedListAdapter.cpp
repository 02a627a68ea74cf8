/*
 * Gives each item a cell made from the template that its model names. ShowItems has to run before
 * cells are created, because it fills the prefabs map that CreateCell reads without a check. The
 * items are plain pointers, so the caller must keep the models alive.
 */
#include "Kit/UIModule/Lists/MixedListAdapter.h"

namespace Kit {

Object& MixedList::PrefabOf(std::string_view name, const ComponentClass& view) {
    // A reference into the map, so assigning it remembers the template for later calls. A match in
    // itemPrefabs takes precedence over making one from the address.
    auto& known = prefabs.try_emplace(std::string(name)).first->second;
    for (const Ref<Object>& prefab : itemPrefabs) {
        if (!known && prefab && prefab->Name == name) known = prefab;
    }
    if (!known) known = MakeCellTemplate(*this, name, view);
    return *known;
}

void MixedList::ShowItems(std::vector<const MultiplePrefabsModel*> newItems, const ComponentClass& view) {
    items = std::move(newItems);
    std::vector<float> lengths;
    for (const MultiplePrefabsModel* item : items) {
        Vector2 size = PrefabOf(item->PrefabName(), view).Require<RectTransform>().Size();
        lengths.push_back(Horizontal && !Vertical ? size.x : size.y);
    }
    // The lengths are dropped only now because the loop is needed either way: its PrefabOf calls
    // fill the map for CreateCell.
    if (!prefabControlsDefaultItemSize) lengths.clear();
    SetCount(static_cast<int>(items.size()), KeepsPlace(*this), lengths);
}

std::unique_ptr<ListCell> MixedList::CreateCell(int index) {
    auto cell = std::make_unique<Cell>();
    cell->Prefab = items[index]->PrefabName();
    cell->Type = items[index]->PresenterType();
    cell->Root = MakeRoot(*prefabs.find(cell->Prefab)->second);
    return cell;
}

bool MixedList::IsRecyclable(const ListCell& anyCell, int index) const {
    auto& cell = static_cast<const Cell&>(anyCell);
    // The presenter type counts too: a cell keeps its presenter, and two types may share one
    // template.
    return cell.Prefab == items[index]->PrefabName() && cell.Type == items[index]->PresenterType();
}

} // namespace Kit
