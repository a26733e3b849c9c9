#pragma once

#include "city/quests/exercises/exercise.h"

// Tasks about what the player has and makes.
namespace Ostrel {

// Items in the inventory: to have them, or to hand them in.
class CollectItems final : public Exercise {
 public:
  explicit CollectItems(const ExerciseOrigin& origin) : Exercise(origin, Tally::None) {}

  void StartTracking() override;
  std::optional<int> Count() const override;
  void Remove() override { HandIn(platform::New<ItemResource>(ItemId(), Need())); }
  void RemoveCurrentCount() override;
  platform::Ptr<ItemResource> TryGetNeededItem() const override;
  bool DisableBoosterSkip() const override;
  void ProcessSkip(std::optional<int> boosterId) override;
  int AnaliticsItemId() const override { return ItemId(); }

 private:
  std::optional<float> CalculateItemPrice() const override;
};

// Coins or goods: so many in the purse, or so many earned from now on.
class CollectCurrency : public Exercise {
 public:
  CollectCurrency(const ExerciseOrigin& origin, AwardType currencyType, bool earn)
      : Exercise(origin, earn ? Tally::Kept : Tally::None), Earn(earn), currencyType(currencyType) {}

  const bool Earn;

  void StartTracking() override;
  std::optional<int> Count() const override;
  void Remove() override { HandIn(platform::New<Resource>(currencyType, Need())); }
  std::optional<int> SkipCost() const override;

 protected:
  int Balance() const;

 private:
  void OnBalanceChanged(int balance, int difference);

  const AwardType currencyType;
};

// Savings that the player only shows.
class HaveCurrency final : public CollectCurrency {
 public:
  HaveCurrency(const ExerciseOrigin& origin, AwardType currencyType)
      : CollectCurrency(origin, currencyType, false) {}

  std::optional<int> Count() const override { return Balance(); }

 private:
  bool UseResources() const override { return false; }
};

class MakeProduction final : public Exercise {
 public:
  explicit MakeProduction(const ExerciseOrigin& origin);

  const int EntityId, ProductionId;
  bool IsComplete() const { return IsFinished() || Count() >= Need(); }

  void StartTracking() override;
  void Remove() override { FinishIf(CanRemove() && !IsFinished()); }
  int AnaliticsItemId() const override { return ProductionId; }
  int AnaliticsEntityId() const override { return EntityId; }

 private:
  std::optional<float> CalculateItemPrice() const override;
};

// Items of the merge game's main board. Its need is no amount: it names a row of that game's table.
class CompleteMergeQuest final : public Exercise {
 public:
  explicit CompleteMergeQuest(const ExerciseOrigin& origin) : Exercise(origin, Tally::None) {}

  void StartTracking() override;
  std::optional<int> Count() const override;
  bool IsFinished() const override;
  void Remove() override;

 private:
  void HandedIn();
};

}  // namespace Ostrel
