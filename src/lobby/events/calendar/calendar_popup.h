#pragma once

#include "lobby/events/calendar/calendar_entries.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class SimpleScrollItem;
class SimpleScrollRect;

// Opens the calendar of its event, and the first time by itself.
class LobbyEventCalendarButton : public LobbyEventButton {
 public:
  static void Describe(platform::Description<LobbyEventCalendarButton>);

  bool CantEnable() override { return !LobbyEventController::CanEarnEventPoint(_lobbyEvent); }
  void OnButtonClicked() override;

 private:
  std::string GetUIName() const;
  platform::Task<> StartOnEvent() override;
};

// Lists the groups of an event's shop, each with its state. It closes when the event is over.
class LobbyEventCalendarPopup : public BasePopup {
 public:
  static void Describe(platform::Description<LobbyEventCalendarPopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

  // --- What unlocks an entry
  void ShowInfoView(const platform::Vector3& position, const UnlockInfo& info) const;
  void SetInfoShown(bool shown) const;
  void HideInfoBg() const;

 protected:
  using Entries = std::vector<LobbyEventCalendarItemData>;

  LobbyEventCalendarPopup() = default;
  void Construct() override;
  void OnStartShow() override;
  void OnStartHide() override;
  virtual Entries GetEntries() const;  // the player's groups, in the order in which they open

  LobbyEvent _lobbyEvent{};
  std::vector<platform::Ref<CalendarGroupEntry>> _uiItemLobbyEventCalendars;
  TextRef _textRemainTime;
  platform::Need<LobbyEventController> _lobbyEventManager;

 private:
  void SetItems();
  void SetBannerItems();

  std::vector<platform::Ref<SimpleScrollItem>> _uiBanners;
  platform::Ref<SimpleScrollRect> _bannerRect;
  ObjectRef _goBannerItems;
  platform::Ref<platform::Button> Btn_Info, Btn_InfoBG;
  platform::Ref<UnlockDescLobbyEventCalendarView> _unlockDesc;
  Countdown countdown_;
};

class ChristmasCalendarPopup final : public LobbyEventCalendarPopup {
 public:
  static void Describe(platform::Description<ChristmasCalendarPopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 private:
  platform::Task<> ShowAfterNews(bool instantAction);
  Entries GetEntries() const override;
};

}  // namespace Vestra
