#pragma once

#include "engine/scene/object.h"

/// How every game begins, whoever starts it: the window, a single panel, a script or a test. Two lists say who is
/// there: assets/scenes/services.xml as long as the app runs, assets/scenes/farm-managers.xml as long as a farm scene.
/// Players come by assets/scenes/Start.xml: MenuBlending leads them from the first picture to the farm.
namespace tundrel {

/// Begins to read what the first picture and the farm behind it need: while the window opens there is time for it.
void ReadAheadForFarm();
void StartServices();  ///< once, however often it is called; the first scene finds them running

/// For what shows a farm's things without the farm. The farm scene itself has them in its layout.
engine::Object& StartFarmManagers();

}  // namespace tundrel
