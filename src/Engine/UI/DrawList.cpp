/*
 * Records the items of a frame and detects whether they differ from the last frame's. Begin, the
 * calls of Add and then End must follow in this order. Items are compared by position and
 * overwritten in place, so inserting one near the front usually makes the later ones count as
 * changed, too.
 */
#include "Engine/UI/DrawList.h"

namespace Engine {

namespace {
PictureSize installedSize = nullptr;
}

float Material::Get(std::string_view name, float otherwise) const {
    auto found = Floats.find(name);
    return found == Floats.end() ? otherwise : found->second;
}

std::array<Vector2, 4> DrawItem::Corners() const {
    return {Place.Point({Area.x, Area.y}), Place.Point({Area.x, Area.Bottom()}),
            Place.Point({Area.Right(), Area.Bottom()}), Place.Point({Area.Right(), Area.y})};
}

bool DrawItem::operator==(const DrawItem& o) const {
    // Characters are compared by count and version only, so the version has to change with them.
    return Kind == o.Kind && Place == o.Place && Area == o.Area && Clip == o.Clip && Color == o.Color &&
           Picture == o.Picture && Uv == o.Uv && Sliced == o.Sliced && Border == o.Border && Radius == o.Radius &&
           Softness == o.Softness && GrayScale == o.GrayScale && Fill == o.Fill && FillAmount == o.FillAmount &&
           FillReversed == o.FillReversed &&
           // A material may change while its address stays the same, so items with materials never compare equal.
           !Material && !o.Material && Font == o.Font && Glyphs.size() == o.Glyphs.size() &&
           GlyphVersion == o.GlyphVersion && Outline == o.Outline && OutlineColor == o.OutlineColor && Part == o.Part &&
           Look == o.Look && Scale == o.Scale;
}

void DrawList::Begin() {
    lastCount = count;
    count = worldCount = 0;
    changed = false;
}

void DrawList::Add(const DrawItem& item, std::shared_ptr<const Material> material) {
    if (count == items.size()) {
        items.emplace_back();
        // Growth moves the earlier entries, but a moved vector keeps its buffer, so their spans
        // stay valid.
        kept.emplace_back();
    }
    // Slots beyond the last frame's count may hold items of older frames and are always rewritten.
    if (count >= lastCount || !(items[count] == item)) {
        kept[count].glyphs.assign(item.Glyphs.begin(), item.Glyphs.end());
        kept[count].material = std::move(material);
        items[count] = item;
        // Points to the list's own copies, as the caller's characters may be gone before the list
        // is drawn.
        items[count].Glyphs = kept[count].glyphs;
        items[count].Material = kept[count].material.get();
        changed = true;
    }
    ++count;
}

void DrawList::End() {
    // The count is compared as well, since a list that only lost its last items has no changed
    // slot.
    if (changed || count != lastCount) ++version;
}

void InstallPictureSize(PictureSize size) { installedSize = size; }

Vector2 SizeOfPicture(Name picture) { return installedSize ? installedSize(picture) : Vector2{100, 100}; }

} // namespace Engine
