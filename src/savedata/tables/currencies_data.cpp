/*
 * Turns currency names from tables into enum values, finds the text keys of their names and picks
 * pictures that suit an amount. StepOf counts the thresholds an amount has reached, and for most
 * currencies that number plus one ends the name of the picture in the shop's atlas. Season and
 * Halloween experience take item pictures instead. Nothing is kept between calls.
 */
#include "savedata/tables/currencies_data.h"

#include <algorithm>
#include <span>

#include "core/helpers/enum_tool.h"
#include "core/resources/atlas_config.h"
#include "platform/text/format.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using CurrenciesData::Icon;

namespace {

// How many of the bounds the amount has reached.
int StepOf(int count, std::span<const int> bounds) {
  // A bound counts as soon as the amount equals it. With the coin bounds 1590 gives 0, 1591 gives
  // 1 and 10626 gives 5, so adding one makes picture numbers from 1 to 6.
  return static_cast<int>(std::ranges::count_if(bounds, [count](int bound) { return count >= bound; }));
}

Icon ShopIcon(std::string_view key) { return AtlasConfig::Instance->GetShopIcon(key); }

// Not an item of the board: thirty of its batteries would be worth far more than 30 energy.
Icon PrizeIcon(std::string_view currency, int count, std::initializer_list<int> bounds) {
  return ShopIcon(Format("prize_{}_{}", currency, 1 + StepOf(count, bounds)));
}

}  // namespace

std::vector<std::pair<Currencies, int>> CurrenciesData::Parser(const std::vector<std::string>& types,
                                                               const std::vector<int>& counts) {
  std::vector<std::pair<Currencies, int>> currencies;
  // Stops at the shorter list, so a name without a count, or a count without a name, is dropped.
  // Order and repeated currencies stay as they came; nothing is summed.
  for (std::size_t i = 0; i < std::min(types.size(), counts.size()); ++i) {
    if (const auto currency = EnumTool::Parse<Currencies>(types[i], true)) {
      currencies.emplace_back(*currency, counts[i]);
    }
  }
  return currencies;
}

bool CurrenciesData::CheckCurrency(std::string_view key) {
  // Compares exactly, while Parser takes names in any case: "coin" fails here.
  return key == Diamond || key == Coin || key == Energy;
}

std::string_view CurrenciesData::GetLocalizeKey(Currencies currency) {
  switch (currency) {
    case Currencies::Coin:
      return "CurrencyName_Gold";
    case Currencies::Diamond:
      return "CurrencyName_Jewel";
    case Currencies::XP:
      return "CurrencyName_XP";
    case Currencies::Energy:
      return "CurrencyName_Energy";
    case Currencies::EventCoin:
      return "CurrencyName_EventCoin";
    default:
      return {};
  }
}

std::string CurrenciesData::GetLocalize(Currencies currency) {
  const std::string_view key = GetLocalizeKey(currency);
  // A currency without a key gives empty text and skips the lookup.
  return key.empty() ? std::string() : AppUtils::I2Format(key);
}

Icon CurrenciesData::GetCurrencyIcon(Currencies currency, int count) {
  // Coins, diamonds and event coins get shop pictures, XP and energy the prize ones with their
  // much lower bounds. SeasonXP has a picture although GetLocalizeKey has no name for it.
  switch (currency) {
    case Currencies::Coin:
      return GetCoinShopIcon(count);
    case Currencies::Diamond:
      return GetDiamondShopIcon(count);
    case Currencies::XP:
      return GetXPIcon(count);
    case Currencies::Energy:
      return GetEnergyIcon(count);
    case Currencies::EventCoin:
      return GetEventCoinShopIcon(count);
    case Currencies::SeasonXP:
      return AtlasConfig::Instance->GetItemIcon(ItemType::jijie_muban_jingyanzhi_04);
    default:
      return {};
  }
}

Icon CurrenciesData::GetCoinShopIcon(int count) {
  static constexpr int bounds[] = {1591, 3251, 5341, 7821, 10626};
  return ShopIcon(Format("yingbi_dengji_{}", 1 + StepOf(count, bounds)));
}
Icon CurrenciesData::GetDiamondShopIcon(int count) {
  static constexpr int bounds[] = {126, 331, 801, 1661, 3101};
  return ShopIcon(Format("zuanshi_dengji_{}", 1 + StepOf(count, bounds)));
}
Icon CurrenciesData::GetEventCoinShopIcon(int) { return ShopIcon("shijian_yingbi_dengji_1"); }
Icon CurrenciesData::Gethuoli_wuqiongIcon() { return ShopIcon(huoli_wuqiong); }

Icon CurrenciesData::GetCoinIcon(int count) { return PrizeIcon("coins", count, {4, 9, 21, 51, 121}); }
Icon CurrenciesData::GetDiamondIcon(int count) { return PrizeIcon("diamonds", count, {2, 4, 9}); }
Icon CurrenciesData::GetXPIcon(int count) { return PrizeIcon("stars", count, {2, 4, 9, 21}); }
Icon CurrenciesData::GetEnergyIcon(int count) { return PrizeIcon("energy", count, {2, 6, 16, 41}); }
Icon CurrenciesData::GetHalloweenXPIcon(int count) {
  static constexpr int bounds[] = {2, 4, 9, 21};
  // The step is added to the enumerator's number, so the five Halloween items must have
  // consecutive values: an amount of 21 lands four after the first.
  return AtlasConfig::Instance->GetItemIcon(
      static_cast<ItemType>(static_cast<int>(ItemType::wanshengjie_jingyanzhi_01) + StepOf(count, bounds)));
}

}  // namespace Vestra
