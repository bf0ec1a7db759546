#pragma once

#include <string>

namespace tundrel {

/// Why a tap did nothing: over everything else, with the sound of a no.
void TellPlayer(const std::string& words);
/// The same for what is no refusal.
void TellGladly(const std::string& words);

/// What a message is about. But for a plain text it has a button that leads to where the matter is solved.
struct MessageKind {
    static constexpr int TEXTMESSAGE = 0, RESSOUCEMESSAGE = -10, STORAGETOSMALLMESSAGE = -11, HQUPGRADEMESSAGE = -12,
                         REQUIREMENTMESSAGE = -13, GOTOSHEARINGMESSAGE = -14, MISSINGDOWNLOAD = -15,
                         REARRANGEYOURFARM = -16, GOTOUNCONNECTED = -17, GOTOSPINDLEMESSAGE = -18,
                         GOTOSTABLEMESSAGE = -19, CONVERTDECOMATERIALS = -20, CONVERTTICKETS = -21, NOBONBONS = -22,
                         GOTOLIVINGQUATER = -23, GOTODECORECYLING = -24;
};

/// On a panel that waits until he has read it: header and text of a feedback message, or any others.
void TellInPanel(const std::string& message, int kind = MessageKind::TEXTMESSAGE);
void TellInPanel(const std::string& header, const std::string& words, int kind = MessageKind::TEXTMESSAGE);

}  // namespace tundrel
