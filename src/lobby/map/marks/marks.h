#pragma once

#include "lobby/dialogues/text_writer.h"
#include "lobby/map/interactions/interaction_obj.h"
#include "platform/stream/stream.h"

namespace platform {
class Animator;
}

// What floats over the things of the garden. It comes from the pool of the scene, and goes back by itself.
namespace Vestra {

// A star while there is something to do, a red dot when it is done.
class MapArrow : public InteractionObj {
 public:
  static void Describe(platform::Description<MapArrow>);

  void SetKey(std::string value) { key = std::move(value); }
  virtual void SetRedDot(bool on);
  virtual void StartOpened();
  virtual void StartDespawn();
  void Init_OnDespawn();     // it stops listening and answering
  virtual void OnDespawn();  // at the end of its "Hide"

  bool CheckCantClick() const;
  bool CheckCantClickFunc() const;
  bool InteractableFunc() const override { return !CheckCantClickFunc(); }
  void OnClicked() override;

 protected:
  std::string key;
  Callback<> onClicked;
  platform::Ptr<platform::Tie> _disposable;

 private:
  platform::Ref<platform::SceneObject> Obj_Star, Obj_RedDot;
  platform::Ref<platform::Animator> animator;
};

class QuestArrow final : public MapArrow {
 public:
  static void Describe(platform::Description<QuestArrow>);

  InteractionType interactionType() const override { return InteractionType::QuestArrow; }
  void Init(const platform::Stream<bool>& observableNotice, int Id, Callback<> onClick);
  void SetRedDot(bool on) override;
  void SetLevelLock(bool on) const;
  void StartOpened() override;
  void StartDespawn() override;
  void OnDespawn() override;

  int QuestId = 0;
  bool IsComplete = false;

 private:
  void OnDisable() override;

  platform::Ref<platform::SceneObject> Obj_DefaultStar, Obj_LevelStar;
  float addedLocalPosY = 0;
  bool _needToDespawn = false;
};

// Leads to the board of the story event, and after its end to what it has brought.
class EventEntranceArrow final : public MapArrow {
 public:
  static void Describe(platform::Description<EventEntranceArrow>);

  InteractionType interactionType() const override { return InteractionType::EventEntranceArrow; }
  void Init(std::string eventKey, Callback<> onClick);
  void StartTimer(platform::TimeSpan span);
  void StartOpened() override;
  void OnDespawn() override;

 private:
  void Enter() const;
  void ShowState();

  platform::Ptr<platform::Tie> end_;
};

class SpeechBubbleMark final : public platform::Component {
 public:
  static void Describe(platform::Description<SpeechBubbleMark>);

  // It stays for leftTime when the text is whole.
  void SetText(std::string text, float leftTime, Callback<> onComplete = {});
  void SetText_Force(std::string text, float leftTime, Callback<> onComplete = {});

 private:
  void LeaveIn(float seconds, Callback<> onComplete);

  platform::Ref<platform::Text> Text_Speech;
  const platform::Ptr<TextWriter> _textWriter = platform::New<TextWriter>();
};

}  // namespace Vestra
