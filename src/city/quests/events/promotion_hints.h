#pragma once

#include "city/config/resource.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class Image;
class Slider;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class RandomQuestPromotion;
class ResourceElement;

// Panels that tell what the stages of an event ask for and what they pay.

// One stage in a panel.
class RandomQuestPromotionHintAward : public platform::Component {
 public:
  static void Describe(platform::Description<RandomQuestPromotionHintAward>);

  void Init(const RandomQuestPromotion& promotion, int stageIndex);

 protected:
  virtual void ShowAwards(const RandomQuestPromotion& promotion, int stageIndex, const Resources& awards) = 0;

  platform::Ref<platform::SceneObject> doneState, nextState, currentState;

 private:
  platform::Ref<platform::Text> titleTextField, resourceCountTextField;
  platform::Ref<platform::Image> resourceIconImage;
};

// A building, and what it yields for a limited time.
class TillDateEntityAward final : public RandomQuestPromotionHintAward {
 public:
  static void Describe(platform::Description<TillDateEntityAward>);

 private:
  void ShowAwards(const RandomQuestPromotion&, int, const Resources& awards) override;

  platform::Ref<platform::Image> entityImage, resourceImage;
  platform::Ref<platform::Text> countTextField, timeTextField;
  platform::Ref<LocalizationComponent> tillDateTextField;  // may be missing
  bool setThumbToImage = true;
};

// Any awards, with all that must be collected up to them.
class NewYearHintAward final : public RandomQuestPromotionHintAward {
 public:
  static void Describe(platform::Description<NewYearHintAward>);

  struct ResourceView {
    static void Describe(platform::Description<ResourceView>);
    void Show(const Resource* award, bool isComplete) const;

    platform::Ref<platform::Image> iconImage;
    // Each may be missing.
    platform::Ref<platform::Text> countTextField;
    platform::Ref<platform::SceneObject> content, completeBg;
  };

 private:
  void ShowAwards(const RandomQuestPromotion& promotion, int stageIndex, const Resources& awards) override;

  std::vector<ResourceView> resourceViews;
  std::vector<platform::Ref<platform::Text>> needCounts;
};

// A building, and all that it yields.
class EntityProductionHintAward final : public RandomQuestPromotionHintAward {
 public:
  static void Describe(platform::Description<EntityProductionHintAward>);

 private:
  void ShowAwards(const RandomQuestPromotion&, int, const Resources& awards) override;

  platform::Ptr<platform::Template> resourceElementPrefab;
  platform::Ref<platform::Image> entityImage;
  platform::Ref<platform::SceneObject> layout;
  platform::Ref<platform::Text> productionTime;
};

// A skin, and what comes with it.
class NewStadiumSkinHintAward final : public RandomQuestPromotionHintAward {
 public:
  static void Describe(platform::Description<NewStadiumSkinHintAward>);

 private:
  void ShowAwards(const RandomQuestPromotion&, int, const Resources& awards) override;

  platform::Ref<platform::Image> entityImage, resourceImage;
  platform::Ref<platform::Text> countTextField;
  platform::Ref<LocalizationComponent> label;
};

class RandomQuestPromotionHint : public TooltipPanel {
 public:
  static void Describe(platform::Description<RandomQuestPromotionHint>);
  static RandomQuestPromotionHint& Open(const RandomQuestPromotion& promotion, platform::SceneObject& parent);

 protected:
  virtual void Fill(const RandomQuestPromotion& promotion) = 0;
};

class StagesHint final : public RandomQuestPromotionHint {
 public:
  static void Describe(platform::Description<StagesHint>);

 private:
  void Fill(const RandomQuestPromotion& promotion) override;

  std::vector<platform::Ref<RandomQuestPromotionHintAward>> awards;  // by stage
  platform::Ref<platform::Text> count;
  platform::Ref<platform::Image> icon;  // of what is collected
  platform::Ref<platform::Slider> slider;
};

// The buildings of all stages, by name.
class SaleChainAlikeAwardHint final : public RandomQuestPromotionHint {
 public:
  static void Describe(platform::Description<SaleChainAlikeAwardHint>);

 private:
  void Fill(const RandomQuestPromotion& promotion) override;

  platform::Ref<platform::SceneObject> dropList;
  platform::Ref<platform::Text> dropListItemOriginal;
};

class RepeatableStageHint final : public RandomQuestPromotionHint {
 public:
  static void Describe(platform::Description<RepeatableStageHint>);

 private:
  void Fill(const RandomQuestPromotion& promotion) override;

  platform::Ptr<platform::Template> itemPrefab;
  platform::Ref<platform::SceneObject> layout;
  platform::Ref<platform::Text> tooltipText;
};

// What one rank of a contest is paid.
class LeaderboardAwardHint final : public TooltipPanel {
 public:
  static void Describe(platform::Description<LeaderboardAwardHint>);

  using TooltipPanel::Init;
  void Init(const Resources& resources, const OpenButtons& openButtons);

 private:
  platform::Ptr<platform::Template> itemPrefab, entityItemPrefab;
  platform::Ref<platform::SceneObject> layout;
};

class LeaderboardEntityAward final : public platform::Component {
 public:
  static void Describe(platform::Description<LeaderboardEntityAward>);

  void Init(int entityId);

 private:
  platform::Ref<platform::Image> image, lootImage;
  platform::Ref<platform::Text> lootCount, lootDate, productionTime;
};

// --- For the windows of these events

Resources AwardsOfStage(const RandomQuestPromotion& promotion, int stage);
// Adds an element for each, from a template that has a ResourceElement.
void AddResourceElements(const Resources& resources, const platform::Template& pattern,
                         platform::SceneObject& layout);

}  // namespace Ostrel
