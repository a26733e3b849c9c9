#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/constants/merge_game.h"
#include "platform/object/counted.h"

namespace platform {
class Sprite;
}

// The currencies of the merge game: what they are called, and pictures that grow with the amount.
namespace Vestra::CurrenciesData {

inline constexpr std::string_view Coin = "Coin";
inline constexpr std::string_view Diamond = "Diamond";
inline constexpr std::string_view Energy = "Energy";
inline constexpr std::string_view XP = "XP";
inline constexpr std::string_view EventCoin = "EventCoin";
inline constexpr std::string_view huoli_wuqiong = "huoli_wuqiong";  // unlimited energy, in minutes

// Names in any case with their counts, without those that are no currencies.
std::vector<std::pair<Currencies, int>> Parser(const std::vector<std::string>& types,
                                               const std::vector<int>& counts);
bool CheckCurrency(std::string_view key);  // that the shop sells
std::string_view GetLocalizeKey(
    Currencies currency);  // empty for others than the five above, like the next two
std::string GetLocalize(Currencies currency);

using Icon = platform::Ptr<platform::Sprite>;
Icon GetCurrencyIcon(Currencies currency, int count);
Icon GetCoinShopIcon(int count);
Icon GetDiamondShopIcon(int count);
Icon GetEventCoinShopIcon(int count = 0);
Icon Gethuoli_wuqiongIcon();
// As prizes.
Icon GetCoinIcon(int count);
Icon GetDiamondIcon(int count);
Icon GetXPIcon(int count);
Icon GetEnergyIcon(int count);
Icon GetHalloweenXPIcon(int count);  // an item of the board

}  // namespace Vestra::CurrenciesData
