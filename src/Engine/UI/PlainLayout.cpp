/*
 * Computes positions and sizes for the generated layout: the frame of a screen or popup, its cards
 * in columns, and the parts of a cell. Each axis is handled by a separate call, and widths must be
 * settled before heights, because the number of card columns follows from the width. The frame's
 * width pass also tells the columns how much height is available; its height pass then asks for
 * the content's wish and divides the height among header, body and footer. Cells sort their
 * children by component and place them differently in wide and in upright shapes.
 */
#include "Engine/UI/PlainLayout.h"

#include "Engine/UI/Button.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"

namespace Engine {

// ---- PlainFrame

void PlainFrame::Arrange(int axis) {
    const Theme& theme = Theme::Current();
    RectTransform& frame = Transform();
    RectTransform* around = frame.Parent();
    // Header and Footer are optional, Body and Content are not.
    if (!around || !Body || !Content) return;
    Vector2 room = around->Size();
    // A popup keeps a margin to its surroundings; a screen fills them and uses the theme's margin
    // as its inset.
    float margin = Popup ? theme.Margin : 0, inset = Popup ? theme.Inset + 8 : theme.Margin;
    float headerHeight = Header ? 112 : 0, footerHeight = Footer ? WishOf(*Footer, 1).Preferred : 0;
    float above = Header ? headerHeight + theme.Gap : inset, below = Footer ? footerHeight + theme.Gap + inset : inset;

    if (axis == 0) {
        // In landscape a popup may be 1240 wide, otherwise 960. In a room of 1920 by 1080 with a
        // margin of 40, the limit of 1240 applies rather than 1840.
        float width = Popup ? std::min(room.x - 2 * margin, room.x > room.y ? 1240.f : 960.f) : room.x;
        frame.AnchorMin.x = frame.AnchorMax.x = frame.Pivot.x = 0.5f;
        frame.AnchoredPosition.x = 0;
        frame.SizeDelta.x = width;
        for (RectTransform* part : {Header.Get(), Body.Get(), Footer.Get()}) {
            if (!part) continue;
            part->AnchorMin.x = 0, part->AnchorMax.x = 1;
            part->SizeDelta.x = -2 * inset;
            // Centers the part whatever its pivot: a pivot of 0 shifts it by +inset, 1 by -inset,
            // 0.5 not at all.
            part->AnchoredPosition.x = (part->Pivot.x - 0.5f) * -2 * inset;
        }
        Content->AnchorMin.x = 0, Content->AnchorMax.x = 1;
        Content->SizeDelta.x = Content->AnchoredPosition.x = 0;
        // Taken from the surrounding room, not the popup's own height, since that height depends
        // on the content and thus on the number of columns.
        if (auto* cards = Content->Owner().Get<CardColumns>()) cards->Room = room.y - 2 * margin - above - below;
        return;
    }

    float content = WishOf(*Content, 1).Preferred;
    // The inner max keeps the upper limit from falling below 320, as std::clamp requires ordered
    // bounds.
    float height = Popup ? std::clamp(above + content + below, 320.f, std::max(room.y - 2 * margin, 320.f)) : room.y;
    frame.AnchorMin.y = frame.AnchorMax.y = frame.Pivot.y = 0.5f;
    frame.AnchoredPosition.y = 0;
    frame.SizeDelta.y = height;
    // top is the distance down from the frame's upper edge, hence the minus sign.
    auto place = [&](RectTransform* part, float top, float size) {
        if (!part) return;
        part->AnchorMin.y = part->AnchorMax.y = part->Pivot.y = 1;
        part->AnchoredPosition.y = -top;
        part->SizeDelta.y = size;
    };
    float body = std::max(height - above - below, 0.f);
    place(Header, 0, headerHeight);
    place(Body, above, body);
    place(Footer, height - inset - footerHeight, footerHeight);
    // Content at least fills the body, which gives flexible cards height to share; if it is
    // higher, it scrolls.
    Content->SetHeight(std::max(content, body));
}

// ---- CardColumns

// Calls visit for each column. Cards keep their order; each column gets about the same share of the total height.
template<class Rects, class F> static void ForEachColumn(const Rects& rects, int columns, F&& visit) {
    float total = 0, before = 0;
    // At least 1, so that cards without height still count in the distribution.
    auto weight = [](const auto& rect) { return std::max(WishOf(rect, 1).Preferred, 1.f); };
    for (size_t i = 0; i < rects.size(); ++i) total += weight(*rects[i]);
    size_t first = 0;
    for (int column = 0; column < columns; ++column) {
        size_t last = first, others = columns - column - 1;
        // A column takes a card while the card's middle lies within the column's share, but leaves
        // one for each later column. Heights 300, 100, 200, 200 in two columns split into 300 +
        // 100 and 200 + 200. The subtraction is unsigned, so there must be at least as many cards
        // as columns; ColumnsFor ensures that.
        while (last < rects.size() - others &&
               (last == first || others == 0 || before + weight(*rects[last]) / 2 < total * (column + 1) / columns)) {
            before += weight(*rects[last++]);
        }
        visit(column, first, last);
        first = last;
    }
}

float CardColumns::HeightIn(int columns, std::span<RectTransform* const> cards) const {
    float highest = 0;
    ForEachColumn(cards, columns, [&](int, size_t first, size_t last) {
        // Starts at -Spacing because each card adds a gap, one more than there are between them.
        float height = -Spacing;
        for (size_t i = first; i < last; ++i) height += WishOf(*cards[i], 1).Preferred + Spacing;
        highest = std::max(highest, height);
    });
    return highest;
}

int CardColumns::ColumnsFor(std::span<RectTransform* const> cards) const {
    // The added Spacing makes up for the last column having no gap: width 1240, MinWidth 400 and
    // Spacing 20 give 1260 / 420 = 3.
    int most = static_cast<int>((Transform().Size().x + Spacing) / (MinWidth + Spacing));
    most = std::clamp(most, 1, std::max(static_cast<int>(cards.size()), 1));
    // Looks for the fewest columns that fit into Room; if none do, it ends at the most that the
    // width and the number of cards allow.
    int columns = 1;
    while (columns < most && HeightIn(columns, cards) > Room) ++columns;
    return columns;
}

SizeWish CardColumns::Measure(int axis, std::span<RectTransform* const> children) {
    if (axis == 0 || children.empty()) return {0, MinWidth, 1};
    float height = HeightIn(ColumnsFor(children), children);
    return {height, height, 1};
}

void CardColumns::Place(int axis, float size, std::span<Slot> slots) {
    if (slots.empty()) return;
    std::vector<RectTransform*> rects;
    for (const Slot& slot : slots) rects.push_back(slot.Rect);
    // Read from the transform because size is the height on the second axis. Both passes thus get
    // the same columns.
    float all = Transform().Size().x;
    int columns = ColumnsFor(rects);
    float width = (all - Spacing * (columns - 1)) / columns;
    ForEachColumn(rects, columns, [&](int column, size_t first, size_t last) {
        float wanted = -Spacing, flexible = 0, pen = 0;
        for (size_t i = first; i < last; ++i) {
            SizeWish wish = WishOf(*rects[i], 1);
            wanted += wish.Preferred + Spacing;
            flexible += wish.Flexible;
        }
        for (size_t i = first; i < last; ++i) {
            if (axis == 0) {
                slots[i].Position = column * (width + Spacing);
                slots[i].Size = width;
                continue;
            }
            SizeWish wish = WishOf(*rects[i], 1);
            // Spare height goes to cards by their Flexible. For a size of 900, Spacing 20, a fixed
            // card of 300 and a flexible one of 440, 140 is spare, so the latter gets 580.
            float extra = flexible > 0 ? std::max(size - wanted, 0.f) * wish.Flexible / flexible : 0;
            slots[i].Position = pen;
            slots[i].Size = wish.Preferred + extra;
            pen += slots[i].Size + Spacing;
        }
    });
}

// ---- PlainCell

SizeWish PlainCell::Measure(int axis, std::span<RectTransform* const>) {
    float wish = axis == 0 ? Size.x : Size.y;
    // Size includes the padding, so it is taken off the wish.
    return {-1, wish - PaddingOf(axis), -1};
}

// Computes whole areas on either axis, and put stores just the part for the current one. Both
// passes must therefore take the same decisions.
void PlainCell::Place(int axis, float, std::span<Slot> slots) {
    constexpr float gap = 12;
    Vector2 size = Transform().Size();
    float left = Padding.x, top = Padding.y, right = size.x - Padding.z, bottom = size.y - Padding.w;
    // The main picture comes first, buttons last; everything else shares the middle.
    std::vector<Slot*> pictures, buttons, lines, holders;
    for (Slot& slot : slots) {
        const Object& object = slot.Rect->Owner();
        // Tested first, since a button may also carry an Image.
        if (object.Get<Button>())
            buttons.push_back(&slot);
        else if (object.Get<Image>() || object.Get<SkeletonGraphic>())
            pictures.push_back(&slot);
        else if (object.Get<LayoutGroup>())
            holders.push_back(&slot); // a container for a picture set by the game
        else
            lines.push_back(&slot);
    }
    auto put = [&](Slot* slot, Rect area) {
        slot->Position = axis == 0 ? area.x : area.y;
        slot->Size = std::max(axis == 0 ? area.width : area.height, 0.f);
    };
    // Without a picture, the first container takes the main place. This also guarantees
    // pictures[0] for the loop over the holders below.
    if (pictures.empty() && !holders.empty()) pictures.push_back(holders[0]);
    // A list row of 1000 by 140 is lying; a grid tile of 330 by 340 is upright.
    bool lying = size.x > size.y * 1.5f;
    for (Slot* slot : lines) {
        if (auto* text = slot->Rect->Owner().Get<Text>()) text->Align = lying ? ETextAlign::Left : ETextAlign::Center;
    }
    if (lying) {
        float height = bottom - top;
        if (!pictures.empty()) {
            put(pictures[0], {left, top, height, height});
            left += height + gap * 1.5f;
        }
        // Three or more buttons use two rows: five give three columns. Together they take at most
        // half of the remaining width.
        size_t high = buttons.size() > 2 ? 2 : 1, columns = (buttons.size() + high - 1) / std::max<size_t>(high, 1);
        float width = std::min(220.f, (right - left) * 0.5f / std::max<size_t>(columns, 1));
        for (size_t i = 0; i < buttons.size(); ++i) {
            float cell = std::min((height - gap * (high - 1)) / high, 96.f);
            float pad = (height - cell * high - gap * (high - 1)) / 2;
            put(buttons[i],
                {right - width * (columns - i / high) + gap, top + pad + (i % high) * (cell + gap), width - gap, cell});
        }
        right -= columns * width;
    } else {
        float width = right - left, cell = std::min(72.f, (bottom - top) / 4);
        // Runs backwards from the bottom, so the first button ends up on top.
        for (size_t i = buttons.size(); i-- > 0;) {
            put(buttons[i], {left, bottom - cell, width, cell});
            bottom -= cell + gap;
        }
        if (!pictures.empty()) {
            // Reserves 36 for each line and 52 for badges; the picture gets the rest, within the
            // limits below.
            float room = bottom - top - lines.size() * 36.f - (pictures.size() > 1 ? 52 : 0);
            float side = std::clamp(room, std::min(48.f, width), width);
            put(pictures[0], {left + (width - side) / 2, top, side, side});
            top += side + gap / 2;
        }
    }
    if (pictures.size() > 1) {
        // Badges have a row of their own.
        float side = std::min({44.f, (right - left - gap) / (pictures.size() - 1) - gap, (bottom - top) / 2});
        for (size_t i = 1; i < pictures.size(); ++i)
            put(pictures[i], {left + (i - 1) * (side + gap), bottom - side, side, side});
        // At most 44 + 4, which is the 48 that BuildCell adds for badges.
        bottom -= side + 4;
    }
    for (Slot* holder : holders) holder->Position = pictures[0]->Position, holder->Size = pictures[0]->Size;
    // Without lines, rows would be 0 and the division below would fail.
    if (lines.empty()) return;
    size_t columns = lying && lines.size() > 3 ? 2 : 1, rows = (lines.size() + columns - 1) / columns;
    float width = (right - left - gap * (columns - 1)) / columns, height = (bottom - top) / rows;
    // Fills column by column: of five lines, three stand on the left and two on the right.
    for (size_t i = 0; i < lines.size(); ++i) {
        put(lines[i], {left + (i / rows) * (width + gap), top + (i % rows) * height, width, height});
    }
}

} // namespace Engine
