#pragma once

#include <optional>

#include "core/widgets/lists/scroll_rows.h"
#include "savedata/tables/shop/data_shop.h"

namespace Vestra {

// Where the tabs of the shop are shown: in its own popup, or in the city's bank.
struct IShopPopup {
  virtual ShopFrom GetShopFrom() const = 0;
  virtual void ResetView() = 0;
};

// One tab with its entries, in rows of three units. A wide entry is followed by empty slots.
struct ShopSection {
  static constexpr int RowUnits = 3;
  using Slot = std::optional<BaseShopData>;
  using Row = EnhancedScrollerCellRow<Slot>;

  std::string key;  // the sales of all events share "EventSale"
  std::vector<Row> rows;

  const BaseShopData& First() const { return *rows.front()[0]; }
  std::vector<BaseShopData*> Entries();

  static std::string KeyOf(std::string_view tabID);
  // All that is on sale now for who comes from there, in order and without empty tabs.
  static std::vector<ShopSection> AllFor(ShopFrom from);
  void PutShortRowsFirst();

  // --- Measures
  static constexpr float RowGap = 25;
  float RowHeight() const;  // of the rows themselves, whoever shows them
  float HeightInPopup() const;
  float HeightInBank() const;
  float BankExtraHeight() const;  // beside its rows and its title
};

}  // namespace Vestra
