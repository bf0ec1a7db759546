/*
 * Loads an XML text with pugixml and turns attributes into typed values through FromText. The
 * constructor already throws on malformed text or a second top node; afterwards callers walk from
 * Top, read with Get and report through the Fail methods, which all end in the private one that
 * counts lines.
 */
#pragma once

#include <pugixml.hpp>
#include <string>
#include <string_view>

#include "engine/scene/values.h"

namespace engine {

/// A text that people write by hand. Whatever does not fit throws Error with file and line.
template <class Error>
class XmlFile {
public:
    // m_text is only a view, kept for counting lines, so the caller's text must outlive this
    // object; m_name is a copy.
    XmlFile(std::string_view text, const std::string& name) : m_text(text), m_name(name) {
        auto result = m_document.load_buffer(text.data(), text.size());
        if (!result) Fail(result.offset, result.description());
        if (auto second = Top().next_sibling()) Fail(second, "a file has one outermost element");
    }

    pugi::xml_node Top() const { return m_document.document_element(); }

    [[noreturn]] void Fail(pugi::xml_node node, const std::string& what) const { Fail(node.offset_debug(), what); }
    [[noreturn]] void FailValue(pugi::xml_node node, pugi::xml_attribute attribute) const {
        Fail(node, std::string(attribute.name()) + "=\"" + attribute.value() + "\" does not fit <" + node.name() + ">");
    }
    [[noreturn]] void FailName(pugi::xml_node node, pugi::xml_attribute attribute) const {
        Fail(node, "<" + std::string(node.name()) + "> knows no " + attribute.name());
    }

    template <class Value>
    Value Get(pugi::xml_node node, pugi::xml_attribute attribute) const {
        Value value{};
        if (!FromText(std::string_view(attribute.value()), value)) FailValue(node, attribute);
        return value;
    }

private:
    [[noreturn]] void Fail(std::ptrdiff_t offset, const std::string& what) const {
        std::size_t line = 1;
        // The line is one plus the line breaks before the offset: after two breaks it is 3. A
        // negative offset, as pugixml gives where it knows none, counts as the start.
        for (char letter : m_text.substr(0, std::size_t(offset < 0 ? 0 : offset))) line += letter == '\n';
        throw Error(m_name + ":" + std::to_string(line) + ": " + what);
    }

    std::string_view m_text;
    std::string m_name;
    pugi::xml_document m_document;
};

}  // namespace engine
