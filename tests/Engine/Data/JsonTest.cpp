// JSON: order and numbers survive, errors are located, saves keep what is readable.

#include "Engine/Base/Clock.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Log.h"
#include "Engine/Base/Math.h"
#include "Engine/Base/Ordered.h"
#include "Engine/Data/JsonObjects.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

// The number of Rare differs from its position in the list, so reading the number 5 as Rare shows
// that values are matched and not positions.
enum class Rarity { Common, Rare = 5 };
REFLECT_ENUM(Rarity, Common, Rare)

struct Item {
    std::string Id;
    int Count = 1;
    REFLECT(Item, Id, Count)

    virtual ~Item() = default;
};
struct Weapon : Item {
    float Damage = 0;
    REFLECT_DERIVED(Weapon, Item, Damage)
};
// Stays out of the table of implementations, for the test of what happens to a class without a
// registered name.
struct Unlisted : Item {};

struct Hero {
    std::string Name;
    Rarity Star = Rarity::Common;
    float Power = 0;
    uint64_t Seed = 0;
    std::optional<int> Slot;
    DateTime Born;
    TimeSpan Played;
    Vector2 Place;
    std::shared_ptr<Item> Held;
    std::vector<std::shared_ptr<Item>> Bag;
    OrderedMap<Rarity, int> Found;
    // Starts with an entry, so the tests can tell replacing from merging: reading {"7":"x"} must
    // leave one entry, while a member that can't be read leaves this one in place.
    std::map<int, std::string> Notes{{1, "from the constructor"}};
    std::pair<std::string, int> Best;
    std::array<int, 3> Places{};
    // Not in the list of reflected fields, so it never reaches the JSON. It counts how often
    // reading calls OnRead.
    int timesRead = 0;

    // Written into the JSON as "IsBusy" after the fields. It has nothing to be read back into, so
    // readers pass over it.
    bool IsBusy() const { return Slot.has_value(); }
    void OnRead() { ++timesRead; }
    REFLECT(Hero, Name, Star, Power, Seed, Slot, Born, Played, Place, Held, Bag, Found, Notes, Best, Places)
    COMPUTED(IsBusy())
};

// Returns the message of the Error, or an empty text if the action succeeds. Other exceptions pass
// through.
std::string ErrorOf(auto&& action) {
    try {
        action();
    } catch (const Error& error) { return error.what(); }
    return "";
}

// Runs before each test of the fixture. Adding the same class under the same name again changes
// nothing, so the repetition is harmless.
struct JsonObjects : testing::Test {
    JsonObjects() { Implementations<Item>().Add<Weapon>("Game.Items.Weapon, Game.Scripts"); }
};

} // namespace

TEST(Json, KeepsOrderAndNumbers) {
    // The two large numbers would change if they passed through a double: one is the largest
    // uint64_t, the other is 2^53 + 1.
    std::string text = R"({"z":1,"a":[true,null,"é\n\"",0.1,-7,18446744073709551615,9007199254740993],"m":{},"l":[]})";
    Json json = Json::Parse(text);
    EXPECT_EQ(json.ToText(), text);
    EXPECT_EQ(Json::Parse(json.ToText(true)), json);
    // Writes the shortest text that gives the same float again, not the longer digits of 0.1f
    // widened to a double. A whole floating-point number keeps its ".0", which sets it apart from
    // an integer.
    EXPECT_EQ(Json(0.1f).ToText(), "0.1");
    EXPECT_EQ(Json(5.0).ToText(), "5.0");
    EXPECT_EQ(json["a"][6].AsInt(), 9007199254740993);
    // The unsigned value doesn't fit into an int64_t and is clamped to the largest one.
    EXPECT_EQ(json["a"][5].AsInt(), INT64_MAX);
    // On a const Json a missing member reads as null, and so does anything below it. On a mutable
    // one, as with "list" below, the index creates the member.
    EXPECT_TRUE(std::as_const(json)["none"]["deeper"][3].IsNull());

    Json made;
    made["list"].Add("x");
    made["list"].Add(Json::Object({{"k", 2}}));
    EXPECT_EQ(made.ToText(), R"({"list":["x",{"k":2}]})");
}

// Invalid UTF-8 in one name must not make the whole save unreadable.
TEST(Json, BrokenCharactersAreMendedWhenWritten) {
    // In UTF-8 "é" takes two bytes, so two bytes of "né" are the n and half a character.
    const std::string cut = std::string("né").substr(0, 2);
    Json json = Json::Object({{cut, "\xFFViệt"}, {"b", 1}});
    Json read = Json::Parse(json.ToText(true));
    EXPECT_EQ(read, Json::Object({{"n\uFFFD", "\uFFFDViệt"}, {"b", 1}}));
}

TEST(Json, NamesThePlaceOfAMistake) {
    // Lines and columns count from 1. In the first case the brace stands at column 8 of the second
    // line, where a value should begin. 9e308 lies beyond the largest double. The text with a zero
    // byte needs its length given, or the string would end at that byte. The 100,000 open brackets
    // must run into a depth limit and not exhaust the stack.
    struct {
        std::string text, part;
    } cases[] = {
        {"{\"a\": 1,\n  \"b\": }", "save.json, line 2, column 8"},
        {"", "save.json, line 1, column 1"},
        {"{\"a\": 1} x", "line 1, column 10"},
        {"[\"\xff\"]", "line 1"},
        {"[1, 2", "line 1"},
        {R"(["\udeee"])", "half of a character"},
        {"[9e308]", "The number is too large"},
        {std::string("[\"a\0b\"]", 7), "line 1"},
        {std::string(100'000, '['), "Nested too deeply"},
    };
    for (auto& c : cases) {
        std::string error = ErrorOf([&] { Json::Parse(c.text, "save.json"); });
        EXPECT_NE(error.find(c.part), std::string::npos) << c.text.substr(0, 30) << " → " << error;
    }
}

TEST_F(JsonObjects, ARecordSavedAndReadAgainIsTheSame) {
    auto sword = std::make_shared<Weapon>();
    sword->Id = "Sword";
    sword->Damage = 2.5f;
    Hero hero;
    hero.Name = "Arthur";
    hero.Star = Rarity::Rare;
    // JSON has no number for infinity, so it is written as the text "Infinity" and must be read
    // back from that.
    hero.Power = std::numeric_limits<float>::infinity();
    hero.Seed = UINT64_MAX;
    hero.Born = DateTime(2025, 1, 31, 8, 0, 0, DateKind::Utc);
    // 3723.5 seconds are 1 hour, 2 minutes and 3.5 seconds, which with the two days gives
    // "2.01:02:03.5000000".
    hero.Played = TimeSpan::Days(2) + TimeSpan::Seconds(3723.5);
    hero.Place = {1.5f, -2};
    hero.Held = sword;
    // Only an object whose class differs from the declared one carries a "$type"; the plain Item
    // has none. The sword is also in Held and is written out in full both times. A null pointer
    // keeps its place in the list.
    hero.Bag = {std::make_shared<Item>(), nullptr, sword};
    hero.Found = {{Rarity::Rare, 2}, {Rarity::Common, 9}};
    // The constructor fills Notes, so the empty object in the JSON has to clear it on reading.
    // Otherwise the second text would contain entry 1 again.
    hero.Notes.clear();
    hero.Best = {"tower", 7};
    hero.Places = {3, 2, 1};

    std::string text = JsonText(hero);
    EXPECT_EQ(
        text,
        R"({"Name":"Arthur","Star":"Rare","Power":"Infinity","Seed":18446744073709551615,)"
        R"("Born":"2025-01-31T08:00:00.0000000Z","Played":"2.01:02:03.5000000","Place":{"x":1.5,"y":-2.0},)"
        R"("Held":{"$type":"Game.Items.Weapon, Game.Scripts","Id":"Sword","Count":1,"Damage":2.5},)"
        R"("Bag":[{"Id":"","Count":1},null,{"$type":"Game.Items.Weapon, Game.Scripts","Id":"Sword","Count":1,"Damage":2.5}],)"
        R"("Found":{"Rare":2,"Common":9},"Notes":{},"Best":{"Item1":"tower","Item2":7},"Places":[3,2,1],"IsBusy":false})");
    Hero read = ReadJson<Hero>(text);
    EXPECT_EQ(JsonText(read), text);
    EXPECT_EQ(read.timesRead, 1);
    EXPECT_EQ(dynamic_cast<Weapon&>(*read.Held).Damage, 2.5f);
}

TEST_F(JsonObjects, ALocalDateStaysLocal) {
    // A fixed offset makes the result independent of the time zone of the machine. It is global,
    // hence the Reset at the end.
    Clock::SetLocalOffset(TimeSpan::Hours(7));
    DateTime date(2025, 1, 31, 8, 0, 0, DateKind::Local);
    DateTime read = ReadJson<DateTime>(JsonText(date));
    EXPECT_EQ(read.Ticks, date.Ticks);
    EXPECT_EQ(read.Kind, DateKind::Local);
    Clock::Reset();
}

// One damaged member costs only that member.
TEST_F(JsonObjects, SkipsWhatCannotBeReadAndSaysSo) {
    struct {
        // An empty text in logged demands that nothing is logged at all: unknown members, null for
        // a plain value and an enum given as a number pass silently. Otherwise the log must
        // contain the text, which starts with the path to the member.
        std::string text, logged;
        std::function<bool(const Hero&)> holds;
    } cases[] = {
        {R"({"Star":"Golden","Power":3})", "Star: expected Rarity, found \"Golden\"",
         [](auto& h) { return h.Power == 3 && h.Star == Rarity::Common; }},
        {R"({"Star":5,"New":{"x":1},"Place":null})", "", [](auto& h) { return h.Star == Rarity::Rare; }},
        {R"({"Bag":[{"Id":"a"},{"$type":"Game.Gone, Game"},{"Id":"b","Count":"many"}]})",
         "Bag[1]: there is no Item called \"Game.Gone, Game\"",
         [](auto& h) { return h.Bag.size() == 2 && h.Bag[1]->Id == "b" && h.Bag[1]->Count == 1; }},
        {R"({"Found":{"Rare":1,"Odd":2,"Common":[]}})", "Found[Odd]: ", [](auto& h) { return h.Found.size() == 1; }},
        {R"({"Notes":{"7":"x"}})", "", [](auto& h) { return h.Notes.size() == 1 && h.Notes.at(7) == "x"; }},
        {R"({"Notes":[1]})", "Notes: expected an object",
         [](auto& h) { return h.Notes.size() == 1 && h.Notes.contains(1); }},
        {R"({"Slot":"x","Born":"yesterday","Played":"1:2","Places":[1,"x",3,4]})", "Born: ",
         [](auto& h) {
             // A vector drops an element it can't read, but in a fixed array that would shift the
             // others. So the second place keeps its 0, and the fourth value has no place to go.
             return !h.Slot && h.Born.Ticks == 0 && h.Places == std::array{1, 0, 3};
         }},
        {R"([])", "expected an object", [](auto&) { return true; }},
    };
    for (auto& c : cases) {
        Log::Capture log;
        Hero hero;
        // This way of reading logs mistakes and carries on with the defaults of the class, even if
        // the whole text is no object. ReadJson, tested below, throws at a mistake instead.
        FromJson(Json::Parse(c.text), hero);
        EXPECT_TRUE(c.holds(hero)) << c.text;
        EXPECT_TRUE(c.logged.empty() ? log.Lines.empty() : log.Contains(c.logged)) << c.text << "\n" << log.Text();
    }
}

TEST_F(JsonObjects, TheGamesOwnDataIsReadStrictly) {
    // The path leads through both levels: element 1 of the outer list, then element 0 of its Bag.
    std::string error = ErrorOf([] { ReadJson<std::vector<Hero>>(R"([{},{"Bag":[{"$type":"Game.Gone, Game"}]}])"); });
    EXPECT_EQ(error, "[1].Bag[0]: there is no Item called \"Game.Gone, Game\"");
    EXPECT_EQ(FromJson<Item>(Json::Parse(R"({"ID":"a"})"), {.IgnoreCase = true}).Id, "a");
}

// Without a registered name the object could not be made again on reading, so it is left out of
// the list with a line in the log. The other element is still written.
TEST_F(JsonObjects, AnUnregisteredClassCostsOnlyItself) {
    Log::Capture log;
    Hero hero;
    hero.Bag = {std::make_shared<Item>(), std::make_shared<Unlisted>()};
    EXPECT_EQ(ToJson(hero)["Bag"].Size(), 1u);
    EXPECT_TRUE(log.Contains("Unlisted"));
}

// Unlike a list, which keeps a null in its place, a map drops the entry together with its key. The
// empty object still makes an Item with default values.
TEST_F(JsonObjects, AMapSkipsNullPointers) {
    const auto shelf = ReadJson<OrderedMap<std::string, std::shared_ptr<Item>>>(R"({"first": {}, "second": null})");
    EXPECT_EQ(shelf.size(), 1u);
}
