#pragma once

#include "engine/ui/rect.h"

namespace engine {

/// Where children stand in the room that is left over.
enum class Align { Start, Center, End };

/// Puts its visible children one after the other, in their order.
class LayoutGroup : public Component {
public:
    Vec4 Padding{0};              ///< left, top, right, bottom
    float Spacing = 0;
    Align Across = Align::Center; ///< against the direction of the line
    Align Along = Align::Start;
    bool Stretch = false;         ///< children get the whole breadth of the line
    bool Fit = false;             ///< the group itself becomes as large as its children need

    /// What the children need, padding included.
    virtual Vec2 PreferredSize() const = 0;

protected:
    friend struct LayoutPass;
    virtual void Arrange() = 0;
    void Shown() override;
    void Hidden() override;

    BOOST_DESCRIBE_CLASS(LayoutGroup, (Component), (Padding, Spacing, Across, Along, Stretch, Fit), (), ())
};

class Row : public LayoutGroup {
public:
    Vec2 PreferredSize() const override;

private:
    void Arrange() override;
    BOOST_DESCRIBE_CLASS(Row, (LayoutGroup), (), (), ())
};

class Column : public LayoutGroup {
public:
    Vec2 PreferredSize() const override;

private:
    void Arrange() override;
    BOOST_DESCRIBE_CLASS(Column, (LayoutGroup), (), (), ())
};

/// Cells of one size, row by row from the upper left.
class Grid : public LayoutGroup {
public:
    Vec2 Cell{100};
    int Columns = 0;              ///< 0: as many as fit

    Vec2 PreferredSize() const override;

private:
    void Arrange() override;
    BOOST_DESCRIBE_CLASS(Grid, (LayoutGroup), (Cell, Columns), (), ())
};

/// What one child wants from the group around it.
class LayoutItem : public Component {
public:
    Vec2 Preferred{-1};           ///< below 0: what its text, picture or rectangle needs
    float Weight = 0;             ///< its share of the length that is left over
    bool Ignored = false;         ///< stands where its own rectangle says

private:
    BOOST_DESCRIBE_CLASS(LayoutItem, (Component), (Preferred, Weight, Ignored), (), ())
};

/// Makes its rectangle as large as its text, picture or children need.
class FitContent : public Component {
public:
    bool Width = true;
    bool Height = true;

private:
    BOOST_DESCRIBE_CLASS(FitContent, (Component), (Width, Height), (), ())
};

namespace ui {

/// What the element needs: by its LayoutItem, group, text or picture, else its present size.
Vec2 PreferredSize(const Rect& element);

/// Lays the subtree out now: sizes and places are final when this returns, also below hidden objects.
void Relayout(Object& root);
void Relayout();

/// Lays out what has changed. The application calls it before drawing; a frame without changes costs next to nothing.
void LayoutChanged();

}  // namespace ui
}  // namespace engine
