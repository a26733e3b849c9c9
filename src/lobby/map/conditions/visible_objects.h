#pragma once

#include "lobby/map/camera/view_tracker.h"
#include "platform/loop/task.h"
#include "platform/scenes/component.h"
#include "ui/sound/sounds.h"

// What happens in the garden because the player looks there.
namespace Vestra {

// Sounds while it is in view: its music, else its effect, else its effect of the garden.
class PlaySoundOnObjVisible : public platform::Component {
 public:
  static void Describe(platform::Description<PlaySoundOnObjVisible>);

  virtual void PlaySound();
  virtual void StopSound();
  // For those who lay out an area: whatever the player's settings say.
  static void Test_PlaySound(BGM bgm);
  static void Test_PlaySound(SFX sfx);

 protected:
  void OnUpdate() override;
  void OnDisable() override;

 private:
  BGM playBGM{};
  SFX playSFX{};
  LobbySFX playLobbySFX{};
  ViewTracker view_;
};

// Sounds when it appears before the player's eyes.
class PlaySoundOnObjEnableVisible final : public PlaySoundOnObjVisible {
 public:
  static void Describe(platform::Description<PlaySoundOnObjEnableVisible>);

  void PlaySound() override;
  void StopSound() override;

 private:
  void OnStart() override { CheckOnEnable(); }
  void OnEnable() override;
  void OnUpdate() override {}
  void CheckOnEnable();

  SFX playSubSFX{};
};

// Its animation says when, but it is heard only in view.
class PlaySoundOnAnimVisObjible final : public PlaySoundOnObjVisible {
 public:
  static void Describe(platform::Description<PlaySoundOnAnimVisObjible>);

  void PlaySound() override { _canPlay = true; }
  void StopSound() override { _canPlay = false; }
  void TriggerPlaySound();

 private:
  bool _canPlay = false;
};

// Asks for a dialogue each time it comes into view; the dialogue itself says how often it plays. It waits for
// popups and for what the garden has to show, since a dialogue would sweep them away.
class DialogueOnObjVisible : public platform::Component {
 public:
  static void Describe(platform::Description<DialogueOnObjVisible>);

 protected:
  virtual int Group() const { return group; }  // 0: none

 private:
  void OnUpdate() override;
  void OnDisable() override { view_.Leave(); }
  void PlayDialogue() const;

  int group = 100;
  ViewTracker view_;
};

// Makes up for the dialogue of an area that was not on the device when its first order opened.
class QuestDialogueOnObjVisible final : public DialogueOnObjVisible {
 public:
  static void Describe(platform::Description<QuestDialogueOnObjVisible>);

 private:
  void OnStart() override { TryInitialize().OwnedBy(this); }
  platform::Task<> TryInitialize();
  int Group() const override;

  std::string MapArea;
};

}  // namespace Vestra
