/*
 * Exercises runtime type descriptions from lookup to object creation. Small classes and an enum
 * are described by macros. The tests then fetch the descriptions with TypeOf, find fields by name
 * and read or write them through untyped addresses inside a live object. The last test goes the
 * other way, from a class name in data to a new object, using the shared table of implementations
 * of a base class. That table outlives the test, so what is added there stays for the whole
 * process.
 */
#include "Engine/Base/Reflect.h"
#include "Engine/Base/Error.h"
#include "Engine/Base/Name.h"
#include "Engine/Base/Ordered.h"

#include <gtest/gtest.h>

using namespace Engine;

namespace {

enum class EElement { Fire = 3, Ice = 7 };
REFLECT_ENUM(EElement, Fire, Ice)

struct Named {
    virtual ~Named() = default;
    std::string Id;
    REFLECT(Named, Id)
};
struct Marked {
    int Mark = 5;
};
// Has no field description of its own, yet Gem names it as its base. Lookups through Gem must pass
// on to Named to find Id.
struct Rune : Named {};
struct Gem : Rune {
    int Cut = 0;
    REFLECT_DERIVED(Gem, Rune, Cut)
};
// Marked comes first, so the Named part doesn't start at the address of the Sword. Writing Id
// without that offset would hit Mark, which is why the test checks that Mark is still 5.
struct Sword : Marked, Named {
    EElement Element = EElement::Ice;
    std::pair<int8_t, std::string> Socket;
    OrderedMap<std::string, float> Stats;
    std::shared_ptr<Named> Owner;
    Name Short;
    REFLECT_DERIVED(Sword, Named, Element, Socket, Stats, Owner, Short)
};

} // namespace

TEST(Reflect, FieldsAreFoundWhereTheyLie) {
    const TypeInfo& type = TypeOf<Sword>();
    EXPECT_EQ(type.Name, "Sword");
    std::vector<std::string_view> names;
    for (auto& field : type.Fields) names.push_back(field.Name);
    EXPECT_EQ(names, (std::vector<std::string_view>{"Id", "Element", "Socket", "Stats", "Owner", "Short"}));

    Sword sword;
    // The second argument lets "id" find the field Id despite the different case.
    auto at = [&](std::string_view name) { return type.FindField(name, true)->In(&sword); };
    TypeOf<std::string>().SetText(at("id"), "Excalibur");
    EXPECT_EQ(sword.Id, "Excalibur"); // a field of a second base class
    EXPECT_EQ(sword.Mark, 5);
    EXPECT_EQ(EnumText(TypeOf<EElement>(), TypeOf<EElement>().GetInt(at("Element"))), "Ice");

    const TypeInfo& pair = TypeOf<decltype(sword.Socket)>();
    const FieldInfo& first = *pair.FindField("Item1");
    // Numbers outside the range of the field are clamped, not wrapped: 1000 becomes 127 in an
    // int8_t, and -1e30 becomes -128.
    first.Type().SetInt(first.In(&sword.Socket), 1000);
    EXPECT_EQ(sword.Socket.first, 127);
    first.Type().SetFloat(first.In(&sword.Socket), -1e30);
    EXPECT_EQ(sword.Socket.first, -128);

    TypeOf<Name>().SetText(at("Short"), "Ex");
    EXPECT_EQ(sword.Short, "Ex");
}

TEST(Reflect, AClassWithoutFieldsOfItsOwnHandsDownThoseOfItsBase) {
    EXPECT_NE(TypeOf<Rune>().FindField("Id"), nullptr);
    EXPECT_NE(TypeOf<Gem>().FindField("Id"), nullptr);
    EXPECT_NE(TypeOf<Gem>().FindField("Cut"), nullptr);
}

TEST(Reflect, EnumsAreReadByNameAndNumber) {
    const TypeInfo& type = TypeOf<EElement>();
    EXPECT_EQ(EnumValue(type, "Fire"), 3);
    EXPECT_EQ(EnumValue(type, "7"), 7);
    EXPECT_EQ(EnumText(type, 99), "99");
    for (auto wrong : {"fire", "", "7x"}) EXPECT_FALSE(EnumValue(type, wrong)) << wrong;
}

TEST(Reflect, DataMakesTheClassThatItNames) {
    auto& known = Implementations<Named>();
    // Adding the same class under the same name twice leaves one entry. The same name for another
    // class throws, as checked below.
    known.Add<Sword>("Game.Items.Sword, Game").Add<Sword>("Game.Items.Sword, Game");
    ASSERT_EQ(known.All().size(), 1u);
    const Implementation* sword = known.Find("Sword");
    ASSERT_EQ(sword, known.Find("Game.Items.Sword, Game"));
    std::shared_ptr<Named> made;
    // Emplace fills the shared pointer to the base and returns the address of the whole Sword. The
    // two addresses differ, because Named is its second base, and Cast has to make the same
    // adjustment.
    void* object = sword->Emplace(&made);
    EXPECT_EQ(object, dynamic_cast<Sword*>(made.get()));
    EXPECT_EQ(sword->Cast(made.get()), object);
    EXPECT_EQ(known.Find(std::type_index(typeid(*made))), sword);
    EXPECT_THROW(known.Add<Named>("Game.Items.Sword, Game"), Error);

    known.Add<Named>("Game.Old.Sword, Game");
    EXPECT_EQ(known.Find("Sword"), nullptr); // ambiguous
}
