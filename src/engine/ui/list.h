#pragma once

#include <boost/describe/class.hpp>
#include <functional>
#include <string>
#include <vector>

#include "engine/ui/scroll_view.h"

namespace engine {

/// A list in the ScrollView on the same object that has objects only for the rows in sight, however long it is.
/// The templates of its rows are hidden children of the content.
class RecyclingList : public Component {
public:
    /// Fills a row taken by NewRow and gives it back; none leaves the row out.
    using Provider = std::function<Ref<Object>(RecyclingList& list, int index)>;

    void Fill(int count, Provider provider);
    /// Another number of rows; those in sight are filled anew.
    void SetCount(int count, bool toStart = false);
    int Count() const { return m_count; }
    /// Fills the rows in sight anew: their data, or the size of one of them, has changed.
    void Refresh();
    /// Puts a row so far from the window's start, as far as the list's ends allow, and fills the rows in sight anew.
    void MoveTo(int index, float offset = 0);

    /// For providers: an unused copy of the row template of this name, hidden until it is in the list.
    Ref<Object> NewRow(const std::string& name);
    Ref<Object> RowAt(int index) const;  ///< the object that shows this row now, or none
    /// How long rows are when as many as find room fill the window behind such an offset, and none is cut.
    float LengthOfWholeRows(float least, float offset = 0) const;

private:
    struct Row {
        int index = -1;
        std::string name;
        Ref<Object> object;
    };

    void Shown() override { Update(); }
    void LateFrame() override { Update(); }
    void Update();
    void BindRowsInSight();
    void Bind(int index);
    void RetireOutside(int first, int last);
    void PlaceRows() const;
    int Axis() const;
    float LengthOf(int index) const;
    float StartOf(int index) const;
    float WindowStart() const;
    float WindowLength() const;
    void MoveWindowTo(float start) const;

    int m_count = 0;
    float m_spacing = 8;
    Vec2 m_padding{0};  // before the first and after the last row
    Provider m_provider;
    std::vector<float> m_lengths;  // of each row with its gap; below 0 until it was seen
    float m_usualLength = 0;       // taken for those that nobody has seen
    std::vector<Row> m_rows;       // in sight, and one beyond each end
    std::vector<Row> m_spare;
    std::string m_taken;  // the name of the row that the provider took last
    Vec2 m_seen{-1};      // the window when the rows were last brought in line
    bool m_updating = false;

    BOOST_DESCRIBE_CLASS(RecyclingList, (Component), (), (), (m_spacing, m_padding))
};

}  // namespace engine
