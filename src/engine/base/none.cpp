/*
 * Throws the NoneError for an empty handle, naming its type through ReadableName.
 */
#include "engine/base/none.h"

#include "engine/base/log.h"

namespace engine {

void detail::ThrowNone(const std::type_info& type) {
    throw NoneError("there is no " + ReadableName(type) + " here (never set, or destroyed)");
}

}  // namespace engine
