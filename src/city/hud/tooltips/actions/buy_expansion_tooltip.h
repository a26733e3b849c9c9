#pragma once

#include "city/config/ground/expansions_db.h"
#include "city/hud/tooltips/actions/action_tooltip.h"
#include "platform/loop/task.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
struct LocationLockObject;

struct BuyExpansionTooltipData {
  int Id = 0;
  platform::Ptr<ExpansionReqData> Cost;
  std::optional<float> Discount;  // the factor on its price in cash
  platform::Vector3 TooltipWorldPosition;
};

// Sells a piece of land, or tells what stands in the way.
class BuyExpansionTooltip final : public ActionTooltip {
 public:
  static void Describe(platform::Description<BuyExpansionTooltip>);
  // The client variable that lists the land whose level the player has bought off.
  static constexpr std::string_view UNLOCKED_LEVEL_EXPANSION = "unlocked_level_expansion";
  static void CheatBuyExpansions();

  using ActionTooltip::Init;
  void Init(BuyExpansionTooltipData data);

  platform::Ref<platform::Button> moneyButton, cashButton;

 private:
  static constexpr float NORMAL_W = 817;

  void OnLateUpdate() override;
  void OnClose() override;
  void SetState();
  void ShowLevelLock();
  void ShowLocationLock(const LocationLockObject& lock);
  void ShowPrices();
  void ShowSale(float factor);
  void Offer(platform::Button& button, platform::Text& priceField, AwardType currency, int price);
  platform::Task<> Buy(AwardType currency, int price);
  void UnlockLevel();

  platform::Ref<platform::SceneObject> lockedPanel, unlockedPanel, salePanel, levelLockedPanel;
  platform::Ref<LocalizationComponent> unlockNeedText, badgeText;
  platform::Ref<platform::Text> moneyPriceField, cashPriceField, oldCashPriceField, saleMoneyPriceField,
      saleCashPriceField, lockedLevel, unlockCashPriceField;
  platform::Ref<platform::Button> showButton, saleMoneyButton, saleCashButton, unlockBtn;

  BuyExpansionTooltipData data;
  int unlockLevelCost = 0;
};

}  // namespace Ostrel
