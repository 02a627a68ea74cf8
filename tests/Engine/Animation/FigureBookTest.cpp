/*
 * Checks that FigureBook makes a usable figure for every address tried here, even for one without
 * a file of its own. The tests look at the chosen skin, the size, the animations and the extent,
 * and at what is logged on the way. The extent is checked by playing the figures of the assets
 * folder and measuring how far they reach.
 */
#include "Engine/Animation/FigureBook.h"
#include "Engine/Animation/SkeletonPose.h"
#include "Engine/Base/Log.h"
#include "Engine/Scene/Assets.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace Engine {
namespace {

// The skin has to follow from the address alone, be it a plain name, a path with an extension or a
// name with a number.
TEST(FigureBook, DressesEverybodyByAddress) {
    FigureBook book;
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
        auto figure = book.Make(c.address);
        // The row's text is searched for the skin, so a row can allow several: "enemy_1042" may
        // wear any of six.
        EXPECT_NE(std::string_view(c.skin).find(figure->FirstSkin), std::string_view::npos)
            << c.address << ": " << figure->FirstSkin;
        EXPECT_TRUE(figure->HasSkin(figure->FirstSkin)) << c.address;
    }
    // A king is the ordinary goblin at 1.7 times the scale.
    EXPECT_FLOAT_EQ(book.Make("GoblinKing")->Unit, book.Make("Goblin")->Unit * 1.7f);
    EXPECT_EQ(book.Make("Goblin_1")->Colors[2].Value, book.Make("Goblin_2")->Colors[2].Value) << "one kind, one cloth";
    EXPECT_TRUE(capture.Contains("The figure \"GoblinKing\" has no file")) << "somebody may have misspelt it";
}

// Animations that game code requests of every figure.
TEST(FigureBook, EveryBuildCanDoWhatIsAskedOfIt) {
    FigureBook book;
    Log::Capture capture;
    // These builds need only the basic animations; the three that move are asked for more below. A
    // duration above 0 shows that an animation is there.
    for (const char* build : {"Person", "Beast", "Slime", "Building", "Chest", "Thing"}) {
        auto figure = book.Make(build);
        for (const char* animation : {"Idle", "Hit", "Dead"})
            EXPECT_GT(figure->Duration(animation), 0) << build << animation;
    }
    for (const char* build : {"Person", "Beast", "Slime"}) {
        for (const char* animation : {"Walk", "Attack", "Cast", "Win"}) {
            EXPECT_GT(book.Make(build)->Duration(animation), 0) << build << animation;
        }
    }
    // The names of the builds themselves must be found without a complaint, unlike "GoblinKing"
    // above.
    EXPECT_EQ(capture.Text(), "");
}

// The furthest point of a figure around its foot, in all skins and animations.
static float FurthestPoint(const std::shared_ptr<const SkeletonData>& figure) {
    float furthest = 0;
    std::vector<std::string> skins = figure->Skins();
    // A figure without skins is measured once under an empty name. Otherwise the loop would not
    // run and the result would be 0.
    if (skins.empty()) skins.emplace_back();
    for (const std::string& skin : skins) {
        for (const SkeletonData::Animation& animation : figure->Animations) {
            SkeletonAnimation playing;
            playing.SetData(figure);
            playing.Set(0, animation.Name, false);
            SkeletonPose pose;
            pose.Skin = skin;
            constexpr float step = 0.05f;
            // Poses come first and time moves on afterwards, so the start is measured too. The
            // extra step lets the end be reached: a duration of 0.1 is sampled at about 0, 0.05,
            // 0.1 and 0.15.
            for (float time = 0; time <= animation.Duration + step; time += step, playing.Update(step)) {
                pose.Update(playing);
                for (const PosedPart& part : pose.Parts()) {
                    for (const FigurePart::Piece& piece : part.Part->Pieces) {
                        for (Vector2 point : piece.Points)
                            furthest = std::max(furthest, Length(part.Place.Point(point)));
                    }
                }
            }
        }
    }
    return furthest;
}

// Figures are painted only where their extent touches the screen: one that is too small cuts them off, one that is too
// large costs time.
TEST(FigureBook, EveryFigureStaysWithinItsExtent) {
    FigureBook book;
    int figures = 0;
    for (const auto& file : std::filesystem::directory_iterator(Assets::Folder() + "/skeletons")) {
        if (file.path().extension() != ".figure") continue;
        const std::string name = file.path().stem().string();
        const std::shared_ptr<const SkeletonData> figure = book.Make(name);
        const float furthest = FurthestPoint(figure);
        // The factor leaves room for rounding. For a furthest point of 100, an extent from 99.99
        // to 400 passes.
        EXPECT_GE(figure->Extent, furthest * 0.9999f) << name;
        EXPECT_LE(figure->Extent, 4 * furthest) << name;
        ++figures;
    }
    // Without this the test would also pass if the folder held no figures and nothing was
    // compared.
    EXPECT_GT(figures, 100);
}

TEST(FigureBook, MissingFilesStillGiveAFigure) {
    // The folder is shared by the whole program, so it is kept as a copy and put back at the end
    // for the tests that follow.
    std::string folder = Assets::Folder();
    Assets::SetFolder("/nowhere");
    Log::Capture capture;
    // Made after the folder was changed, so it cannot have read the real files.
    FigureBook book;
    EXPECT_GT(book.Make("Goblin")->Duration("Idle"), 0);
    EXPECT_TRUE(capture.Contains("Kinds.txt"));
    Assets::SetFolder(folder);
}

} // namespace
} // namespace Engine
