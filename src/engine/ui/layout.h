#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>

#include "engine/ui/rect.h"

namespace engine {

/// Where children stand in the room that is left over.
enum class Align { Start, Center, End };
BOOST_DESCRIBE_ENUM(Align, Start, Center, End)

/// Puts its visible children one after the other, in their order.
class LayoutGroup : public Component {
public:
    Margins Padding;
    float Spacing = 0;
    Align Along = Align::Start;  ///< in the direction of the line
    Align Across = Align::Center;
    bool Stretch = false;  ///< children get the whole breadth of the line
    bool Fit = false;      ///< the group becomes as long as its children need
    /// For a list in a window: how low and how high its lines may be. They share the window, and none is cut.
    Vec2 Lines{0};

    /// What the children need, padding included.
    virtual Vec2 PreferredSize() const = 0;
    /// The axis in which it grows with its children: 0 is x, 1 is y.
    virtual int Direction() const = 0;

protected:
    friend struct LayoutPass;
    virtual void Arrange() = 0;
    void Shown() override;
    void Hidden() override;
    /// All that its arrangement follows from, as one number.
    virtual std::size_t Signature() const;

private:
    std::size_t m_laidOut = 0;  // what it looked like when it was last arranged

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (Padding, Spacing, Along, Across, Stretch, Fit, Lines), (), ())
};

/// A row or a column.
class LayoutLine : public LayoutGroup {
public:
    Vec2 PreferredSize() const override;

private:
    void Arrange() override;
    BOOST_DESCRIBE_CLASS(LayoutLine, (LayoutGroup), (), (), ())
};

class Row final : public LayoutLine {
public:
    int Direction() const override { return 0; }

private:
    BOOST_DESCRIBE_CLASS(Row, (LayoutLine), (), (), ())
};

class Column final : public LayoutLine {
public:
    int Direction() const override { return 1; }

private:
    BOOST_DESCRIBE_CLASS(Column, (LayoutLine), (), (), ())
};

/// Cells of one size, row by row from the upper left. Stretched, they fill the group: as low as they must be, and up to
/// a third higher than they need. Grown, they keep their shape and stand in its middle, as large as all find room.
class Grid final : public LayoutGroup {
public:
    static constexpr float MostStretch = 1.33f, MostGrowth = 2.2f;
    Vec2 Cell{100};
    int Columns = 0;  ///< 0: as many as fit
    bool Grow = false;

    Vec2 PreferredSize() const override;
    int Direction() const override { return 1; }
    int ColumnCount() const;  ///< as it is laid out now

private:
    void Arrange() override;
    std::size_t Signature() const override;
    Vec2 CellOf(int columns, int count) const;
    BOOST_DESCRIBE_CLASS(Grid, (LayoutGroup), (Cell, Columns, Grow), (), ())
};

/// What one child wants from the group around it.
class LayoutItem final : public Component {
public:
    Vec2 Preferred{-1};    ///< below 0: what it would get without this
    float Weight = 0;      ///< its share of the length that is left over
    bool Ignored = false;  ///< stands where its own rectangle says
    /// Above 0: it was drawn in this size, and is scaled to its place as a whole. In a stretched row it is as long as
    /// its height makes it, and never longer than preferred.
    Vec2 Drawn{0};

private:
    BOOST_DESCRIBE_CLASS(LayoutItem, (Component), (Preferred, Weight, Ignored, Drawn), (), ())
};

/// Makes its rectangle as large as its text, picture or group needs.
class FitContent final : public Component {
public:
    bool Width = true;
    bool Height = true;

private:
    void Shown() override;
    BOOST_DESCRIBE_CLASS(FitContent, (Component), (Width, Height), (), ())
};

namespace ui {

/// What the element needs: for its group, text or picture; without one its present size. Text is as high as its
/// lines at the present width.
Vec2 PreferredSize(const Rect& element);

/// Lays the subtree out now: sizes and places are final when this returns, also below hidden objects.
void Relayout(Object& root);
void Relayout();  ///< everything that is shown

/// Lays out what has changed. The application calls it before drawing; without a change it costs next to nothing.
void LayoutChanged();

}  // namespace ui
}  // namespace engine
