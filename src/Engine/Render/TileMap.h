#pragma once
// The floor of a region: square tiles on the ground, counted from the object's place to the right and away from the
// eye.
//
//     ground  TileMap CellSize=2 Everywhere=tile_grass Legend={"p":"tile_path"} Rows=["  p  ","ppppp"]

#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class TileMap final : public WorldGraphic {
public:
    float CellSize = 1;
    Name Everywhere; // where no other tile lies; none leaves it open
    std::map<std::string, std::string> Legend;
    std::vector<std::string> Rows; // the last one begins at the object's place; a letter without a legend is no tile
    REFLECT_DERIVED(TileMap, WorldGraphic, CellSize, Everywhere, Legend, Rows)

    void SetTile(int x, int z, Name tile); // an empty one takes it away
    Name TileAt(int x, int z) const;
    std::vector<Name> UsedTiles() const; // by their names
    void Swap(Name tile, Name by);       // wherever it lies
    void Clear() { tiles.clear(); }

    void Awake() override;
    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override;

private:
    static uint64_t Key(int x, int z) {
        return static_cast<uint64_t>(static_cast<uint32_t>(x)) << 32 | static_cast<uint32_t>(z);
    }
    std::unordered_map<uint64_t, Name> tiles;
};

} // namespace Engine
