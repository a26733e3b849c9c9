#pragma once

#include "lobby/passes/widgets/pass_source.h"

// The pass of an event of the lobby. Its experience is the event's points.
namespace Vestra {

class LobbyEventPassSource final : public PassSource {
 public:
  static void Describe(platform::Description<LobbyEventPassSource>);

  std::string Key() const { return LobbyEventKey(_lobbyEvent); }
  PassTrack Track() const override;
  int Exp() const override;
  platform::TimeSpan RemainTime() const override;
  bool HasNews() const override;
  void Accept(PassSlot slot) override;
  UnreceivedPassRewards Unreceived() const override;
  void Settle() override;
  std::string ShopKey() const override { return _shopKey; }
  bool IsRunning() const override;
  std::string PopupName() const override { return "EventPass_" + Key(); }
  std::string PurchaseName() const override { return "EventPassPurchase_" + Key(); }
  std::string HelpName() const override { return "TutorialPass_" + Key(); }

 private:
  platform::SignalStream Sources() const override;

  LobbyEvent _lobbyEvent{};
  std::string _shopKey;
  platform::Need<LobbyEventController> _lobbyEventManager;
};

class LobbyEventPassButton final : public LobbyEventButton {
 public:
  static void Describe(platform::Description<LobbyEventPassButton>);

  bool CantEnable() override;
  void OnButtonClicked() override;

 private:
  platform::DateTime GetEndTime() override;
};

// Its object is there while the event gives points.
class OnOffByLobbyEvent final : public platform::Component {
 public:
  static void Describe(platform::Description<OnOffByLobbyEvent>);

 private:
  void OnWake() override;

  LobbyEvent _lobbyEvent{};
  platform::Need<LobbyEventController> _lobbyEventManager;
};

// Its object is there on some days of the week.
class ItemDayOfWeekOnOff final : public platform::Component {
 public:
  static void Describe(platform::Description<ItemDayOfWeekOnOff>);
  INNER_ENUM(DayOfWeekFlag, None, Sunday = 1, Monday = 2, Tuesday = 4, Wednesday = 8, Thursday = 16,
             Friday = 32, Saturday = 64);
  static DayOfWeekFlag GetFlagData(int dayOfWeek);  // counted from Sunday, 0

 private:
  void OnWake() override;
  void CheckCurrent() const;

  int _dayOfWeek = 0;  // the sum of its days
};

}  // namespace Vestra
