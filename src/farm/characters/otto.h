#pragma once

namespace tundrel {

class AlpacaModel;

/// Otto minds the office, and doesn't care for much else but his hat. Belongs to nobody.
void DressAsOtto(AlpacaModel& model);

}  // namespace tundrel
