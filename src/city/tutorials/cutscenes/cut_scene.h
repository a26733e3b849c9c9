#pragma once

#include "city/hud/tooltips/animated_tooltip.h"
#include "city/tutorials/tutorial_step.h"
#include "platform/loop/task.h"

namespace platform {
class Button;
class Text;
}  // namespace platform

namespace Ostrel {

class CutSceneData;
class CutSceneTrigger;
class ExpeditionCharacter;

// One play of a scene. It pays when it closes, however that comes about.
class CutScene : public platform::Counted {
 public:
  static constexpr float ONE_LETTER_TIME = 0.005f;
  static platform::Ptr<BaseTutorial> SelectTutor(const CutSceneData& data);  // may be empty

  virtual void Init(CutSceneTrigger& trigger);
  virtual void Close();
  platform::Event<> OnClose;

 protected:
  const CutSceneData& Data() const;
  bool StartTutor();

  platform::Ptr<CutSceneTrigger> scene;

 private:
  bool isClosed_ = false;
};

// A dialogue in a window.
class GeneralCutScene final : public CutScene {
 public:
  void Init(CutSceneTrigger& trigger) override;
};

// What the traveller of an expedition says, over his head.
class ExpeditionCharacterTooltip final : public AnimatedTooltip {
 public:
  static void Describe(platform::Description<ExpeditionCharacterTooltip>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/Tooltips/ExpeditionCutSceneTooltip";

  void Init(ExpeditionCharacter& character, const CutSceneTrigger& scene,
            Vestra::Callback<> onEndPrintAction);
  float GetDuration() const;  // for which it stays once it is written

 private:
  static constexpr float DEF_DURATION = 4;
  void OnLateUpdate() override;
  platform::Task<> Print(Vestra::Callback<> onEnd);
  platform::Task<> AllowClosing();

  platform::Ref<platform::Text> text;
  platform::Ref<platform::SceneObject> pipka;  // points at who speaks
  platform::Ref<platform::Button> closeButton;
  platform::Ref<ExpeditionCharacter> speaker_;
  std::string phrase_;
};

class ExpeditionCharacterCutScene final : public CutScene {
 public:
  void Init(CutSceneTrigger& trigger) override;
  void Close() override;

 private:
  void LookAt(const ExpeditionCharacter& character);
  platform::Task<> CloseWhenRead();

  platform::Ref<ExpeditionCharacterTooltip> tooltip;
};

}  // namespace Ostrel
