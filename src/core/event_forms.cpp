#include "core/event_forms.h"

#include <algorithm>
#include <string_view>
#include <typeindex>
#include <unordered_map>

#include "engine/base/log.h"

namespace tundrel::event_forms {

namespace {

/// One place among the arguments: the types that may stand there.
struct Place {
    std::vector<std::string> types;
    bool isOptional = false;

    bool Takes(const std::string& type) const { return std::ranges::find(types, type) != types.end(); }
};

struct Form {
    EventKind kind{};
    std::vector<Place> places;

    bool Takes(const std::vector<std::string>& types) const {
        if (types.size() > places.size()) return false;
        for (std::size_t i = 0; i < places.size(); ++i)
            if (i < types.size() ? !places[i].Takes(types[i]) : !places[i].isOptional) return false;
        return true;
    }
};

struct Row {
    std::string name, text;
    std::vector<Form> forms;
};

std::string WithoutSpaces(std::string text) {
    std::erase(text, ' ');
    return text;
}

/// Splits at a sign that stands outside of all brackets.
std::vector<std::string> Split(std::string_view text, char sign) {
    std::vector<std::string> parts(1);
    int depth = 0;
    for (const char letter : text) {
        if (letter == '<' || letter == '(') ++depth;
        if (letter == '>' || letter == ')') --depth;
        if (letter == sign && depth == 0)
            parts.emplace_back();
        else
            parts.back() += letter;
    }
    return parts;
}

Form ReadForm(const std::string& text) {
    if (text.empty()) return {EventKind::Plain, {}};
    if (text == "id") return {EventKind::Id, {}};
    if (text == "id value") return {EventKind::IdValue, {}};
    Form form{EventKind::Generic, {}};
    for (std::string& place : Split(WithoutSpaces(text.substr(1, text.size() - 2)), ',')) {
        const bool isOptional = place.ends_with('?');
        if (isOptional) place.pop_back();
        form.places.push_back({Split(place, '|'), isOptional});
    }
    return form;
}

std::vector<Form> ReadForms(const std::string& text) {
    std::vector<Form> forms;
    std::size_t from = 0;
    for (std::size_t at; (at = text.find(" or ", from)) != std::string::npos; from = at + 4)
        forms.push_back(ReadForm(text.substr(from, at - from)));
    forms.push_back(ReadForm(text.substr(from)));
    return forms;
}

const Row* Find(EventName event) {
    static const std::unordered_map<EventName, Row> rows{
#define EVENT(name, number, form) {EventName(number), {#name, form, ReadForms(form)}},
#include "core/events.inc"
#undef EVENT
    };
    const auto row = rows.find(event);
    return row == rows.end() ? nullptr : &row->second;
}

void Replace(std::string& text, std::string_view old, std::string_view with) {
    for (std::size_t at = 0; (at = text.find(old, at)) != std::string::npos; at += with.size())
        text.replace(at, old.size(), with);
}

/// The type of a value as the table writes it: without namespaces, and lists without their allocator.
std::string ReadType(const std::type_info& type) {
    const std::string full = WithoutSpaces(engine::ReadableName(type));
    std::string name;
    for (std::size_t i = 0; i < full.size(); ++i) {
        if (full.compare(i, 2, "::") == 0) {
            while (!name.empty() && (std::isalnum(name.back()) || name.back() == '_')) name.pop_back();
            ++i;
        } else {
            name += full[i];
        }
    }
    for (std::size_t at; (at = name.find(",allocator<")) != std::string::npos;) {
        std::size_t end = at + std::string_view(",allocator<").size();
        for (int depth = 1; depth > 0 && end < name.size(); ++end) depth += (name[end] == '<') - (name[end] == '>');
        name.erase(at, end - at);
    }
    Replace(name, "vec<3,float,(qualifier)0>", "Vec3");
    Replace(name, "unsignedint", "uint");
    constexpr std::string_view Typed = "EventArgSpec<";
    return name.starts_with(Typed) ? name.substr(Typed.size(), name.size() - Typed.size() - 1) : name;
}

const std::string& TypeName(const std::type_info& type) {
    static std::unordered_map<std::type_index, std::string> names;
    auto& name = names[type];
    if (name.empty()) name = ReadType(type);
    return name;
}

std::string Given(EventKind kind, const std::vector<std::string>& types) {
    if (kind == EventKind::Plain) return "nothing";
    if (kind == EventKind::Id) return "id";
    if (kind == EventKind::IdValue) return "id value";
    std::string list;
    for (const auto& type : types) list += (list.empty() ? "" : ", ") + type;
    return "(" + list + ")";
}

std::string Expected(const Row& row) {
    return row.name + " comes with " + (row.text.empty() ? "nothing" : row.text) + " (core/events.inc), not with ";
}

}  // namespace

std::string NameOf(EventName event) {
    const Row* row = Find(event);
    return row ? row->name : std::to_string(int(event));
}

std::string WhyNotHeard(EventName event, EventKind kind) {
    const Row* row = Find(event);
    if (!row || std::ranges::count(row->forms, kind, &Form::kind)) return {};
    return Expected(*row) + (kind == EventKind::Generic ? "arguments" : Given(kind, {}));
}

std::string WhyNotRaised(EventName event, EventKind kind, const EventArgs& args) {
    const Row* row = Find(event);
    if (!row) return {};
    std::vector<std::string> types;
    for (std::size_t i = 0; i < args.size(); ++i) types.push_back(TypeName(args.Type(i)));
    const bool fits =
        std::ranges::any_of(row->forms, [&](const Form& form) { return form.kind == kind && form.Takes(types); });
    return fits ? "" : Expected(*row) + Given(kind, types);
}

}  // namespace tundrel::event_forms
