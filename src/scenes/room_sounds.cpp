/*
 * Finds the sound that belongs to a kind of room by the room's name.
 */
#include <map>

#include "scenes/audio_manager.h"

namespace tundrel {

SoundType AudioManager::GetRoomSpecificSoundType(const std::string& roomType) {
    using enum SoundType;
    // Built at the first call and kept for later ones. The names must match to the letter,
    // capitals included: "Kitchen" is found, "kitchen" is not.
    static const std::map<std::string, SoundType> Sounds{
        {"Stable", RoomSound_Stable},
        {"Kitchen", RoomSound_Kitchen},
        {"LumberMill", RoomSound_LumberMill},
        {"OnlineShop", RoomSound_OnlineShop},
        {"RecyclingYard", RoomSound_RecyclingYard},
        {"LoveShack", RoomSound_LoveShack},
        {"BoothShowcase", RoomSound_BoothShowCase},
        {"Storage", RoomSound_Storage},
        {"ShearingRoom", RoomSound_Shearing},
        {"Knittery", RoomSound_Knittery},
        {"Stitchery", RoomSound_Stitchery},
        {"Tailor", RoomSound_Tailor},
        {"Office", RoomSound_Office},
        {"LivingQuarter", RoomSound_LivingQuarter},
        {"Research", RoomSound_Research},
        {"Barbershop", RoomSound_Barbershop},
        {"FitnessRoom", RoomSound_FitnessRoom},
        {"DecorationWorkshop", RoomSound_DecorationWorkshop},
        {"Spindle", RoomSound_Spindle},
    };
    const auto found = Sounds.find(roomType);
    // A room without an entry, or an empty name, gets the default sound, so a new kind of room
    // works before it has a line here.
    return found == Sounds.end() ? RoomSound_Default : found->second;
}

}  // namespace tundrel
