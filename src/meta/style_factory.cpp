#include "meta/style_factory.h"

namespace tundrel {

engine::Ref<StyleFactory> StyleFactory::m_instance;

}  // namespace tundrel
