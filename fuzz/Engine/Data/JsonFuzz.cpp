// Fuzz target: JSON parser and records. Valid JSON, and what a record reads of it, must survive writing and reading
// again.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/JsonObjects.h"

using namespace Engine;

namespace {

enum class Rarity : uint8_t { Common, Rare };
REFLECT_ENUM(Rarity, Common, Rare)

struct Item {
    Name Id;
    int Count = 1;
    // Items contain items, so the input decides how deep the records nest.
    std::vector<std::shared_ptr<Item>> Parts;
    REFLECT(Item, Id, Count, Parts)
    virtual ~Item() = default;
};
struct Weapon : Item {
    float Damage = 0;
    OrderedMap<Rarity, double> Bonus;
    REFLECT_DERIVED(Weapon, Item, Damage, Bonus)
};
// Collects the kinds of fields a record can have: a polymorphic pointer, maps with different keys,
// times, a vector, a fixed array and a pair.
struct Save {
    std::shared_ptr<Item> Held;
    OrderedMap<std::string, std::optional<bool>> Flags;
    std::map<int64_t, uint64_t> Seeds;
    DateTime Born;
    TimeSpan Played;
    Vector3 Place;
    std::array<short, 2> Cell{};
    std::pair<std::string, int8_t> Best;
    REFLECT(Save, Held, Flags, Seeds, Born, Played, Place, Cell, Best)
};

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
    // Runs once per process, before the first Save is read, so that Held and Parts can name a
    // Weapon as their type.
    static bool registered = (Implementations<Item>().Add<Weapon>("Game.Weapon, Game"), true);
    (void)registered;
    Log::Capture quiet;
    Json json;
    try {
        json = Json::Parse({reinterpret_cast<const char*>(data), size});
    } catch (const Error&) { return 0; }
    // Both forms of the text have to give back an equal value.
    if (!(Json::Parse(json.ToText()) == json) || !(Json::Parse(json.ToText(true)) == json)) std::abort();

    // A record need not keep everything in the input, so the input itself is no measure. Instead
    // the first text written has to come out unchanged after another reading. This stands outside
    // the try block, so an Error thrown here ends the run as a failure.
    std::string text = JsonText(FromJson<Save>(json));
    if (JsonText(ReadJson<Save>(text)) != text) std::abort();
    return 0;
}
