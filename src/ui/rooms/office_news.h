#pragma once

#include <string>
#include <vector>

#include "engine/scene/tween.h"
#include "engine/ui/graphic.h"

namespace tundrel {

/// Rooms as a house, one floor or two. They drop into it one after the other, the roof comes last.
class NewRooms : public engine::Graphic {
public:
    static constexpr float Apart = 0.12f;  ///< seconds between two of them

    void Build(const std::vector<std::string>& types);
    void Appear();
    void Finish();  ///< all are there
    int Count() const { return int(m_rooms.size()); }

    engine::Vec2 PreferredSize(float) const override { return GetRect().Size(); }
    void Draw(engine::DrawList& list, const engine::Box& area, int order) override;

private:
    struct Room {
        std::string type;
        int column, floor, cells;
        engine::Ref<engine::Object> name;
    };
    void Hidden() override;
    void AddRow(const std::vector<std::string>& types, int floor);

    std::vector<Room> m_rooms;
    int m_floors = 0, m_widest = 0, m_topCells = 0;
    float m_scale = 1;
    float m_time = 0;  // seconds since the first one came
    engine::Tween m_coming;
    engine::Ref<engine::Object> m_sign;

    BOOST_DESCRIBE_CLASS(NewRooms, (engine::Graphic), (), (), (m_sign))
};

/// What a larger office brings: new rooms stand there as a house, those that may grow hang on lines in the sky, and
/// what is no room flanks the star.
class OfficeNews : public engine::Component {
public:
    using Cards = std::vector<engine::Ref<engine::Object>>;

    void Lay(uint level);  ///< nothing of it is seen yet
    NewRooms& House() const { return *m_house; }
    const Cards& Others() const { return m_cards; }

private:
    engine::Object& Add(const char* layout, engine::Vec2 place);
    void HangUp(const std::vector<std::string>& larger, uint level);

    engine::Ref<NewRooms> m_house;
    Cards m_cards;

    BOOST_DESCRIBE_CLASS(OfficeNews, (engine::Component), (), (), (m_house))
};

}  // namespace tundrel
