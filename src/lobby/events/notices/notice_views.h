#pragma once

#include "lobby/events/event_widgets.h"
#include "ui/popups/base_popup.h"

// What announces an event in the days before it begins.
namespace Vestra {

class GDELobbyEventData;

class LobbyEventNoticeButton : public LobbyEventButton {
 public:
  static void Describe(platform::Description<LobbyEventNoticeButton>);
  // Once the event has begun: ShowUpdate stays and asks for a newer program; ShowCondition stays while the
  // player could still get ready for it.
  INNER_ENUM(LobbyEventNoticeView, Default, ShowUpdate, ShowCondition);

  bool CantEnable() final;
  void OnButtonClicked() final { ShowPopup(); }

 protected:
  virtual bool CanShow() const;
  virtual std::vector<int> QuestID() const;
  virtual void ShowPopup();
  const GDELobbyEventData& Event() const;

 private:
  bool CheckShowCondition() const;

  LobbyEventNoticeView _lobbyEventNoticeView{};
};

class HalloweenNoticeButton final : public LobbyEventNoticeButton {
 public:
  static void Describe(platform::Description<HalloweenNoticeButton>);

 private:
  bool CanShow() const override;
  std::vector<int> QuestID() const override;
  void ShowPopup() override;
};

// Counts down, and closes when the event begins.
class LobbyEventNoticePopup : public BasePopup {
 public:
  static void Describe(platform::Description<LobbyEventNoticePopup>);
  void Show(bool instantAction = false, const ViewArguments& args = {}) override;

 protected:
  void OnStartHide() override;

 private:
  void SetText(const GDELobbyEventData& event);
  void StartTimer(platform::DateTime start);

  LobbyEvent _lobbyEvent{};
  TextRef Text_RemainTime, Text_Description1, Text_Description2;
  ObjectRef Go_RemainTime;
  Countdown _timer;
};

// Who has opened it himself takes part in Halloween without its orders.
class HalloweenNoticePopup final : public LobbyEventNoticePopup {
 public:
  static void Describe(platform::Description<HalloweenNoticePopup>);

  static int QuestId();
  static bool CanShow();
  void TryShowAsync();
};

class LobbyFirstFanArtContestButton final : public LobbyColumnButton {
 public:
  static void Describe(platform::Description<LobbyFirstFanArtContestButton>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  void Construct() override;
  platform::DateTime GetEndTime() override { return endTime; }

  platform::DateTime startTime{2022, 6, 10}, endTime{2022, 6, 21};
};

// Leads to the two places where the pictures are sent in.
class FirstFanArtContestPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<FirstFanArtContestPopup>);

 private:
  void Construct() override;
  void Facebook() const { Open(urlFacebook); }
  void Instagram() const { Open(urlInstagram); }
  static void Open(const std::string& address);

  platform::Ref<platform::Button> btnFacebook, btnInstagram;
  std::string urlFacebook, urlInstagram;
};

}  // namespace Vestra
