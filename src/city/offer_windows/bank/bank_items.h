#pragma once

#include "city/config/prices/bank_db.h"
#include "city/config/prices/resource_exchange_db.h"
#include "city/offer_windows/billing_controller.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

// The tiles that the bank always has.
namespace Ostrel {

class AdPlacementController;
class BankShop;
class BankWindow;
struct BankSpecialOffer;

// A tile that sells something. While one is being bought it shows a spinner, and the others are dimmed.
class BaseBankItem : public platform::ListCell {
 public:
  static void Describe(platform::Description<BaseBankItem>);
  static constexpr std::string_view PREFAB_PATH_BEST_PRICE = "Prefabs/UI/Windows/BankWindow/BestValue",
                                    PREFAB_PATH_MOST_POPULAR = "Prefabs/UI/Windows/BankWindow/MostPopular",
                                    IMAGE_PATH = "Sprite/Windows/BankWindow/";

  virtual void Buy() = 0;
  void SetState(bool showSpinner, bool enable);

  const std::string& Product() const { return inapp; }  // of the store; empty when it sells for no money
  platform::Ptr<BillingController::Purchase> GetPurchaseResult() const;
  void OnBillingInitialized();

 protected:
  void Init(BankWindow& window, std::string_view titleKey, std::string_view product = {});
  void ShowImage(std::string_view icon);
  virtual bool CanBuy() const { return true; }
  bool IsUsable() const { return CanBuy() && enableBuy && !showSpinner && !waitsForPrice; }
  virtual void RefreshButtonState();

  platform::Ref<BankWindow> bankWindow;
  platform::Ref<platform::Text> Title, RealMoneyPrice;
  platform::Ref<platform::Image> BankImage;
  platform::Ref<platform::SceneObject> Overlay;

 private:
  platform::Ref<platform::SceneObject> ButtonLoader;
  platform::Ref<platform::Button> BuyButton, BuyItemButton;  // the second one is the whole tile
  platform::Ref<platform::Button> noBuyButton;               // may be empty
  std::string inapp;
  bool showSpinner = false, enableBuy = true, waitsForPrice = false;
};

// A tile that shows how much more than the plain amount it gives.
class BankPackItem : public BaseBankItem {
 public:
  static void Describe(platform::Description<BankPackItem>);

 protected:
  platform::Ref<platform::Text> BasePackValueText, PackValueFinalText, SalePercent;
  platform::Ref<platform::SceneObject> Discount;
};

// A badge on a pack.
class Billet final : public platform::Component {
 public:
  static void Describe(platform::Description<Billet>);

  platform::Ref<platform::SceneObject> Overlay;
};

// Diamonds for real money.
class BankItem final : public BankPackItem {
 public:
  static void Describe(platform::Description<BankItem>);

  void Init(const BankDB::Rate& rate, BankWindow& window);
  void Init(const BankSpecialOffer& offer, BankWindow& window);
  void Buy() override;

 private:
  void ShowPack(std::string name, std::string icon, std::optional<int> oldCount, int count);
  void AddBillet(std::string_view path);
  void RefreshButtonState() override;

  platform::Ref<platform::Text> SaleDetialCashNumber;
  platform::Ref<platform::SceneObject> layout;
  platform::Ref<platform::Text> salePanelTitle, salePanelDesc;  // of a special offer
  platform::Ref<Billet> billet;
  std::string resourceName, resourceIcon;
};

// Coins or goods for diamonds.
class ExchageItem final : public BankPackItem {
 public:
  static void Describe(platform::Description<ExchageItem>);
  using Package = ResourceExchangeDB::ExchangePackage;

  void Init(platform::Ptr<Package> package, BankWindow& window);
  void Buy() override;

  static void Report(const Package& bought);

 private:
  void Pay();

  platform::Ptr<Package> pack;
};

// Diamonds, coins or goods for a film.
class BankAdItem final : public BaseBankItem {
 public:
  static void Describe(platform::Description<BankAdItem>);

  void InitWindow(BankWindow& window);
  void Buy() override;

 private:
  AdPlacementController& Ads() const;
  bool CanBuy() const override;
  void OnUpdate() override;

  AwardType type = AwardType::cash;
  int minNum = 3, maxNum = 4;  // the second is never drawn
  platform::Ref<platform::Text> amount;
  bool wasAvailable = false;
};

// The row of the packs of diamonds.
class GroupBankItem final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GroupBankItem>);

  void Init(const BankShop* shop, const BankDB::Packs& rates, BankWindow& window);

 private:
  platform::Ref<BankItem> _specialOfferItemPrefab, _bankItemPrefab;
  platform::Ref<platform::SceneObject> layout;
};

// The row of the packs of coins, or of goods. It shows as many as it has tiles.
class GroupExchageItem final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GroupExchageItem>);

  void Init(AwardType type, BankWindow& window);

 private:
  platform::Ref<platform::Text> heading;
  std::vector<platform::Ref<ExchageItem>> _items;
};

}  // namespace Ostrel
