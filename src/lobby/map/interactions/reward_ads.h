#pragma once

#include "lobby/map/camera/view_tracker.h"
#include "lobby/map/interactions/interaction_kinds.h"

// Now and then a balloon comes up in the garden, and pays a little for a film.
namespace Vestra {

class MapController;

// One place where it can come up.
class RewardAdsInteractionObj final : public ShopInteractionObj {
 public:
  static void Describe(platform::Description<RewardAdsInteractionObj>);

  InteractionType interactionType() const override { return InteractionType::RewardAdsInteraction; }
  bool IsOn() const { return isOnOff; }
  void StartShow();                                       // for some minutes
  platform::Task<bool> InteractableFuncAsync() override;  // plays the film
  void OnClicked() override;
  void Init_Template(std::string _mapKey) { mapKey = std::move(_mapKey); }

 private:
  void OnWake() override;
  void OnFixedStep() override;
  platform::Task<> LeaveInTime();
  void Leave();
  void SetOnOff(bool value);
  void FloatUp(int count);

  std::string mapKey;
  ViewTracker view_;
  platform::Ptr<platform::Job> stay_;
  bool isOnOff = false, isWatching_ = false;
  bool sendAppEvent = false;  // the player has seen this showing
};

// In which areas they are up. It prefers those where the player has orders.
class RewardAdsSchedule final : public platform::Counted {
 public:
  using Areas = std::vector<std::string>;
  explicit RewardAdsSchedule(MapController& map);

  platform::Task<> Init_InteractionAsync();  // it begins with a certain order
  const Areas& GetCurrentAdsInteractionArea() const { return currentAdsInteractionArea; }
  Areas GetCurrentQuestAreas() const;

  // How many come for one that has gone: each of these numbers is as likely.
  static std::vector<int> Replacements(int shown, int shownAtOrders, int most);

 private:
  platform::Task<> StartCheckInteraction();
  void BeginDay();
  void UpdateRewardInteraction();
  platform::Task<> UpdateRewardInteraction(std::string map);
  void AddItem(const Areas& quest);
  int Shown() const { return static_cast<int>(currentAdsInteractionArea.size()); }
  int LeftToday() const;

  platform::Ref<MapController> map_;
  int appearableMaxCount = 0, dailyMaxCount = 0;
  Areas currentAdsInteractionArea;
};

}  // namespace Vestra
