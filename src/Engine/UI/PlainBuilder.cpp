// Builds the generated layout of PlainLayout.h from a view's declared widgets: cards, lists, buttons.
#include "Engine/Base/IgnoreCase.h"
#include "Engine/Scene/Template.h"
#include "Engine/UI/Button.h"
#include "Engine/UI/Dropdown.h"
#include "Engine/UI/Groups.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/InputField.h"
#include "Engine/UI/Interface.h"
#include "Engine/UI/Joystick.h"
#include "Engine/UI/PlainLayout.h"
#include "Engine/UI/PlainWidgets.h"
#include "Engine/UI/RecycledList.h"
#include "Engine/UI/SkeletonGraphic.h"
#include "Engine/UI/Slider.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"
#include "Engine/UI/Toggle.h"

namespace Engine {

namespace {

// Kind of a view, derived from its class name.
enum class EView { Screen, Hud, Popup, Section, Cell };

// Claims widgets through their Used flag, so the order of the build steps decides where a widget
// ends up. In a frame, for instance, the header takes its close button before TakeButtons gathers
// the rest, and BuildCards gets what is then left. An instance serves for one Build.
class PlainBuilder {
public:
    PlainBuilder(Object& root, const ComponentClass& type) : root(root), type(type), theme(Theme::Current()) {}

    void Build() {
        // Screens, popups and HUDs keep this stretch; BuildSection and BuildCell pin the root
        // again to a size of their own.
        root.Require<RectTransform>().Stretch();
        // Must come before ViewKind, which looks for a joystick among the made widgets.
        widgets = PlainWidgets(root, type).Make();
        EView view = ViewKind();
        switch (view) {
        case EView::Hud: return BuildHud();
        case EView::Cell: return BuildCell();
        case EView::Section: return BuildSection();
        default: return BuildFrame(view == EView::Popup);
        }
    }

private:
    // The first match wins, so the order of the tests is part of the rule: a name that matches
    // both the popup words and the cell words, like "ItemPopup", gives a popup.
    EView ViewKind() const {
        std::string name = Lower(type.Name);
        // Decides before the name does, so a view with a joystick becomes a HUD whatever it is
        // called.
        if (Any<Joystick>()) return EView::Hud;
        if (HasAny(name, {"popup", "notice", "dialog"})) return EView::Popup;
        if (type.Fields().FindField("screenTransition")) return EView::Screen; // opened and closed as a whole
        if (HasAny(name, {"item", "cell", "slot", "card", "row", "entry", "element", "button"})) return EView::Cell;
        if (HasAny(name, {"screen"})) return EView::Screen;
        return EView::Section;
    }

    // Looks at used widgets too, so the answer stays the same while the build claims them.
    template<class T> bool Any() const {
        return std::any_of(widgets.begin(), widgets.end(), [](const Widget& widget) { return widget.Made->Get<T>(); });
    }

    // ---- Parts

    Widget* Take(auto&& wanted) {
        // Claims the first unused match in order of declaration. Repeated calls therefore walk
        // through the matches, and the null at the end stops the callers' loops.
        for (Widget& widget : widgets) {
            if (widget.Used || !wanted(widget)) continue;
            widget.Used = true;
            return &widget;
        }
        return nullptr;
    }

    static void MoveTo(Widget& widget, Object& parent) { widget.Made->SetParent(&parent); }

    // Depends on the order of calls, since just one button of the view gets the accent: with "buy"
    // before "upgrade", the first becomes Accent and the second Plain. Danger and Quiet words are
    // tested earlier and leave the accent free.
    ETone ToneOf(const Widget& button) {
        if (HasAny(button.Words, {"delete", "remove", "destroy", "logout", "log out", "reset"})) return ETone::Danger;
        if (HasAny(button.Words, {"cancel", "later", "skip"})) return ETone::Quiet;
        // These short words must be the whole of Words; "get gems" is no main button.
        bool main = button.Words == "ok" || button.Words == "yes" || button.Words == "get" ||
                    HasAny(button.Words, {"confirm", "claim", "buy", "purchase", "start", "play", "enter", "upgrade",
                                          "continue", "select", "equip", "unlock", "craft", "join"});
        // The exchange runs only for a main button because of the &&, so other buttons don't use
        // up the accent.
        return main && !std::exchange(hasMain, true) ? ETone::Accent : ETone::Plain;
    }

    void DressButton(Widget& button) {
        // Determined before Dress, so that parts which Dress adds aren't mistaken for a picture of
        // the button. A picture counts if it is anchored to the left edge, that is, if its
        // AnchorMax.x is 0.
        bool hasPicture = false; // left of the text
        for (Object* child : button.Made->Children())
            hasPicture |= child->Get<Image>() && child->Get<RectTransform>()->AnchorMax.x == 0;
        Styled::Dress(*button.Made, button.Name, ToneOf(button));
        // The face was created last and would cover the parts created before it.
        if (Object* face = button.Made->Find("~face")) face->SetAsFirst();
        // The left margin of 84 keeps the text clear of the picture. Without a picture, the label
        // stays where it is.
        if (Text* label = hasPicture ? button.Made->Get<Button>()->Label() : nullptr)
            label->Transform().Stretch(84, 6, 12, 14);
    }

    // Returns the object that stacks its children, so callers can move widgets straight into it.
    Object& Card(Object& parent, std::string_view name) {
        Image& card = Styled::Area(parent, name, theme.Card, theme.Radius);
        card.Touchable = false;
        Lines(card.Owner(), theme.Inset);
        return card.Owner();
    }

    void Lines(Object& object, float inset) {
        auto& lines = object.Add<VerticalLayoutGroup>();
        lines.Padding = {inset, inset, inset, inset};
        lines.Spacing = theme.Gap;
        lines.ExpandWidth = true;
    }

    // Shared by the value pairs of BuildCards (2 columns) and by BuildButtons, which derives the
    // columns from the number of buttons.
    GridLayoutGroup& Grid(Object& parent, std::string_view name, int columns, float height) {
        auto& grid = Styled::Box(parent, name).Owner().Add<GridLayoutGroup>();
        grid.Columns = columns;
        grid.StretchCells = true;
        grid.CellSize = {120, height};
        grid.Spacing = {theme.Gap, theme.Gap};
        return grid;
    }

    // A component of -1 expresses no wish for that axis; BuildCards passes {-1, RowHeight} to ask
    // for a height alone.
    static void Wish(Object& object, Vector2 preferred, Vector2 flexible = {-1, -1}) {
        auto& element = object.Require<LayoutElement>();
        element.Preferred = preferred;
        element.Flexible = flexible;
    }

    // Decides in BuildCards whether a text gets the full width or a cell of the value grid. "des"
    // counts only if it is the whole of Words.
    static bool IsLong(const Widget& widget) {
        return HasAny(widget.Words, {"desc", "content", "message", "mss", "info", "warning", "story", "dialog", "note",
                                     "guide", "text"}) ||
               widget.Words == "des";
    }
    // "bg" has to stand as a word at the start or end: "shop bg" and "bg left" match, "bg2"
    // doesn't.
    static bool IsBackground(const Widget& widget) {
        return widget.Words == "bg" || widget.Words.ends_with(" bg") || widget.Words.starts_with("bg ") ||
               HasAny(widget.Words, {"background", "backdrop", "blur", "overlay"});
    }
    // Tests the field's name rather than Words. It matters for objects without a layout group,
    // which otherwise would be shown as a picture or a named chip.
    static bool IsContainer(const Widget& widget) {
        return HasAny(widget.Field, {"container", "content", "parent", "root", "holder", "layout", "group", "area",
                                     "transform", "list"});
    }

    // All widgets except the title and buttons, as cards in the order of declaration: one card per run of small
    // widgets, one per list.
    void BuildCards(Object& parent, bool framed) {
        // The card that takes the next small widget. Null makes open() start a new one, so a card
        // is created only when something goes into it. Without frames, the parent itself takes the
        // widgets.
        Object* card = nullptr;
        // At most one of values and pictures is set: the group which the next widget of the same
        // sort may join. Other widgets end it, which keeps the declared order. Text, text, image,
        // text gives a grid of two, a picture row and a new grid.
        GridLayoutGroup* values = nullptr;
        Object* pictures = nullptr;
        bool setting = false;
        auto open = [&]() -> Object& {
            if (!card) card = framed ? &Card(parent, "~card") : &parent;
            return *card;
        };
        for (Widget& widget : widgets) {
            if (widget.Used) continue;
            widget.Used = true;
            Object& made = *widget.Made;
            if (made.Get<ScrollView>()) {
                // The list gets a card of its own in the parent. Widgets declared after it must
                // open a new card, or they would land in the card above the list.
                card = nullptr, values = nullptr, pictures = nullptr;
                BuildList(widget, parent);
            } else if (auto* text = made.Get<Text>(); text && !made.Get<Pressable>()) {
                Styled::Dress(made, widget.Name);
                if (IsLong(widget)) {
                    MoveTo(widget, open());
                    // Without a frame the text stands alone in a message or section, so it is
                    // centered.
                    if (!framed) text->Align = ETextAlign::Center;
                    values = nullptr, pictures = nullptr;
                    continue;
                }
                // Both assignments belong to the if: a new grid ends the picture row, while an
                // existing grid implies that there is none.
                if (!values) values = &Grid(open(), "~values", 2, 92), pictures = nullptr;
                MoveTo(widget, values->Owner());
                // The widget's own text holds the value, with a dash as the initial one; its name
                // moves to the caption above it.
                text->Value = "–";
                text->VerticalAlign = EVerticalAlign::Bottom;
                text->Wrap = false;
                text->AutoSize = text->Bold = true;
                Text& caption = Styled::Label(made, "~caption", widget.Name, theme.SmallSize, theme.TextSoft);
                // Pinned with width 0 at the top left. Setting AnchorMax.x to 1 afterwards turns
                // that 0 into the difference from the parent's width, so the caption spans the
                // cell and is 38 high.
                caption.Transform().Pin({0, 1}, {0, 0}, {0, 38});
                caption.Transform().AnchorMax.x = 1;
                caption.Wrap = false;
                caption.Overflow = EOverflow::Ellipsis;
            } else if (made.Get<Pressable>()) {
                Styled::Dress(made, widget.Name);
                // Only the first setting closes the current card. Later ones join the open card,
                // along with other small widgets declared between them, until a list ends it. The
                // flag changes only if cards are framed.
                if (framed && !std::exchange(setting, true)) card = nullptr; // settings get a card of their own
                MoveTo(widget, open());
                Wish(made, {-1, theme.RowHeight});
                values = nullptr, pictures = nullptr;
            } else if (made.Get<LayoutGroup>() || (made.Components().size() == 1 && IsContainer(widget))) {
                // A container that the game fills: as high as its content.
                if (!made.Get<LayoutGroup>()) made.Add<FlowLayoutGroup>().Spacing = {theme.Gap, theme.Gap};
                MoveTo(widget, open());
                values = nullptr, pictures = nullptr;
            } else if (made.Get<Image>() || made.Get<SkeletonGraphic>() || made.Components().size() == 1) {
                // A bare object reaches this point if its field name doesn't mark it as a
                // container; BuildPicture then turns it into a chip with its name.
                if (!pictures) {
                    auto& flow = Styled::Box(open(), "~pictures").Owner().Add<FlowLayoutGroup>();
                    flow.Spacing = {theme.Gap, theme.Gap};
                    pictures = &flow.Owner(), values = nullptr;
                }
                MoveTo(widget, *pictures);
                BuildPicture(widget);
            } else {
                // Remaining kinds keep their look and end the current group.
                MoveTo(widget, open());
                values = nullptr, pictures = nullptr;
            }
        }
    }

    // Pictures, badges, and containers that the game fills.
    void BuildPicture(Widget& widget, bool small = false) {
        Object& made = *widget.Made;
        RectTransform& rect = made.Require<RectTransform>();
        // The size for images, and the start for the cases below. In a cell, PlainCell::Place has
        // the last word on the size.
        rect.SizeDelta = {132, 132};
        if (made.Get<SkeletonGraphic>()) {
            if (!small) rect.SizeDelta = {264, 264};
        } else if (made.Get<Image>()) {
            Styled::Dress(made, widget.Name);
        } else if (made.Get<LayoutGroup>() || IsContainer(widget)) {
            // As large as its content; invisible while empty.
            if (!made.Get<LayoutGroup>()) made.Add<FlowLayoutGroup>().Spacing = {theme.Gap, theme.Gap};
            // PlainCell::Place gives such a container the area of the main picture; a fitter would
            // compete with it for the size.
            if (small) return;
            auto& fitter = made.Add<ContentSizeFitter>();
            fitter.Horizontal = fitter.Vertical = EFit::Preferred;
        } else if (small) {
            // The Image makes PlainCell::Place treat the bare object as a picture; without it, the
            // object would be placed among the lines of text.
            made.Add<Image>();
            Styled::Dress(made, widget.Name);
        } else {
            rect.SizeDelta = {260, 60};
            auto& chip = made.Add<Image>();
            chip.Color = theme.Raised;
            // Half of the height of 60, which makes the ends round.
            chip.Radius = 30;
            chip.Touchable = false;
            Text& text = Styled::Label(made, "~label", widget.Name, theme.SmallSize, theme.TextSoft);
            text.Transform().Stretch(20, 4, 20, 4);
            text.Align = ETextAlign::Center;
            text.AutoSize = true;
        }
    }

    void BuildList(Widget& widget, Object& parent) {
        Object& card = Styled::Area(parent, "~list", theme.Card, theme.Radius).Owner();
        // Asks for 440 but is flexible, so among CardColumns it can take height left over in its
        // column.
        Wish(card, {-1, 440}, {-1, 1});
        MoveTo(widget, card);
        auto& rect = *widget.Made->Get<RectTransform>();
        // The top margin of 64 leaves room for the caption, which reaches from 10 to 54 below the
        // card's edge.
        rect.Stretch(theme.Gap, 64, theme.Gap, theme.Gap);
        Text& caption = Styled::Label(card, "~caption", widget.Name, theme.SmallSize, theme.TextSoft);
        caption.Transform().Pin({0, 1}, {theme.Inset, -10}, {-2 * theme.Inset, 44});
        caption.Transform().AnchorMax.x = 1;
        Styled::Dress(*widget.Made, widget.Name);
        auto* list = widget.Made->Get<RecycledList>();
        // Plain scroll views end here, and so do lists that already have a template.
        if (!list || list->Template) return;
        std::string cellView(list->CellView());
        // Uses the template of the cell's view if the list names a known class. Otherwise a plain
        // area stands in, which gets a label below.
        Object& cell = !cellView.empty() && ComponentClass::Find(cellView)
                           ? Assets::Load<Template>(cellView)->Instantiate(widget.Made)
                           : Styled::Area(*widget.Made, "", theme.Raised, theme.Radius).Owner();
        cell.Name = "~cell";
        // The cell is the pattern for the list's items and must not show up itself.
        cell.SetActive(false);
        auto& size = cell.Require<RectTransform>();
        auto* plain = cell.Get<PlainCell>();
        // A cell built by BuildCell brings the size computed there; others get 1000 by 140.
        size.Pin({0, 1}, {}, plain ? plain->Size : Vector2{1000, 140});
        if (!plain) Styled::Label(cell, "~label", "").Transform().Stretch(theme.Inset);
        list->Template = cell;
        list->Spacing = list->CellSpacing = theme.Gap / 2 + 2;
        const std::string names = Lower(type.Name) + widget.Field + Lower(list->Class().Name);
        // A list becomes a grid by a name containing "grid", whether that of the view, the field
        // or the list's class, but only if it still has one cell per row.
        if (list->CellsPerRow == 1 && HasAny(names, {"grid"})) list->CellsPerRow = 0;
        if (list->CellsPerRow == 0 && list->CellWidth == 0) {
            // Taller cells get a wider and higher tile. A cell with five lines and nothing else is
            // 170 high, so more is 30 and the tile 330 by 340; a cell of 140 gives 216 by 280.
            const float more = plain ? plain->Size.y - 140 : 0; // extra height of cells with more lines than usual
            list->CellWidth = more > 0 ? 330 : 216;
            list->ItemSize = 280 + 2 * more;
        }
    }

    // Up to three buttons share a row, four form two rows of two, and larger numbers use three
    // columns: seven buttons take three rows. Callers pass at least one button, since none would
    // mean zero columns.
    void BuildButtons(Object& parent, std::vector<Widget*> buttons, float height) {
        int count = static_cast<int>(buttons.size());
        int columns = count <= 3 ? count : count == 4 ? 2 : 3;
        GridLayoutGroup& grid = Grid(parent, "~buttons", columns, height);
        for (Widget* button : buttons) {
            MoveTo(*button, grid.Owner());
            DressButton(*button);
        }
    }

    // Has to run before BuildCards, which claims everything still unused, and in a frame after
    // BuildHeader, which picks its corner buttons first.
    std::vector<Widget*> TakeButtons() {
        std::vector<Widget*> buttons;
        while (Widget* button = Take([](Widget& widget) { return widget.Made->Get<Button>(); }))
            buttons.push_back(button);
        return buttons;
    }

    // ---- Kinds of views

    void BuildHeader(Object& header, bool popup) {
        // Fills a corner with the first matching button, if there is one; further matches remain
        // for TakeButtons. The fixed Quiet tone bypasses ToneOf, so a corner button can't take the
        // accent. A side of 0 is the left edge, 1 the right.
        auto corner = [&](std::initializer_list<std::string_view> words, std::string_view sign, float side) {
            Widget* button =
                Take([&](Widget& widget) { return widget.Made->Get<Button>() && HasAny(widget.Words, words); });
            if (!button) return;
            MoveTo(*button, header);
            Styled::Dress(*button->Made, sign, ETone::Quiet);
            button->Made->Get<RectTransform>()->Pin({side, 0.5f}, {0, 0}, {88, 88});
            if (Text* label = button->Made->Get<Button>()->Label()) label->Size = 56;
        };
        corner({"close", "exit"}, "×", 1);
        corner({"back"}, "‹", 0);
        Widget* title = Take([&](Widget& widget) {
            return widget.Made->Get<Text>() && HasAny(widget.Words, {"title", "header"});
        });
        // Second choice for the title: a text whose Words are exactly "name", so "player name"
        // stays a value.
        if (!title)
            title = Take([&](Widget& widget) {
                return widget.Made->Get<Text>() && !widget.Made->Get<Pressable>() && widget.Words == "name";
            });
        std::string name(type.Name);
        // Drops the first occurrence of each word unless nothing would remain: "ShopPopupView"
        // becomes "ShopPopup", then "Shop", while "Popup" stays as it is.
        for (std::string_view word : {"View", "Screen", "Popup", "Tab", "UI"}) {
            if (size_t at = name.find(word); at != name.npos && name.size() > word.size()) name.erase(at, word.size());
        }
        if (title) {
            MoveTo(*title, header);
            Styled::Dress(*title->Made, Styled::ReadableName(name));
        }
        Text* text = title ? title->Made->Get<Text>() : &Styled::Label(header, "~title", Styled::ReadableName(name));
        text->Size = popup ? theme.TitleSize - 6 : theme.TitleSize;
        text->Bold = text->AutoSize = true;
        text->Wrap = false;
        text->Align = ETextAlign::Center;
        // The side margins of 104 clear the corner buttons, which are 88 wide. They apply even if
        // a corner is empty, so the title stays centered.
        text->Transform().Stretch(104, 8, 104, 8);
    }

    // Must run before the steps that treat images as content, or a background would appear as a
    // picture in a card or cell.
    void BuildBackgrounds(Object& parent) {
        while (Widget* back = Take([](Widget& widget) {
                   return widget.Made->Get<Image>() && !widget.Made->Get<Pressable>() && IsBackground(widget);
               })) {
            MoveTo(*back, parent);
            auto& image = *back->Made->Get<Image>();
            // A background takes the color and corners of the parent's own image, which therefore
            // has to be set up first.
            const Image* face = parent.Get<Image>();
            image.Color = face ? face->Color : theme.Panel;
            image.Radius = face ? face->Radius : 0;
            // The parent may arrange its children, as a section does; the background has to fill
            // it instead of becoming one of its lines.
            back->Made->Require<LayoutElement>().IgnoreLayout = true;
            image.Sliced = true;
            image.Touchable = false;
            image.Transform().Stretch();
            // Goes behind the siblings. With several backgrounds, the one declared last ends up
            // rearmost.
            image.Owner().SetAsFirst();
        }
    }

    // The steps claim widgets in turn: backgrounds, header, buttons, then cards for the rest.
    // PlainFrame receives references to the parts and does the placing.
    void BuildFrame(bool popup) {
        Object* parent = &root;
        if (!popup) {
            // Lies outside the SafeArea, so the color also reaches the edges of the screen that
            // the content avoids.
            Styled::Area(root, "~backdrop", theme.Backdrop);
            parent = &Styled::Box(root, "~safe").Owner();
            parent->Add<SafeArea>();
        }
        Object& frame = Styled::Box(*parent, "~frame").Owner();
        auto& arranged = frame.Add<PlainFrame>();
        arranged.Popup = popup;
        // The panel is created before header and body, so it is drawn behind them.
        Object* behind = popup ? &Styled::Panel(frame, theme.Panel, theme.Radius + 12).Owner() : root.Find("~backdrop");
        BuildBackgrounds(*behind);

        Object& header = Styled::Box(frame, "~header").Owner();
        BuildHeader(header, popup);
        arranged.Header = *header.Get<RectTransform>();

        Object& body = Styled::Box(frame, "~body").Owner();
        auto& scroll = body.Add<ScrollView>();
        Styled::Dress(body, "");
        auto& cards = scroll.Content->Owner().Add<CardColumns>();
        cards.Spacing = theme.Gap;
        arranged.Body = *body.Get<RectTransform>();
        arranged.Content = scroll.Content;

        // The first six buttons stay visible; more would take too much room.
        auto buttons = TakeButtons();
        size_t others =
            std::count_if(widgets.begin(), widgets.end(), [](const Widget& widget) { return !widget.Used; });
        // A popup with little content is shown as a message: no cards, just centered lines. The
        // count is right only here, after backgrounds, header and buttons have been claimed.
        bool message = popup && others <= 2 && !Any<ScrollView>();
        // The stack added by Lines replaces the columns on the same object. The reference cards
        // must not be used after this.
        if (message) cards.Owner().Remove(cards);
        if (message) Lines(scroll.Content->Owner(), theme.Inset);
        BuildCards(scroll.Content->Owner(), !message);
        size_t near = std::min<size_t>(buttons.size(), 6);
        if (near < buttons.size()) {
            // Added after BuildCards, so the extra buttons end the scrolling content. With eight
            // buttons, the last two go here and the first six into the footer.
            BuildButtons(Card(scroll.Content->Owner(), "~more"), {buttons.begin() + near, buttons.end()},
                         theme.RowHeight);
            buttons.resize(near);
        }
        if (!buttons.empty()) {
            BuildButtons(frame, buttons, theme.ButtonHeight);
            // Without buttons Footer stays unset, and PlainFrame reserves no room for it.
            arranged.Footer = *frame.Find("~buttons")->Get<RectTransform>();
        }
    }

    void BuildFace(Color color) {
        auto& face = root.Require<Image>();
        // Color and radius are set before BuildBackgrounds, which copies them from this image.
        face.Color = color;
        face.Radius = theme.Radius;
        face.Touchable = false;
        BuildBackgrounds(root);
    }

    // Part of a longer list: as high as its content.
    void BuildSection() {
        // Fixed anchors replace the stretch from Build, so that the fitter below can set the
        // height; 200 is just the start.
        root.Get<RectTransform>()->Pin({0.5f, 1}, {}, {1000, 200});
        BuildFace(theme.Card);
        Lines(root, theme.Inset);
        root.Add<ContentSizeFitter>().Vertical = EFit::Preferred;
        // Claimed before the cards but added after them, so the buttons come last.
        auto buttons = TakeButtons();
        BuildCards(root, false);
        if (!buttons.empty()) BuildButtons(root, buttons, theme.RowHeight);
    }

    void BuildCell() {
        // Widgets are dressed but not moved or claimed; PlainCell::Place later sorts them by their
        // components. The counts serve to find the cell's height.
        size_t lines = 0, buttons = 0, pictures = 0;
        BuildFace(theme.Raised);
        for (Widget& widget : widgets) {
            if (widget.Used) continue;
            Object& made = *widget.Made;
            if (made.Get<Button>()) {
                DressButton(widget);
                ++buttons;
            } else if (made.Get<Image>() || made.Get<SkeletonGraphic>() || made.Components().size() == 1) {
                BuildPicture(widget, true);
                // Read after BuildPicture, which may have added the layout group. Containers share
                // the main picture's area and need no badge row.
                pictures += !made.Get<LayoutGroup>();
            } else {
                Styled::Dress(made, made.Get<Slider>() ? "" : widget.Name);
                ++lines;
            }
            if (auto* text = made.Get<Text>(); text && !made.Get<Pressable>()) {
                text->AutoSize = true;
                // The first line acts as the heading. If that line is a slider, the texts after it
                // are all secondary.
                text->Bold = lines == 1;
                text->Size = lines == 1 ? theme.TextSize : theme.SmallSize + 2;
                text->Color = lines == 1 ? theme.Text : theme.TextSoft;
            }
        }
        // If the cell contains only one button, the whole cell is that button.
        auto& cell = root.Add<PlainCell>();
        cell.Padding = {16, 16, 16, 16};
        // More than three lines are split into two columns, as in PlainCell::Place; the two rules
        // must agree or the height won't fit.
        size_t rows = lines > 3 ? (lines + 1) / 2 : lines;
        // 32 is the padding above and below, 48 a row of badges, 40 a second row of buttons. Five
        // lines, three pictures and one button give 32 + 3 * 46 + 48 = 218.
        cell.Size = {1000, std::max(140.f, 32 + 46.f * rows + (pictures > 1 ? 48 : 0) + (buttons > 2 ? 40 : 0))};
        root.Get<RectTransform>()->Pin({0.5f, 0.5f}, {}, cell.Size);
    }

    // Overlay on the game world: information at the top, buttons at the bottom, the middle stays free.
    void BuildHud() {
        Object& safe = Styled::Box(root, "~safe").Owner();
        safe.Add<SafeArea>();
        // Sticks come first, so the bars created later lie above their large touch area.
        while (Widget* stick = Take([](Widget& widget) { return widget.Made->Get<Joystick>(); })) {
            MoveTo(*stick, safe);
            auto& rect = *stick->Made->Get<RectTransform>();
            rect.Stretch();
            rect.AnchorMax.y = 0.55f;
            // Landscape: only the left part, since the hero is in the middle.
            if (Vector2 screen = Interface::ScreenSize(); screen.x > screen.y) rect.AnchorMax.x = 0.4f;
            Styled::Dress(*stick->Made, "");
        }
        // Taken before the top bar is filled, since that bar receives everything still unused.
        auto buttons = TakeButtons();
        auto edge = [&](std::string_view name, bool top) -> Object& {
            Object& object = Styled::Box(safe, name).Owner();
            auto& rect = *object.Get<RectTransform>();
            float y = top ? 1.f : 0.f;
            // Anchors and pivot lie on the screen edge, so the fitter lets the bar grow towards
            // the middle. The height of 100 is only the start.
            rect.AnchorMin = {0, y}, rect.AnchorMax = {1, y}, rect.Pivot = {0.5f, y};
            rect.SizeDelta = {-2 * theme.Gap, 100};
            rect.AnchoredPosition = {0, top ? -theme.Gap : theme.Gap};
            object.Add<ContentSizeFitter>().Vertical = EFit::Preferred;
            return object;
        };
        auto& top = edge("~top", true).Add<FlowLayoutGroup>();
        top.Spacing = {theme.Gap / 2, theme.Gap / 2};
        for (Widget& widget : widgets) {
            if (widget.Used) continue;
            MoveTo(widget, top.Owner());
            BuildChip(widget);
        }
        auto& bottom = edge("~actions", false).Add<FlowLayoutGroup>();
        bottom.Spacing = {theme.Gap / 2, theme.Gap / 2};
        bottom.Align = EAlign::LowerCenter;
        for (Widget* button : buttons) {
            MoveTo(*button, bottom.Owner());
            DressButton(*button);
            // With more than eight buttons, narrower ones let more fit into a row.
            button->Made->Get<RectTransform>()->SizeDelta = {buttons.size() > 8 ? 196.f : 248.f, 88};
        }
    }

    void BuildChip(Widget& widget) {
        Object& made = *widget.Made;
        RectTransform& rect = made.Require<RectTransform>();
        if (made.Get<Image>() || made.Get<SkeletonGraphic>() || made.Components().size() == 1) {
            BuildPicture(widget);
            // BuildPicture also gives an Image to chips that show a name; their "~label" child
            // tells them apart, and they keep their 260 by 60.
            if (made.Get<Image>() && !made.Find("~label")) rect.SizeDelta = {72, 72};
            return;
        }
        Styled::Dress(made, widget.Name);
        if (auto* text = made.Get<Text>(); text && !made.Get<Pressable>()) {
            rect.SizeDelta = {248, 60};
            auto& back = made.Add<Image>();
            // Translucent, so that the game world stays visible behind the text.
            back.Color = theme.Backdrop.WithAlpha(0.6f);
            back.Radius = 30;
            back.Touchable = false;
            text->Align = ETextAlign::Center;
            text->Size = theme.SmallSize + 2;
            text->AutoSize = text->Bold = true;
            text->Wrap = false;
        } else if (made.Get<ScrollView>()) {
            rect.SizeDelta = {500, 200};
        } else {
            rect.SizeDelta = {500, 80};
        }
    }

    Object& root;
    const ComponentClass& type;
    const Theme& theme;
    // Filled once by Build. Take hands out pointers into it, so it must not grow or shrink
    // afterwards.
    std::vector<Widget> widgets;
    bool hasMain = false;
};

} // namespace

// The builder lives only for this call; the objects it made stay under root.
void LayoutPlainly(Object& root, const ComponentClass& type) { PlainBuilder(root, type).Build(); }

} // namespace Engine
