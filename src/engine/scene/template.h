#pragma once

#include <functional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "engine/scene/object.h"

/// Templates are trees of objects written as XML, read once and copied for each use:
///
///     <object name="Counter" position="0,2,0">
///         <CustomerQueue speed="1.5"/>                     a component by its class, its fields as attributes
///         <object name="CountText"> <Text/> </object>      bound to the queue's m_countText, as it has that name
///         <use template="kit/button" name="Ok"> <Image color="#FFF9EE"/> </use>
///     </object>
///
/// Objects take name, active, position, rotation (degrees), scale, layer and tag. Inside `<use>` a component or an
/// object that the other template has already is changed, a new one is added. A Ref is bound to the object of its own
/// name below its component, or to the one that the attribute names; "." is the own object. A list of Refs gets the
/// children of that object, or the objects named one by one: "Hire;Close", and "Hire;" for a single one.
namespace engine {

/// What does not fit, with file and line.
struct TemplateError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// The template of this name, such as "kit/button": `Template("kit/button").Copy(&panel)`.
/// It is never shown and may be changed for all later copies. Throws TemplateError.
Object& Template(const std::string& name);

/// Reads a text that is no file of its own. `file` stands in errors.
Object& ReadTemplate(std::string_view xml, const std::string& file);

/// The next use reads the text again: its bundle went or changed.
void ForgetTemplate(const std::string& name);

/// Where templates find their text; gives it back empty for unknown ones. Returns the source before it.
using TemplateSource = std::function<std::string(const std::string& name)>;
TemplateSource SetTemplateSource(TemplateSource source);

}  // namespace engine
