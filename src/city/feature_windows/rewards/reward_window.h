#pragma once

#include "city/config/languages/localization.h"
#include "city/config/resource.h"
#include "city/feature_windows/rewards/appearing_awards_window.h"
#include "city/windows/widgets/part_award_element.h"

namespace Ostrel {

class LocalizationComponent;

struct RewardOptions {
  std::optional<std::string> Header = {}, Desc = {};  // translated
  std::string IconPath = {};
  Vestra::Callback<Resources> Callback = {};  // at any close. None: the player has them already
  std::optional<LocParams> SubtitleText = {}, OkText = {};
  bool ShowPiggy = false;
};

struct RewardWindowData : DefaultWindowInitializer, RewardOptions {
  RewardWindowData(std::string_view prefab, Ostrel::Resources resources, RewardOptions options = {})
      : DefaultWindowInitializer(prefab),
        RewardOptions(std::move(options)),
        Resources(std::move(resources)) {}

  Ostrel::Resources Resources;
  void OnDropped() const { Callback(Resources); }
};

// Shows what the server has granted already.
//
//   windows.OpenWindowOnTop(RewardWindow::PromotionData(awards, {.Callback =
//   RewardWindow::DropOnMapCallback()}));
class RewardWindow : public AppearingAwardsWindow, public IWindowFromData<RewardWindowData> {
 public:
  static void Describe(platform::Description<RewardWindow>);
  static constexpr std::string_view PATH_PREFAB_PROMOTION =
      "Prefabs/UI/Windows/AwardWindow/PromotionAwardWindow";
  static constexpr std::string_view PATH_PREFAB_BINGO = "Prefabs/UI/Windows/Bingo/BingoAwardWindow";
  using Data = RewardWindowData;

  static Vestra::Callback<Resources> DropOnMapCallback();     // they fly, and count on arrival
  static Vestra::Callback<Resources> AddResourcesCallback();  // they count at once

  static Data PromotionData(Resources resources, RewardOptions options = {});
  static Data DeprecatedCreate(const Resources& resources);  // of a purchase in the store
  static Data BingoData(Resources resources, std::string_view prefabPath = PATH_PREFAB_BINGO);
  static Data BingoShopBingoData(std::string_view promotionPrefix, Resources resources);

  // At once over what is open. Otherwise it waits until he neither places a building nor listens to somebody.
  static void Show(const Data& rewards);

  using BaseWindow::Init;
  void Init(const Data& given) override;
  static std::string GetLocalizationRewardText(int itemId);  // empty for most

 protected:
  virtual void LoadPrefabs();
  void OnClose() override;

  platform::Ref<platform::Image> portraitImage;
  std::optional<Data> data;

 private:
  void ShowDescription();

  platform::Ref<platform::Text> header, descText;
  platform::Ref<LocalizationComponent> subtitleText, okText;
  platform::Ref<platform::SceneObject> piggy;
  RewardTemplateType RewardPrefabType = RewardTemplateType::Promotion;
};

// Fixed places for a certain number of awards.
struct AwardWindowPrize {
  static void Describe(platform::Description<AwardWindowPrize>);

  int DataCount() const { return static_cast<int>(images.size()); }
  // A single item or skin is shown as the big picture, when there is one.
  void Init(const Resources& resources, platform::Ptr<platform::Sprite> bigImage) const;

  platform::Ref<platform::SceneObject> parent;
  std::vector<platform::Ref<platform::Image>> images;
  std::vector<platform::Ref<platform::Text>> counts;  // may be fewer
};

}  // namespace Ostrel
