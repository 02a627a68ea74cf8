#pragma once
// Turns the world, as one camera sees it, into triangles from back to front.

#include "Engine/Render/ItemPainter.h"

namespace Engine {

class Camera;
class Object;
class SkeletonView;
class WorldGraphic;

class WorldPainter {
public:
    WorldPainter(Stock& stock, Batch& batch) : stock(stock), batch(batch), items(stock, batch, true) {}

    void Paint(const Camera& camera, Vector2 screen);

    // For graphics, while they paint themselves.
    Vector2 ToScreen(Vector3 point) const;
    float ScaleAt(Vector3 point) const; // pixels a metre
    // How an object's own plane lies on the screen: facing the eye, or as it really lies. Without a place it is behind
    // it.
    std::optional<Placement> PlaceOf(const Object& object, bool lies) const;
    const Rect& Screen() const { return screen; }
    // The ground that is seen, as its smallest and largest x and z.
    Rect SeenGround(float height) const;

    void Add(const DrawItem& item) { items.Paint(item); }
    // A picture stretched over four places: upper left, upper right, lower right, lower left.
    void AddQuad(const Patch& patch, const std::array<Vector2, 4>& places, Color color);
    void AddDot(Vector2 middle, float size, Color color, Name picture);
    // A ribbon through these places, each with its width and colour; its edges are smooth.
    struct RibbonPoint {
        Vector2 Place;
        float Width;
        Engine::Color Color;
    };
    void AddRibbon(std::span<const RibbonPoint> points);

    Stock& stock;

private:
    struct Entry {
        int Layer, Order;
        float Near;
        bool Stands;
        WorldGraphic* Graphic;
        SkeletonView* Figure;
    };
    void PaintFigure(SkeletonView& view);

    Batch& batch;
    ItemPainter items;
    Rect screen;
    // The eye.
    Vector3 place, right, up, forward, ahead;
    float scale = 1;
    bool orthographic = true;
    float nearest = 0;

    std::vector<Entry> entries;
    std::vector<Vector2> outline;
    std::vector<Corner> corners;
    std::vector<uint16_t> order;
};

} // namespace Engine
