#include "Engine/Render/LandPlan.h"

#include "Engine/Base/AddressWords.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Render/Art.h"

namespace Engine {

float HashAt(int x, int y, int salt) {
    uint32_t h = static_cast<uint32_t>(x) * 0x9E3779B1u ^ static_cast<uint32_t>(y) * 0x85EBCA77u ^
                 static_cast<uint32_t>(salt) * 0xC2B2AE3Du;
    h = (h ^ h >> 15) * 0x2C1B3C6Du;
    h = (h ^ h >> 12) * 0x297A2D39u;
    return static_cast<float>((h ^ h >> 15) >> 8) / 16777216.f;
}

float Noise(Vector2 at) {
    float fx = std::floor(at.x), fy = std::floor(at.y), u = at.x - fx, v = at.y - fy;
    int x = static_cast<int>(fx), y = static_cast<int>(fy);
    u = u * u * (3 - 2 * u);
    v = v * v * (3 - 2 * v);
    return Lerp(Lerp(HashAt(x, y, 7), HashAt(x + 1, y, 7), u), Lerp(HashAt(x, y + 1, 7), HashAt(x + 1, y + 1, 7), u),
                v);
}

static constexpr int Cap = 6; // samples of a round end

float LandStroke::Distance(Vector2 p) const {
    float best = INFINITY;
    // Without the samples of its two round ends: the distance to the way itself is round already.
    for (size_t i = Cap; i + 1 + Cap < Samples.size(); ++i) {
        Vector2 a = Samples[i].At, way = Samples[i + 1].At - a;
        float t = Clamp01(Dot(p - a, way) / std::max(Dot(way, way), 1e-6f));
        best = std::min(best, Length(p - a - way * t) - Lerp(Samples[i].Half, Samples[i + 1].Half, t));
    }
    return best;
}

namespace {

struct Knot {
    Vector2 At;
    float Half;
};

Vector2 ToPlace(const LineReader& line, std::string_view word, float* half = nullptr) {
    size_t colon = word.find(':');
    if (colon != std::string_view::npos) {
        if (half) *half = line.ToNumber(word.substr(colon + 1));
        word = word.substr(0, colon);
    }
    size_t comma = word.find(',');
    if (comma == std::string_view::npos) line.Fail("a place is written x,z, not {0}", word);
    return {line.ToNumber(word.substr(0, comma)), line.ToNumber(word.substr(comma + 1))};
}

Vector2 ToRange(const LineReader& line, std::string_view word) {
    size_t dots = word.find("..");
    if (dots == std::string_view::npos) return {line.ToNumber(word), line.ToNumber(word)};
    return {line.ToNumber(word.substr(0, dots)), line.ToNumber(word.substr(dots + 2))};
}

Color ToColor(const LineReader& line, std::string_view word) {
    auto color = ParseColor(word);
    if (!color) line.Fail("there is no colour \"{0}\"", word);
    return *color;
}

void Smooth(LandStroke& stroke, const std::vector<Knot>& knots) {
    auto knot = [&](int i) { return knots[static_cast<size_t>(std::clamp(i, 0, static_cast<int>(knots.size()) - 1))]; };
    auto curve = [](auto a, auto b, auto c, auto d, float t) {
        return 0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * (t * t) +
                       (3.f * b - a - 3.f * c + d) * (t * t * t));
    };
    auto& out = stroke.Samples;
    for (int i = 0; i + 1 < static_cast<int>(knots.size()); ++i) {
        Knot a = knot(i - 1), b = knot(i), c = knot(i + 1), d = knot(i + 2);
        int steps = std::max(2, static_cast<int>(Length(c.At - b.At) / 0.25f));
        for (int s = 0; s < steps; ++s) {
            float t = static_cast<float>(s) / steps;
            // Widths pass softly from one to the next and never overshoot.
            out.push_back({curve(a.At, b.At, c.At, d.At, t), Lerp(b.Half, c.Half, t * t * (3 - 2 * t)), {}, 0, 0});
        }
    }
    out.push_back({knots.back().At, knots.back().Half, {}, 0, 0});
    // Round ends.
    auto cap = [&](Vector2 at, Vector2 way, float half, bool atFront) {
        for (int i = 1; i <= Cap; ++i) {
            float angle = Pi / 2 * i / Cap;
            LandStroke::Sample sample{at + way * (half * std::sin(angle)), half * std::cos(angle), {}, 0, 0};
            atFront ? out.insert(out.begin(), sample) : out.insert(out.end(), sample);
        }
    };
    cap(out[0].At, Normalize(out[0].At - out[1].At), out[0].Half, true);
    cap(out.back().At, Normalize(out.back().At - out[out.size() - 2].At), out.back().Half, false);
    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (size_t i = 0; i < out.size(); ++i) {
        LandStroke::Sample& sample = out[i];
        Vector2 way = Normalize(out[std::min(i + 1, out.size() - 1)].At - out[i ? i - 1 : 0].At);
        sample.Side = {way.y, -way.x};
        float wobble = std::min(0.35f, sample.Half * 0.35f);
        auto edge = [&](float side) {
            Vector2 at = sample.At + sample.Side * (side * sample.Half);
            return sample.Half + wobble * (Noise(at * 0.9f) + 0.2f * Noise(at * 2.1f) - 0.6f);
        };
        sample.Left = edge(-1);
        sample.Right = edge(1);
        low = {std::min(low.x, sample.At.x - sample.Half - 1), std::min(low.y, sample.At.y - sample.Half - 1)};
        high = {std::max(high.x, sample.At.x + sample.Half + 1), std::max(high.y, sample.At.y + sample.Half + 1)};
    }
    stroke.Bounds = {low.x, low.y, high.x - low.x, high.y - low.y};
}

struct Rule {
    std::vector<Name> Pictures;
    float Every = 1, Share = 1, Patchy = 0, Sway = 0;
    Vector2 Size{1, 1};
    bool Lies = false;
    Color Tint;
    struct Where {
        std::string Stroke;
        Vector2 Range;
    };
    std::vector<Where> Wheres;
};

} // namespace

LandPlan LandPlan::Parse(std::string_view text, std::string_view file) {
    LandPlan plan;
    LineReader line(text, file);
    int salt = 0;
    auto stroke = [&](LandStroke::EKind kind, bool colored, bool named) {
        LandStroke made;
        made.Kind = kind;
        if (named) made.Name = line.Word();
        if (colored) made.Color = ToColor(line, line.Word());
        if (kind == LandStroke::Ledge) made.Height = line.Number();
        std::vector<Knot> knots;
        float half = kind == LandStroke::Ledge ? 0.3f : 1;
        while (!line.AtEnd()) {
            Vector2 at = ToPlace(line, line.Word(), &half);
            knots.push_back({at, half});
        }
        if (knots.size() == 1) knots.push_back({knots[0].At + Vector2{0.1f, 0}, half});
        if (knots.empty()) line.Fail("a stroke needs a place");
        Smooth(made, knots);
        plan.Strokes.push_back(std::move(made));
    };
    auto allowed = [&](const Rule& rule, Vector2 at, bool onlyOff = false) {
        for (const Rule::Where& where : rule.Wheres) {
            if (onlyOff && where.Range.y < INFINITY) continue;
            float nearest = INFINITY;
            for (const LandStroke& one : plan.Strokes) {
                // All of a kind have a name together.
                bool same = one.Name == where.Stroke || one.Name.starts_with(where.Stroke + "_") ||
                            (where.Stroke == "paths" && one.Kind == LandStroke::Path) ||
                            (where.Stroke == "waters" && one.Kind == LandStroke::Water);
                if (!same) continue;
                // Far from its bounds only the direction of the answer counts.
                float x = std::max({one.Bounds.x - at.x, at.x - one.Bounds.Right(), 0.f}),
                      y = std::max({one.Bounds.y - at.y, at.y - one.Bounds.Bottom(), 0.f});
                float box = std::max(x, y);
                nearest = std::min(nearest, box > 3 ? box : one.Distance(at));
            }
            if (nearest < where.Range.x || nearest > where.Range.y) return false;
        }
        return true;
    };
    // Nothing grows on the wall of a ledge, but for rules that ask for its edge.
    auto onWall = [&](const Rule& rule, Vector2 at) {
        for (const LandStroke& one : plan.Strokes) {
            if (one.Kind != LandStroke::Ledge || at.x < one.Bounds.x || at.x > one.Bounds.Right()) continue;
            if (std::any_of(rule.Wheres.begin(), rule.Wheres.end(),
                            [&](auto& w) { return w.Stroke == one.Name && w.Range.y < INFINITY; }))
                continue;
            for (float up = 0; up <= one.Height + 0.2f; up += 0.4f) {
                if (one.Distance(at + Vector2{0, up}) < 0) return true;
            }
        }
        return false;
    };
    while (line.Next()) {
        if (line.Take("size")) {
            plan.Size.x = line.Number();
            plan.Size.y = line.Number();
        } else if (line.Take("ground")) {
            while (!line.AtEnd()) plan.Ground.push_back(ToColor(line, line.Word()));
        } else if (line.Take("path")) {
            stroke(LandStroke::Path, true, true);
        } else if (line.Take("water")) {
            stroke(LandStroke::Water, true, true);
        } else if (line.Take("ledge")) {
            stroke(LandStroke::Ledge, true, true);
        } else if (line.Take("area")) {
            stroke(LandStroke::Area, false, true);
        } else if (line.Take("dim")) {
            stroke(LandStroke::Dim, false, false);
            plan.Strokes.back().Name = "dim";
        } else if (line.Take("wind")) {
            plan.Wind = line.Number();
        } else if (line.Take("sun")) {
            plan.Sun = ToColor(line, line.Word());
            plan.Shade = ToColor(line, line.Word());
            if (!line.AtEnd()) plan.Shadow = ToPlace(line, line.Word());
        } else if (line.Take("lamp")) {
            LandLamp lamp{ToPlace(line, line.Word()), line.Number(), {}};
            lamp.Color = ToColor(line, line.Word());
            if (!line.AtEnd()) lamp.High = line.Number();
            plan.Lamps.push_back(lamp);
        } else if (line.Take("air")) {
            LandPlan::AirKind air;
            air.Color = ToColor(line, line.Word());
            air.Count = static_cast<int>(line.Number());
            air.Size = line.Number();
            air.Way = ToPlace(line, line.Word());
            plan.Air.push_back(air);
        } else if (line.Take("put")) {
            LandThing thing;
            thing.Picture = line.Word();
            thing.At = ToPlace(line, line.Word());
            while (!line.AtEnd()) {
                if (line.Take("lies"))
                    thing.Lies = true;
                else if (line.Take("flip"))
                    thing.Flip = true;
                else if (line.Take("up"))
                    thing.Up = line.Number();
                else if (line.Take("sway"))
                    thing.Sway = line.Number();
                else if (line.Take("tint"))
                    thing.Tint = ToColor(line, line.Word());
                else
                    thing.Size = line.Number();
            }
            plan.Things.push_back(thing);
        } else if (line.Take("row")) {
            // One after another along a stroke.
            std::vector<Name> pictures;
            SplitText(line.Word(), ',', [&](std::string_view name) { pictures.emplace_back(name); });
            LandThing thing;
            std::string along;
            Rule rule;
            float every = 1, side = 0;
            bool beside = false;
            Vector2 sizes{1, 1};
            while (!line.AtEnd()) {
                if (line.Take("along"))
                    along = line.Word();
                else if (line.Take("every"))
                    every = std::max(line.Number(), 0.1f);
                else if (line.Take("flip"))
                    thing.Flip = true;
                else if (line.Take("up"))
                    thing.Up = line.Number();
                else if (line.Take("off")) {
                    std::string name(line.Word());
                    rule.Wheres.push_back({name, {line.Number(), INFINITY}});
                } else if (line.Take("side"))
                    side = line.Number(), beside = true;
                else if (line.Take("size"))
                    sizes = ToRange(line, line.Word());
                else if (line.Take("sway"))
                    thing.Sway = line.Number();
                else if (line.Take("lies"))
                    thing.Lies = true;
                else if (line.Take("tint"))
                    thing.Tint = ToColor(line, line.Word());
                else
                    line.Fail("\"{0}\" is not known here", line.Peek());
            }
            int count = 0;
            for (size_t n = 0; n < plan.Strokes.size(); ++n) {
                const LandStroke& one = plan.Strokes[n];
                if (one.Name != along) continue;
                float walked = every / 2;
                for (size_t i = 1; i < one.Samples.size(); ++i) {
                    const LandStroke::Sample &from = one.Samples[i - 1], &to = one.Samples[i];
                    float length = Length(to.At - from.At);
                    for (; walked < length; walked += every, ++count) {
                        Vector2 at = Lerp(from.At, to.At, walked / length), way = Normalize(to.At - from.At);
                        float off = beside ? (side < 0 ? side - to.Half : side + to.Half) : 0;
                        thing.At = at + Vector2{way.y, -way.x} * off;
                        if (!allowed(rule, thing.At)) continue;
                        thing.Along = way;
                        thing.Picture = pictures[static_cast<size_t>(HashAt(count, 1, 21) * pictures.size())];
                        thing.Size = Lerp(sizes.x, sizes.y, HashAt(count, 2, 21));
                        thing.Phase = HashAt(count, 3, 21) * 2 * Pi;
                        plan.Things.push_back(thing);
                    }
                    walked -= length;
                }
            }
        } else if (line.Take("sow")) {
            Rule rule;
            SplitText(line.Word(), ',', [&](std::string_view name) { rule.Pictures.emplace_back(name); });
            while (!line.AtEnd()) {
                if (line.Take("every"))
                    rule.Every = std::max(line.Number(), 0.1f);
                else if (line.Take("share"))
                    rule.Share = line.Number();
                else if (line.Take("patchy"))
                    rule.Patchy = line.Number();
                else if (line.Take("sway"))
                    rule.Sway = line.Number();
                else if (line.Take("size"))
                    rule.Size = ToRange(line, line.Word());
                else if (line.Take("lies"))
                    rule.Lies = true;
                else if (line.Take("tint"))
                    rule.Tint = ToColor(line, line.Word());
                else if (line.Take("in"))
                    rule.Wheres.push_back({std::string(line.Word()), {-INFINITY, 0}});
                else if (line.Take("off")) {
                    std::string name(line.Word());
                    rule.Wheres.push_back({name, {line.Number(), INFINITY}});
                } else if (line.Take("at")) {
                    std::string name(line.Word());
                    rule.Wheres.push_back({name, ToRange(line, line.Word())});
                } else
                    line.Fail("\"{0}\" is not known here", line.Peek());
            }
            // The rule itself is the seed: a new rule between others changes nothing that is there.
            salt = static_cast<int>(StableHash(rule.Pictures[0].View()) % 9973 +
                                    static_cast<uint32_t>(rule.Every * 100) * 13 + rule.Wheres.size() * 7 +
                                    (rule.Wheres.empty() ? 0 : StableHash(rule.Wheres[0].Stroke) % 997));
            int wide = static_cast<int>(plan.Size.x / 2 / rule.Every),
                deep = static_cast<int>(plan.Size.y / 2 / rule.Every);
            for (int z = -deep; z < deep; ++z) {
                for (int x = -wide; x < wide; ++x) {
                    auto draw = [&](int which) { return HashAt(x, z, salt * 16 + which); };
                    if (draw(0) > rule.Share) continue;
                    Vector2 at = Vector2{x + 0.1f + 0.8f * draw(1), z + 0.1f + 0.8f * draw(2)} * rule.Every;
                    if (rule.Patchy > 0 && Noise(at * 0.28f + Vector2{salt % 97 * 31.7f, 0}) < rule.Patchy) continue;
                    if (!allowed(rule, at) || onWall(rule, at)) continue;
                    LandThing thing;
                    thing.At = at;
                    thing.Picture = rule.Pictures[static_cast<size_t>(draw(3) * rule.Pictures.size())];
                    thing.Size = Lerp(rule.Size.x, rule.Size.y, draw(4));
                    // What a tall thing must stay off it must not hide either: it covers the ground behind its foot.
                    float hides = rule.Lies ? 0 : Art::SizeOf(thing.Picture).y / 100 * thing.Size * 1.2f;
                    if (hides > 1.6f && !(allowed(rule, at + Vector2{0, hides * 0.5f}, true) &&
                                          allowed(rule, at + Vector2{0, hides}, true)))
                        continue;
                    thing.Flip = draw(5) < 0.5f;
                    thing.Sway = rule.Sway;
                    thing.Phase = draw(6) * 2 * Pi;
                    thing.Lies = rule.Lies;
                    thing.Sown = true;
                    float light = 0.93f + 0.1f * draw(7);
                    thing.Tint = Color{light, light, light, 1} * rule.Tint;
                    plan.Things.push_back(thing);
                }
            }
        } else {
            line.Fail("\"{0}\" is not known here", line.Peek());
        }
        if (!line.AtEnd()) line.Fail("\"{0}\" is too much here", line.Peek());
    }
    // What is put down clears the ground under it, and nothing that grows hides it.
    struct Clearing {
        Vector2 At, Half;
    };
    std::vector<Clearing> clearings;
    for (const LandThing& thing : plan.Things) {
        if (thing.Sown || thing.Up > 0 || thing.Picture == Name("plank")) continue;
        Vector2 half = Art::SizeOf(thing.Picture) / 200 * thing.Size;
        clearings.push_back({thing.At, {half.x * 0.85f, thing.Lies ? half.y : 0.3f}});
    }
    std::erase_if(plan.Things, [&](const LandThing& thing) {
        if (!thing.Sown || thing.Lies) return false;
        Vector2 size = Art::SizeOf(thing.Picture) / 100 * thing.Size;
        float hides = size.y > 1.6f ? size.y * 1.2f : 0.35f, wide = size.y > 1.6f ? size.x * 0.3f : 0;
        return std::any_of(clearings.begin(), clearings.end(), [&](const Clearing& one) {
            return std::abs(thing.At.x - one.At.x) < one.Half.x + wide && thing.At.y < one.At.y + one.Half.y &&
                   thing.At.y > one.At.y - one.Half.y - hides;
        });
    });
    std::stable_sort(plan.Things.begin(), plan.Things.end(),
                     [](const LandThing& a, const LandThing& b) { return a.At.y > b.At.y; });
    return plan;
}

} // namespace Engine
