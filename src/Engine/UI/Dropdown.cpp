/*
 * Keeps the index of the chosen option, shows its text in a caption and builds the open list on
 * demand. A tap runs Open, which puts a cover under the root canvas with a panel, a scroll view
 * and a button per option. A tapped button closes the list and hands its index to Set, which tells
 * the listeners.
 */
#include "Engine/UI/Dropdown.h"

#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/ScrollView.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"

namespace Engine {

void Dropdown::Set(int value, bool notify) {
    // With no options the range is 0 to 0, since std::clamp needs an upper bound that is not below
    // the lower one.
    value = std::clamp(value, 0, std::max(static_cast<int>(Options.size()) - 1, 0));
    if (value == Value) return;
    Value = value;
    if (notify) OnChanged.Invoke(value);
}

void Dropdown::Frame(DrawState& state) {
    Pressable::Frame(state);
    if (!Caption) Caption = Owner().GetInChildren<Text>(true);
    // Value can be set without Set, so its range is checked again here.
    if (Caption && Value >= 0 && Value < static_cast<int>(Options.size()) && Caption->Value != Options[Value]) {
        Caption->Value = Options[Value];
    }
}

void Dropdown::OnPointerClick(PointerEvent&) {
    if (!CanInteract()) return;
    if (IsOpen())
        Close();
    else
        Open();
}

void Dropdown::OnDisable() {
    Pressable::OnDisable();
    Close();
}

void Dropdown::Close() {
    if (unfolded) unfolded->Destroy();
    unfolded = nullptr;
}

void Dropdown::Open() {
    // A repeated call must not leave an earlier cover behind.
    Close();
    if (Options.empty()) return;
    // The open list has a cover over the whole screen; a tap on it closes the list.
    Canvas* canvas = Owner().GetInParents<Canvas>(true);
    while (canvas && !canvas->IsRoot()) canvas = canvas->Owner().Parent()->GetInParents<Canvas>(true);
    if (!canvas) return;
    const Theme& theme = Theme::Current();
    Object& cover = Styled::Box(canvas->Owner(), "~" + Owner().Name).Owner();
    unfolded = cover;
    auto& top = cover.Add<Canvas>();
    top.OverrideSorting = true;
    top.SortingOrder = 30000;
    cover.Add<Button>().OnClick.Add([this] { Close(); });

    // Opens downwards, or upwards if there is more room.
    RectTransform& space = cover.Require<RectTransform>();
    Rect own = Transform().Area(), screen = space.Area();
    Placement toCover = Inverse(space.ToScreen()) * Transform().ToScreen();
    Vector2 low = toCover.Point({own.x, own.y}) - Vector2{screen.x, screen.y};
    Vector2 high = toCover.Point({own.Right(), own.Bottom()}) - Vector2{screen.x, screen.y};
    int count = static_cast<int>(Options.size());
    // The 24 is the window's margin of 12 at top and bottom.
    float wanted = ItemHeight * std::min(count, std::max(MaxVisibleItems, 1)) + 24;
    // low.y is the room beneath the control. Six items of 88 want 552; with 300 beneath and 500
    // above, the list opens upwards, 484 high.
    bool below = low.y >= wanted || low.y >= screen.height - high.y;
    float height = std::min(wanted, (below ? low.y : screen.height - high.y) - 16);

    Object& panel = Styled::Box(cover, "~unfolded").Owner();
    panel.Require<RectTransform>().Pin({0, 0}, {low.x, below ? low.y - height - 8 : high.y + 8},
                                       {high.x - low.x, height});
    Styled::Panel(panel, theme.Card, theme.Radius);
    Object& window = Styled::Box(panel, "~window").Owner();
    window.Require<RectTransform>().Stretch(12);
    auto& scroll = window.Add<ScrollView>();
    Styled::Dress(window, "");
    scroll.Content->SetHeight(ItemHeight * count);
    for (int i = 0; i < count; ++i) {
        Button& item = Styled::MakeButton(scroll.Content->Owner(), Format("Item {0}", i), Options[i],
                                          i == Value ? ETone::Accent : ETone::Quiet);
        RectTransform& rect = item.Transform();
        rect.AnchorMin = {0, 1};
        rect.AnchorMax = {1, 1};
        // Offsets count down from the top edge: item 1 reaches from -172 to -92, which leaves a
        // gap of 8 between neighbours.
        rect.SetOffsets({0, -ItemHeight * (i + 1) + 4}, {0, -ItemHeight * i - 4});
        item.OnClick.Add([this, i] {
            // Closing first lets listeners of OnChanged find IsOpen false.
            Close();
            Set(i);
        });
    }
    // Aims the middle of the chosen item at the middle of the window: item 5 in a panel 552 high
    // gives 484 - 264 = 220.
    scroll.SetPosition({0, ItemHeight * (Value + 0.5f) - (height - 24) / 2});
}

} // namespace Engine
