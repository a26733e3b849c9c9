#pragma once

#include "lobby/events/lobby_event_controller.h"
#include "lobby/events/shop/shop_cells.h"

namespace Vestra {

class BasePopup;

// Where the cells below it turn to when the player wants to buy.
struct IEventShop {
  virtual void TryPurchase(const std::string& key, const platform::Image& picture) = 0;
};

// What an event sells today in one of its groups, in rows, and the selling of it.
class EventShopGrid : public platform::Component, public platform::IListSource {
 public:
  static void Describe(platform::Description<EventShopGrid>);

  // By their index; an empty group is that of the goods that belong to none.
  static LobbyEventController::ShopRows OnSale(const LobbyEventKey& event, std::string_view group);
  // False, and the player is told, when his points are too few.
  static bool CanAfford(const GDELobbyEventShopData& row, std::string_view category);

  LobbyEvent Event() const { return _lobbyEvent; }
  const std::string& Group() const { return _groupKey; }
  void SetGroup(std::string group);

  void ResetList();
  void ReloadData(std::string key = {});  // at that good, else at the decoration that was looked at last
  void JumpToData(std::string_view key) { _scroller->JumpTo(GetDataIndex(key)); }
  int GetDataIndex(std::string_view key) const;                         // its row; 0 without one
  float GetScrollPositionForDataIndexRate(std::string_view key) const;  // where it lies, from 0 to 1
  void RefreshActiveCellViews() { _scroller->RefreshActiveCellViews(); }
  bool OffersFreeItem() const;

  // A decoration is looked at in the garden first: `shop` closes for that.
  void Sell(const std::string& key, const platform::Image& picture, BasePopup& shop);

  int GetNumberOfCells(platform::RecyclingList&) override { return _datas.Count(); }
  float GetCellViewSize(platform::RecyclingList&, int) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

 protected:
  virtual void Sort(LobbyEventController::ShopRows& rows) const;
  virtual std::string DefaultTarget() const { return _beforeShopKey; }

  LobbyEventController::ShopRows _customList;
  std::string _beforeShopKey;
  platform::Need<LobbyEventController> _lobbyEventManager;

 private:
  void OnInjected() override;
  platform::Task<> JumpOnceLaidOut(std::string key);

  LobbyEvent _lobbyEvent{};
  platform::Ref<LobbyEventShopRowItemView> cellViewRow;
  platform::Ref<platform::RecyclingList> _scroller;
  int rowCount = 3;  // cells side by side

  platform::Need<GetEffectController> _getEffectManager;
  std::string _groupKey;
  EnhancedScrollerCellDataSet<EventShopCell> _datas{rowCount};
  platform::Ptr<platform::Job> jump_;
};

// The summer's goods keep their places, and the list opens at the first that is still there.
class SummerCalenderShopView final : public EventShopGrid {
 public:
  static void Describe(platform::Description<SummerCalenderShopView>);
  void SetView(std::string groupKey);

 private:
  void Sort(LobbyEventController::ShopRows&) const override {}
  std::string DefaultTarget() const override;
};

}  // namespace Vestra
