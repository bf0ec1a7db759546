/*
 * Turns the XML of an animation controller into a Controller and answers the questions that depend
 * on its parameter values. Reader walks the elements once and replaces names by indices: states
 * within their layer, parameters within the list of values, objects and fields within shared
 * tables. The first thing that does not fit ends the reading with an error. Afterwards the
 * conditions work on a vector of values that the caller owns, so the Controller itself is not
 * changed by asking it.
 */
#include "engine/scene/controller.h"

#include <algorithm>

#include "engine/scene/animator.h"
#include "engine/scene/type.h"
#include "engine/scene/xml_file.h"

namespace engine {

namespace {

using Node = pugi::xml_node;
using Attribute = pugi::xml_attribute;
using Layer = Controller::Layer;
using State = Controller::State;
using Way = Controller::Way;
using Test = Controller::Test;

// Collects everything in m_made while it walks the file. Indices are handed out on the way, so
// nothing already in the lists of states, parameters, places or settings may be moved or removed.
class Reader {
public:
    Reader(std::string_view xml, const std::string& file) : m_file(xml, file) {}

    Controller Read() {
        Node top = m_file.Top();
        if (std::string_view(top.name()) != "animator")
            m_file.Fail(top, "an animation controller begins with <animator>");
        for (Attribute attribute : top.attributes()) {
            if (std::string_view(attribute.name()) != "like") m_file.FailName(top, attribute);
            auto other = animators::Find(attribute.value());
            if (!other) m_file.Fail(top, "there is no animator '" + std::string(attribute.value()) + "'");
            // A copy, so the other controller stays as it is. All that follows either changes what
            // was copied or is added behind it, which keeps the copied indices valid.
            m_made = *other;
        }
        // Without <layer> elements the top element itself serves as layer 0. The loop below then
        // lets its states and poses pass, as they are read already; with layers they are an error
        // there.
        bool hasLayers = !top.child("layer").empty();
        if (!hasLayers) ReadLayer(top, 0);
        int layer = 0;
        for (Node child : top.children()) {
            std::string_view kind = child.name();
            if (kind == "layer")
                ReadLayer(child, layer++);
            else if (kind == "value")
                ReadValue(child);
            else if (kind == "clip")
                ReadClip(child);
            else if ((kind != "state" && kind != "poses") || hasLayers)
                m_file.Fail(child, "<" + std::string(kind) + "> can't stand here");
        }
        if (m_made.layers.empty() || m_made.layers.front().states.empty()) m_file.Fail(top, "there is no state");
        return std::move(m_made);
    }

private:
    // States

    void ReadLayer(Node node, int index) {
        // Adding one is enough, because the index grows by one with each <layer>.
        if (int(m_made.layers.size()) <= index) m_made.layers.emplace_back();
        Layer& layer = m_made.layers[std::size_t(index)];
        // The first pass gives every state its index, the second reads the contents. Poses are
        // expanded in the first pass, so their states stand in the order of the file, which
        // decides between conditions that hold together.
        for (Node child : node.children()) {  // ways may lead to states further down
            std::string_view kind = child.name();
            if (kind == "poses") ReadPoses(child, layer);
            if (kind != "state") continue;
            Name name = child.attribute("name").value();
            if (name == Name()) m_file.Fail(child, "a state needs a name");
            // A state that is there already, from `like` or from an earlier <poses>, keeps its
            // index and is only changed in the second pass.
            if (layer.Find(name) < 0) layer.states.push_back({.name = name, .clip = name});
        }
        for (Node child : node.children("state")) ReadState(child, layer);
        // The first state without `while` or `on` is the one to fall back on. If each has a
        // condition, it is state 0.
        auto start = std::ranges::find(layer.states, State::Kind::Own, &State::kind);
        layer.start = start == layer.states.end() ? 0 : int(start - layer.states.begin());
    }

    void ReadState(Node node, Layer& layer) {
        // Find can't fail here, because the first pass has entered each name. The reference stays
        // valid since no state is added while one is being read. Attributes that are not given
        // leave the values of a copied state alone.
        State& state = layer.states[std::size_t(layer.Find(node.attribute("name").value()))];
        for (Attribute attribute : node.attributes()) {
            std::string_view name = attribute.name();
            if (name == "name") continue;
            if (name == "clip")
                state.clip = attribute.value();
            else if (name == "speed")
                ReadSpeed(node, attribute, state);
            else if (name == "fade")
                state.fade = m_file.Get<float>(node, attribute);
            else if (name == "hold")
                state.holds = m_file.Get<bool>(node, attribute);
            else if (name == "then")
                state.ways.push_back({.to = FindState(node, attribute, layer), .atEnd = true});
            else if (name == "while")
                SetKind(node, attribute, state, State::Kind::WhileTrue);
            else if (name == "on")
                SetKind(node, attribute, state, State::Kind::Once);
            else
                m_file.FailName(node, attribute);
        }
        for (Node child : node.children()) {
            if (std::string_view(child.name()) != "to") m_file.Fail(child, "a state has only ways out: <to>");
            // These come behind the way from `then`, and behind those a copied state brought
            // along.
            state.ways.push_back(ReadWay(child, layer));
        }
    }

    void ReadPoses(Node node, Layer& layer) {
        float fade = 0.1f;
        for (Attribute attribute : node.attributes()) {
            std::string_view name = attribute.name(), list = attribute.value();
            if (name == "fade") {
                fade = m_file.Get<float>(node, attribute);
                continue;
            }
            if (name != "while" && name != "on") m_file.FailName(node, attribute);
            while (!list.empty()) {
                Name pose = NextEntry(list, ',');
                // Whatever the layer has under this name stays untouched, so a <state> further up
                // can differ from the others in the list.
                if (layer.Find(pose) >= 0) continue;
                State& state = layer.states.emplace_back(State{.name = pose, .clip = pose, .fade = fade});
                state.kind = name == "on" ? State::Kind::Once : State::Kind::WhileTrue;
                if (name == "on")
                    state.condition.triggers = {m_made.AddParameter(pose)};
                else
                    state.condition.tests = {{.parameter = m_made.AddParameter(pose)}};
            }
        }
    }

    // The two kinds use different halves of the condition: `on` fills the triggers, `while` the
    // tests.
    void SetKind(Node node, Attribute attribute, State& state, State::Kind kind) {
        state.kind = kind;
        if (kind == State::Kind::Once)
            ReadTriggers(attribute.value(), state.condition);
        else
            ReadTests(node, attribute, state.condition);
    }

    void ReadSpeed(Node node, Attribute attribute, State& state) {
        // Both are reset, because a copied state may have had a parameter. With speed="1.5" the
        // number is kept and the parameter stays -1; speed="Speed" is no number and becomes the
        // index of that parameter.
        state.speed = 1;
        state.speedParameter = -1;
        if (FromText(std::string_view(attribute.value()), state.speed)) return;
        state.speedParameter = m_made.AddParameter(attribute.value());
    }

    Way ReadWay(Node node, const Layer& layer) {
        // -1 marks a way that has no target yet, which is checked after the attributes.
        Way way{.to = -1};
        for (Attribute attribute : node.attributes()) {
            std::string_view name = attribute.name();
            if (name == "state")
                way.to = FindState(node, attribute, layer);
            else if (name == "on")
                ReadTriggers(attribute.value(), way.condition);
            else if (name == "when")
                ReadTests(node, attribute, way.condition);
            else if (name == "fade")
                way.fade = m_file.Get<float>(node, attribute);
            else if (name == "at" && std::string_view(attribute.value()) == "end")
                way.atEnd = true;
            else
                m_file.FailName(node, attribute);
        }
        if (way.to < 0) m_file.Fail(node, "a way out leads to a state");
        return way;
    }

    int FindState(Node node, Attribute attribute, const Layer& layer) const {
        // States further down in the file are found as well, since the first pass of ReadLayer has
        // entered them.
        int found = layer.Find(attribute.value());
        if (found < 0) m_file.Fail(node, "there is no state '" + std::string(attribute.value()) + "'");
        return found;
    }

    // Parameters

    void ReadValue(Node node) {
        int parameter = m_made.AddParameter(node.attribute("name").value());
        // Without `is` the parameter is merely made known and keeps the start it has.
        if (auto start = node.attribute("is")) {
            bool on = false;
            m_made.starts[std::size_t(parameter)] =
                FromText(std::string_view(start.value()), on) ? float(on) : m_file.Get<float>(node, start);
        }
    }

    void ReadTriggers(std::string_view text, Controller::Condition& condition) {
        // The new list replaces a copied one instead of adding to it.
        condition.triggers.clear();
        while (!text.empty()) condition.triggers.push_back(m_made.AddParameter(NextEntry(text, ',')));
    }

    /// "IsLying, !IsTired, Speed > 0.5"
    void ReadTests(Node node, Attribute attribute, Controller::Condition& condition) {
        condition.tests.clear();
        std::string_view text = attribute.value();
        while (!text.empty()) {
            std::string_view entry = NextEntry(text, ',');
            // The search begins at the second character, so that the "!" of "!IsTired" is not
            // taken for a comparison. In "Speed >= 3" the sign is found at 6 and the value begins
            // at 8, which leaves ">=" between them.
            auto sign = entry.find_first_of("<>=!", 1);
            Test test;
            if (sign == entry.npos) {
                bool isNot = entry.starts_with('!');
                test.how = isNot ? Test::How::Equal : Test::How::NotEqual;
                if (isNot) entry.remove_prefix(1);
            } else {
                auto value = entry.find_first_not_of("<>=!", sign);
                if (value == entry.npos || !FindHow(entry.substr(sign, value - sign), test.how) ||
                    !FromText(entry.substr(value), test.value))
                    m_file.FailValue(node, attribute);
                entry = entry.substr(0, sign);
                // Cuts off the blank before the sign: "Speed " becomes "Speed", or it would be
                // another parameter.
                entry = NextEntry(entry, ' ');
            }
            // Catches a lone "!", which has no name left.
            if (entry.empty()) m_file.FailValue(node, attribute);
            test.parameter = m_made.AddParameter(entry);
            condition.tests.push_back(test);
        }
    }

    static bool FindHow(std::string_view sign, Test::How& how) {
        static const std::pair<std::string_view, Test::How> signs[] = {
            {">", Test::How::Greater},      {">=", Test::How::GreaterOrEqual}, {"<", Test::How::Less},
            {"<=", Test::How::LessOrEqual}, {"==", Test::How::Equal},          {"!=", Test::How::NotEqual}};
        // The whole sign has to match, so "=" or "=>" is refused. On failure `how` is not touched.
        for (auto& [text, value] : signs) {
            if (sign != text) continue;
            how = value;
            return true;
        }
        return false;
    }

    // Clips for objects

    void ReadClip(Node node) {
        ObjectClip clip;
        for (Attribute attribute : node.attributes()) {
            std::string_view name = attribute.name();
            if (name == "name")
                clip.name = attribute.value();
            else if (name == "length")
                clip.length = m_file.Get<float>(node, attribute);
            else if (name == "loop")
                clip.loops = m_file.Get<bool>(node, attribute);
            else
                m_file.FailName(node, attribute);
        }
        for (Node child : node.children()) {
            // Each child that is not a <call> must be a track; ReadTrack refuses unknown names.
            if (std::string_view(child.name()) == "call")
                clip.events.push_back(
                    {m_file.Get<float>(child, child.attribute("at")), child.attribute("name").value()});
            else
                clip.tracks.push_back(ReadTrack(child));
        }
        // The <call> elements may stand in any order in the file. Two with the same time may come
        // out either way round, as this sort is not stable.
        std::ranges::sort(clip.events, {}, &ClipEvent::time);
        // A clip of the same name, copied or from further up, is replaced as a whole; its tracks
        // are not merged with the new ones.
        std::erase_if(m_made.objects.clips, [&](auto& other) { return other.name == clip.name; });
        m_made.objects.clips.push_back(std::move(clip));
    }

    ObjectClip::Track ReadTrack(Node node) {
        using What = ObjectClip::What;
        static const std::map<std::string_view, What> kinds = {{"move", What::Move},
                                                               {"turn", What::Turn},
                                                               {"scale", What::Scale},
                                                               {"show", What::Show},
                                                               {"set", What::Set}};
        auto kind = kinds.find(node.name());
        if (kind == kinds.end()) m_file.Fail(node, "a clip can't <" + std::string(node.name()) + ">");
        ObjectClip::Track track{.what = kind->second};

        std::string_view between = node.attribute("ease").value();
        if (between == "linear")
            track.between = ObjectClip::Between::Linear;
        else if (between == "step")
            track.between = ObjectClip::Between::Step;
        else if (!between.empty())
            m_file.FailValue(node, node.attribute("ease"));

        // A track without `object` gets the place ".".
        track.target = IndexOf(m_made.objects.places, std::string(node.attribute("object").as_string(".")));
        // From here on the target of a Set track counts in the settings, for the other kinds it
        // counts in the places. Who reads a track has to look at `what` first.
        if (track.what == What::Set) track.target = FindSetting(node, track.target);
        ReadKeys(node, track);
        return track;
    }

    // Gives equal entries the same index, so that the tracks of all clips for one object share one
    // place.
    static int IndexOf(std::vector<std::string>& list, std::string entry) {
        auto found = std::ranges::find(list, entry);
        if (found != list.end()) return int(found - list.begin());
        list.push_back(std::move(entry));
        return int(list.size()) - 1;
    }

    int FindSetting(Node node, int place) {
        std::string path = node.attribute("field").value();
        auto dot = path.find('.');
        if (dot == path.npos) m_file.Fail(node, "field=\"Component.field\" is missing");
        // Split at the first dot: "Image.color" gives the component "Image" and the field from
        // "color". Further dots stay in the field.
        std::string component = path.substr(0, dot), field = detail::FieldName(path.substr(dot + 1));
        auto& settings = m_made.objects.settings;
        // Clips that set the same field of the same object share one setting.
        for (std::size_t i = 0; i < settings.size(); ++i)
            if (settings[i].place == place && settings[i].component == component && settings[i].field == field)
                return int(i);
        settings.push_back({place, component, field});
        return int(settings.size()) - 1;
    }

    // Reads pairs such as "0.5:-1.2,0": the time is 0.5, and the rest, "-1.2,0", is kept as text
    // and also gives the two numbers -1.2 and 0.
    void ReadKeys(Node node, ObjectClip::Track& track) {
        Attribute keys = node.attribute("keys");
        std::string_view text = keys.value();
        while (!text.empty()) {
            std::string_view entry = NextEntry(text, ' ');
            // Allows several blanks between two keys.
            if (entry.empty()) continue;
            auto& key = track.keys.emplace_back();
            if (!FromText(NextEntry(entry, ':'), key.time)) m_file.FailValue(node, keys);
            key.text = entry;
            track.numbers = ReadNumbers(entry, key.numbers);
            // For these two the text may be something other than numbers, such as "true"; the rest
            // can't do without numbers.
            bool isPlain = track.what == ObjectClip::What::Set || track.what == ObjectClip::What::Show;
            if (!isPlain && track.numbers == 0) m_file.FailValue(node, keys);
            if (track.what == ObjectClip::What::Scale) {
                // A single number scales both ways alike and leaves depth alone: "2" becomes
                // 2,2,1, while "2,3" becomes 2,3,1.
                if (track.numbers == 1) key.numbers[1] = key.numbers[0];
                if (track.numbers < 3) key.numbers[2] = 1;
            }
        }
        // Equal times pass, only a step back in time is refused.
        if (track.keys.empty() || !std::ranges::is_sorted(track.keys, {}, &ObjectClip::Key::time))
            m_file.Fail(node, "keys are pairs of seconds:value in the order of time");
    }

    // Returns how many numbers were read, or 0 if the text is not entirely made of them. A color
    // counts as four; otherwise "1,2,3" gives 3, and a fifth number makes it 0. The array needs
    // room for four, and may be partly filled even when 0 comes back.
    static int ReadNumbers(std::string_view text, float* numbers) {
        if (Color color; FromText(text, color)) {
            numbers[0] = color.r, numbers[1] = color.g, numbers[2] = color.b, numbers[3] = color.a;
            return 4;
        }
        int count = 0;
        while (!text.empty() && count < 4)
            if (!FromText(NextEntry(text, ','), numbers[count++])) return 0;
        return text.empty() ? count : 0;
    }

    XmlFile<std::runtime_error> m_file;
    // Moved out at the end of Read, so a Reader is good for one file.
    Controller m_made;
};

}  // namespace

// The values must be laid out like `starts`, with one for each parameter. Equality is exact, which
// suits switches and counts that are whole numbers.
bool Controller::Test::Holds(const std::vector<float>& values) const {
    float now = values[std::size_t(parameter)];
    switch (how) {
        case How::Greater:
            return now > value;
        case How::GreaterOrEqual:
            return now >= value;
        case How::Less:
            return now < value;
        case How::LessOrEqual:
            return now <= value;
        case How::Equal:
            return now == value;
        case How::NotEqual:
            return now != value;
    }
    // Reached only by a value outside the enumeration.
    return false;
}

// Every trigger must be set and every test must hold; with neither, the condition holds. For
// on="Tap" when="Count >= 3", a set Tap with a Count of 2 is not enough.
bool Controller::Condition::Holds(const std::vector<float>& values) const {
    for (int trigger : triggers)
        if (values[std::size_t(trigger)] == 0) return false;
    for (auto& test : tests)
        if (!test.Holds(values)) return false;
    return true;
}

// Kept apart from Holds, so that a condition can be asked without using up its triggers. The
// parameters of the tests keep their values.
void Controller::Condition::Take(std::vector<float>& values) const {
    for (int trigger : triggers) values[std::size_t(trigger)] = 0;
}

// The index found here is what ways store as their target, so states must keep their order once
// ways are read. -1 means that there is none.
int Controller::Layer::Find(Name state) const {
    for (std::size_t i = 0; i < states.size(); ++i)
        if (states[i].name == state) return int(i);
    return -1;
}

// Looks only at states with `while`, in their order. With the states Buy (on), IsLying, Walk
// (while Speed > 0.05, !IsTired) and Idle, IsLying = 1 and Speed = 0.3 give 1, the same without
// IsLying gives 2, and all at 0 gives the start, 3.
int Controller::Layer::FreeChoice(const std::vector<float>& values) const {
    for (std::size_t i = 0; i < states.size(); ++i)
        if (states[i].kind == State::Kind::WhileTrue && states[i].condition.Holds(values)) return int(i);
    return start;
}

// Returns the index of the parameter and adds it with the start 0 if it is new, so asking twice
// does no harm.
int Controller::AddParameter(Name name) {
    if (int known = Parameter(name); known >= 0) return known;
    if (int(m_parameters.size()) <= name.Id()) m_parameters.resize(std::size_t(name.Id()) + 1);
    starts.push_back(0);
    // Stored one higher than the index, which leaves 0 for names that are no parameter: the third
    // one is stored as 3 and returned as 2.
    m_parameters[std::size_t(name.Id())] = std::uint16_t(starts.size());
    return int(starts.size()) - 1;
}

Controller ReadController(std::string_view xml, const std::string& file) { return Reader(xml, file).Read(); }

}  // namespace engine
