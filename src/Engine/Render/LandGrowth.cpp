// Places the things of a land by its `sow` and `row` rules.
#include "Engine/Render/LandRule.h"

namespace Engine {

namespace {

constexpr float Tall = 1.6f; // metres; anything taller can hide a unit

// Adds the things of the rules to one plan. The strokes must not change while it lives, since a
// field is built once for each name and then reused.
class LandGrower {
public:
    explicit LandGrower(LandPlan& plan) : plan(plan) {}
    void Grow(const LandRules& rules);

private:
    void Sow(const LandRule& rule);
    void SetRow(const LandRule& rule);

    const LandField& Field(const std::string& name);
    bool Allows(const LandRule& rule, Vector2 at, bool onlyOff);
    bool IsCleared(const LandThing& thing) const;
    bool IsOnLedge(const LandRule& rule, Vector2 at) const;

    LandPlan& plan;
    // The pointers keep each field at its address when the vector grows: Sow holds several fields
    // while it asks for more.
    std::vector<std::pair<std::string, std::unique_ptr<LandField>>> fields;
    struct Clearing {
        Vector2 At, Half;
    };
    std::vector<Clearing> clearings;
};

// Clearings are taken before any rule runs, so only things already in the plan keep ground free,
// not the pieces of a row. Water comes last, to include flat things that the rules added.
void LandGrower::Grow(const LandRules& rules) {
    for (const LandThing& put : plan.Things) {
        if (put.Up == 0) clearings.push_back({put.At, {put.Size.x * 0.425f, put.Lies ? put.Size.y / 2 : 0.3f}});
    }
    for (const LandRule& rule : rules.Rows) SetRow(rule);
    for (const LandRule& rule : rules.Sown) Sow(rule);
    const LandField& waters = Field("waters");
    for (LandThing& thing : plan.Things) {
        if (!thing.Lies) continue;
        thing.OnWater = waters.Distance(thing.At) < std::max(thing.Size.x, thing.Size.y) / 2;
    }
}

const LandField& LandGrower::Field(const std::string& name) {
    for (auto& [known, field] : fields) {
        if (known == name) return *field;
    }
    std::vector<const LandStroke*> strokes;
    for (const LandStroke& stroke : plan.Strokes) {
        if (stroke.IsCalled(name)) strokes.push_back(&stroke);
    }
    fields.emplace_back(name, std::make_unique<LandField>(plan.Area(), strokes));
    return *fields.back().second;
}

// With `onlyOff`, conditions that aren't of the off kind count as met.
bool LandGrower::Allows(const LandRule& rule, Vector2 at, bool onlyOff) {
    return std::all_of(rule.Wheres.begin(), rule.Wheres.end(), [&](const LandRule::Where& where) {
        return (onlyOff && !where.IsOff()) || where.Distance.Contains(Field(where.Stroke).Distance(at));
    });
}

// Nothing grows on the wall of a ledge, except by rules that name the ledge.
bool LandGrower::IsOnLedge(const LandRule& rule, Vector2 at) const {
    for (const LandStroke& ledge : plan.Strokes) {
        if (ledge.Kind != LandStroke::Ledge || at.x < ledge.Bounds.x || at.x > ledge.Bounds.Right() ||
            at.y > ledge.Bounds.Bottom() || at.y < ledge.Bounds.y - ledge.Height)
            continue;
        if (std::any_of(rule.Wheres.begin(), rule.Wheres.end(),
                        [&](const LandRule::Where& where) { return !where.IsOff() && ledge.IsCalled(where.Stroke); }))
            continue;
        // Looks north from the point for the ledge's line, in steps of 0.4 m: with a height of
        // 0.9, at 0, 0.4 and 0.8 m. A hit means that the point is on the wall below that line.
        for (float up = 0; up <= ledge.Height + 0.2f; up += 0.4f) {
            if (ledge.Distance(at + Vector2{0, up}) < 0) return true;
        }
    }
    return false;
}

// Things that were `put` clear the ground below them, and nothing that grows hides them.
bool LandGrower::IsCleared(const LandThing& thing) const {
    if (thing.Lies) return false;
    // A tall thing covers what is behind it, so it stays out of a deeper strip south of a
    // clearing. A tree 3 m high and 2 m wide keeps 3.6 m more to the south and 0.6 m more to each
    // side; a tuft keeps only 0.35 m to the south.
    float hides = thing.Size.y > Tall ? thing.Size.y * 1.2f : 0.35f,
          wide = thing.Size.y > Tall ? thing.Size.x * 0.3f : 0;
    return std::any_of(clearings.begin(), clearings.end(), [&](const Clearing& one) {
        return std::abs(thing.At.x - one.At.x) < one.Half.x + wide && thing.At.y < one.At.y + one.Half.y &&
               thing.At.y > one.At.y - one.Half.y - hides;
    });
}

void LandGrower::SetRow(const LandRule& rule) {
    LandThing thing = rule.Like;
    int count = 0;
    for (const LandStroke& stroke : plan.Strokes) {
        if (stroke.Name != rule.Along) continue;
        // The first piece stands half a step from the start, and the rest of a step carries over
        // to the next segment. Every 1.2 m on segments of 1 m gives 0.6 in the first and 0.8 in
        // the second, which is 1.8 m from the start.
        float walked = rule.Every / 2;
        for (size_t i = 1; i < stroke.Samples.size(); ++i) {
            const LandStroke::Sample &from = stroke.Samples[i - 1], &to = stroke.Samples[i];
            float length = Length(to.At - from.At);
            // `count` also rises for rejected places, so leaving one out doesn't change the random
            // picture and size of the others.
            for (; walked < length; walked += rule.Every, ++count) {
                Vector2 way = Normalize(to.At - from.At);
                // Positive is right of the stroke's direction, negative left, both from its edge:
                // 0.4 at a half width of 1.1 is 1.5 m from the middle.
                float side = rule.Side ? *rule.Side + (*rule.Side < 0 ? -to.Half : to.Half) : 0;
                thing.At = Lerp(from.At, to.At, walked / length) + Vector2{way.y, -way.x} * side;
                if (std::abs(thing.At.x) > plan.Size.x / 2 || std::abs(thing.At.y) > plan.Size.y / 2 ||
                    !Allows(rule, thing.At, false))
                    continue;
                auto draw = [&](int which) { return HashAt(count, which, rule.Seed); };
                thing.Along = way;
                // HashAt stays below 1, so the index stays below the number of pictures.
                const auto which = static_cast<size_t>(draw(1) * rule.Pictures.size());
                thing.Picture = rule.Pictures[which];
                thing.Size = rule.Measures[which] * Lerp(rule.Sizes.x, rule.Sizes.y, draw(2));
                thing.Phase = draw(3) * 2 * Pi;
                thing.Joined = std::abs(way.y) > 0.8f && rule.Every < thing.Size.x / 2 ? rule.Every : 0;
                plan.Things.push_back(thing);
            }
            walked -= length;
        }
    }
}

// Most cells are accepted or rejected by the distance fields, a whole field cell at a time.
void LandGrower::Sow(const LandRule& rule) {
    struct Asked {
        const LandField* Field;
        LandRule::Range Distance;
    };
    // `open` is refilled for each field cell with the conditions which that cell leaves undecided;
    // sowCell tests only these.
    std::vector<Asked> all, open;
    for (const LandRule::Where& where : rule.Wheres) all.push_back({&Field(where.Stroke), where.Distance});

    const Rect area = plan.Area();
    const int wide = static_cast<int>(area.width / 2 / rule.Every),
              deep = static_cast<int>(area.height / 2 / rule.Every);
    const Vector2 patch{rule.Seed % 97 * 31.7f, 0};
    auto sowCell = [&](int x, int z) {
        auto draw = [&](int which) { return HashAt(x, z, rule.Seed * 16 + which); };
        if (draw(0) > rule.Share) return;
        // A tenth of the cell stays free on each side, so things in neighbouring cells can't touch
        // feet: with `Every` 2, cell 3 gives 6.2 to 7.8.
        Vector2 at = Vector2{x + 0.1f + 0.8f * draw(1), z + 0.1f + 0.8f * draw(2)} * rule.Every;
        if (rule.Patchy > 0 && Noise(at * 0.28f + patch) < rule.Patchy) return;
        for (const Asked& asked : open) {
            if (!asked.Distance.Contains(asked.Field->Distance(at))) return;
        }
        if (IsOnLedge(rule, at)) return;
        size_t which = static_cast<size_t>(draw(3) * rule.Pictures.size());
        LandThing thing = rule.Like;
        thing.At = at;
        thing.Picture = rule.Pictures[which];
        thing.Size = rule.Measures[which] * Lerp(rule.Sizes.x, rule.Sizes.y, draw(4));
        // A tall thing covers the ground behind its foot, and must not hide what it has to stay off.
        float hides = thing.Lies ? 0 : thing.Size.y * 1.2f;
        // A tree 3 m high hides 3.6 m, so its off conditions are tested again 1.8 and 3.6 m north
        // of the foot.
        if (hides > Tall &&
            !(Allows(rule, at + Vector2{0, hides * 0.5f}, true) && Allows(rule, at + Vector2{0, hides}, true)))
            return;
        if (IsCleared(thing)) return;
        thing.Flip = draw(5) < 0.5f;
        thing.Phase = draw(6) * 2 * Pi;
        float light = 0.93f + 0.1f * draw(7);
        thing.Tint = Color{light, light, light, 1} * rule.Like.Tint;
        plan.Things.push_back(thing);
    };

    constexpr float cell = LandField::Cell;
    // From the middle of a field cell to the farthest place of any rule cell that begins in it.
    const float reach = 0.7072f * cell + 1.42f * rule.Every;
    for (int row = 0; row * cell < area.height; ++row) {
        for (int column = 0; column * cell < area.width; ++column) {
            open.clear();
            bool never = false;
            for (const Asked& asked : all) {
                float middle = asked.Field->InMiddle(column, row), least = middle - 1.2f * reach,
                      most = middle + 1.2f * reach;
                // For a range of -0.2 to 0.3 and `Every` 0.5, the margin is about 4.2 m. A middle
                // at 6 m can't come nearer than 1.8, so the cell is skipped; at 2 m the condition
                // stays open. One that holds in the whole span needs no further test.
                if (most < asked.Distance.Least || least > asked.Distance.Most) never = true;
                if (least < asked.Distance.Least || most > asked.Distance.Most) open.push_back(asked);
            }
            if (never) continue;
            // A rule cell belongs to the field cell in which it begins. Neighbours round their
            // common edge alike, so no rule cell is sown twice: with `Every` 2.2, the edges -40
            // and -36 give cells -18 and -17, and the next column starts at -16.
            auto first = [&](float edge, int half) {
                return std::clamp(static_cast<int>(std::ceil(edge / rule.Every)), -half, half);
            };
            int left = first(area.x + column * cell, wide), right = first(area.x + (column + 1) * cell, wide);
            int low = first(area.y + row * cell, deep), high = first(area.y + (row + 1) * cell, deep);
            for (int z = low; z < high; ++z) {
                for (int x = left; x < right; ++x) sowCell(x, z);
            }
        }
    }
}

} // namespace

void GrowThings(LandPlan& plan, const LandRules& rules) { LandGrower(plan).Grow(rules); }

} // namespace Engine
