/*
 * Builds the console's panel and moves text between player, commands and log. Enter hands the
 * typed line to TypeCommands; what that logs comes back through a log sink into a queue, and
 * Update copies the queue into the visible text. The sink can run on other threads, so it touches
 * only the queue and its flag, under the mutex, and leaves the widgets to Update. Each change of
 * the input line refreshes the help below it.
 */
#include "Debug/Console/ConsoleView.h"

#include "Debug/Console/Commands.h"
#include "Debug/Console/Console.h"
#include "Engine/UI/Canvas.h"
#include "Engine/UI/Image.h"
#include "Engine/UI/LayoutGroup.h"
#include "Engine/UI/Styled.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"

namespace Debug {

namespace {

constexpr size_t KeptLines = 200, ShownCommands = 5;
constexpr float TextSize = 26, LineHeight = 84;

// Adds a part of the panel; `bottom` and `top` are fractions of its height.
RectTransform& AddPart(Object& panel, std::string_view name, float bottom, float top) {
    RectTransform& part = Styled::Box(panel, name);
    part.AnchorMin = {0, bottom};
    part.AnchorMax = {1, top};
    part.SetOffsets({20, 0}, {-20, 0});
    return part;
}

} // namespace

// Enter and Escape stop here and don't reach the input field.
void CommandLine::OnKey(EKey key) {
    if (key == EKey::Enter) return OnEnter.Invoke();
    if (key == EKey::Escape) return OnEscape.Invoke();
    InputField::OnKey(key);
}

ConsoleView& ConsoleView::Create() {
    Object& object = Object::Create("Console");
    object.KeepThroughLoads();
    object.Add<Canvas>().SortingOrder = 30000;
    return object.Add<ConsoleView>();
}

void ConsoleView::Awake() {
    const Theme& theme = Theme::Current();
    Object& panel = Styled::Area(Owner(), "panel", theme.Backdrop.WithAlpha(0.93f)).Owner();
    panel.Get<RectTransform>()->AnchorMin = {0, 0.45f}; // leaves room for a phone's keyboard
    scroll = AddPart(panel, "said", 0.3f, 1).Owner().Add<ScrollView>();
    Styled::Dress(scroll->Owner(), "");
    Object& content = scroll->Content->Owner(); // as high as its text
    content.Add<VerticalLayoutGroup>().ExpandWidth = true;
    content.Add<ContentSizeFitter>().Vertical = EFit::Preferred;
    said = Styled::Label(content, "text", "", TextSize);
    help = Styled::Label(AddPart(panel, "help", 0, 0.3f).Owner(), "text", "", TextSize, theme.TextSoft);
    help->VerticalAlign = EVerticalAlign::Top;
    // The input line hangs 84 units down into this part, so the help starts at 96.
    help->Transform().Stretch(0, LineHeight + 12, 0, 0);

    // Equal anchors give a part without height; the offsets then make it LineHeight high, right
    // below the log.
    RectTransform& place = AddPart(panel, "line", 0.3f, 0.3f);
    place.SetOffsets({20, -LineHeight}, {-20, 0});
    line = place.Owner().Add<CommandLine>();
    Styled::Dress(place.Owner(), "ruk. …");
    line->Owner().Get<Image>()->Color = theme.Card;
    line->OnEnter.Add([this] { Enter(); });
    line->OnEscape.Add([this] { Owner().SetActive(false); });
    line->OnChanged.Add([this](const std::string&) { ShowHelp(); });
    log = Log::AddSink([this](Log::Level level, std::string_view text) {
        std::lock_guard lock(mutex);
        lines.push_back(level == Log::Level::Error     ? Format("<color=#FF8A7A>{0}</color>", text)
                        : level == Log::Level::Warning ? Format("<color=#F7B845>{0}</color>", text)
                                                       : std::string(text));
        // The 201st line pushes out the oldest.
        if (lines.size() > KeptLines) lines.pop_front();
        isNew = true;
    });
    ShowHelp();
}

// Takes the focus each time the console is shown again, not just the first time.
void ConsoleView::OnEnable() { line->Focus(); }

void ConsoleView::Update() {
    // Tests the flag before it is set below, so scrolling happens one frame after the text has
    // changed, when its new height is known.
    if (std::exchange(isGrown, false)) scroll->SetNormalizedPosition({}); // after the layout
    std::lock_guard lock(mutex);
    if (!std::exchange(isNew, false)) return;
    isGrown = true;
    said->Value.clear();
    for (const std::string& text : lines) said->Value += text + "\n";
}

void ConsoleView::Enter() {
    const std::string text = line->Value;
    if (text.empty()) return;
    typed.push_back(text);
    // One past the newest entry, so the first step back recalls the line just entered.
    recalled = typed.size();
    line->Set("");
    Log::Info("> {0}", text);
    TypeCommands(text);
}

// With three lines typed, `recalled` is 3: -1 leads to 2, the newest, then to 1. Both ends clamp.
// The sum is done in int, as an unsigned 0 - 1 would wrap around.
void ConsoleView::Recall(int forward) {
    if (typed.empty()) return;
    recalled =
        static_cast<size_t>(std::clamp(static_cast<int>(recalled) + forward, 0, static_cast<int>(typed.size()) - 1));
    line->Set(typed[recalled]);
}

// Shortens the first choice to what all of them share: "ruk.TestDrop" for TestDropRate and
// TestDropPool. `same` points into `choices`, which must stay alive until the line is set. Text up
// to the last space or semicolon is kept.
void ConsoleView::Complete() {
    const std::vector<std::string> choices = ChoicesFor(line->Value);
    if (choices.empty()) return;
    std::string_view same = choices.front();
    for (const std::string& choice : choices)
        same = same.substr(0, std::ranges::mismatch(same, choice).in1 - same.begin());
    line->Set(line->Value.substr(0, line->Value.find_last_of(" ;") + 1) + std::string(same));
}

void ConsoleView::ShowHelp() const {
    const std::string_view text = line->Value;
    const std::string_view name = text.substr(0, text.find(' '));
    std::vector<std::string> usages = DescribeCommands(name);
    const size_t more = usages.size() > ShownCommands ? usages.size() - ShownCommands : 0;
    if (more) usages.resize(ShownCommands);
    help->Value.clear();
    for (const std::string& usage : usages) help->Value += usage + "\n";
    if (more) help->Value += Format("… and {0} more; \"help\" tells them all", more);
    // Without a space the name is still being typed, and the usages above are enough.
    if (name.size() == text.size()) return;
    for (const std::string& choice : ChoicesFor(text)) help->Value += choice + "  ";
}

} // namespace Debug
