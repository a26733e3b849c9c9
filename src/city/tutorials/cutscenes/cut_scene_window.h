#pragma once

#include "city/config/quests/cut_scene_db.h"
#include "city/windows/base_window.h"
#include "core/results/request_result.h"

namespace platform {
class Image;
class Text;
}  // namespace platform

namespace Ostrel {

using CutScenePhrase = CutSceneData::CutScenePhrase;

// One side of a dialogue: who stands there, and his bubble.
class CutSceneCharacter final : public platform::Component {
 public:
  static void Describe(platform::Description<CutSceneCharacter>);
  INNER_ENUM(AnimationsEvents, BubbleShow, BubbleHide, CharacterShow, CharacterHide);  // also its triggers

  std::string CurrentPersonage;
  void SetPersonage(const std::string& personage);
  platform::Task<> Enter(std::string personage, bool showCharacter);  // else only a new bubble opens
  platform::Task<> Type(std::string key, platform::Ptr<Vestra::CustomWait> request);
  platform::Task<> HidePersonage() { return Play(AnimationsEvents::CharacterHide); }
  platform::Task<> Hide();

  // The animations end with these.
  void OnBubbleShowEnd() { onAnimationEventSubject.Send(AnimationsEvents::BubbleShow); }
  void OnBubbleHideEnd() { onAnimationEventSubject.Send(AnimationsEvents::BubbleHide); }
  void OnCharacterShowEnd() { onAnimationEventSubject.Send(AnimationsEvents::CharacterShow); }
  void OnCharacterHideEnd() { onAnimationEventSubject.Send(AnimationsEvents::CharacterHide); }

 private:
  platform::Task<> Play(AnimationsEvents animation);

  platform::Ref<platform::Text> text;
  platform::Ref<platform::Image> character;
  platform::Ref<platform::Animator> animator;
  platform::Ref<platform::SceneObject> bubble;
  platform::Subject<AnimationsEvents> onAnimationEventSubject;
};

struct GeneralCutSceneData {
  std::vector<CutScenePhrase> Phrases;
  Vestra::Callback<> OnCloseCallback;
};

// Two personages talk, a phrase at a time. Each gives way at a tap, or when there has been time to read it.
class GeneralCutSceneWindow final : public BaseWindow, public IWindowFromData<GeneralCutSceneData> {
 public:
  static void Describe(platform::Description<GeneralCutSceneWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/CutScene/CutScene";
  using Data = GeneralCutSceneData;

  using BaseWindow::Init;
  void Init(const Data& data) override;
  void Next();

 private:
  std::string_view TriggerOpen() const override { return onlyOneSide ? "StartForOne" : "StartForTwo"; }
  std::string_view TriggerClose() const override { return onlyOneSide ? "EndForOne" : "EndForTwo"; }
  CutSceneCharacter& SpeakerOf(std::size_t phrase) const;
  bool GoesOnTalking(std::size_t phrase) const;  // the same speaker has the next one too
  platform::Task<> StartDialog();
  platform::Task<> ShowPhrase(std::size_t phrase, platform::Ptr<Vestra::RequestResult<>> request);

  platform::Ref<CutSceneCharacter> characterLeft, characterRight;
  platform::Ref<platform::Button> NextButton, SkipButton;
  platform::Ptr<Vestra::RequestResult<>> currentRoutineResult;
  std::vector<CutScenePhrase> phrases;
  bool onlyOneSide = true;
};

}  // namespace Ostrel
