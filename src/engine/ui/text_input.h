#pragma once

#include <string>

#include "engine/ui/button.h"
#include "engine/ui/text.h"

namespace engine {

/// A line that the player writes.
class TextInput : public Control {
public:
    Calls<const std::string&> OnChange;      ///< after each letter, and when code sets another text
    Calls<> OnBegin;                         ///< the player starts to write
    Calls<const std::string&> OnEnd;         ///< done; comes before the panel's Hidden when that ends it

    const std::string& GetText() const { return m_text; }
    /// Shows another text. Neither begins nor ends the writing.
    void SetText(const std::string& text);
    /// The text as it was when the player began to write.
    const std::string& OldText() const { return m_oldText; }
    void SetMaxLetters(int count) { m_maxLetters = count; }

    bool IsWriting() const;
    void Begin();
    void End();

    void OnPointer(const PointerEvent& event) override;
    bool Takes(PointerEvent::Kind kind) const override;

private:
    void Hidden() override;
    void Frame() override;
    void ShowState() override;

    std::string m_text;
    std::string m_oldText;
    int m_maxLetters = 0;                    // 0: any number
    Ref<Text> m_label;
    Ref<Text> m_hint;                        // seen while there is no text
    Ref<Rect> m_caret;
};

}  // namespace engine
