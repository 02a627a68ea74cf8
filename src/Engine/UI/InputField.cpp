/*
 * Edits one line of text and shows it through a separate label. Typed text and keys are applied at
 * the caret to a decoded copy of Value, then Change encodes the result and notifies listeners if
 * it differs. Frame copies the value to the label and computes its scroll and the caret position,
 * which Draw reads, so Frame has to run first. The caret counts characters, not bytes, and is
 * clamped before edits because other code can assign Value directly.
 */
#include "Engine/UI/InputField.h"

#include "Engine/Base/Clock.h"
#include "Engine/UI/Fonts.h"
#include "Engine/UI/Text.h"
#include "Engine/UI/Theme.h"

namespace Engine {

namespace {

std::u32string ToCharacters(std::string_view text) {
    std::u32string characters;
    for (size_t at = 0; at < text.size();) characters += NextCharacter(text, at);
    return characters;
}

} // namespace

// The text already holds the characters taken earlier from the same input, so the limit also holds
// within a long paste: with a limit of 5 and 4 characters present, only the first of three typed
// letters gets in.
bool InputField::Accepts(char32_t code, const std::u32string& text) const {
    if (code < ' ' || code == 0x7F || (CharacterLimit > 0 && static_cast<int>(text.size()) >= CharacterLimit))
        return false;
    bool digit = code >= '0' && code <= '9';
    switch (Content) {
    case EContent::Integer: return digit || (code == '-' && caret == 0 && text.find(U'-') == text.npos);
    case EContent::Decimal:
        return digit || (code == '-' && caret == 0 && text.find(U'-') == text.npos) ||
               (code == '.' && text.find(U'.') == text.npos);
    case EContent::Alphanumeric: return digit || (code >= 'a' && code <= 'z') || (code >= 'A' && code <= 'Z');
    default: return true;
    }
}

void InputField::Set(std::string_view text, bool notify) {
    // Equal text leaves the caret where it is. Other text moves it to the end and isn't checked by
    // Accepts, so neither the limit nor the content kind applies here.
    if (Value == text) return;
    Value = text;
    caret = static_cast<int>(ToCharacters(Value).size());
    if (notify) OnChanged.Invoke(Value);
}

void InputField::Change(const std::u32string& text) {
    std::string next;
    for (char32_t code : text) AppendCharacter(next, code);
    if (next == Value) return;
    Value = next;
    // Listeners get the local copy, so one that changes Value doesn't alter the string passed to
    // the next.
    OnChanged.Invoke(next);
}

void InputField::OnText(std::string_view typed) {
    std::u32string text = ToCharacters(Value);
    caret = std::clamp(caret, 0, static_cast<int>(text.size()));
    for (char32_t code : ToCharacters(typed)) {
        // The caret moves with each accepted character: typing "bx" at caret 1 of "ac" gives
        // "abxc" and caret 3.
        if (Accepts(code, text)) text.insert(text.begin() + caret++, code);
    }
    Change(text);
}

void InputField::OnKey(EKey key) {
    std::u32string text = ToCharacters(Value);
    int length = static_cast<int>(text.size());
    caret = std::clamp(caret, 0, length);
    switch (key) {
    case EKey::Left: caret = std::max(caret - 1, 0); break;
    case EKey::Right: caret = std::min(caret + 1, length); break;
    case EKey::Home: caret = 0; break;
    case EKey::End: caret = length; break;
    case EKey::Enter:
    case EKey::Escape: EventSystem::Current().Select(nullptr); break;
    case EKey::Backspace:
        if (caret > 0) Change(text.erase(--caret, 1));
        break;
    case EKey::Delete:
        if (caret < length) Change(text.erase(caret, 1));
        break;
    }
}

void InputField::OnPointerClick(PointerEvent&) {
    if (!CanInteract()) return;
    caret = static_cast<int>(ToCharacters(Value).size());
    Focus();
}

void InputField::OnSelected(bool selected) {
    focused = selected;
    if (!selected) OnEndEdit.Invoke(Value);
}

void InputField::OnDisable() {
    Pressable::OnDisable();
    if (focused) EventSystem::Current().Select(nullptr);
}

Text* InputField::Shown() {
    if (!Label) {
        for (Text* text : Owner().GetAllInChildren<Text>(true)) {
            if (text != Placeholder.Get()) {
                Label = text;
                break;
            }
        }
    }
    return Label;
}

void InputField::Frame(DrawState& state) {
    Pressable::Frame(state);
    if (Text* label = Shown()) {
        label->RichText = false;
        // One asterisk per character, not per byte, so that the caret index also fits the masked
        // text.
        if (Content == EContent::Password)
            label->Value.assign(ToCharacters(Value).size(), '*');
        else if (label->Value != Value)
            label->Value = Value;
        label->Wrap = label->AutoSize = false;
        ShowCaret(*label);
    }
    if (Placeholder && Placeholder->IsEnabled() != Value.empty()) Placeholder->SetEnabled(Value.empty());
}

// Scrolls a long line to the caret while it is edited; otherwise its beginning is visible.
void InputField::ShowCaret(Text& label) {
    constexpr float caretWidth = 8;
    // At least the caret's width, so the lower bound of the first clamp below can't exceed its
    // upper bound.
    const float room = std::max(label.Transform().Area().width, caretWidth), width = label.PreferredWidth();
    const float slack =
        label.Align == ETextAlign::Left ? 0 : (room - width) / (label.Align == ETextAlign::Center ? 2 : 1);
    const std::u32string text = ToCharacters(label.Value);
    float place = slack;
    for (int i = 0; i < caret && i < static_cast<int>(text.size()); ++i)
        place += FontMetrics::Current().Advance(label.Font, text[i], label.Bold) * label.Size +
                 label.Spacing / 100 * label.Size;
    if (width + caretWidth <= room) {
        label.Scroll.reset();
    } else {
        // With room 100, a centred line of width 150 has a slack of -25. A caret at its end has
        // place 125 and needs a scroll from 33 to 125; the second clamp allows -25 to 33, so the
        // scroll becomes 33 and the caret is drawn at 92.
        float scroll = focused ? label.Scroll.value_or(slack) : slack;
        scroll = std::clamp(scroll, place + caretWidth - room, place);
        label.Scroll = focused ? std::clamp(scroll, slack, slack + width + caretWidth - room) : slack;
    }
    caretPlace = place - label.Scroll.value_or(0);
}

void InputField::Draw(DrawList& list, const DrawState& state) {
    Text* label = focused ? Shown() : nullptr;
    // The caret blinks: it is drawn at a time of 3.5 but not at 3.7.
    if (!label || std::fmod(Clock::RealTime(), 1.0) > 0.6) return;
    // The caret stands before the character at its index.
    const RectTransform& rect = label->Transform();
    Rect area = rect.Area();
    float height = std::min(label->Size * 1.2f, area.height);
    DrawItem item;
    item.Place = rect.ToScreen();
    item.Area = {area.x + caretPlace + 2, area.Center().y - height / 2, 4, height};
    item.Clip = state.Clip;
    item.Color = Theme::Current().Accent;
    item.Color.a *= state.Alpha;
    list.Add(item);
}

} // namespace Engine
