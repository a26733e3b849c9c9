#pragma once

#include <set>

#include "city/promotions/promotion.h"

namespace Ostrel {

struct PromotionFailedLogData {
  int Level = 0;  // the player's, when it failed
};

// All promotions of the player: it builds them from the server's lists, opens their windows when they have
// something to say, and lets those of the backlog out.
class PromotionsController final : public platform::Counted {
 public:
  using List = std::vector<platform::Ptr<Promotion>>;

  // The profile's "promotions". One that cannot be built is reported and left out.
  explicit PromotionsController(const platform::JsonObject& promotionsData);
  void StartTracking();  // when the city's managers stand
  void InitNews();
  void FillBundles(BundleSet& bundleSet) const;
  void ShowWindows(bool onlySetFlag);  // those that are due at the start; before it none opens by itself
  bool IsInitialized = false;

  // In the server's order. One that ends leaves; one that was loaded as ended stays.
  const List& Promotions() const { return promotions; }
  platform::Event<Promotion&> OnPromotionStatusChanged;
  platform::Stream<platform::Ref<Promotion>> PromotionStatusChangedObservable() const { return changes_; }
  // One of these begins or ends, a sale for instance.
  platform::SignalStream Changes(PromotionType type) const;

  // For a walk over all: one that raises is reported, and the others have their turn.
  template <class F>
  void ForEach(F deed) const {
    for (const platform::Ptr<Promotion>& promotion : List(promotions)) {
      try {
        deed(*promotion);
      } catch (const platform::Error&) {
        ReportFaulty(*promotion);
      }
    }
  }

  bool IsPromotionFinished(int id) const { return finishedPromotions.contains(id); }
  bool IsPromotionFailed(int id) const { return failedPromotions.contains(id); }
  std::optional<std::int64_t> GetFailedPromotionTimestamp(int id) const;
  std::optional<PromotionFailedLogData> GetFailedPromotionLog(int id) const;

  // --- Lookups. Each gives the first that fits, and is empty when there is none.
  bool HaveActivePromotionWithType(PromotionType type) const;  // any that no longer waits
  platform::Ptr<Promotion> GetPromotionWithType(PromotionType type) const;
  List GetPromotionsWithType(PromotionType type) const;
  platform::Ptr<Promotion> GetPromotionByPrefabsPrefix(std::string_view prefix) const;
  platform::Ptr<Promotion> GetActivePromotionWithEntityOffer(int entityId) const;
  platform::Ptr<Promotion> GetActivePromotionWithCurrencyTutorial(const std::vector<int>& itemIds) const;
  int GetPromotionIdWithQuest(int questId) const;  // of a quest chain; else 0

  template <class Kind = Promotion, class Test>
  platform::Ptr<Kind> Find(Test fits) const {
    for (const auto& promotion : promotions) {
      if (auto* kind = dynamic_cast<Kind*>(promotion.Get()); kind && fits(*kind)) return kind;
    }
    return {};
  }
  template <class Kind = Promotion>
  platform::Ptr<Kind> GetPromotion(int id) const {
    return Find<Kind>([id](const Kind& kind) { return kind.Id == id; });
  }
  template <class Kind>
  platform::Ptr<Kind> GetActivePromotion() const {
    return Find<Kind>([](const Kind& kind) { return kind.IsActive(); });
  }
  template <class Kind>
  platform::Ptr<Kind> GetActivePromotionInCurrentLocation() const {
    return Find<Kind>(
        [](const Kind& kind) { return kind.IsActive() && kind.IsAvailableInCurrentLocation(); });
  }
  template <class Kind>
  std::vector<platform::Ptr<Kind>> GetPromotions() const {
    std::vector<platform::Ptr<Kind>> found;
    for (const auto& promotion : promotions) {
      if (auto* kind = dynamic_cast<Kind*>(promotion.Get())) found.emplace_back(kind);
    }
    return found;
  }

 private:
  static void ReportFaulty(const Promotion& promotion);
  void ParseAvailablePromotions(const platform::JsonObject& promotionsData, std::optional<int> promotionId);
  void ReadEnded(const platform::JsonObject& states);
  void Build(const platform::JsonObject& listing, const platform::JsonObject& promotionsData);

  void OnStatusChanged(Promotion& promotion);
  void Retire(Promotion& promotion);
  void FetchAgain(int id);

  void TryToStartPromotionsFromBacklog();
  platform::Ptr<Promotion> GetNextPromotionFromBacklog(const std::set<int>& tried) const;

  List promotions;
  List retired_;  // a purchase or a window may still be busy with them
  std::set<int> finishedPromotions;
  std::map<int, std::int64_t> failedPromotions;  // when, in the server's seconds
  std::map<int, PromotionFailedLogData> failedPromotionLogs;
  bool windowsShowed = false;
  platform::Subject<platform::Ref<Promotion>> changes_;

  platform::DateTime lastTimeQuestPromotionFinished;
  platform::TimeSpan questPromotionDelay;
  int activePromotionsLimit = 0, questPromotionsLimit = 0;
};

PromotionsController& ThePromotions();  // of the player; raises before his profile has been read

}  // namespace Ostrel
