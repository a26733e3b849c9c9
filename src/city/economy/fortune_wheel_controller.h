#pragma once

#include "city/economy/energy.h"
#include "core/results/callback.h"

namespace Ostrel {

ENUM(FortuneWheelAwardType, item, material, cash, money);

struct FortuneWheelAward {
  explicit FortuneWheelAward(const platform::JsonObject& json);

  std::optional<FortuneWheelAwardType> awardType;  // none for what the wheel does not know
  int ItemId = 0, count = 0;
  bool isNeedItem = false;  // it is on the wheel because a quest asks for it

  platform::Ptr<Resource> ToResource() const;  // empty without a type
};
using FortuneWheelAwards = std::vector<FortuneWheelAward>;

// The wheel is spun for a ticket, or for diamonds. The server says where it stops.
class FortuneWheelController final : public platform::Counted {
 public:
  FortuneWheelController(const std::optional<platform::JsonObject>& luckyWheel,
                         const ShowAdData::Placement& adPlacementData);
  void Dispose() { Untie(); }

  // --- The wheel
  bool IsFirstWheel = false;
  int GetSectorsCount() const { return static_cast<int>(wheelSectors.size()); }
  std::optional<FortuneWheelAward> GetSectorAward(int sectorIndex) const;
  void UpdateData();
  bool IsUpdatingData = false;
  platform::Event<> OnRefreshWheelWindow;

  // --- A spin
  int GetCashPrice() const { return cash; }
  std::optional<int> GetTicketItemId() const { return ticketItemId; }
  int GetTicketItemCount() const;
  int GetTicketItemLimit() const;
  void Spin(Vestra::Callback<bool> callback);  // whether the server has been asked
  platform::Event<> OnSpinWheelFinished;
  int CurrentSectorId = 0;
  std::optional<FortuneWheelAward> GetCurAward() const;
  void ApplyCurAward();  // that of the spin, or else that of the film

  // --- Films
  bool IsReadyToShowAd() const { return ads_->IsAdsAvailable(); }
  int CurrentAdsCount() const { return ads_->Count(); }
  bool IsNextAdOnItsWay() const { return ads_->nextAdTimer->IsActive(); }
  platform::DateTime NextAdTime() const { return ads_->nextAdTimer->EndTime(); }
  void ShowAd();
  void RequestAdAward();                                      // without a film
  platform::Event<platform::Ptr<Resource>> OnShowAdComplete;  // the award that waits; may be empty

 private:
  void ReadWheel(const platform::JsonObject& json);
  static void ShowPushedAwards(const platform::JsonObject& json);
  void CheckNeededItems();
  void OnSpinWheel(const platform::JsonObject& reply);
  void OnAdResult(Vestra::ShowResult result, std::optional<ShowAdResponse> response,
                  AdPlacementType placement);

  std::vector<FortuneWheelAwards> wheelSectors;
  std::optional<int> ticketItemId;
  int cash = 0;
  std::optional<FortuneWheelAwards> curAwardsList;
  platform::Ptr<Resource> curAdAward;
  const platform::Ptr<AdCounter> ads_;
};

FortuneWheelController& TheFortuneWheel();

}  // namespace Ostrel
