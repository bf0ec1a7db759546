#include "trading/trading.h"

namespace tundrel {

engine::Ref<Trading> Trading::Instance;

}  // namespace tundrel
