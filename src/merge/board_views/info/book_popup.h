#pragma once

#include "core/constants/merge_game.h"
#include "merge/board_views/info/chain_views.h"
#include "platform/ui/layout/layout.h"
#include "ui/popups/base_popup.h"

// The collection book: every chain that the player can find, on a few pages.
namespace Vestra {

class GuideController;
class ScreenController;

// The cover of one page.
class BookContentCell final : public platform::Component {
 public:
  static void Describe(platform::Description<BookContentCell>);

  static bool GetRedInfo(ItemType item);     // it, or its chain, has something to take
  static bool IsFound(ItemType item);        // or at least seen
  static bool GetRewardInfo(ItemType item);  // the player has not yet learnt how to take its chain's prize

  void InitInfo(BookTagType page);
  void SetRed(BookTagType changedPage);
  bool IsRed() const { return Reddot->IsSwitchedOn(); }

 private:
  void OnWake() override;

  platform::Ref<platform::SceneObject> _hand, Reddot;
  platform::Ref<platform::Image> mainImage, LookDetails;
  platform::Ref<platform::Text> mainName, sliderText;
  platform::Ref<platform::Slider> slider;
  platform::Ref<platform::Button> jumpButton;
  std::vector<platform::Ptr<platform::Sprite>> imagesList;  // by page

  BookTagType cellNum = BookTagType::None;
  ChainRows gDEItems;
};

class BookPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<BookPopup>);

  static inline platform::Ref<BookPopup> Instance;
  static constexpr ItemCategory FirstChain = ItemCategory::huayuan_shoutao;  // that anybody completes

  struct Finds {
    int found = 0, total = 0;
  };
  static Finds CountFinds(const ChainRows& chains);

  void RefreshView();
  void SetItemRed(const GDEItemCategoryData& gDEItem);

 private:
  void Construct() override { Instance = *this; }
  void OnStartShow() override;
  void OnDisable() override { isMove = false; }
  void OnMoveFirstRedPosition(int index);

  platform::Ref<platform::RectTransform> content, scrollTransform;
  platform::Ref<platform::GridGroup> contentGridLayoutGroup;
  platform::Ref<BookContentCell> bookContentCell;
  platform::Ref<platform::Slider> slider;
  platform::Ref<platform::Text> sliderText;

  platform::Need<platform::Container> container_;
  Copies<BookContentCell> cells;
  bool isMove = false;  // it has gone to the first page with a reward
};

class BookButton final : public platform::Component {
 public:
  static void Describe(platform::Description<BookButton>);

  static int GetRedCount();
  static void ShowBookPopup();

 private:
  void OnInjected() override;
  void OnEnable() override { ShowRed(); }
  void ShowRed();

  platform::Ref<platform::Button> button;
  platform::Ref<platform::SceneObject> RedIcon;

  platform::Need<GuideController> guide_;
  platform::Need<ScreenController> _screenManager;
};

}  // namespace Vestra
