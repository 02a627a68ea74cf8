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
    WorldPainter(TextureCache& textures, Batch& batch)
        : textures(textures), batch(batch), items(textures, batch, true) {}

    // For a part of what `eye` sees, which goes into a picture of its own.
    WorldPainter(const WorldPainter& eye, const Rect& view, Batch& into);

    void Paint(const Camera& camera, Vector2 screen);

    // For graphics, while they paint themselves.
    Vector2 ToScreen(Vector3 point) const;
    float ScaleAt(Vector3 point) const; // pixels a metre
    // How an object's own plane lies on the screen: facing the eye, or as it really lies. Without a place it is behind
    // it.
    std::optional<Placement> PlaceOf(const Object& object, bool lies) const;
    const Rect& Screen() const { return screen; }
    // The screen in whole pixels from where the middle of the world is seen, for eyes that see everything at one scale.
    Rect View() const;
    bool IsFlat() const { return orthographic; }
    Matrix4 Look() const { return {right * scale, up * scale, forward, {}}; } // all but its place
    // The ground that is seen, as its smallest and largest x and z.
    Rect SeenGround(float height) const;

    void Add(const DrawItem& item) { items.Paint(item); }
    // A picture stretched over four places: upper left, upper right, lower right, lower left.
    void AddQuad(const Patch& patch, const std::array<Vector2, 4>& places, Color color);
    void AddCutout(const Cutout& cutout, const std::array<Vector2, 4>& places, Color color);
    // A picture, or a soft dot without one, as long as `along` and lying that way.
    void AddDot(Vector2 middle, Vector2 along, float width, Color color, Name picture);
    void AddDot(Vector2 middle, float size, Color color, Name picture) {
        AddDot(middle, {size, 0}, size, color, picture);
    }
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
        float Opacity = 1;
    };
    void AddBand(std::span<const BandPoint> points, Color color);
    // What a standing picture throws on the ground.
    void AddShadow(const Patch& patch, Vector3 foot, Vector2 size, float footShare, bool flip);
    void AddPart(WorldGraphic& graphic, Vector3 at, int part);
    Vector3 OnGround(Vector2 pixel) const;
    // A net of corners, row by row from the top, each with its colour. No cell may be quite upright, or the library
    // without a graphics card would give it one colour.
    class Mesh {
    public:
        Mesh(WorldPainter& painter, int across, int down) : painter(painter), across(across), down(down) {}
        void Add(Vector2 place, Color color) { corners.push_back(MakeCorner(place, color, {})); }
        // Over the whole picture: f(ground, share of the screen) gives the colours.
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
    // The part `uv` of a page under the whole picture, in pieces that light can colour.
    void AddNet(int page, const Rect& uv);
    // Colours all that has been painted so far by f(pixel).
    template<class F> void Light(F&& f) { batch.Light(begin, 260, f); }
    // What `paint` adds shines by itself.
    template<class F> void Shine(F&& paint) {
        size_t first = batch.Corners().size();
        paint();
        batch.Shine(first);
    }
    Vector2 Shadow{0.7f, 0.28f}; // of a metre of height, on the ground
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
    bool IsNear(const Object& figure) const;
    void PaintShadows();
    void PaintShadow(SkeletonView& view);
    Patch White() const { return textures.Pages().White(batch.LastPage()); }
    void PaintFigure(SkeletonView& view);

    Batch& batch;
    ItemPainter items;
    Rect screen;
    // The eye.
    Vector3 place, right, up, forward, ahead;
    float scale = 1;
    bool orthographic = true;
    float nearest = 0;
    size_t begin = 0; // of this picture, in the corners of the batch

    std::vector<Entry> entries;
    std::vector<Corner> corners;
    std::vector<uint16_t> order;
};

} // namespace Engine
