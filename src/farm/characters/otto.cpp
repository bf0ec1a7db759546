#include "farm/characters/otto.h"

#include "engine/render/rig.h"
#include "farm/characters/alpaca_model.h"

namespace tundrel {

using namespace engine;

void DressAsOtto(AlpacaModel& model) {
    Rig& rig = *model.GetModelSet().Figure;
    rig.Coat->Set("_Color0", Color::Hex(0x5B3129));
    rig.Coat->Set("_Color1", Color::Hex(0xF2AE3D));
    rig.SetLabel("Face", "Face_Dapple");
    rig.SetLabel("Head", "Head_Hat");
    rig.SetLabel("BigHat", "Accessory_BigHats", "BigHat_Cowboy");
    rig.FindPart("BigHat")->Visible = true;
    for (const char* eye : {"EyeLeft", "EyeRight"}) rig.SetLabel(eye, "Eye_Flat");
    for (const char* ear : {"EarLeft", "EarRight"}) rig.FindPart(ear)->Visible = false;
}

}  // namespace tundrel
