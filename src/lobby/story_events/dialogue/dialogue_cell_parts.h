#pragma once

#include "lobby/dialogues/dialogue_types.h"
#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"
#include "merge/quests/quest_needs.h"
#include "platform/loop/task.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

// What the rows of a story are drawn with.
namespace Vestra {

using SceneObjects = std::vector<platform::Ref<platform::SceneObject>>;
void SetActiveAll(const SceneObjects& objects, bool isActive);

// An unknown one is logged, and counts as IDLE.
DialogueExpressionType ExpressionOf(const GDELocalEventDialogueQuestData& row, std::string_view name);
// In that mood, or else in its first.
platform::Ptr<platform::Sprite> PortraitOf(std::string_view stem, int expression);

// A speaker's face and name.
class ImageProfileEventView final : public platform::Component {
 public:
  static void Describe(platform::Description<ImageProfileEventView>);

  void SetView(const std::string& target, std::string_view nameKey, DialogueExpressionType type);
  void SetColor(bool isMain);
  void SetScale(float value);

 private:
  platform::Ref<platform::Image> Img_Portrait, Img_Talk;
  platform::Ref<platform::Text> Text_Name;
  bool reverseX = false;
  std::map<std::string, std::string> characterName;  // what stands before the names of his pictures
  std::string nameAdditional1, nameAdditional2;      // round his name
};

// One option of a choice.
class EventDialogueSelectInfoItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueSelectInfoItemView>);

  void SetData(const StoryRow& option);
  void StartSelectFX();
  platform::Task<> StartUnselectFX();

 private:
  void OnWake() override;

  platform::Ref<platform::Text> _textDialogue;
  platform::Ref<platform::Button> _btnSelect;
  platform::Ref<ImageProfileEventView> _imgProfile;
  platform::Ref<platform::Image> _selectImage;
  SceneObjects _goUnselectedHideList;

  StoryRow _data;
};

// One need of a quest.
class EventDialogueQuestInfoItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventDialogueQuestInfoItemView>);

  void SetView(const QuestItem& need);  // "3/5"
  void SetCompletedView(const QuestItem& need);
  void SetPreview(const QuestItem& need);  // "5"

 private:
  void OnWake() override;
  void Show(const QuestItem& need, bool isMet, std::string amount);

  platform::Ref<platform::Image> _image;
  platform::Ref<platform::Button> _btnInformation;
  platform::Ref<platform::Text> _textCount;
  SceneObjects _goCompletes, _goBeforeCompletes;

  ItemType _itemType = ItemType::None;
};

// What a quest pays.
class EventQuestRewardItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventQuestRewardItemView>);

  void SetData(const StoryRow& data);
  void ShowGetFX() const;

 private:
  struct Slot {
    platform::Ref<platform::SceneObject> place;
    platform::Ref<platform::Text> count;
    platform::Ref<platform::Image> itemIcon;  // none of a currency
    ItemType item = ItemType::None;
  };
  template <class Visit>
  void ForEachReward(Visit visit) const;

  platform::Ref<platform::Text> _textCoin, _textJewel, _textXP;
  platform::Ref<platform::SceneObject> _goCoin, _goJewel, _goXP;
  std::vector<platform::Ref<platform::Text>> _textItems;
  std::vector<platform::Ref<platform::Image>> _imgItems;
  SceneObjects _goItems;

  StoryRow _data;
};

// What the next three quests will ask for.
class EventNextQuestNeedsItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<EventNextQuestNeedsItemView>);

  void SetDatas(const StoryRows& quests);

 private:
  void OnInjected() override;

  std::vector<platform::Ref<EventDialogueQuestInfoItemView>> _questInfos;
  SceneObjects _goList;

  platform::Need<LocalEventDialogueController> story_;
};

}  // namespace Vestra
