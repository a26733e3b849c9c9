#pragma once

#include "city/hud/widgets/component_window.h"
#include "city/windows/base_window.h"
#include "platform/loop/task.h"

namespace platform {
class Image;
}  // namespace platform

namespace Ostrel {

class LocalizationComponent;
class Promotion;
class RandomQuestPromotion;

struct EventCutSceneData : DefaultWindowInitializer {
  EventCutSceneData(RandomQuestPromotion& promotion, int frameIndex);

  platform::Ptr<RandomQuestPromotion> Promotion;
  int FrameIndex;
};

// Townspeople announce an event, one bubble after the other. A press anywhere goes on.
class CutSceneWindow : public BaseWindow,
                       public IWindowFromData<platform::Ptr<Promotion>>,
                       public IWindowFromData<EventCutSceneData> {
 public:
  static void Describe(platform::Description<CutSceneWindow>);
  using Data = EventCutSceneData;

  struct FrameData {
    static void Describe(platform::Description<FrameData>);

    std::string CharacterId, MessageLocTag;
    bool GoToNextFrame = true;
  };

  void Init() override { SetFrame(0); }
  void Init(const platform::Ptr<Promotion>&) override { Init(); }
  void Init(const Data& data) override { SetFrame(data.FrameIndex); }

 protected:
  bool SetFrame(int index);  // false when there is no such frame
  virtual void OnCloseLastFrame() { Close(); }

 private:
  void OnUpdate() override;
  void OnClickNext();
  platform::Task<> ChangeFrameTo(int index);

  platform::Ref<platform::Image> personageImage;
  platform::Ref<LocalizationComponent> nameTextField, messageTextField;
  platform::Ref<platform::Animator> bubbleAnimator;
  std::vector<FrameData> frames;
  std::optional<int> currentFrameIndex;  // none between two
};

// The rules come first, and in the end the player is led to a citizen.
class CraftCutSceneWindow final : public CutSceneWindow {
 public:
  static void Describe(platform::Description<CraftCutSceneWindow>);

  using CutSceneWindow::Init;
  void Init(const platform::Ptr<Promotion>& announced) override;
  void Init(const Data& data) override;

 private:
  void OnCloseLastFrame() override;
  void ShowFrames(int first);

  platform::Ref<platform::SceneObject> rulesContainer, framesContainer;
  std::vector<platform::Ref<platform::Button>> rulesCloseButtons;
  platform::Ptr<RandomQuestPromotion> promotion;
};

// One picture with a button, which leads on to the event's window.
class CinemaCarCutSceneWindow final : public BaseWindow, public IWindowFromData<platform::Ptr<Promotion>> {
 public:
  static void Describe(platform::Description<CinemaCarCutSceneWindow>);

  using BaseWindow::Init;
  void Init(const platform::Ptr<Promotion>& announced) override;
  void ClickHandler();

 private:
  platform::Ptr<RandomQuestPromotion> promotion;  // empty for another kind
};

// A still picture, after which the promotion's window opens.
class StaticCutSceneWindow final : public BaseWindow,
                                   public IWindowFromData<platform::Ptr<Promotion>>,
                                   public IOwnedWidget {
 public:
  static void Describe(platform::Description<StaticCutSceneWindow>);

  using BaseWindow::Init;
  void Init(const platform::Ptr<Promotion>& promotion) override;
  void Init(IOwner&) override;

 private:
  void OnClose() override;

  platform::Ptr<Promotion> promo;
};

}  // namespace Ostrel
