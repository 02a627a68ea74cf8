// Draws the ground of all lands: static parts, and the moving water.
#include "Engine/Render/Country.h"
#include "Engine/Render/Land.h"
#include "Engine/Render/WorldPainter.h"

namespace Engine {

namespace {

constexpr float Drop = 0.34f; // metres from the meadow down to the water level
constexpr Color Earth{0.50f, 0.39f, 0.25f, 1};

// Ground points are 2D with y running into the distance, so y becomes the z of the world and the
// height becomes its y.
Vector3 On(Vector2 at, float height = 0) { return {at.x, height, at.y}; }
Color Mul(Color c, float s) { return {c.r * s, c.g * s, c.b * s, c.a}; }

// Strokes continue over the edge of their land, and fade out there.
float SeenAt(const Land& land, const LandStroke& stroke, Vector2 point) {
    // Smooth takes its limits in falling order here: the result is 1 up to the border of the land
    // and reaches 0 at 0.8 metres outside for water, 2.5 metres for the other kinds.
    return Smooth(stroke.Kind == LandStroke::Water ? 0.8f : 2.5f, 0, land.Distance(point));
}

// 0 where two waters meet, since there is no bank and no foam.
float ShoreAt(const Land& land, const LandStroke& water, Vector2 point) {
    float shore = SeenAt(land, water, point);
    // Strokes are stored relative to the middle of their land, while SeenAt expects a world
    // position. The shift therefore has to come after that call.
    point = point - land.Middle();
    for (const LandStroke& other : land.Data().Strokes) {
        // The cheap bounds test comes first, so the distance is measured just for waters near the
        // point. The address comparison keeps a stroke from wiping out its own shore.
        if (other.Kind == LandStroke::Water && &other != &water && other.Bounds.Contains(point))
            shore = std::min(shore, Smooth(-0.25f, 0, other.Distance(point)));
    }
    return shore;
}

// The outline of a water stroke, with the dense corners at its round ends left out.
struct Shore {
    struct Point {
        Vector2 At, Out; // away from the water
        float Far;       // 1 on the far side, where the earth of the bank is visible
    };
    std::vector<Point> Points;

    // Walks up the right edge and back down the left one, which gives a single closed loop around
    // the water. PaintBank and PaintFoam both build on this loop.
    Shore(const LandStroke& stroke, Vector2 middle) {
        std::vector<Vector2> edge;
        auto add = [&](Vector2 at) {
            // A point within 0.2 metres of the last one kept is dropped, since directions taken
            // between crowded points would jump about.
            if (edge.empty() || Length(at - edge.back()) > 0.2f) edge.push_back(at);
        };
        for (const LandStroke::Sample& p : stroke.Samples) add(middle + p.At + p.Side * p.Right);
        for (size_t i = stroke.Samples.size(); i-- > 0;)
            add(middle + stroke.Samples[i].At - stroke.Samples[i].Side * stroke.Samples[i].Left);
        size_t n = edge.size();
        // Runs one step past the end, so that the first point is repeated and the drawn outline
        // closes.
        for (size_t i = 0; i <= n; ++i) {
            // The direction comes from the neighbours on both sides, wrapping around the loop.
            // Turning it clockwise points away from the water because the right edge is walked
            // first: along (0,1) gives out (1,0). Reversing the walk in the constructor would turn
            // every bank inwards.
            Vector2 along = Normalize(edge[(i + 1) % n] - edge[(i + n - 1) % n]), out{along.y, -along.x};
            Points.push_back({edge[i % n], out, Smooth(-0.1f, 0.6f, out.y)});
        }
    }
};

class StillGround {
public:
    // The view grows by one metre to the left, to the right and at the near side, and by three
    // metres at the far side.
    explicit StillGround(WorldPainter& painter) : painter(painter), seen(painter.SeenGround(0)) {
        // Things below or above ground level are visible from a little further away.
        seen = {seen.x - 1, seen.y - 1, seen.width + 2, seen.height + 4};
    }

    // The order of calls is the order of layers, from bottom to top. Each ForEach finishes one
    // layer for all lands before the next begins, so a path or river that crosses a border is
    // layered alike on both sides. Waters follow the paths and cover them where they cross.
    void Paint() {
        PaintTones();
        // First the edges of all paths, then all their middles, so that crossings show no seam.
        ForEach(LandStroke::Path, [&](const Land& land, const LandStroke& s) {
            PaintBand(land, s, 0.42f, Mul(s.Color, 0.86f).WithAlpha(0.42f), 0.5f);
        });
        ForEach(LandStroke::Path, [&](const Land& land, const LandStroke& s) {
            PaintBand(land, s, 0.09f, {s.Color.r * 0.74f, s.Color.g * 0.68f, s.Color.b * 0.6f, 1});
        });
        ForEach(LandStroke::Path,
                [&](const Land& land, const LandStroke& s) { PaintBand(land, s, 0, Mul(s.Color, 0.94f)); });
        ForEach(LandStroke::Path, [&](const Land& land, const LandStroke& s) {
            PaintBand(land, s, -0.3f, Lerp(s.Color, {1, 0.97f, 0.86f, 1}, 0.28f), 0.4f);
        });
        ForEach(LandStroke::Water, [&](const Land& land, const LandStroke& s) {
            PaintBand(land, s, 0.5f, Mul(land.Data().Ground.back(), 0.78f).WithAlpha(0.5f), 0.5f);
        });
        ForEach(LandStroke::Water,
                [&](const Land& land, const LandStroke& s) { PaintBand(land, s, 0.1f, Mul(Earth, 0.75f)); });
        ForEach(LandStroke::Water, [&](const Land& land, const LandStroke& s) { PaintBand(land, s, 0, s.Color); });
        ForEach(LandStroke::Water, [&](const Land& land, const LandStroke& s) {
            PaintBand(land, s, -0.55f, Lerp(s.Color, {0.13f, 0.36f, 0.55f, 1}, 0.34f), 0.9f);
        });
        ForEach(LandStroke::Water, [&](const Land& land, const LandStroke& s) { PaintBank(land, s); });
        PaintLying(true);
        ForEach(LandStroke::Ledge, [&](const Land& land, const LandStroke& s) { PaintLedge(land, s); });
        PaintLying(false); // stairs lie on top of ledges
        // Shadows of standing things come last, so that they also fall on paths, ledges and lying
        // things. Things raised above the ground get none here.
        for (const Land* land : Country::Lands()) {
            land->ForEachThing(seen, [&](const LandThing& thing) {
                if (!thing.Lies && thing.Up == 0) land->PaintShadowOf(painter, thing);
            });
        }
    }

private:
    // Calls f for the strokes of one kind that may be in view. Bounds are relative to the land, so
    // they are moved by its middle before the comparison with the view.
    template<class F> void ForEach(LandStroke::EKind kind, F&& f) const {
        for (const Land* land : Country::Lands()) {
            Vector2 middle = land->Middle();
            for (const LandStroke& stroke : land->Data().Strokes) {
                Rect bounds = stroke.Bounds;
                if (stroke.Kind == kind &&
                    Rect{bounds.x + middle.x, bounds.y + middle.y, bounds.width, bounds.height}.Overlaps(seen))
                    f(*land, stroke);
            }
        }
    }

    // Things on water are left out, because PaintGround paints them after the moving marks and
    // foam.
    void PaintLying(bool sown) const {
        for (const Land* land : Country::Lands()) {
            land->ForEachThing(seen, [&](const LandThing& thing) {
                if (thing.Lies && !thing.OnWater && thing.Sown == sown) land->PaintThing(painter, thing);
            });
        }
    }

    // Ground colours, mixed by soft noise in large patches.
    void PaintTones() {
        // A wide view gets a coarser grid, which keeps the number of vertices low.
        const float step = seen.width > 40 ? 2.4f : 0.8f;
        // Limits the mesh to about 60000 cells: with a step of 2.4 metres that is 345600 square
        // metres. The negated comparison also returns when the area is not a number.
        if (!(seen.width * seen.height < 60000 * step * step)) return; // the camera sees the horizon
        auto line = [&](float at) { return static_cast<int>(std::floor(at / step)); };
        // The extra columns on both sides make up for the sideways shift of the rows below, which
        // would otherwise leave gaps at the border of the view.
        int left = line(seen.x) - 1, right = line(seen.Right()) + 2, low = line(seen.y), high = line(seen.Bottom()) + 1;
        WorldPainter::Mesh mesh(painter, right - left, high - low);
        // Both loops include their last value, since a mesh has one more vertex than cells in each
        // direction. Vertices have to be added row by row, in the order the mesh expects.
        for (int z = high; z >= low; --z) {
            for (int x = left; x <= right; ++x) {
                // Odd and even rows are shifted against each other by 0.4 of a step, so that the
                // grid does not show as straight columns.
                Vector2 at{(x + (z & 1 ? 0.2f : -0.2f)) * step, z * step};
                float tone = 0.65f * Noise(at * 0.22f) + 0.35f * Noise(at * 0.7f + Vector2{9, 4});
                Color mixed{0, 0, 0, 1};
                Country::Mix(at, 3, [&](const Land& land, float share) {
                    const std::vector<Color>& tones = land.Data().Ground;
                    Color color = tones[0];
                    // The first tone rules around 0.5. The second takes over completely at 0.2 and
                    // below, the third at 0.8 and above, so they never mix with each other
                    // directly.
                    if (tones.size() > 1) color = Lerp(color, tones[1], Smooth(0.5f, 0.2f, tone));
                    if (tones.size() > 2) color = Lerp(color, tones[2], Smooth(0.5f, 0.8f, tone));
                    mixed = {mixed.r + color.r * share, mixed.g + color.g * share, mixed.b + color.b * share, 1};
                });
                mesh.Add(painter.ToScreen(On(at)), mixed);
            }
        }
        mesh.Finish(EBlend::Over);
    }

    // Draws a stroke, widened by `more` metres on both sides; its edge fades over `soft` metres.
    void PaintBand(const Land& land, const LandStroke& stroke, float more, Color color, float soft = 0) {
        const Vector2 middle = land.Middle();
        // One divided by the scale is the size of a pixel in metres. Even a hard edge fades over
        // 1.2 pixels, which smooths it: at 100 pixels per metre, fade is 0.006 metres to each
        // side. With soft at 0.5 it is 0.25.
        float pixel = 1 / painter.ScaleAt(On(middle)), fade = std::max(soft, pixel * 1.2f) / 2;
        band.clear();
        for (const LandStroke::Sample& s : stroke.Samples) {
            auto edge = [&](float side, float half, float off) {
                // The width stops at 0, or a narrow stroke with a negative `more` would cross its
                // own middle and turn inside out.
                return painter.ToScreen(On(middle + s.At + s.Side * (side * std::max(half + more + off, 0.f))));
            };
            band.push_back({edge(-1, s.Left, fade), edge(-1, s.Left, -fade), edge(1, s.Right, -fade),
                            edge(1, s.Right, fade), SeenAt(land, stroke, middle + s.At)});
        }
        painter.AddBand(band, color);
    }

    // The earth of the far bank, visible because the water lies lower than the meadow.
    void PaintBank(const Land& land, const LandStroke& stroke) {
        band.clear();
        for (const Shore::Point& p : Shore(stroke, land.Middle()).Points) {
            // The foot sinks with Far: at 0.5 it lies 0.17 metres below the meadow, and on the
            // near side, where Far is 0, the bank shrinks to almost nothing.
            Vector2 top = painter.ToScreen(On(p.At, 0.02f)), foot = painter.ToScreen(On(p.At, -Drop * p.Far));
            band.push_back({top, top, foot, foot + Vector2{0, 1}, ShoreAt(land, stroke, p.At)});
        }
        painter.AddBand(band, Earth);
    }

    // A step in the ground: light grass at its edge, earth below it, a shadow at its foot.
    void PaintLedge(const Land& land, const LandStroke& s) {
        // One walk along the samples fills all five bands, which are painted afterwards from back
        // to front.
        std::vector<WorldPainter::BandPoint> wall, low, shade, lip, light;
        float length = 0, whole = 0;
        // The full length has to be known beforehand, because the fade at the far end depends on
        // the distance that remains.
        for (size_t i = 1; i < s.Samples.size(); ++i) whole += Length(s.Samples[i].At - s.Samples[i - 1].At);
        for (size_t i = 0; i < s.Samples.size(); ++i) {
            Vector2 at = land.Middle() + s.Samples[i].At;
            if (i) length += Length(s.Samples[i].At - s.Samples[i - 1].At);
            // Only the side that faces the camera is visible; it fades out at both ends.
            float part =
                Smooth(0, 0.4f, -s.Samples[i].Side.y) * Smooth(0, 0.5f, length) * Smooth(0, 1.8f, whole - length);
            float high = s.Height * part;
            float ragged =
                0.16f + 0.10f * std::abs(std::sin(length * 3.4f)) + 0.05f * std::abs(std::sin(length * 7.9f));
            // The ragged grass never hangs lower than the wall. Where the wall has shrunk to 0.1
            // metres, a blade of 0.16 is cut to 0.1.
            float grass = std::min(ragged, high);
            auto down = [&](float by) { return painter.ToScreen(On(at, -by)); };
            wall.push_back({down(0), down(0), down(high), down(high + 0.015f)});
            low.push_back({down(high * 0.55f), down(high * 0.75f), down(high), down(high)});
            shade.push_back({down(high * 0.9f), down(high), down(high + 0.12f * part),
                             down(high + (0.12f + 0.45f * s.Height) * part)});
            lip.push_back({down(-0.05f * part), down(-0.03f * part), down(grass), down(grass + 0.015f)});
            light.push_back({down(-0.08f * part), down(-0.04f * part), down(0.02f * part), down(0.05f * part)});
        }
        painter.AddBand(shade, {0.10f, 0.13f, 0.30f, 0.30f});
        painter.AddBand(wall, s.Color);
        painter.AddBand(low, ShadeColor(s.Color, -1.2f));
        painter.AddBand(lip, ShadeColor(land.Data().Ground[0], -1.f));
        painter.AddBand(light, ShadeColor(land.Data().Ground.back(), 0.5f));
    }

    WorldPainter& painter;
    Rect seen;
    std::vector<WorldPainter::BandPoint> band;
};

// Highlights that drift along the water.
void PaintMarks(WorldPainter& painter, const Land& land, const LandStroke& stroke, const Rect& seen) {
    const auto& way = stroke.Samples;
    const int count = static_cast<int>(way.size());
    const float time = Country::Time(), pixel = painter.ScaleAt({}) / 109;
    // Needs more than 20 samples, since the path of a mark leaves out 10 at each end and fmod must
    // not divide by 0. With 30 samples there are 20 marks, moving between 10 and 20.
    for (int i = 0; i < count * 2 / 3 && count > 20; ++i) {
        float at =
            std::fmod(HashAt(i, 2, 3) * count + time * (1.1f + HashAt(i, 1, 3)), static_cast<float>(count - 20)) + 10;
        float side = HashAt(i, 3, 3) * 1.5f - 0.75f;
        auto place = [&](float k) {
            // Positions count samples, not metres; the fraction blends two neighbours. The last
            // usable n is count - 2, because n + 1 is read as well.
            int n = std::clamp(static_cast<int>(k), 0, count - 2);
            float t = k - n;
            Vector2 middle = Lerp(way[n].At, way[n + 1].At, t), out = Lerp(way[n].Side, way[n + 1].Side, t);
            return land.Middle() + middle +
                   out * (side * Lerp(way[n].Half, way[n + 1].Half, t) + 0.05f * std::sin(k * 2.2f));
        };
        if (!seen.Contains(place(at))) continue;
        // Each mark swells up and vanishes once in about 2.9 seconds, with its own offset so that
        // they don't blink together.
        float life = std::sin(Pi * std::fmod(time * 0.35f + HashAt(i, 4, 3), 1.f)),
              size = 0.5f + 1.2f * HashAt(i, 5, 3);
        WorldPainter::RibbonPoint mark[5];
        for (int k = 0; k < 5; ++k) {
            float t = k / 4.f, swell = std::sin(Pi * t);
            // The ends of a mark are thin and transparent, its middle is six units wide. The
            // points are placed along the curve of the water, so a mark bends with it.
            mark[k] = {painter.ToScreen(On(place(at + (t - 0.5f) * size * 3))),
                       (1 + 5 * swell) * pixel,
                       {1, 1, 1, 0.34f * life * swell * SeenAt(land, stroke, place(at))}};
        }
        painter.AddRibbon(mark);
    }
}

// Moving foam along both banks.
void PaintFoam(WorldPainter& painter, const Land& land, const LandStroke& stroke, const Rect& seen) {
    const float time = Country::Time(), pixel = painter.ScaleAt({}) / 109;
    std::vector<WorldPainter::RibbonPoint> foam;
    const Shore shore(stroke, land.Middle());
    // The extra round past the last point flushes the final ribbon. Points out of view end a
    // ribbon too, so that no line is drawn across the gap.
    for (size_t i = 0; i <= shore.Points.size(); ++i) {
        // The index test must stay first, as it guards the access to Points.
        bool ends = i == shore.Points.size() || !seen.Contains(shore.Points[i].At);
        if (!ends) {
            const Shore::Point& p = shore.Points[i];
            float lap = 0.05f * std::sin(time * 1.3f + p.At.x * 1.7f);
            // On the near side the foam is pulled 0.12 metres into the water. On the far side it
            // sinks to the foot of the bank, 0.39 metres down, and widens with the lapping.
            foam.push_back({painter.ToScreen(On(p.At - p.Out * (0.12f * (1 - p.Far) + lap), -(Drop + 0.05f) * p.Far)),
                            (2.5f + 12 * p.Far * std::abs(lap)) * pixel,
                            {1, 1, 1, (0.45f + 0.3f * p.Far) * ShoreAt(land, stroke, p.At)}});
        } else if (!foam.empty()) {
            painter.AddRibbon(foam);
            foam.clear();
        }
    }
}

} // namespace

void Country::PaintGround(WorldPainter& painter) {
    // The still ground goes through a texture, together with the version. Marks and foam depend on
    // the time, so they are painted directly on every call.
    painter.textures.Ground.Show(painter, version, [](WorldPainter& part) { StillGround(part).Paint(); });

    Rect seen = painter.SeenGround(0);
    seen = {seen.x - 1, seen.y - 1, seen.width + 2, seen.height + 2};
    for (const Land* land : lands) {
        for (const LandStroke& stroke : land->Data().Strokes) {
            Rect bounds{stroke.Bounds.x + land->Middle().x, stroke.Bounds.y + land->Middle().y, stroke.Bounds.width,
                        stroke.Bounds.height};
            if (stroke.Kind != LandStroke::Water || !bounds.Overlaps(seen)) continue;
            PaintMarks(painter, *land, stroke, seen);
            PaintFoam(painter, *land, stroke, seen);
        }
    }
    // A loop of its own, after the water of all lands, so that no foam covers a thing that floats
    // near a border.
    for (const Land* land : lands) {
        land->ForEachThing(seen, [&](const LandThing& thing) {
            if (thing.OnWater) land->PaintThing(painter, thing);
        });
    }
}

} // namespace Engine
