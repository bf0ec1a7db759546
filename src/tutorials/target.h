#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/lessons.h"
#include "engine/base/math.h"
#include "engine/base/shared.h"
#include "engine/scene/object.h"

namespace tundrel {

class Character;
class OverWorldManager;
enum class MapPlace : int;
enum class PressableType;

/// Where something is on the screen just now.
struct Sight {
    engine::Ref<engine::Object> thing;  ///< an element, or one of the farm or a map
    engine::Box area;                   ///< in pixels
    bool isInReach = false;             ///< a finger there would meet it, be it at the edge of the screen
};

/// What a row points at, allows or lets be carried: a button by its path, or a thing of the farm or of a map. It is
/// looked up in every frame, so it may come later, move, or be built anew.
///
///     "Info/FarmName"  each name somewhere below the one before, of what is shown; the last one of several
///     Room("Kitchen")  BubbleOf("ShearingRoom")  TheBooth()  FreeCell(2, {3, 1})  Land(0)  Market(0, 3)
///     AlpacaAtGate     whoever gives somebody is a target: `Shared<Character>()`
class Target {
public:
    struct Kind {
        virtual ~Kind() = default;
        virtual std::optional<Sight> Look() const = 0;                     ///< none: it is not there now
        virtual void Allow(const Sight& sight) const = 0;                  ///< the gate lets it through
        virtual int Told() const { return 0; }                             ///< what lessons hear when it is tapped
        virtual std::optional<Target> Way() const { return {}; }           ///< leads there from where the player is
        virtual engine::Ref<engine::Object> OnFarm() const { return {}; }  ///< itself, for the view to go there
        virtual engine::Ref<engine::Object> Figure() const { return {}; }  ///< comes where the view can't go
    };

    Target(const char* path);
    Target(std::string path);
    Target(std::shared_ptr<const Kind> kind) : m_kind(std::move(kind)) {}
    template <class Somebody>
        requires std::convertible_to<std::invoke_result_t<Somebody>, engine::Shared<Character>>
    Target(Somebody somebody) : Target(Person([somebody]() -> engine::Shared<Character> { return somebody(); })) {}

    const Kind* operator->() const { return m_kind.get(); }

private:
    static Target Person(std::function<engine::Shared<Character>()> somebody);
    std::shared_ptr<const Kind> m_kind;
};

engine::Ref<OverWorldManager> Maps();  ///< none during a match

Target Room(std::string type);  ///< the player's first one
/// What is ready there, or over the head of somebody in it.
Target BubbleOf(std::string room, PressableType kind);
Target BubbleOver(std::function<engine::Shared<Character>()> somebody, PressableType kind);
Target TheBooth();
Target TheApplicant();                         ///< who waits at the gate for an answer
Target FreeCell(int grid, engine::Vec2 cell);  ///< to build on

Target Land(int land);
Target Market(int land, int mission);
Target Place(MapPlace place);

}  // namespace tundrel
