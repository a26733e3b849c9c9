/*
 * Declares the entries of an event calendar and the data they work on. CalendarGroupEntry keeps
 * the steps common to all groups and leaves the look of a progress, the shop details and the
 * opening to its virtual methods. LobbyEventCalendarItemView supplies these and adds the features
 * that stand between the groups. UnlockInfo carries the conditions for opening an entry, which
 * UnlockDescLobbyEventCalendarView writes out in two lines.
 */
#pragma once

#include "lobby/events/event_widgets.h"
#include "lobby/events/lobby_event_controller.h"
#include "platform/object/ordered_map.h"

namespace platform {
class Button;
class Sprite;
}  // namespace platform

namespace Vestra {

class LobbyEventCalendarPopup;
class PressingButton;
class SliderLobbyEventShopView;

using ShopGroupImageDict = platform::OrderedMap<std::string, platform::Ptr<platform::Sprite>>;

// A group of the event's shop, or one of the features that Christmas lists between its groups.
struct LobbyEventCalendarItemData {
  // The order matters: each value is the index of its picture in _goGroupList, so a new feature
  // needs a picture at the same place.
  enum class Feature { WinterFlowers, SeasonPass };
  std::string key;                 // of the group
  // While this is set, drawing and touching go by the feature and leave the key unread.
  std::optional<Feature> feature;  // in place of one
};

// What the player must do before an entry opens.
struct UnlockInfo {
  bool isCompleteQuests = false;
  std::string currentAreaName;
  // True by default, so an entry with no group before it is not held back by this condition.
  bool maxClearBeforeShop = true;
  std::string beforeAreaName;  // empty when no group comes before
};

// What the entries of all calendars do for their group.
class CalendarGroupEntry : public platform::Component {
 public:
  static void Describe(platform::Description<CalendarGroupEntry>);

  // Has to come before touches and the unlock effect, since both read the event and the item
  // stored here.
  void SetView(LobbyEvent lobbyEvent, LobbyEventCalendarItemData data);
  const LobbyEventCalendarItemData& GetCalendarData() const { return _data; }
  const std::string& GetGroupKey() const { return _data.key; }
  // More than an effect: for a group it also saves that the group has been opened.
  platform::Task<> StartUnlockFXAsync();

 protected:
  using ProgressType = LobbyEventController::ProgressType;

  void OnWake() override;
  virtual void Redraw();
  virtual void OnTouched();
  // Called by the base Redraw after SetProgressObjects, and not for a group whose progress is
  // None.
  virtual void SetShopGroupView(ProgressType progress) = 0;
  // Must cope with None, which the features pass to hide every mark.
  virtual void SetProgressObjects(ProgressType progress) = 0;
  // Reached from OnTouched only while the group's progress is Progress, so it need not check for
  // locks.
  virtual void OpenGroup() = 0;
  virtual ObjectRef Picture() const;  // swells when it unlocks

  UnlockInfo GroupUnlockInfo() const;
  std::string OpenDate() const;

  LobbyEvent _lobbyEvent{};
  LobbyEventCalendarItemData _data;
  std::vector<platform::Ref<platform::Image>> _images;
  // May be absent; the drawing then leaves out the slider.
  platform::Ref<SliderLobbyEventShopView> _sliderLobbyEventShop;
  platform::Need<LobbyEventController> _lobbyEventManager;

 private:
  platform::Ref<platform::Button> _btnTouch;
  // Looked up by the key of the group; the sprite found goes to every one of _images.
  ShopGroupImageDict _sprites;
};

class LobbyEventCalendarItemView final : public CalendarGroupEntry {
 public:
  static void Describe(platform::Description<LobbyEventCalendarItemView>);
  // Showing or hiding through this also cancels a hiding that is still due.
  void OnOffFromItems(bool onOff);  // the description of what unlocks it

 private:
  void OnWake() override;
  void Redraw() override;
  void OnTouched() override;
  void SetShopGroupView(ProgressType progress) override;
  void SetProgressObjects(ProgressType progress) override;
  void OpenGroup() override;
  ObjectRef Picture() const override;

  LobbyEventCalendarPopup& Calendar() const;
  void LeaveCalendar() const;
  void SetName(const std::string& term) const;
  void SetWinterFlowersView();
  void SetSeasonPassView();
  void TouchWinterFlowers();
  void TouchSeasonPass();
  void OnInfoPressed(bool isPressed);

  std::vector<ObjectRef> _goGroupList;  // the pictures of the features
  ObjectRef _goProgress, _goUpdatePreview, _goOpenDate, _goLock, _goLockUpdate, _redDot, _goButtonEnd;
  std::vector<TextRef> _textNames;
  TextRef _textOpenDate, _textOpenDateLocked, _textUpdateLocked;
  platform::Ref<PressingButton> Btn_Info;

  // Refilled at each drawing and read afterwards by the info button and by touches on features, so
  // it is as old as the last drawing.
  UnlockInfo unlock_;
  // The countdown that hides the description after a release; null until the first one.
  platform::Ptr<platform::Tie> infoBtnTimer;
};

class ItemUnlockDescLobbyEventCalendarView final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemUnlockDescLobbyEventCalendarView>);

  void SetText(std::string_view key, const std::string& area) const;
  void SetClear(bool onOff) const { _goClear->SetActive(onOff); }

 private:
  ObjectRef _goClear;
  TextRef _textDescToUnlock;
};

class UnlockDescLobbyEventCalendarView final : public platform::Component {
 public:
  static void Describe(platform::Description<UnlockDescLobbyEventCalendarView>);
  void ShowInfoView(const UnlockInfo& info) const;

 private:
  std::vector<platform::Ref<ItemUnlockDescLobbyEventCalendarView>> _toUnlockDescObj;  // two lines
};

}  // namespace Vestra
