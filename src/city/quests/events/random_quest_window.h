#pragma once

#include "city/quests/events/event_window.h"

namespace platform {
class Image;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class RandomQuestPromotionWindow;

struct QuestEventData;

// Four steps, each of which lifts one piece of the window over the veil.
class RandomQuestRules final : public EventRules {
 public:
  static void Describe(platform::Description<RandomQuestRules>);
  enum StepType { Progress, Gift, Quests, Timer, stepsCount };

  platform::Ref<platform::Text> ProgressText;  // its copy, while it is open
  platform::SceneObject& QuestsLayout() const { return *questsLayout; }
  void Show(RandomQuestPromotionWindow& window, const RandomQuestPromotion& promotion);
  void SetProgressIcon(const platform::Ptr<platform::Sprite>& icon);
  void Close() override;
  void NextStep() override;

 private:
  void SetStep(int index) override;
  void SwapQuests();

  platform::Ref<LocalizationComponent> rulesTextField, nextButtonTitle;
  // Of the window.
  platform::Ref<platform::Button> giftView;
  platform::Ref<platform::Text> progressText;
  platform::Ref<platform::Image> progressItemIcon;
  platform::Ref<platform::SceneObject> sourceTimerLayout, sourceQuestsLayout;
  // Its own, each with an animator.
  platform::Ref<platform::SceneObject> giftLayout, timerLayout, questsLayout, progressLayout;
  std::string tutorialKey_;
};

// An event whose quests have one task each, and nobody who brings them.
class RandomQuestPromotionWindow : public EventWindow {
 public:
  static void Describe(platform::Description<RandomQuestPromotionWindow>);

  void CreateQuestObjects(platform::SceneObject& layout);

 protected:
  void FillQuests(bool hasJustStarted) override;

 private:
  void OnProgressChanged() override;
  EventRules& Rules() const override { return *rules; }
  void OpenRules() override { rules->Show(*this, TheEvent()); }
  void ReuseQuestObject(int slotId, platform::SceneObject& layout);
  void OnQuestFinished(const QuestEventData& finished);

  platform::Ptr<platform::Template> itemPrefab;
  platform::Ref<platform::SceneObject> questsLayout;
  platform::Ref<platform::Image> progressItemIcon;
  platform::Ref<RandomQuestRules> rules;
};

// A lamp burns for each stage that is won.
class HalloweenPromotionWindow final : public RandomQuestPromotionWindow {
 public:
  static void Describe(platform::Description<HalloweenPromotionWindow>);

 private:
  void FillQuests(bool hasJustStarted) override;

  std::vector<platform::Ref<platform::SceneObject>> lamps;
};

}  // namespace Ostrel
