#pragma once
// Single-line text field for names, codes and amounts.

#include "Engine/UI/Button.h"
#include "Engine/UI/EventSystem.h"

namespace Engine {

enum class EContent : uint8_t { Any, Integer, Decimal, Alphanumeric, Password };
REFLECT_ENUM(EContent, Any, Integer, Decimal, Alphanumeric, Password)

class InputField : public Pressable, public IPointerClick, public ITyped {
public:
    std::string Value;     // setting it directly notifies nobody
    Ref<Text> Label;       // shows the value; by default the first text in the children
    Ref<Text> Placeholder; // visible while the value is empty
    EContent Content = EContent::Any;
    int CharacterLimit = 0; // 0: no limit
    REFLECT_DERIVED(InputField, Pressable, Value, Label, Placeholder, Content, CharacterLimit)

    Listeners<const std::string&> OnChanged;
    Listeners<const std::string&> OnEndEdit; // Enter, or a tap elsewhere
    void Set(std::string_view text, bool notify = true);
    void Focus() { EventSystem::Current().Select(&Owner()); }
    bool IsFocused() const { return focused; }

    void Frame(DrawState& state) override;
    void Draw(DrawList& list, const DrawState& state) override;
    void OnPointerClick(PointerEvent& event) override;
    void OnText(std::string_view text) override;
    void OnKey(EKey key) override;
    void OnSelected(bool selected) override;
    void OnDisable() override;

private:
    bool Accepts(char32_t code, const std::u32string& text) const;
    void Change(const std::u32string& text);
    Text* Shown();
    void ShowCaret(Text& label);

    bool focused = false;
    int caret = 0;
    float caretPlace = 0; // from the left edge of the label
};

} // namespace Engine
