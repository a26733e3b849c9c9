#pragma once

#include "city/config/prices/bank_db.h"
#include "city/config/resource.h"
#include "city/offer_windows/bank_type.h"
#include "city/offer_windows/billing_controller.h"
#include "city/windows/base_window.h"
#include "merge/shop/tabs/shop_tabs.h"
#include "platform/ui/layout/recycling_list.h"

namespace platform {
class Template;
class Text;
}  // namespace platform

namespace Vestra {
class ShopItemView;
}

namespace Ostrel {

class BankCashSalePromotion;
class BankNoviceSpecialItem;
class BaseBankItem;
class BaseTimer;
class CurrencyCounter;
class LocalizationComponent;
class NewbieOfferPromotion;
class Promotion;

struct BankData {
  Ostrel::BankType BankType = Ostrel::BankType::Resources;
  Vestra::ShopFrom ShopFrom = Vestra::ShopFrom::Lobby;
  std::string MergeGotoKey;
};

// Sells diamonds for real money and coins for diamonds; entered from a board, also the merge game's goods.
class BankWindow final : public BaseWindow,
                         public IWindowFromData<BankData>,
                         public IWindowFromData<BankType>,
                         public IWindowFromData<platform::Ptr<Promotion>>,
                         public platform::IListSource,
                         public Vestra::IShopPopup {
 public:
  static void Describe(platform::Description<BankWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/BankWindow/BankWindow",
                                    PREFAB_ITEMPATH_PREFIX = "Prefabs/UI/Windows/BankWindow/";

  // From the city. With isShowInWindow what is bought counts at once, since another window waits for it.
  static void OpenWindowOnTop(BankType bankType, bool isShowInWindow = false);
  static void OpenWindowOnTop(BankType bankType, bool isShowInWindow, bool mergeEnter,
                              Vestra::ShopFrom shopFrom, std::string_view mergeGotoKey = {});

  static bool IsOpenToPlayer();  // else only a toast comes
  static void TellWhenItOpens();
  static std::string_view TermOfOpening();  // what still has to happen before

  static inline bool Opened = false;
  static inline bool SkipVerify = false;      // the guide's step that shows the bank lets it open once
  static platform::Event<bool>& bankClose();  // whether anything was bought with real money

  void Init() override { Init(BankData{}); }
  void Init(const BankData& data) override;
  void Init(const BankType& page) override;                  // also turns to that page
  void Init(const platform::Ptr<Promotion>& sale) override;  // of the window that is a sale's own
  void ShowCashTab() { Init(BankType::Resources); }
  void ShowMaterialsTab() { Init(BankType::Material); }
  std::optional<TrackData> GetTrackData() const override { return TrackData{FirstSessionTrackName::bank}; }

  // --- For its tiles. A purchase goes on when the bank has closed.
  using GiveAwardCallback = Vestra::Callback<Resources>;
  void Buy(BaseBankItem& tile, GiveAwardCallback give);
  void BuyNewBieItem(BaseBankItem& tile, int promoId);
  void SetBuyingItem(platform::Ref<BaseBankItem> tile);  // empty: all can be bought again
  static void GiveAwardCallbackCommon(const Resources& bought, std::string_view name, std::string_view icon);
  static void GiveBought(const Resources& bought);
  static void ReportEarned(const Resources& bought);

  // --- For the merge game
  platform::Ref<Vestra::ShopItemView> GetItem(std::string_view shopKey) const;  // empty while it is not shown
  bool IsFromMissionGame() const { return shopFrom != Vestra::ShopFrom::Lobby; }
  platform::Ref<platform::Button> GetHideButton() const { return _btnHide; }
  Vestra::ShopFrom GetShopFrom() const override { return shopFrom; }
  void ResetView() override;

 private:
  // A row of the first tab.
  struct CityBankData {
    platform::Ref<platform::ListCell> original;
    platform::Ref<Ostrel::Promotion> Promotion = {};
    std::optional<AwardType> Exchange = {};
  };

  void OnClose() override;
  void OnDestroy() override;

  void Prepare();
  void ShowParts();
  void InitCashBank();
  void InitMaterialBank();
  void InitNewbieOffers(NewbieOfferPromotion& newbie);
  void AddPromotionRows();
  static const BankDB::Packs* Rates();  // null when the player's group has none
  platform::Ref<platform::ListCell> CellOf(const std::string& path);
  platform::Task<> JumpToSection();

  int GetNumberOfCells(platform::RecyclingList&) override;
  float GetCellViewSize(platform::RecyclingList&, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList&, int row) override;
  void Fill(platform::ListCell& cell, const CityBankData& row);

  void RefreshTiles();
  void UpdateViewWithRunningPurchase(BaseBankItem& tile, BillingController::Purchase& purchase);
  platform::Task<> ShowBillingInitFailedWindow();

  static inline bool ifBuyAnyItem = false, showInWindow = false, isMergeEnter = false;

  platform::Ref<platform::Text> title;
  platform::Ref<platform::Button> _btnHide;
  platform::Ref<CurrencyCounter> cashCounter, moneyCounter, materialCounter;
  platform::Ref<platform::SceneObject> tabs, cashTabOn, materialsTab, materialsTabOn;
  platform::Ref<LocalizationComponent> specialOfferDescription;
  platform::Ref<platform::RecyclingList> list;
  platform::Ref<platform::ListCell> packsCell, exchangeCell, adsCell;
  platform::Ref<platform::SceneObject> newbiePage, newbieLayout;
  platform::Ref<BaseTimer> newbieTimer;
  platform::Ref<BankNoviceSpecialItem> newbieItem;

  bool isPrepared = false;
  BankType bankType = BankType::Resources;
  Vestra::ShopFrom shopFrom = Vestra::ShopFrom::Lobby;
  std::string mergeGotoKey;
  platform::Ref<BankCashSalePromotion> promo;
  bool promoActive = false;
  std::vector<CityBankData> cityBankDatas;
  std::vector<Vestra::ShopSection> dataSet;
  std::map<std::string, platform::Ptr<platform::Template>> cellPrefabs;

  // Tiles are made anew while the list scrolls, so one that sells for money is known by its product.
  bool isBuying = false;
  platform::Ref<BaseBankItem> buyingItem;
  std::string buyingProduct;
};

}  // namespace Ostrel
