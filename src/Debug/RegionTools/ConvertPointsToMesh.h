#pragma once
// Scene component that draws triangles between hand-placed points, to try out the shape of a region:
//
//     shore  ConvertPointsToMesh points=a,b,c triangles=0,1,2 Color=#62B4DC SortingLayer=Ground
//     a position=0,0,0
//     b position=4,0,0
//     c position=0,0,3

#include "Engine/Render/WorldGraphic.h"

namespace Debug {

class ConvertPointsToMesh final : public WorldGraphic {
public:
    std::vector<Ref<Object>> points;
    std::vector<int> triangles;    // indices of the points that exist, three per triangle
    bool updateEveryFrame = false; // follows points that are moved
    bool drawGizmos = true;        // shows the points
    REFLECT_DERIVED(ConvertPointsToMesh, WorldGraphic, points, triangles, updateEveryFrame, drawGizmos)

    struct Mesh {
        std::string Name;
        std::vector<Vector3> Vertices; // relative to this object
        std::vector<int> Triangles;
    };
    void GenerateMesh(); // leaves out triangles with an index that doesn't exist
    const Mesh& SharedMesh() const { return mesh; }

    void Start() override { GenerateMesh(); }
    void Update() override;
    bool LiesOnGround() const override { return true; }
    void Paint(WorldPainter& painter) override;

private:
    Mesh mesh;
};

} // namespace Debug
