#pragma once

#include <optional>

#include "city/net/objects/quest_data.h"
#include "platform/scenes/scene_object.h"
#include "platform/stream/event.h"

namespace platform {
class Button;
}

// Where the currencies of the bingo shop come from, with tours that lead there.
namespace Ostrel {

class BaseTutorial;
class BingoShopPromotion;
class HorizontalSwipeRect;
class LocalizationComponent;

// One who closes the very first without a tour is led to his free chest.
class BingoShopHintTooltip : public platform::Component {
 public:
  static void Describe(platform::Description<BingoShopHintTooltip>);

  virtual void Init(BingoShopPromotion& shop, bool isFirstOpen);
  void Close();
  void ShowBingo();

 protected:
  void OnWake() override;

  bool closeWithoutTutor = true;

 private:
  platform::Ref<platform::Button> bingoButton;  // may be empty
  platform::Ref<BingoShopPromotion> promotion;
  bool firstOpen = false;
};

// About one currency.
class BingoShopHintTooltipPage : public platform::Component {
 public:
  static void Describe(platform::Description<BingoShopHintTooltipPage>);

  platform::Event<int> OnClickDot;
  platform::Event<> OnStartTutorial;

  virtual void Init(BingoShopPromotion& shop, int index);
  bool ContainsItem(int id) const;
  void SetAsCurrent(bool value);

  void ShowChest();
  void ShowCurrency();
  void ShowItem();

 protected:
  void StartTutorial(platform::Ptr<BaseTutorial> tutorial);

  std::optional<int> itemId;  // none beyond the promotion's pages

 private:
  // All but the dot's button may be empty.
  platform::Ref<platform::SceneObject> badge, dotOn, dotOff;
  platform::Ref<platform::Button> dotButton, currencyButton, entityButton, chestButton;
  platform::Ref<LocalizationComponent> entityTitleTextField;
  TooltipPageData pageData;
  platform::Ref<BingoShopPromotion> promotion;
};

class BingoShopCraftHintTooltipPage final : public BingoShopHintTooltipPage {
 public:
  static void Describe(platform::Description<BingoShopCraftHintTooltipPage>);

  void Init(BingoShopPromotion& shop, int index) override;
  void ShowCraft();

 private:
  platform::Ref<platform::Button> craftEntityButton;
};

class BingoShopPagedHintTooltip final : public BingoShopHintTooltip {
 public:
  static void Describe(platform::Description<BingoShopPagedHintTooltip>);

  void Init(BingoShopPromotion& shop, bool isFirstOpen) override;
  void SetPageForItem(int itemId);  // one that no page has changes nothing

 private:
  void OnWake() override;
  void OnEnable() override { SetCurrentPage(0); }
  void ScrollToPage(int index);
  void SetCurrentPage(int index);

  platform::Ref<HorizontalSwipeRect> swipeRect;
  platform::Ref<platform::Button> prevPageButton, nextPageButton;
  std::vector<platform::Ref<BingoShopHintTooltipPage>> pages;
  int pageIndex = 0;
};

}  // namespace Ostrel
