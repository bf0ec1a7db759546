#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/object.h"
#include "engine/ui/scroll_view.h"

namespace engine {

/// A list in a ScrollView that has objects only for the rows in sight, however long it is.
/// The templates of its rows are hidden children of the content.
class RecyclingList : public Component {
public:
    /// Gives the filled row of an index, taken by NewRow, or none for a row to leave out.
    using Provider = std::function<Ref<Object>(RecyclingList& list, int index)>;

    void Fill(int count, Provider provider);
    /// Another number of rows; those in sight are filled anew.
    void SetCount(int count, bool toTop = false);
    int Count() const { return m_count; }
    /// Fills the rows in sight anew.
    void Refresh();
    /// The row gets to the upper (left) end, moved by an offset; as far as the list's length allows.
    void MoveTo(int index, float offset = 0);

    /// For providers: an unused copy of the row template of this name.
    Ref<Object> NewRow(const std::string& name);
    /// The object that shows this row now, or none.
    Ref<Object> RowAt(int index) const;

private:
    void LateFrame() override;
    void Show();

    struct Shown {
        int index;
        Ref<Object> row;
    };
    int m_count = 0;
    Provider m_provider;
    std::vector<Shown> m_shown;
    std::multimap<std::string, Ref<Object>> m_spare;
    float m_spacing = 8;
    Ref<ScrollView> m_scroll;
};

}  // namespace engine
