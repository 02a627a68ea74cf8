/*
 * Builds a mesh between the positions of other objects and paints it. GenerateMesh runs at the
 * start, and on each update if updateEveryFrame is set; Paint draws what it built last, moved back
 * into the world.
 */
#include "Debug/RegionTools/ConvertPointsToMesh.h"

#include "Engine/Base/Log.h"
#include "Engine/Render/WorldPainter.h"

namespace Debug {

void ConvertPointsToMesh::GenerateMesh() {
    if (points.size() < 3 || triangles.size() < 3) return Log::Warning("Cần ít nhất 3 điểm và chỉ số tam giác.");
    mesh = {.Name = "MeshFromTransforms"};
    const Matrix4 toLocal = Inverse(Owner().WorldMatrix());
    for (const Ref<Object>& point : points) {
        // Empty references are left out, which moves the points behind them up: with a, none, c,
        // index 1 means c.
        if (point) mesh.Vertices.push_back(toLocal.Point(point->Position()));
    }
    const auto exists = [&](int index) { return index >= 0 && index < static_cast<int>(mesh.Vertices.size()); };
    for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
        const auto corners = std::span(triangles).subspan(i, 3);
        if (std::ranges::all_of(corners, exists))
            mesh.Triangles.insert(mesh.Triangles.end(), corners.begin(), corners.end());
    }
}

void ConvertPointsToMesh::Update() {
    if (updateEveryFrame) GenerateMesh();
}

void ConvertPointsToMesh::Paint(WorldPainter& painter) {
    const Matrix4 toWorld = Owner().WorldMatrix();
    const auto at = [&](int index) { return painter.ToScreen(toWorld.Point(mesh.Vertices[index])); };
    for (size_t i = 0; i < mesh.Triangles.size(); i += 3) {
        const Vector2 a = at(mesh.Triangles[i]), b = at(mesh.Triangles[i + 1]), c = at(mesh.Triangles[i + 2]);
        // A band of two cross-sections: the first shrinks to the corner a, the second runs from b
        // to c, which makes a triangle.
        const WorldPainter::BandPoint triangle[] = {{a, a, a, a}, {b, b, c, c}};
        painter.AddBand(triangle, Color);
    }
    if (!drawGizmos) return;
    for (int i = 0; i < static_cast<int>(mesh.Vertices.size()); ++i) painter.AddDot(at(i), 16, {1, 0.2f, 0.2f, 1}, {});
}

} // namespace Debug
