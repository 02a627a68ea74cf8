#include "Engine/Animation/FigureBook.h"
#include "Engine/Base/Log.h"
#include <gtest/gtest.h>

namespace Engine {
namespace {

TEST(FigureBook, DressesEverybodyByAddress) {
    FigureBook book("assets/skeletons");
    struct {
        const char* address;
        const char* skin;
        float size;
    } cases[] = {
        {"Hero", "hero", 1},
        {"Units/Goblin_02_SkeletonData.asset", "raider", 1},
        {"GoblinKing", "raider", 1.7f},
        {"Boss_Wolf", "wolf", 1.7f},
        {"SorcererForce", "villager archer guard mage", 1},
        {"UI/ChestGold", "chest", 1},
        {"BattleTower", "tower", 1},
        {"enemy_1042", "raider bones wolf boar slime bat", 1},
    };
    Log::Capture capture;
    for (auto c : cases) {
        auto figure = book.Find(c.address);
        EXPECT_NE(std::string_view(c.skin).find(figure->FirstSkin), std::string_view::npos)
            << c.address << ": " << figure->FirstSkin;
        EXPECT_EQ(book.Find(c.address), figure);
        EXPECT_TRUE(figure->HasSkin(figure->FirstSkin)) << c.address;
    }
    EXPECT_FLOAT_EQ(book.Find("GoblinKing")->Unit, book.Find("Goblin")->Unit * 1.7f);
    EXPECT_EQ(book.Find("Goblin_1")->Colors[2].Value, book.Find("Goblin_2")->Colors[2].Value) << "one kind, one cloth";
    EXPECT_EQ(capture.Text(), "");
}

// Game code asks for these, whatever the figure is.
TEST(FigureBook, EveryBuildCanDoWhatIsAskedOfIt) {
    FigureBook book("assets/skeletons");
    Log::Capture capture;
    for (const char* build : {"Person", "Beast", "Slime", "Building", "Chest", "Thing"}) {
        auto figure = book.Find(build);
        for (const char* animation : {"Idle", "Hit", "Dead"})
            EXPECT_GT(figure->Duration(animation), 0) << build << animation;
    }
    for (const char* build : {"Person", "Beast", "Slime"}) {
        for (const char* animation : {"Walk", "Attack", "Cast", "Win"}) {
            EXPECT_GT(book.Find(build)->Duration(animation), 0) << build << animation;
        }
    }
    EXPECT_EQ(capture.Text(), "");
}

TEST(FigureBook, MissingFolderStillGivesAFigure) {
    Log::Capture capture;
    FigureBook book("/nowhere");
    EXPECT_GT(book.Find("Goblin")->Duration("Idle"), 0);
    EXPECT_TRUE(capture.Contains("/nowhere"));
}

} // namespace
} // namespace Engine
