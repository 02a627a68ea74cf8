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
    // A band of one colour: outside of one edge, its full colour from there to the other edge, outside of that.
    struct BandPoint {
        Vector2 LeftClear, Left, Right, RightClear;
    };
    void AddBand(std::span<const BandPoint> points, Color color);
    // What a standing picture throws on the ground.
    void AddShadow(const Patch& patch, Vector3 foot, Vector2 size, float footShare, bool flip);
    void AddPart(WorldGraphic& graphic, Vector3 at, int part);
    Vector3 OnGround(Vector2 pixel) const;
    // A net of corners, row by row, each with its colour.
    class Mesh {
    public:
        Mesh(WorldPainter& painter, int across, int down) : painter(painter), across(across), down(down) {}
        void Add(Vector2 place, Color color) { corners.push_back(MakeCorner(place, color, {})); }
        void Finish(EBlend blend);

    private:
        WorldPainter& painter;
        int across, down;
        std::vector<Corner> corners;
    };
    void PaintGlow();            // what shines by itself in figures, for who has laid light over everything
    Vector2 Shadow{0.7f, 0.28f}; // of a metre of height, on the ground
    Color ShadowColor{0.10f, 0.13f, 0.30f, 0.26f};

    Stock& stock;

private:
    struct Entry {
        int Layer, Order;
        float Near;
        bool Stands;
        WorldGraphic* Graphic;
        SkeletonView* Figure;
        int Part = -1;
    };
    void PaintShadows();
    Patch White() const { return stock.Pages().White(batch.LastPage()); }
    void PaintFigure(SkeletonView& view, bool onlyGlow = false);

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
