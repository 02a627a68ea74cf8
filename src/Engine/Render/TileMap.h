#pragma once
// Ground made of square tiles, counted from the object's place to the right and away from the camera.
//
//     ground  TileMap CellSize=2 Everywhere=tile_grass Legend={"p":"tile_path"} Rows=["  p  ","ppppp"]

#include "Engine/Render/WorldGraphic.h"

namespace Engine {

class TileMap final : public WorldGraphic {
public:
    float CellSize = 1;
    Name Everywhere; // tile of all other cells; empty: none
    std::map<std::string, std::string> Legend;
    std::vector<std::string> Rows; // the last begins at the object's place; letters without a legend: empty
    REFLECT_DERIVED(TileMap, WorldGraphic, CellSize, Everywhere, Legend, Rows)

    void SetTile(int x, int z, Name tile); // an empty name removes the tile
    Name TileAt(int x, int z) const;
    std::vector<Name> UsedTiles() const; // sorted by name
    void Swap(Name tile, Name by);       // replaces all tiles of one kind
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
