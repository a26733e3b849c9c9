/*
 * Declares the buttons, switches and popup through which the player acts on the selected item. A
 * button derives from SelectionButton and supplies Fits and Press, and Show if it has something to
 * write; waking, refreshing and clicks stay in the base. The two switches only turn objects on and
 * off by a stream. ItemUndoSaleButton and SaleConformPopup do not follow the selection: one calls
 * the sale controller, the other gets its item through Ask.
 */
#pragma once

#include "core/results/callback.h"
#include "merge/board_views/panel/selection_views.h"
#include "ui/popups/base_popup.h"

// What the player can do with the selected item.
namespace Vestra {

class GuideController;
class ItemSaleController;

// It is there while it fits the item. Prices and times follow every second.
class SelectionButton : public SelectionView {
 public:
  static void Describe(platform::Description<SelectionButton>);

 protected:
  // Tells whether the button suits the item as it is now. It is asked at each refresh and again at
  // the click. Whatever Show and Press use without a test must be tested here.
  virtual bool Fits(ItemContent& item) const = 0;
  // Gets an item that has just passed the offer test. The base refreshes afterwards, so an
  // override needn't.
  virtual void Press(ItemContent& item) = 0;

  // Setting _textJewel does more than give the price a place: it also withdraws the button for
  // items of a season that is over.
  platform::Ref<platform::Text> _textJewel, _textGold, _textTime;  // those that it has
  platform::Need<GuideController> guide_;

 private:
  // Final, so that no subclass can lose the timer or the second test at the click.
  void OnWake() final;
  void Refresh() final;
  bool IsOffered(ItemContent& item) const;
};

class SelectItemInfoButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<SelectItemInfoButton>);

 private:
  bool Fits(ItemContent&) const override { return true; }
  void Press(ItemContent& item) override;
};

class UnlockButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<UnlockButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;
};

class SpeedUpButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<SpeedUpButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;
};

// Has no Show, as it writes neither a price nor a time.
class SpeedUpAdButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<SpeedUpAdButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Press(ItemContent& item) override;
};

class ChestOpenButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<ChestOpenButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;
};

// Takes over from ChestOpenButton once the chest is opening. The two ask for different states, so
// they are never offered together.
class ChestSpeedUpButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<ChestSpeedUpButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;
};

class BubbleUnlockButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<BubbleUnlockButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;
};

// For what is worth nothing. It asks no question, and can't be undone.
class ItemDumpButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<ItemDumpButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Press(ItemContent& item) override;
};

// It gives its place to the film.
class ItemSaleButton final : public SelectionButton {
 public:
  static void Describe(platform::Description<ItemSaleButton>);

 private:
  bool Fits(ItemContent& item) const override;
  void Show(ItemContent& item) override;
  void Press(ItemContent& item) override;

  // Also knows which types have been sold before, which spares the player the question.
  platform::Need<ItemSaleController> _itemSaleManager;
};

// There for items that have a price.
class SaleItemOnOff final : public BoardSwitch {
 public:
  static void Describe(platform::Description<SaleItemOnOff>);

 private:
  void OnWake() override;

  // BoardSwitch has no guide of its own, unlike SelectionButton.
  platform::Need<GuideController> guide_;
};

// There while the last sale can be taken back.
class UndoSaleItemOnOff final : public BoardSwitch {
 public:
  static void Describe(platform::Description<UndoSaleItemOnOff>);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textName;
  platform::Need<ItemSaleController> sales_;
};

class ItemUndoSaleButton final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemUndoSaleButton>);

 private:
  void OnWake() override;

  platform::Need<ItemSaleController> sales_;
};

// Asks before the first sale of something valuable.
class SaleConformPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<SaleConformPopup>);

  // The saleType must be 1 or 2 and picks the text. A call replaces the item and callback of the
  // one before. onSale runs at most once, and only on a yes.
  void Ask(ItemType type, int saleType, Callback<> onSale);

 private:
  void Construct() override;
  void OnStartHide() override;
  // Only the first call after Ask has an effect.
  void Answer(bool yes);

  platform::Ref<platform::Button> _buttonSale, _buttonClose;
  platform::Ref<platform::Text> _textDesc, _textDescBottom;

  ItemType _item = ItemType::None;
  Callback<> _onSale;
  // Starts as true, so hiding a popup that has asked nothing neither counts nor logs a no.
  bool checkAppEvent = true;  // the question has been answered
};

}  // namespace Vestra
