#include "Kit/DataManager/BaseDataManager.h"

#include "Engine/Base/Error.h"

#include <gtest/gtest.h>

namespace Kit {
namespace {

struct MineData {
    int Ore = 1;
    REFLECT(MineData, Ore)
};
struct MineManager : BaseDataManager<MineData> {
    int Dig() { return ++Data->Ore; }
};

// A service that ticks before the player's data is loaded.
TEST(BaseDataManager, SaysWhoseDataIsMissing) {
    MineManager mine;
    try {
        mine.Dig();
        FAIL();
    } catch (const Error& error) {
        EXPECT_TRUE(std::string_view(error.what()).starts_with("MineData ")) << error.what();
    }
    mine.Data = std::make_shared<MineData>();
    EXPECT_EQ(mine.Dig(), 2);
}

} // namespace
} // namespace Kit
