#pragma once
// Converts the world, as one camera sees it, into triangles from back to front.

#include "Engine/Render/ItemPainter.h"

namespace Engine {

class Camera;
class Object;
class SkeletonView;
class WorldGraphic;

class WorldPainter {
public:
    WorldPainter(TextureCache& textures, Batch& batch)
        : textures(textures), batch(batch), items(textures, batch, true) {}

    // Draws the part `view` of what `eye` sees into another batch.
    WorldPainter(const WorldPainter& eye, const Rect& view, Batch& into);

    void Paint(const Camera& camera, Vector2 screen);

    // For graphics, in their Paint functions.
    Vector2 ToScreen(Vector3 point) const;
    float ScaleAt(Vector3 point) const; // pixels per metre
    // The transform of an object's plane on the screen: turned to the camera, or flat if `lies`. None when the object
    // is behind the camera.
    std::optional<Placement> PlaceOf(const Object& object, bool lies) const;
    const Rect& Screen() const { return screen; }
    // The screen in world pixels: its offset from the world's origin. Orthographic cameras only.
    Rect View() const;
    bool IsFlat() const { return orthographic; }
    Matrix4 Look() const { return {right * scale, up * scale, forward, {}}; } // without the position
    // The visible ground at this height: smallest and largest x and z.
    Rect SeenGround(float height) const;

    void Add(const DrawItem& item) { items.Paint(item); }
    // A picture stretched over four points: upper left, upper right, lower right, lower left.
    void AddQuad(const Patch& patch, const std::array<Vector2, 4>& places, Color color);
    void AddCutout(const CachedPicture& cutout, const std::array<Vector2, 4>& places, Color color);
    // A picture, or a soft dot when `picture` is empty, stretched and turned along `along`.
    void AddDot(Vector2 middle, Vector2 along, float width, Color color, Name picture);
    void AddDot(Vector2 middle, float size, Color color, Name picture) {
        AddDot(middle, {size, 0}, size, color, picture);
    }
    // An anti-aliased ribbon through these points, each with its width and colour.
    struct RibbonPoint {
        Vector2 Place;
        float Width;
        Engine::Color Color;
    };
    void AddRibbon(std::span<const RibbonPoint> points);
    // A band of one colour: opaque between Left and Right, fading out towards LeftClear and RightClear.
    struct BandPoint {
        Vector2 LeftClear, Left, Right, RightClear;
        float Opacity = 1;
    };
    void AddBand(std::span<const BandPoint> points, Color color);
    // The shadow of a standing picture.
    void AddShadow(const Patch& patch, Vector3 foot, Vector2 size, float footShare, bool flip);
    void AddPart(WorldGraphic& graphic, Vector3 at, int part);
    Vector3 OnGround(Vector2 pixel) const;
    // A mesh with a colour at each vertex, added row by row from the top. No cell may be an upright rectangle: SDL's
    // software renderer would draw it in one colour.
    class Mesh {
    public:
        Mesh(WorldPainter& painter, int across, int down) : painter(painter), across(across), down(down) {}
        void Add(Vector2 place, Color color) { corners.push_back(MakeCorner(place, color, {})); }
        // Covers the whole screen; f(ground, share of the screen) returns the colours.
        template<class F> void Cover(F&& f) {
            for (int y = 0; y <= down; ++y) {
                for (int x = 0; x <= across; ++x) {
                    Vector2 share = ShareOf(x, y, across, down),
                            pixel{share.x * painter.screen.width, share.y * painter.screen.height};
                    Vector3 ground = painter.OnGround(pixel);
                    Add(pixel, f(Vector2{ground.x, ground.z}, share));
                }
            }
        }
        void Finish(EBlend blend);

        static Vector2 ShareOf(int x, int y, int across, int down) {
            float slant = x > 0 && x < across ? (y % 2 ? 0.2f : -0.2f) : 0;
            return {(x + slant) / across, static_cast<float>(y) / down};
        }

    private:
        WorldPainter& painter;
        int across, down;
        std::vector<Corner> corners;
    };
    // Draws the region `uv` of a page over the whole screen, in pieces that light can colour.
    void AddNet(int page, const Rect& uv);
    // Multiplies the colours of everything drawn so far with f(pixel).
    template<class F> void Light(F&& f) { batch.Light(begin, 260, f); }
    // Everything that `paint` adds is exempt from `Light`.
    template<class F> void Shine(F&& paint) {
        size_t first = batch.Corners().size();
        paint();
        batch.Shine(first);
    }
    Vector2 Shadow{0.7f, 0.28f}; // shadow offset on the ground per metre of height
    Color ShadowColor{0.10f, 0.13f, 0.30f, 0.26f};

    TextureCache& textures;

private:
    struct Entry {
        int Layer, Order;
        float Near;
        bool Stands;
        WorldGraphic* Graphic;
        SkeletonView* Figure;
        int Part = -1;
    };
    void TakeEye(const Camera& camera, Vector2 size);
    void CollectEntries();
    bool IsNear(const Object& object, float extent) const; // true if a part of it may be on the screen
    void PaintShadows();
    void PaintShadow(SkeletonView& view);
    Patch White() const { return textures.Pages().White(batch.LastPage()); }
    void PaintFigure(SkeletonView& view);

    Batch& batch;
    ItemPainter items;
    Rect screen;
    // Camera position and axes.
    Vector3 place, right, up, forward, ahead;
    float scale = 1;
    bool orthographic = true;
    float nearest = 0;
    size_t begin = 0; // first vertex of this camera's picture in the batch

    std::vector<Entry> entries;
    std::vector<Corner> corners;
    std::vector<uint16_t> order;
};

} // namespace Engine
