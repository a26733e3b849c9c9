/*
 * Declares a lottery window and the pieces it is built from: prize elements, rows that trade
 * stamps for buildings, and a panel that reveals what was drawn. The window owns the course of a
 * draw and the uncredited winnings; the pieces only display what their Init is given and pass
 * clicks or finished animations on. The same element class serves the ring, where Select moves the
 * highlight, and the panel, where PlayUE reveals it.
 */
#pragma once

#include <deque>

#include "city/offer_windows/widgets/promotion_window.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class Image;
}

namespace Ostrel {

class LotteryStampsPromotion;
class WaitingButton;
struct LotteryStampsAward;

// A prize in the frame of its category: one of the ring, or one that has been drawn.
class LotteryStampsElement final : public platform::Component {
 public:
  static void Describe(platform::Description<LotteryStampsElement>);

  void Init(const Resource& resource, int category);
  void Select(bool isSelected);
  void PlayUE(Vestra::Callback<> complete);
  // Takes the callback out before running it, so one PlayUE is answered at most once and the
  // callback is free to store another.
  void OnAppeared() { std::exchange(_completeUEAction, {})(); }

 private:
  platform::Ref<platform::Image> icon;
  platform::Ref<platform::Text> count;
  std::vector<platform::Ref<platform::SceneObject>> layout;  // the frames, by category
  platform::Ref<platform::SceneObject> stamp, selectItem;
  Vestra::Callback<> _completeUEAction;
};

// A building that can be had for stamps.
class CollectionItem final : public platform::Component {
 public:
  static void Describe(platform::Description<CollectionItem>);

  void Init(LotteryStampsPromotion& lottery, int index);
  void SetDrawing(bool isDrawing);
  void OnCompleteClick();
  void ShowHint();

 private:
  platform::Ref<platform::Image> icon, itemIcon;
  platform::Ref<platform::Text> buildingName, count;
  platform::Ref<WaitingButton> buttonComplete;
  platform::Ref<platform::SceneObject> hintButton, tipLayout;
  platform::Ptr<platform::Template> tipPrefab;
  platform::Ref<LotteryStampsPromotion> promotion;
  platform::Ptr<EntityData> entityData;
  // The chosen offer's Id, kept by Init so that a click claims the same building the row shows.
  int actionId = 0;
};

// What a draw has brought, one prize after the other.
class LotteryStampsPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<LotteryStampsPanel>);

  using TooltipPanel::Init;
  // Without the using line above, this overload would hide those of the base class.
  void Init(const Resources& reward, bool isOneTimes, const std::vector<LotteryStampsAward>& pool);
  void OnAppeared() override;

 private:
  void PlayUE();
  void InitBack() override;

  platform::Ref<platform::SceneObject> oneTimesPanel, tenTimesPanel;
  platform::Ref<LotteryStampsElement> lotteryStampsElement;
  platform::Ref<platform::CanvasGroup> canvasGroup;  // revealed at the end; may be missing
  // Still to be revealed, next one in front.
  std::deque<platform::Ref<LotteryStampsElement>> _effects;
};

// Draws and claims lock each other out through the buttons, and a finished claim closes the
// window.
class LotteryStampsPromotionWindow final : public PromotionWindow {
 public:
  static void Describe(platform::Description<LotteryStampsPromotionWindow>);
  static constexpr std::string_view TUTORKEY_1 = "#LUCKY_DRAW_GUIDANCE",
                                    TUTORKEY_2 = "#LUCKY_DRAW_GUIDANCE_2";

  void DrawFree();
  void DrawOnce() { OnBuyButtonClick(true, false); }
  void DrawTen() { OnBuyButtonClick(false, false); }
  void OpenRulePopup();
  void OpenBuildingShop();
  void OnCloseClick() { TryClose(); }
  void StartStep1();
  void WindowComeOnTop() override;

 private:
  LotteryStampsPromotion& Draws() const;
  bool StartsPromotion() const override { return false; }  // it has to know whether it is the first time
  void Fill() override;
  void OnClose() override;
  void ShowPrizes();
  // Locking is separate from the spinners, because the buttons stay locked during the animation
  // after the spinners have gone.
  void SetButtonsLocked(bool isLocked, bool withSpinners);
  void OnGettingAwardChanged(bool isGetting);

  void OnBuyButtonClick(bool buyOnce, bool isFree);
  void OnBuyCompleted(bool success, int packetId);
  // The index is a position in AwardItemViews, not a packet.
  platform::Task<> StartDrawAnimation(int index);
  void OnDrawAnimationEnd();
  void OnAwardsPanelDestroyed();
  // Both outcomes of a draw end here, and nothing else clears isDrawing.
  void EndDraw();

  void StartStep0();
  void EndTutor();

  // Must be in the order of the lottery's pool.
  std::vector<platform::Ref<LotteryStampsElement>> AwardItemViews;
  std::vector<platform::Ref<CollectionItem>> CollectionItemViews;
  platform::Ref<WaitingButton> oneTimeButton, tenTimeButton;
  platform::Ref<platform::Button> freeButton, ruleTip, bluesprintButton;
  platform::Ref<platform::SceneObject> awardLayout, tutorPanel, rulePanel, clickBlockBg;
  platform::Ref<platform::Text> tutorText;
  platform::Ptr<platform::Template> awardPrefab;

  Resources Reward;  // drawn, and not credited yet
  // IsOneTimes remembers the kind of the current draw until the panel needs it to choose its
  // layout.
  bool IsOneTimes = true, isDrawing = false;
};

}  // namespace Ostrel
