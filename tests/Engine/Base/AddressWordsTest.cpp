/*
 * Checks that the name is taken from the brackets or the last part of a path, without file
 * extension, and that empty text stays empty.
 */
#include "Engine/Base/AddressWords.h"
#include <gtest/gtest.h>

using namespace Engine;

TEST(AddressWords, FindTheNameOfAPicture) {
    struct {
        const char *address, *name;
    } cases[] = {{"GameIcons[gold]", "gold"},
                 {"icons/Goblin_Archer02.png", "Goblin_Archer02"},
                 {"UI/GameIcons[EXP.png]", "EXP"},
                 {"gold", "gold"},
                 {"", ""}};
    for (auto c : cases) EXPECT_EQ(NameInAddress(c.address), c.name) << c.address;
}
