/*
 * Declares the summer calendar's lobby button, its popup and the two kinds of entry that the popup
 * folds and unfolds. Clicks travel up from an entry to the popup, which chooses the state; the
 * tween's value travels back down through the entries' expand and shrink setters. The popup is an
 * event shop as well, and hands purchases on to its shop view.
 */
#pragma once

#include "lobby/events/calendar/calendar_popup.h"
#include "lobby/events/shop/shop_grid.h"
#include "platform/motion/tweens/tween.h"

namespace platform {
class CanvasGroup;
class LayoutElement;
class Mask;
class ScrollView;
}  // namespace platform

// The summer's calendar is its shop too: a group unfolds in place, and the flash shop slides in over the
// list. The operations that take a value go with it from 0, the plain list, to 1.
namespace Vestra {

class SummerCalendarBannerScrollerView;

class SummerCalendarButton final : public LobbyEventCalendarButton {
 public:
  static void Describe(platform::Description<SummerCalendarButton>);

 private:
  void Construct() override;
  // The gate may have been added while the button was off, so the mood is worked out anew each
  // time; an AddLobbyObject message covers the time in between.
  void OnEnable() override { SetHappy(); }
  void SetHappy();  // once the gate has its summer dress

  ObjectRef goSad, goHappy, _goEventText, _goPoint;
};

class SummerCalendarItemView final : public CalendarGroupEntry {
 public:
  static void Describe(platform::Description<SummerCalendarItemView>);

  // The popup calls this on each late update while this entry is the unfolded one.
  void SetTimerText(std::string text) const { _textTimer->SetText(std::move(text)); }
  void SetExpandTweenValue(float value) const;
  void SetShrinkTweenValue(float value) const;

 private:
  void SetShopGroupView(ProgressType progress) override;
  void SetProgressObjects(ProgressType progress) override;
  void OpenGroup() override;

  // _tweenGroup fades when another entry unfolds, whereas _timerGroup is visible only as this one
  // does.
  platform::Ref<platform::CanvasGroup> _tweenGroup, _timerGroup;
  TextRef _textTitle, _textAreaName, _textTimer;
  ObjectRef _btnProgress;  // the arrow
  // SetProgressObjects shows one of these three sets at a time.
  std::vector<ObjectRef> _goProgress, _goLock, _goComplete;
  platform::Ref<platform::RectTransform> _rectSliderLobbyEventShopView, _rectComplete;
};

// The entry that leads to the flash shop.
class SummerCalendarShopItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<SummerCalendarShopItemView>);

  // Shrinking by 0 is the resting look: full opacity, scale 1 and the entry's normal height.
  void SetDefault() const { SetShrinkTweenValue(0); }
  void SetExpandTweenValue(float value) const;
  void SetShrinkTweenValue(float value) const;

 private:
  // The popup is looked up at the click, so the entry needs no reference to it but has to lie
  // below one.
  void OnWake() override;

  platform::Ref<platform::CanvasGroup> _tweenGroup;
  platform::Ref<platform::Button> _btnTouch;
};

class SummerCalendarPopup final : public LobbyEventCalendarPopup, public IEventShop {
 public:
  static void Describe(platform::Description<SummerCalendarPopup>);

  // With the value true it comes back as it was left.
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void TryPurchase(const std::string& key, const platform::Image& picture) override;

  void SetDefaultView();
  // Does nothing if the list is already the state or a tween is running.
  void SetListView();
  void SetDetailView(SummerCalendarItemView& target);
  void SetShopView();
  LobbyEventController::ShopRows GetFlashShopDatas() const;

 private:
  // Names where the popup is heading, not what it shows at the moment, as it changes when a tween
  // starts.
  enum class State { List, Detail, Shop };

  void Construct() override;
  // Running the tween to its end leaves a whole state behind. A popup that comes back as it was
  // left would otherwise be stuck halfway between two.
  void OnDisable() override { tween_.Complete(); }
  void OnFinishedShow() override;
  void OnLateUpdate() override;
  platform::Task<> ShowAfterNews(bool instantAction);
  // Inactive entries are included, so that those switched off get their values too.
  std::vector<platform::Ref<SummerCalendarItemView>> Groups() const;
  void ChangeTo(State state);
  void SetHeadTweenValue(float value) const;
  void SetDetailViewTweenValue(float value) const;
  void SetShopViewTweenValue(float value) const;

  platform::Ref<SummerCalenderShopView> _shop;
  platform::Ref<SummerCalendarBannerScrollerView> _banner;
  platform::Ref<SummerCalendarShopItemView> _uiItemSummerCalendarShop;
  std::vector<platform::Ref<SummerFlashShopItemView>> _uiItemFlashShops;
  platform::Ref<platform::CanvasGroup> _titleGroup, _btnBackGroup, _topValueBoardText,
      _tweenGroupFlashShopTop;
  platform::Ref<platform::LayoutElement> _topValueBoard, _botBannerBoard;
  platform::Ref<platform::RectTransform> _topValueBoardPoint, _rectBtn, _rectSummerShopList, _rectCalendar,
      _rectFlashShopDummy, _rectFlashShopTop, _rectFlashShop;
  platform::Ref<platform::Mask> _maskCalendar;
  platform::Ref<platform::ScrollView> _scrollRect;
  ObjectRef _goFlashShop;
  TextRef _textTimer, Text_EventPoint;
  platform::Ref<platform::Button> Btn_InfoSummer, Btn_HideFlashShop;
  // Also the time of the list's move in SetDetailView, so that both end together.
  float _tweenDuration = 0.5f;

  State _state = State::List;
  platform::Tween tween_;  // no other change begins while it runs
  // Kept after folding, since the tween back to 0 still has to know which entry to fold. It is
  // null until a group is first unfolded.
  platform::Ref<SummerCalendarItemView> _expandDetailTarget;
  // Set by SetShopView and still needed while the shop slides out again.
  float _sizeCalendarList = 0;
};

}  // namespace Vestra
