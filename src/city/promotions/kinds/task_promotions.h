#pragma once

#include "city/promotions/promotion.h"

// Promotions that pay for one small deed.
namespace Ostrel {

// A gift for coming back after a while.
class ComeBackPromotion final : public Promotion {
 public:
  explicit ComeBackPromotion(const PromotionSource& source);

  platform::Ptr<ITimer> Timer() const override { return timer; }  // until the gift; only while it is started
  float TimeProgress() const;                                     // never less than a tenth

  std::string ButtonPrefabPath() const override { return SideButtonPath("ComeBack"); }
  std::string WindowPrefabPath() const override { return MainWindowPath("ComeBack"); }

 private:
  void SetState(PromotionStatus state, bool initial) override;
  void WaitUntil(platform::DateTime endTime);

  const platform::TimeSpan duration;
  platform::Ptr<ITimer> timer;
};

class ConnectFBPromotion final : public Promotion {
 public:
  explicit ConnectFBPromotion(const PromotionSource& source);

  std::string ButtonPrefabPath() const override { return SideButtonPath("ConnectFB"); }
  std::string WindowPrefabPath() const override { return MainWindowPath("ConnectFB"); }
};

class BuildEntityPromotion final : public Promotion {
 public:
  explicit BuildEntityPromotion(const PromotionSource& source);

  const int EntityId;
  const std::string DescKey;

  std::string ButtonPrefabPath() const override { return SideButtonPath(PrefabsPrefix); }
  std::string WindowPrefabPath() const override { return MainWindowPath("BuildEntity"); }
  void FillBundles(BundleSet& bundleSet) const override;
};

// Diamonds for what an event has left over.
class ItemExchangePromotion final : public Promotion {
 public:
  explicit ItemExchangePromotion(const PromotionSource& source);

  const std::string DescriptionKey;
  std::vector<int> Items;
  std::map<int, platform::Ptr<Resource>> Item2Cashs;  // what one piece is worth

  int TotalCash() const;
  void ExChange(Vestra::Callback<bool> callback);  // all that the player has

  std::string ButtonPrefabPath() const override { return SideButtonPath(NamePart()); }
  std::string WindowPrefabPath() const override { return MainWindowPath(NamePart()); }

 private:
  std::string NamePart() const { return PrefabsPrefix.empty() ? "ItemExchange" : PrefabsPrefix; }
};

}  // namespace Ostrel
