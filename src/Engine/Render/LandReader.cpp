// Parses a `.land` file into strokes and rules.
#include "Engine/Base/AddressWords.h"
#include "Engine/Base/LineReader.h"
#include "Engine/Render/Art.h"
#include "Engine/Render/LandAhead.h"
#include "Engine/Render/LandRule.h"
#include "Engine/Scene/Assets.h"

namespace Engine {

namespace {

constexpr int Cap = 6; // samples of a stroke's round end

// Splits "x,z" or "x,z:half" at the colon first, then at the comma: "3,4:0.5" gives the place (3,
// 4) and sets `half` to 0.5. Without a colon `half` keeps its old value, which ReadStroke relies
// on to carry a width from knot to knot. Callers that pass no `half` get the suffix cut off and
// ignored.
Vector2 ToPlace(const LineReader& line, std::string_view word, float* half = nullptr) {
    if (size_t colon = word.find(':'); colon != std::string_view::npos) {
        if (half) *half = line.ToNumber(word.substr(colon + 1));
        word = word.substr(0, colon);
    }
    size_t comma = word.find(',');
    if (comma == std::string_view::npos) line.Fail("a place is written x,z, not {0}", word);
    return {line.ToNumber(word.substr(0, comma)), line.ToNumber(word.substr(comma + 1))};
}

// "2..5" gives {2, 5}; a single number such as "3" gives {3, 3}, a range of one value.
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

// Simplifies the curve: it deviates by at most 2 cm.
void Straighten(std::span<const LandStroke::Knot> curve, std::vector<LandStroke::Knot>& into) {
    into.push_back(curve.front());
    for (size_t from = 0; from + 1 < curve.size();) {
        size_t to = from + 1;
        // Tests each knot that would be skipped against the straight line to `end`, for its place
        // as well as its half width, so that a bulge in a straight path survives.
        auto fits = [&](size_t end) {
            Vector2 way = curve[end].At - curve[from].At;
            for (size_t i = from + 1; i < end; ++i) {
                // The lower limit avoids a division by zero when both ends of the line are in the
                // same place, as in a closed loop.
                float t = Clamp01(Dot(curve[i].At - curve[from].At, way) / std::max(LengthSquared(way), 1e-6f));
                if (Length(curve[from].At + way * t - curve[i].At) > 0.02f ||
                    std::abs(Lerp(curve[from].Half, curve[end].Half, t) - curve[i].Half) > 0.02f)
                    return false;
            }
            return true;
        };
        while (to + 1 < curve.size() && fits(to + 1)) ++to;
        // `to` is at least `from + 1`, even if nothing could be skipped, so the loop moves on and
        // ends.
        into.push_back(curve[to]);
        from = to;
    }
}

// Catmull–Rom spline through the knots, with eased width and irregular edges.
void Draw(LandStroke& stroke, const std::vector<LandStroke::Knot>& knots) {
    // Indices outside the list give the first or last knot, so the end segments have the four
    // control points that the spline needs.
    auto knot = [&](int i) { return knots[static_cast<size_t>(std::clamp(i, 0, static_cast<int>(knots.size()) - 1))]; };
    // At t = 0 this gives b and at t = 1 it gives c, so the curve passes through the knots
    // themselves; a and d only bend it.
    auto curve = [](Vector2 a, Vector2 b, Vector2 c, Vector2 d, float t) {
        return 0.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * (t * t) +
                       (3.f * b - a - 3.f * c + d) * (t * t * t));
    };
    std::vector<LandStroke::Knot> way;
    for (int i = 0; i + 1 < static_cast<int>(knots.size()); ++i) {
        LandStroke::Knot a = knot(i - 1), b = knot(i), c = knot(i + 1), d = knot(i + 2);
        // One step per 25 cm of straight distance, so knots 3 m apart give 12 steps. The minimum
        // of two also covers knots that nearly coincide.
        int steps = std::max(2, static_cast<int>(Length(c.At - b.At) / 0.25f));
        // Stops short of t = 1, since that point is the start of the next segment. The very last
        // knot is therefore added after the loop.
        for (int s = 0; s < steps; ++s) {
            float t = static_cast<float>(s) / steps;
            // The weight t²(3 - 2t) levels off at both knots, so the width has no kink there.
            // Between half widths 1 and 2 it gives about 1.16 at t = 0.25.
            way.push_back({curve(a.At, b.At, c.At, d.At, t), Lerp(b.Half, c.Half, t * t * (3 - 2 * t))});
        }
    }
    way.push_back(knots.back());
    // Only `Way` is simplified. The samples below come from the dense curve, because the irregular
    // edges need closely spaced points.
    Straighten(way, stroke.Way);

    auto& out = stroke.Samples;
    // Walks along a quarter circle in steps of 15°. The sample moves out by Half · sin and narrows
    // to Half · cos: at i = 3 both are about 0.71 of Half, at i = 6 the tip is a full Half away
    // and has no width.
    auto cap = [&](LandStroke::Knot end, Vector2 out, int i) {
        float angle = Pi / 2 * i / Cap;
        return LandStroke::Sample{end.At + out * (end.Half * std::sin(angle)), end.Half * std::cos(angle), {}, 0, 0};
    };
    // Both directions point outwards from the stroke. This needs at least two points in `way`,
    // which follows from ReadStroke passing at least two knots.
    Vector2 back = Normalize(way[0].At - way[1].At), on = Normalize(way.back().At - way[way.size() - 2].At);
    // Counts down, so that the samples run from the tip inwards and the whole list goes from one
    // end to the other. i = 0 is left out because it would repeat the end knot.
    for (int i = Cap; i > 0; --i) out.push_back(cap(way.front(), back, i));
    for (const LandStroke::Knot& at : way) out.push_back({at.At, at.Half, {}, 0, 0});
    for (int i = 1; i <= Cap; ++i) out.push_back(cap(way.back(), on, i));

    Vector2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (size_t i = 0; i < out.size(); ++i) {
        LandStroke::Sample& sample = out[i];
        // The direction is taken between the two neighbours, or from one side at the ends. All
        // samples must be in `out` before this loop starts.
        Vector2 along = Normalize(out[std::min(i + 1, out.size() - 1)].At - out[i ? i - 1 : 0].At);
        sample.Side = {along.y, -along.x};
        // Narrow strokes get less irregularity: a half width of 0.5 gives 0.175, and from 1
        // upwards it stays at 0.35.
        float wobble = std::min(0.35f, sample.Half * 0.35f);
        // The noise is taken at the place of the edge and not of the centre, so the left and right
        // edges vary differently.
        auto edge = [&](float side) {
            Vector2 at = sample.At + sample.Side * (side * sample.Half);
            return sample.Half + wobble * (Noise(at * 0.9f) + 0.2f * Noise(at * 2.1f) - 0.6f);
        };
        sample.Left = edge(-1);
        sample.Right = edge(1);
        // The box leaves a margin of 1 m around the regular width, as the edges can bulge beyond
        // it.
        low = {std::min(low.x, sample.At.x - sample.Half - 1), std::min(low.y, sample.At.y - sample.Half - 1)};
        high = {std::max(high.x, sample.At.x + sample.Half + 1), std::max(high.y, sample.At.y + sample.Half + 1)};
    }
    stroke.Bounds = {low.x, low.y, high.x - low.x, high.y - low.y};
}

} // namespace

// Collects the statements of a file, and of the files it uses, into one plan. Call Read first,
// then Finish once: Finish grows the rules' things and moves the plan out, so a reader serves for
// a single plan.
class LandReader {
public:
    void Read(std::string_view text, std::string_view file, int depth = 0);
    LandPlan Finish();

private:
    void ReadStroke(LineReader& line, LandStroke::EKind kind);
    void ReadPut(LineReader& line);
    LandRule ReadRule(LineReader& line) const;

    LandPlan plan;
    std::vector<Art::PlaceColor> colors; // replacements for the lines that follow
    // Set aside until Finish, so that things grow only after all strokes and `put` lines are
    // known, wherever the rules stand in the file.
    LandRules rules;
    // True from a `use` that left particles in the plan until the next `air` line.
    bool usesAir = false;
};

LandPlan LandPlan::Read(std::string_view address) {
    LandReader reader;
    std::string file = Format("lands/{0}.land", address);
    reader.Read(Assets::ReadText(file), file);
    return reader.Finish();
}

// The caller's thread does the reading and a new task does the rest. The future comes from
// std::async, so destroying it waits for the task to end.
std::future<std::shared_ptr<LandPlan>> ReadLandBeside(const std::string& address) {
    // Files and pictures are read on the main thread; generating the plan from them is thread-safe.
    auto reader = std::make_shared<LandReader>();
    const std::string file = Format("lands/{0}.land", address);
    reader->Read(Assets::ReadText(file), file);
    // The shared pointer keeps the reader alive after this function has returned.
    return std::async(std::launch::async, [reader] {
        auto plan = std::make_shared<LandPlan>(reader->Finish());
        plan->Floor();
        return plan;
    });
}

// `file` serves as the name for messages and for the plan's list of files; the text isn't loaded
// from it. A `use` line in the text still reads from the assets.
LandPlan LandPlan::Parse(std::string_view text, std::string_view file) {
    LandReader reader;
    reader.Read(text, file);
    return reader.Finish();
}

// Handles one statement per line, from top to bottom, and order matters: `color` affects only
// later lines, and strokes look at the `size` known so far. Single values such as `wind` are
// overwritten by later lines, while strokes, things and rules add up.
void LandReader::Read(std::string_view text, std::string_view file, int depth) {
    // Used files are listed too, after the file that uses them.
    plan.Files.emplace_back(file);
    LineReader line(text, file);
    while (line.Next()) {
        if (line.Take("size")) {
            plan.Size.x = line.Number();
            plan.Size.y = line.Number();
            // Written as a negated test so that NaN fails as well.
            if (!(plan.Size.x >= 1 && plan.Size.y >= 1 && plan.Size.x <= 1000 && plan.Size.y <= 1000))
                line.Fail("a land is 1 to 1000 metres wide and deep");
        } else if (line.Take("ground")) {
            plan.Ground.clear();
            while (!line.AtEnd()) plan.Ground.push_back(ToColor(line, line.Word()));
        } else if (line.Take("color")) {
            std::string name(line.Word());
            std::erase_if(colors, [&](const Art::PlaceColor& color) { return color.Name == name; });
            colors.push_back({name, ToColor(line, line.Word())});
        } else if (line.Take("use")) {
            // The first file has depth 0, so files can nest five levels below it. This also ends a
            // circle of files that use each other.
            if (depth > 4) line.Fail("lands use one another");
            std::string other = Format("lands/{0}.land", line.Word());
            // The same reader goes on with the other file, so its colours, rules and strokes act
            // as if they were written here, and its colours stay in force afterwards.
            Read(Assets::ReadText(other), other, depth + 1);
            usesAir = !plan.Air.empty();
        } else if (line.Take("path")) {
            ReadStroke(line, LandStroke::Path);
        } else if (line.Take("water")) {
            ReadStroke(line, LandStroke::Water);
        } else if (line.Take("ledge")) {
            ReadStroke(line, LandStroke::Ledge);
        } else if (line.Take("area")) {
            ReadStroke(line, LandStroke::Area);
        } else if (line.Take("wall")) {
            ReadStroke(line, LandStroke::Wall);
        } else if (line.Take("wind")) {
            plan.Wind = line.Number();
        } else if (line.Take("sun")) {
            plan.Sun = ToColor(line, line.Word());
            plan.Shade = ToColor(line, line.Word());
            if (!line.AtEnd()) plan.Shadow = ToPlace(line, line.Word());
        } else if (line.Take("lamp")) {
            // Braces evaluate from left to right, so the place is read before the number. With
            // parentheses the order would be open.
            LandLamp lamp{ToPlace(line, line.Word()), line.Number(), 0.5f, {}};
            lamp.Color = ToColor(line, line.Word());
            if (!line.AtEnd()) lamp.High = line.Number();
            // A lamp replaces an earlier one in the same place.
            std::erase_if(plan.Lamps, [&](const LandLamp& one) { return one.At == lamp.At; });
            plan.Lamps.push_back(lamp);
        } else if (line.Take("air")) {
            LandPlan::AirKind air;
            air.Color = ToColor(line, line.Word());
            air.Count = static_cast<int>(line.Number());
            air.Size = line.Number();
            air.Way = ToPlace(line, line.Word());
            // The flag is reset at once, so a second `air` line adds to the first instead of
            // replacing it.
            if (std::exchange(usesAir, false)) plan.Air.clear(); // replaces the particles of an included file
            plan.Air.push_back(air);
        } else if (line.Take("steps")) {
            Name sound = line.Word();
            // Without further words the sound becomes the one for open ground; otherwise it is
            // stored once for each word that follows.
            if (line.AtEnd()) plan.OpenFooting = sound;
            while (!line.AtEnd()) plan.Footings.push_back({std::string(line.Word()), sound});
        } else if (line.Take("music")) {
            plan.Music = line.Word();
        } else if (line.Take("hear")) {
            LandPlan::Voice voice{line.Word(), line.Number(), {}};
            if (!line.AtEnd()) {
                voice.Stroke = line.Word();
                voice.Reach = line.Number();
                if (!(voice.Reach > 0)) line.Fail("a sound is heard at least a little way off");
            }
            plan.Voices.push_back(std::move(voice));
        } else if (line.Take("put")) {
            ReadPut(line);
        } else if (line.Take("row")) {
            rules.Rows.push_back(ReadRule(line));
        } else if (line.Take("sow")) {
            rules.Sown.push_back(ReadRule(line));
        } else {
            line.Fail("\"{0}\" is not known here", line.Peek());
        }
        // A statement has to use up its line, so a misspelt or surplus word is reported and not
        // skipped.
        if (!line.AtEnd()) line.Fail("\"{0}\" is too much here", line.Peek());
    }
}

// Reads a name, a colour (not for areas and walls), a height (ledges only) and then places up to
// the end of the line.
void LandReader::ReadStroke(LineReader& line, LandStroke::EKind kind) {
    LandStroke stroke;
    stroke.Kind = kind;
    stroke.Name = line.Word();
    if (kind != LandStroke::Area && kind != LandStroke::Wall) stroke.Color = ToColor(line, line.Word());
    if (kind == LandStroke::Ledge) stroke.Height = line.Number();
    std::vector<LandStroke::Knot> knots;
    // Starting half width, valid until a place gives its own: "0,0:2 5,0 9,0:1" has the half
    // widths 2, 2 and 1.
    float half = kind == LandStroke::Ledge ? 0.3f : 1;
    while (!line.AtEnd()) {
        Vector2 at = ToPlace(line, line.Word(), &half);
        knots.push_back({at, half});
    }
    if (knots.empty()) line.Fail("a stroke needs a place");
    // A lone place becomes a dash of 10 cm, because Draw needs two knots to find a direction.
    if (knots.size() == 1) knots.push_back({knots[0].At + Vector2{0.1f, 0}, half});
    // Paths and waters that end at the border continue beyond it, and fade out over the next land.
    auto goOn = [&](LandStroke::Knot end, LandStroke::Knot before) {
        // Distance to the border along each axis, with the land centred on the origin. In a land
        // of 40 × 40 an end at (19.8, 3) leaves (0.2, 17); 0.2 is below 0.6, so the stroke goes on
        // for 4 m. Ends already outside give negative values and count as well. `size` must
        // therefore come before the strokes.
        Vector2 out = plan.Size / 2 - Vector2{std::abs(end.At.x), std::abs(end.At.y)};
        bool ends = (kind == LandStroke::Path || kind == LandStroke::Water) && std::min(out.x, out.y) < 0.6f;
        return ends ? std::optional<LandStroke::Knot>({end.At + Normalize(end.At - before.At) * 4, end.Half})
                    : std::nullopt;
    };
    if (auto beyond = goOn(knots.back(), knots[knots.size() - 2])) knots.push_back(*beyond);
    if (auto beyond = goOn(knots[0], knots[1])) knots.insert(knots.begin(), *beyond);
    Draw(stroke, knots);
    plan.Strokes.push_back(std::move(stroke));
}

// Takes a picture and a place, then options in any order. A word that is no option is read as the
// size factor.
void LandReader::ReadPut(LineReader& line) {
    LandThing thing;
    thing.Picture = Art::InColors(line.Word(), colors);
    thing.At = ToPlace(line, line.Word());
    float size = 1;
    while (!line.AtEnd()) {
        if (line.Take("kept"))
            thing.Tint = Color::Clear();
        else if (line.Take("lies"))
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
            size = line.Number();
    }
    // 100 units of a picture make one metre: a picture 150 high with size 2 becomes 3 m high.
    thing.Size = Art::SizeOf(thing.Picture) / 100 * size;
    // Done while reading and not in Finish, which may run on another thread.
    LearnFoot(thing.Picture);
    plan.Things.push_back(thing);
}

LandRule LandReader::ReadRule(LineReader& line) const {
    LandRule rule;
    // The rule's words are the seed; additional blanks don't change it.
    std::string text;
    // Rest has to leave the words in place, because they are read one by one below. Changing any
    // word, even "2" to "2.0", changes the text that is hashed.
    SplitText(line.Rest(), ' ', [&](std::string_view word) { text.append(word).append(" "); });
    // 24 bits keep the seed from being negative.
    rule.Seed = static_cast<int>(StableHash(text) & 0xFFFFFF);
    rule.Like.Sown = true;
    // `Pictures` and `Measures` grow together, so an index fits both.
    SplitText(line.Word(), ',', [&](std::string_view name) {
        const Name picture = rule.Pictures.emplace_back(Art::InColors(name, colors));
        rule.Measures.push_back(Art::SizeOf(picture) / 100);
        LearnFoot(picture);
    });
    auto where = [&](LandRule::Range distance) { rule.Wheres.push_back({std::string(line.Word()), distance}); };
    while (!line.AtEnd()) {
        if (line.Take("every")) {
            // The lower limit keeps a zero or negative spacing out of the rules.
            rule.Every = std::max(line.Number(), 0.1f);
        } else if (line.Take("share")) {
            rule.Share = line.Number();
        } else if (line.Take("patchy")) {
            rule.Patchy = line.Number();
        } else if (line.Take("sway")) {
            rule.Like.Sway = line.Number();
        } else if (line.Take("size")) {
            rule.Sizes = ToRange(line, line.Word());
        } else if (line.Take("lies")) {
            rule.Like.Lies = true;
        } else if (line.Take("flip")) {
            rule.Like.Flip = true;
        } else if (line.Take("up")) {
            rule.Like.Up = line.Number();
        } else if (line.Take("tint")) {
            rule.Like.Tint = ToColor(line, line.Word());
        } else if (line.Take("along")) {
            rule.Along = line.Word();
        } else if (line.Take("side")) {
            rule.Side = line.Number();
        } else if (line.Take("in")) {
            where({-INFINITY, 0});
        } else if (line.Take("off")) {
            where({});
            // `Most` stays infinite, which is how IsOff recognises this kind of condition. The
            // stroke's name is read by `where` first, then the distance.
            rule.Wheres.back().Distance.Least = line.Number();
        } else if (line.Take("at")) {
            where({});
            // "at road 1..2" allows distances from 1 to 2 from "road".
            Vector2 range = ToRange(line, line.Word());
            rule.Wheres.back().Distance = {range.x, range.y};
        } else {
            line.Fail("\"{0}\" is not known here", line.Peek());
        }
    }
    return rule;
}

LandPlan LandReader::Finish() {
    if (plan.Ground.empty()) plan.Ground = LandPlan().Ground;
    // Reuses the memory of the last plan.
    static thread_local std::vector<LandThing> room;
    // The copy goes into the buffer kept from the last plan, and the swap gives that roomier
    // buffer to the plan, so growing allocates less. The original list stays in `room` as working
    // space for SortThings. It is per thread because Finish can run on several at once.
    room = plan.Things;
    plan.Things.swap(room);
    GrowThings(plan, rules);
    plan.SortThings(room);
    // A member isn't moved implicitly on return; without std::move the whole plan would be copied.
    return std::move(plan);
}

} // namespace Engine
