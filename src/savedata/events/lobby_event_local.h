#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/reactive/obscured_property.h"
#include "core/reactive/read_only_property.h"
#include "platform/loop/time.h"
#include "savedata/record.h"

namespace Vestra {

struct LobbyEventShopData {
  static void Describe(platform::Description<LobbyEventShopData>);
  int PurchaseCount = 0;
  platform::DateTime LatestPurchaseTime;
  platform::DateTime LatestResetTime;
};

// Entries of an event's shop that open together.
class LobbyEventShopGroup final : public platform::Counted {
 public:
  static void Describe(platform::Description<LobbyEventShopGroup>);
  LobbyEventShopGroup() = default;
  LobbyEventShopGroup(std::string groupKey, platform::DateTime open, platform::DateTime end)
      : GroupKey(std::move(groupKey)), OpenTime(open), EndTime(end) {}

  std::string GroupKey;
  platform::DateTime OpenTime;
  platform::DateTime EndTime;
  int OpenType = 0;  // 1: the opening was shown, 2: the calendar's too. It only rises.

  bool AfterOpen() const;
  bool IsProgress() const;
};

// The player's progress in one event of the lobby.
class LobbyEventData final : public platform::Counted {
 public:
  static void Describe(platform::Description<LobbyEventData>);
  LobbyEventData() = default;
  explicit LobbyEventData(std::string eventKey);

  std::string EventKey;
  platform::DateTime EventStartTime;  // when the player first touched the event
  ObscuredIntReactiveProperty EventPoint;
  int PassDialogue = 0;  // the stage that has played
  int FlowerCount = 0;   // as it was shown last
  bool BoosterOnOff = false;
  int BoosterCount = 0;
  platform::DateTime BoosterStartTime;
  platform::DateTime MultipleEndTime;  // of more points for an ad
  platform::DateTime EventEndTime;
  platform::ReactiveMap<std::string, LobbyEventShopData> LobbyEventShopDatas;  // by shop key
  std::optional<std::vector<int>> GetReward;  // levels whose reward was taken
  std::optional<platform::OrderedMap<std::string, std::vector<int>>> GetRewardGroup;
  std::optional<platform::OrderedMap<std::string, Record<LobbyEventShopGroup>>> ShopGroups;
  // Of events with a pass. The others have none of these.
  platform::Property<std::optional<bool>> IsVip;
  std::optional<platform::ReactiveList<int>> GetRewardStep;
  std::optional<platform::ReactiveList<int>> GetRewardStepVip;
  platform::DateTime LastTicketEnd;  // of another season that he has a golden ticket for; from older saves
  bool HadTicket = false;            // already when he came back to this season
  // Points are exchanged for coins when the event is over. If that was only because the device's clock was
  // ahead, he has them again, and for so many he has got his coins and thanks.
  int Exchanged = 0;
  int PaidFor = 0;
  std::string Left;  // the season before, as he left it

  bool IsSeasonPassType() const;

  void AddPurchaseCount(const std::string& shopKey);
  int GetPurchaseCount(const std::string& shopKey);  // some begin anew every day
  platform::DateTime GetLatestResetTime(const std::string& shopKey);
  bool IsPurchased(std::string_view shopKey) const;
  // Keys of what was bought and is a decoration.
  std::vector<std::string> GetLobbyObjectShopDatas() const;
  std::vector<std::string> GetLobbyObjectShopDatas(std::string_view eventKey,
                                                   std::string_view groupKey) const;

  bool IsGetReward(int level) const;
  void AddGetReward(int level);
  bool IsGetReward(const std::string& groupKey, int level) const;
  void AddGetReward(const std::string& groupKey, int level);

  void SetPassVip() { IsVip.Set(true); }
  bool CanGetRewardStep(int step, bool isVip) const;
  bool AddGetRewardStep(int step, bool isVip);
  int GetRewardPassStep() const;  // that the points reach
  ReadOnlyRxProperty<int> GetCurrentRewardStep() const;

  void SetEndTime(platform::DateTime date) { EventEndTime = date; }
  bool IsEventEnd() const;
  void TakeBackExchanged();

 private:
  void Begin();
};

// All events of the lobby that the player has touched, by their keys.
class LobbyEventLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<LobbyEventLocal>);

  bool HasSeenHalloweenNotice = false;
  platform::ReactiveMap<std::string, Record<LobbyEventData>> LobbyEventDatas;

  platform::Ref<LobbyEventData> GetLobbyEventData(std::string_view eventKey) const {
    return Find(LobbyEventDatas.Get(), eventKey);
  }
  Record<LobbyEventData> TryAddLobbyEventData(const std::string& eventKey);  // made when it is missing
  void GoOnWith(Record<LobbyEventData> next);  // keeps the decorations, which stand in the garden

  ObscuredIntReactiveProperty GetEventPoint(const std::string& eventKey);
  bool HasEventPoint(const std::string& eventKey, int point);
  void AddEventPoint(const std::string& eventKey, int point);
  void UseEventPoint(const std::string& eventKey, int point) { AddEventPoint(eventKey, -point); }

  void PurchaseItem(const std::string& eventKey, const std::string& shopKey);
  int GetPurchaseCount(std::string_view eventKey, const std::string& shopKey) const;

  // --- The booster of the flowers
  bool GetBooster(std::string_view eventKey) const;
  std::optional<std::string> GetOnBoosterEvent() const;
  void SetBoosterOnOff(const std::string& eventKey, bool onOff);
  int GetBoosterCount(std::string_view eventKey) const;
  void AddBoosterCount(const std::string& eventKey);
  void SetBoosterStartTime(const std::string& eventKey);
  platform::DateTime GetBoosterStartTime(std::string_view eventKey) const;
  int GetFlowerCount(std::string_view eventKey) const;
  void SetFlowerCount(const std::string& eventKey, int count);
  void SetMultipleEndTime(const std::string& eventKey, platform::DateTime date);
  platform::DateTime GetMultipleEndTime(std::string_view eventKey) const;

  // --- The groups of the event's shop
  using ShopGroups = platform::OrderedMap<std::string, Record<LobbyEventShopGroup>>;
  std::optional<ShopGroups> GetShopGroups(std::string_view eventKey) const;
  void SetShopProgresses(const std::string& eventKey, Record<LobbyEventShopGroup> group);
  std::vector<std::string> GetShopGroupKeys(std::string_view eventKey) const;
  std::optional<std::string> GetNextShopGroupKey(std::string_view eventKey, std::string_view groupKey) const;
  platform::Ref<LobbyEventShopGroup> GetShopGroupData(std::string_view eventKey,
                                                      std::string_view groupKey) const;
  bool IsShopGroupOpened(std::string_view eventKey, std::string_view groupKey) const;
  void SetShopGroupOpened(const std::string& eventKey, std::string_view groupKey, int value);

  // --- The pass
  void SetPassDialogue(const std::string& eventKey, int stage);
  bool IsPassVip(const std::string& eventKey);
  void SetPassVip(const std::string& eventKey);
  bool CanGetPassReward(const std::string& eventKey, int step, bool isVip);
  bool AcceptPassReward(const std::string& eventKey, int step, bool isVip);
  // Tells when a reward was taken; none for an event without a pass.
  std::optional<platform::Stream<platform::Nothing>> GetObservablePassReceived(const std::string& eventKey);
};

}  // namespace Vestra
