#include "engine/assets/bundles.h"
#include "engine/render/rig.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/animator.h"
#include "engine/scene/template.h"
#include "engine/scene/type.h"
#include "farm/characters/routines/room_kinds.h"
#include "farm/characters/routines/room_routine.h"

using namespace engine;
using namespace tundrel;

namespace {

/// All rooms with everybody at work, to see whether hands meet their things.
class RoomsAtWork : public Component {
    static constexpr float Width = 5.2f, Height = 3.4f;

    void Created() override {
        const int columns = m_pieces == 1 ? 5 : 3;
        int count = 0;
        for (const auto& name : bundles::Names(archive::Kind::Template)) {
            if (!name.starts_with("rooms/")) continue;
            Object& room = Template(name).Copy(&object());
            const auto places = room.GetAllInChildren<WorkPlace>(true);
            if (places.empty() || room.Name() == "BoothShowcase" || room.Name() == "Field") {
                room.Destroy();
                continue;
            }
            const int column = count % columns, row = count / columns;
            ++count;
            room.SetPosition({(float(column) - float(columns) / 2) * Width * float(m_pieces),
                              (m_pieces == 1 ? 3.4f : 7) - float(row) * Height, 0});
            const auto picture = "room-" + room.Name() + (m_pieces > 1 ? "-" + std::to_string(m_pieces) : "");
            for (const auto& [part, end] : {std::pair("Walls", ""), std::pair("Front", "-front")})
                if (const auto sheet = room.Find(part)) sheet->Get<SpriteRenderer>()->SetSprite(picture + end);
            for (int piece = 1; piece <= m_pieces; ++piece)
                for (const auto& place : places)
                    if (place->Piece == 0 || place->Piece == piece) Show(room, *place, 5.0f * float(piece - 1));
        }
    }

    static void Show(Object& room, const WorkPlace& place, float x) {
        const auto end = place.object().Get<RoomAnimationEndpoint>();
        const auto* kind = RoomKind::Of(room.Name());
        const bool isAlpaca = kind && !kind->activities.back().worker;
        const char* figure = isAlpaca ? "alpaca" : "person";
        Object& body = Object::Make(place.object().Name(), &room);
        body.SetWorldPosition(place.WorldPoint(int(place.Elements.size()) - 1) + Vec3(x, 0, -1));
        const float size = isAlpaca ? 0.78f : 0.92f;
        body.SetScale({end && !end->Isleft ? -size : size, size, size});
        auto& rig = body.Add<Rig>();
        rig.SetModel(figure);
        for (const char* skin : {"Face", "Nose", "Lids", "HandLeft", "HandRight"})
            if (auto* part = isAlpaca ? nullptr : rig.FindPart(skin)) part->Tint = Color::Hex(0xEFCC9E);
        auto& animator = body.Add<Animator>();
        animator.SetController(figure);
        if (end && !end->EndAnimation.empty()) animator.SetBool(end->EndAnimation, true);
    }

    int m_pieces = 1;
    BOOST_DESCRIBE_CLASS(RoomsAtWork, (Component), (), (), (m_pieces))
};

const KnownType<RoomsAtWork> known;

}  // namespace
