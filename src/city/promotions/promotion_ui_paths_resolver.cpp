/*
 * Builds the paths of windows, buttons and content from a promotion's type and prefix. One table
 * says which folder a type has under the windows and under the buttons, and whether its windows
 * are split further by prefix. The public functions join these folders to the two root paths and
 * add the file's name.
 */
#include "city/promotions/promotion_ui_paths_resolver.h"

#include "platform/text/format.h"

namespace Ostrel::PromotionUiPathsResolver {

using platform::Format;

namespace {

// An empty name means that the type's templates lie directly in the root folder.
struct Folders {
  PromotionType type;
  std::string_view windows = {}, buttons = {};
  bool oneForEachPrefix = false;  // inside that of the windows
};

// Types may share folders: shop and bingoShop both lead to "BingoShop".
Folders FoldersOf(PromotionType type) {
  using enum PromotionType;
  static constexpr Folders all[] = {
      {quest_chain, "QuestChain"},
      {cash_sale, "CashSale"},
      {simple_gift, "SimpleGift"},
      {build_entity, "BuildEntity", "BuildEntity"},
      {special_offer, "SpecialOffer"},
      {random_quests_chain, "", "RandomQuest"},
      {sale_chain, "SaleChain", "", true},
      {bingoShop, "BingoShop", "BingoShop", true},
      {bank_cash_sale, "BankCashSale"},
      {craft_chain, "CraftChain", "CraftChain"},
      {shop, "BingoShop", "BingoShop", true},
      {item_offer, "ItemOffer"},
      {quest_discount, "QuestDiscount"},
      {item_exchange, "ItemExchange"},
      {newbie_offer, "NewbieOffer"},
      {quests_passcard, "Passcard", "", true},
      {quests_passcard_settlement, "PasscardSettlement", "", true},
      {passcard_cash_sale, "PasscardCashSale"},
      {cash_month_card, "CashMonthCard", "", true},
  };
  for (const Folders& folders : all) {
    if (folders.type == type) return folders;
  }
  // A type without a row, such as come_back, gets empty folders and no split by prefix.
  return {type};
}

// Skips an empty folder altogether, which would otherwise leave a double slash. Each result ends
// in a slash, so that calls can be nested and names appended.
std::string Into(std::string_view parent, std::string_view folder) {
  return folder.empty() ? std::string(parent) : Format("{}{}/", parent, folder);
}

}  // namespace

std::string GetRootDirPath(PromotionType type) {
  return Into(PREFABS_DIRECTORY_PATH, FoldersOf(type).windows);
}

// The prefix becomes a folder only for the flagged types: for "P", sale_chain gives
// "SaleChain/P/", quest_chain just "QuestChain/".
std::string GetWindowsDirPath(PromotionType type, std::string_view prefix) {
  return Into(GetRootDirPath(type), FoldersOf(type).oneForEachPrefix ? prefix : "");
}

// The prefix also begins the file's name, whether or not it has a folder, hence
// "SaleChain/P/PWindow".
std::string GetMainWindowPrefabPath(PromotionType type, std::string_view prefix) {
  return Format("{}{}Window", GetWindowsDirPath(type, prefix), prefix);
}

std::string GetCutScenePath(PromotionType type, std::string_view prefix) {
  return Format("{}{}CutSceneWindow", GetWindowsDirPath(type, prefix), prefix);
}

std::string GetAwardWindowPath(PromotionType type, std::string_view prefix) {
  return Format("{}{}AwardWindow", GetWindowsDirPath(type, prefix), prefix);
}

// Content lies beside the prefix folders, so all variants of a type share it.
std::string GetContentResourcePath(PromotionType type, std::string_view resource) {
  return Format("{}Content/{}", GetRootDirPath(type), resource);
}

// Here the prefix is a folder for every type, whatever the flag in the table says.
std::string GetOrderboardCharacterResourcePath(PromotionType type, std::string_view prefix,
                                               std::string_view resource) {
  return Format("{}{}/Orderboard/Characters/{}", GetRootDirPath(type), prefix, resource);
}

std::string GetButtonRootDirPath(PromotionType type) {
  return Into(BUTTONS_PREFABS_DIRECTORY_PATH, FoldersOf(type).buttons);
}

// Buttons are never split by prefix. sale_chain has no button folder, so for "P" its button is
// "PButton" directly in the buttons' root.
std::string GetSideButtonPath(PromotionType type, std::string_view prefix) {
  return Format("{}{}Button", GetButtonRootDirPath(type), prefix);
}

}  // namespace Ostrel::PromotionUiPathsResolver
