#pragma once

#include "city/offer_windows/bank_type.h"
#include "city/windows/base_window.h"

namespace Vestra {
class ShopItemView;
enum class ShopFrom;
}  // namespace Vestra

namespace Ostrel {

// Sells diamonds for real money and coins for diamonds; entered from a board, also the merge game's goods.
class BankWindow final : public BaseWindow {
 public:
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/BankWindow/BankWindow",
                                    PREFAB_ITEMPATH_PREFIX = "Prefabs/UI/Windows/BankWindow/";

  // From the city. With isShowInWindow what is bought counts at once, since another window waits for it.
  static void OpenWindowOnTop(BankType bankType, bool isShowInWindow = false);
  static void OpenWindowOnTop(BankType bankType, bool isShowInWindow, bool mergeEnter,
                              Vestra::ShopFrom shopFrom, std::string_view mergeGotoKey = {});

  static inline bool Opened = false;
  static inline bool SkipVerify = false;      // the guide's step that shows the bank lets it open once
  static platform::Event<bool>& bankClose();  // whether anything was bought with real money

  // --- For the merge game
  platform::Ref<Vestra::ShopItemView> GetItem(
      std::string_view shopKey) const;  // empty while its tab is not shown
  bool IsFromMissionGame() const;
  platform::Ref<platform::Button> GetHideButton() const;
};

}  // namespace Ostrel
