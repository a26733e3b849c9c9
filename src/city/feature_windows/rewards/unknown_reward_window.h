#pragma once

#include "city/feature_windows/rewards/reward_window.h"
#include "platform/stream/event.h"

namespace Ostrel {

class WaitingSpinner;

struct UnknownRewardData : DefaultWindowInitializer {
  using Fetcher = Vestra::Callback<Vestra::Callback<Resources>>;  // it answers once
  UnknownRewardData(std::string_view name, Fetcher fetchAwards);

  Fetcher FetchAwards;
};

// The box's animations end with its operations.
class AnimationEvents final : public platform::Component {
 public:
  static void Describe(platform::Description<AnimationEvents>);

  platform::Event<> OnShowed, OnOpened, OnHidden;
  void OnShowedEvent() { OnShowed(); }
  void OnOpenedEvent() { OnOpened(); }
  void OnHiddenEvent() { OnHidden(); }
};

// A closed box. Only when the player opens it is the server asked what is in it; that counts once, however
// the window ends.
class UnknownRewardWindow final : public BaseWindow, public IWindowFromData<UnknownRewardData> {
 public:
  static void Describe(platform::Description<UnknownRewardWindow>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/UnknownAwardWindow/";  // and the name
  using Data = UnknownRewardData;

  using BaseWindow::Init;
  void Init(const Data& data) override;

 private:
  void FetchAwards(const Data::Fetcher& fetch);
  void OpenBox(const Resources& fetched);
  void OnBoxOpened();
  void GetAwards();
  void Credit();
  void OnClose() override { Credit(); }

  platform::Ref<platform::Button> button;
  platform::Ref<WaitingSpinner> spinner;
  platform::Ref<platform::Text> buttonText;
  platform::Ref<AnimationEvents> animationEvents;
  platform::Ref<platform::Animator> awardsAnimator;
  std::vector<AwardWindowPrize> prizes;

  Resources resources;  // fetched, and not yet the player's
};

}  // namespace Ostrel
