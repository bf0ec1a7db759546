#pragma once

/// Goods that rewards, prices and panels call by name. The names are stored in saved games; players read others.
namespace tundrel::goods {

inline constexpr const char *Tickets = "Auction Tickets", *Fabric = "Magic Fabric", *Key = "AlpacaSlotUnlock",
                            *Pigment = "ColorPigment", *Scrolls = "Quest Scrolls";
inline constexpr const char *Berry = "PowerBonbon", *GoldenMegaphone = "Premiumphone", *SkinVoucher = "SkinVoucher",
                            *AlpacaVoucher = "AlpacaRedeemVoucher";

}  // namespace tundrel::goods
