#pragma once

#include "city/quests/slots/random_quest_manager.h"
#include "city/quests/slots/random_quest_object.h"
#include "city/windows/base_window.h"

namespace platform {
class Image;
class Template;
}  // namespace platform

namespace Ostrel {

class BaseTimer;
class RandomQuestPromotion;

// One task of an event's quest, or the rest of its slot.
class RandomPromotionQuestObject final : public RandomQuestObject<RandomPromotionQuest> {
 public:
  static void Describe(platform::Description<RandomPromotionQuestObject>);
  static RandomPromotionQuestObject& Create(platform::SceneObject& layout, PromotionQuestSlot& slot,
                                            RandomQuestPromotion& promotion,
                                            const platform::Template& pattern, int exerciseIndex,
                                            bool reuseOnQuestFinish);

  // Without `reuseOnQuestFinish` it goes on showing its finished task.
  void Reuse(RandomQuestPromotion& owner, PromotionQuestSlot& shown, int exerciseIndex,
             bool reuseOnQuestFinish);
  // The award is credited when it has arrived, or when this goes before that.
  void MakeIconFly(platform::Vector3 destination, Vestra::Callback<> callback,
                   const RandomPromotionQuest& finished, platform::SceneObject& windowParent);

  void Skip(std::optional<int> boosterId) override;
  void OnCompleteClick() override;
  void OnSpeedUpClick() override;

 private:
  void OnDestroy() override;
  void CheckIsCompleted() override;
  void ClearSubscriptions() override;
  void ShowExercise();
  void OnQuestFinished(const QuestEventData& finished);
  platform::Tween Fly(platform::SceneObject& icon, platform::Vector3 destination) const;

  platform::Ref<platform::Image> itemIcon;
  platform::Ref<platform::Text> itemCount, speedUpGetQuestText;
  platform::Ptr<RandomQuestPromotion> promotion;
  bool reuseOnQuestFinish_ = false;
  std::deque<Resources> flyingAwards;
};

struct CitizenQuestSkipData : DefaultWindowInitializer {
  CitizenQuestSkipData(RandomQuestPromotion& promotion, PromotionQuestSlot& slot,
                       ICooldownDataProvider& cooldowns);

  platform::Ptr<RandomQuestPromotion> Promotion;
  platform::Ptr<PromotionQuestSlot> Slot;
  platform::Ptr<ICooldownDataProvider> CooldownDataProvider;
};

// Asks whether to drop a quest, and shows how long its slot will rest.
class CitizenQuestSkipWindow final : public BaseWindow, public IWindowFromData<CitizenQuestSkipData> {
 public:
  static void Describe(platform::Description<CitizenQuestSkipWindow>);
  static constexpr std::string_view PREFAB_PATH =
      "Prefabs/UI/Windows/Promotions/RandomQuest/CitizenQuestSkipWindow";
  using Data = CitizenQuestSkipData;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  platform::Ref<platform::Image> avatarIcon;
  platform::Ref<platform::Text> avatarNameTextField;
  platform::Ref<BaseTimer> timer;
  platform::Ref<platform::Button> skipQuest;
};

// The face and the first name of him who has brought the slot's quest, if anybody has.
void ShowQuestGiver(const RandomQuestSlotBase& slot, platform::Image& face, platform::Text& name);

}  // namespace Ostrel
