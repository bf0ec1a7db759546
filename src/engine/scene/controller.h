#pragma once

#include <string>
#include <vector>

#include "engine/base/name.h"
#include "engine/scene/object_figure.h"

namespace engine {

/// An animation controller as written in its file; see animator.h.
struct Controller {
    struct Test {
        enum class How { Greater, GreaterOrEqual, Less, LessOrEqual, Equal, NotEqual };
        int parameter = 0;
        How how = How::NotEqual;
        float value = 0;

        bool Holds(const std::vector<float>& values) const;
    };
    struct Condition {
        std::vector<int> triggers;  // all of them are taken when it holds
        std::vector<Test> tests;

        bool Holds(const std::vector<float>& values) const;
        void Take(std::vector<float>& values) const;
    };
    struct Way {
        int to = 0;
        Condition condition;
        bool atEnd = false;  // only when the clip is played through
        float fade = -1;     // seconds; below 0 as the state it leads to
    };
    struct State {
        Name name, clip;
        float speed = 1;
        int speedParameter = -1;
        float fade = 0.1f;
        enum class Kind { WhileTrue, Once, Own } kind = Kind::Own;
        Condition condition;  // to be in it, or to play it once
        bool holds = false;
        std::vector<Way> ways;
    };
    struct Layer {
        std::vector<State> states;
        int start = 0;  // what is played when nothing else is

        int Find(Name state) const;
        int FreeChoice(const std::vector<float>& values) const;
    };

    std::vector<float> starts;  // of the parameters
    std::vector<Layer> layers;
    ObjectClips objects;

    int Parameter(Name name) const { return name.Id() < int(m_parameters.size()) ? m_parameters[name.Id()] - 1 : -1; }
    int AddParameter(Name name);

private:
    std::vector<std::uint16_t> m_parameters;  // by the number of the name; 0 is unknown
};

/// Throws std::runtime_error with file and line.
Controller ReadController(std::string_view xml, const std::string& file);

}  // namespace engine
