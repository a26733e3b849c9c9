#pragma once

#include "city/economy/energy.h"

namespace Ostrel {

// A place where a film earns something. Whoever has shown it claims the award from the server.
class AdPlacementController : public platform::Counted {
 public:
  AdPlacementType Type() const { return type_; }
  bool IsAdsAvailable() const;  // never before the last one has paid
  void ShowAd();
  platform::Event<bool, std::string>
      OnShowAdFinishedComplete;  // watched to its end; the server is being asked
  platform::Event<bool, std::string>
      OnShowAdComplete;  // once for each: whether it counts, and its transaction

  int GetCurrentAdsCount() const { return ads_->Count(); }
  int GetMaxAdsCount() const { return ads_->MaxCount(); }
  int GetNextAdTimeout() const { return ads_->Timeout(); }
  platform::DateTime NextAdTime() const { return ads_->nextAdTimer->EndTime(); }

 protected:
  static constexpr int levelOfFirstAds = 3;

  AdPlacementController(AdPlacementType type, ShowAdData::Placement placement, int fromLevel = 0);
  virtual void OnWatched(const ShowAdResponse& response) { ads_->SetAdsInfo(response.CurrentAds); }

  const platform::Ptr<AdCounter> ads_;

 private:
  void OnAdFinished(Vestra::ShowResult result, AdPlacementType placement);
  void OnAdResult(Vestra::ShowResult result, const std::optional<ShowAdResponse>& response,
                  AdPlacementType placement);

  const AdPlacementType type_;
  const int fromLevel_;
  bool isShowing_ = false;
};

// It is never used up.
class DailyBonusController final : public AdPlacementController {
 public:
  DailyBonusController()
      : AdPlacementController(AdPlacementType::DoubleAward_DailyBonus, {{1, 1}, Always()}) {}

 private:
  static ShowAdData::CurrentAds Always();
  void OnWatched(const ShowAdResponse&) override {}
};

class DoubleAwardQuestController final : public AdPlacementController {
 public:
  explicit DoubleAwardQuestController(const ShowAdData::Placement& placement)
      : AdPlacementController(AdPlacementType::DoubleAward_Quest, placement, levelOfFirstAds) {}
};

// The button of the HUD.
class AdAwardController final : public AdPlacementController {
 public:
  explicit AdAwardController(const ShowAdData::Placement& placement);

  // Time to look at IsAdsAvailable again: a film becomes ready without a word.
  platform::Event<> OnRefeashAdStatus;

 private:
  void RefreshStatus();

  const platform::Ptr<Vestra::TimerManager::ITimer> loopTimer;
};

class AdAccelerateController final : public AdPlacementController {
 public:
  explicit AdAccelerateController(const ShowAdData::Placement& placement)
      : AdPlacementController(AdPlacementType::AD_Accelerate, placement, levelOfFirstAds) {}
};

class BankAdAwardController final : public AdPlacementController {
 public:
  explicit BankAdAwardController(const ShowAdData::Placement& placement)
      : AdPlacementController(AdPlacementType::AD_BANK_CASH, placement) {}
};

class BankAdMoneyAwardController final : public AdPlacementController {
 public:
  explicit BankAdMoneyAwardController(const ShowAdData::Placement& placement)
      : AdPlacementController(AdPlacementType::AD_BANK_MONEY, placement) {}
};

class BankAdMaterialAwardController final : public AdPlacementController {
 public:
  explicit BankAdMaterialAwardController(const ShowAdData::Placement& placement)
      : AdPlacementController(AdPlacementType::AD_BANK_MATERIAL, placement) {}
};

}  // namespace Ostrel
