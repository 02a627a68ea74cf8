#include "Engine/Base/Name.h"

#include <deque>
#include <mutex>
#include <shared_mutex>

namespace Engine {

namespace {
struct Table {
    std::shared_mutex mutex;
    std::unordered_map<std::string_view, uint32_t> ids{{"", 0}};
    std::deque<std::string> texts{""}; // a deque: texts never move; they are never freed
};
Table& TheTable() {
    static auto* table = new Table; // never destroyed, since static objects may still use names at exit
    return *table;
}
} // namespace

uint32_t Name::Find(std::string_view text) {
    if (text.empty()) return 0;
    Table& table = TheTable();
    {
        std::shared_lock lock(table.mutex);
        auto known = table.ids.find(text);
        if (known != table.ids.end()) return known->second;
    }
    std::unique_lock lock(table.mutex);
    auto known = table.ids.find(text);
    if (known != table.ids.end()) return known->second;
    auto id = static_cast<uint32_t>(table.texts.size());
    table.ids.emplace(table.texts.emplace_back(text), id);
    return id;
}

std::string_view Name::View() const {
    if (id == 0) return {};
    Table& table = TheTable();
    std::shared_lock lock(table.mutex);
    return table.texts[id];
}

} // namespace Engine
