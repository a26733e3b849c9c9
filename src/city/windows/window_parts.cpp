/*
 * Dresses the buttons of windows and points tutorials at them. Setting a price fills the button's
 * price element and leaves a component on the button, whose subscription recolours it as the
 * player's purse changes. Both pointing functions get a hole from the tutorial step, choose its
 * type and then aim it at the button.
 */
#include "city/windows/window_parts.h"

#include "city/config/languages/localization.h"
#include "city/economy/currency_manager.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/hud/lists/simple_list.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_step.h"
#include "city/windows/widgets/need_resource_element.h"
#include "devtools/debug_controller.h"
#include "merge/guide/guide_hand.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"

namespace Ostrel {

using namespace platform;

namespace {

class PriceFace final : public Component {
 public:
  static void Describe(Description<PriceFace>);

  void Follow(const Resources& price) {
    // The older price must stop reporting first, or two prices would both set the look of one
    // button.
    if (following_) following_->Cut();
    ShowWhetherAffordable(Object(), true);
    following_ = TheCurrencies().ObserveHaveResources(price).Subscribe(
        this, [this](bool isAffordable) { ShowWhetherAffordable(Object(), isAffordable); });
  }

 private:
  Ptr<Tie> following_;
};

DESCRIBE(PriceFace) { BASE(Component); }

}  // namespace

// What is too dear turns red, which can't be read on green.
void ShowWhetherAffordable(SceneObject& priceButton, bool isAffordable) {
  priceButton.Find<Image>()->SetLook(isAffordable ? "leaf" : "cream");
}

void ShowPrice(SceneObject& button, const Resources& price) {
  SimpleList<NeedResourceElement>(button).SetData(
      price, [](NeedResourceElement& element, const Ptr<Resource>& part) {
        element.Init(*part, ResourceElementType::price, true);
      });
  // FindOrAdd reuses the component of an earlier call, so a new price replaces the old
  // subscription.
  button.FindOrAdd<PriceFace>().Follow(price);
}

std::string EntityTitle(int entityId) {
  const std::string name = Localization::Loc(Localization::GetEntityNameTag(entityId));
  // With DebugUtils on, the name "Mill" and id 7 give "Mill (7)".
  return DebugController::Instance->DebugUtils ? Format("{} ({})", name, entityId) : name;
}

void PlayCitySound(AudioClipType sound) { CityAudioController::Instance->PlaySound(sound); }

void PointAt(TutorialStep& step, Button& button, const Pointing& how) {
  HoleOptions options{.side = how.side, .canPass = step.CanPass};
  // Black at half opacity; without darkens, the mask colour and scale keep the defaults of
  // HoleOptions.
  if (how.darkens) options.maskColor = Color{0, 0, 0, 0.5f}, options.sizeScale = 1;
  if (how.area) options.area = RectTransform::Of(*how.area);
  Hole& hole = step.CreateHole();
  hole.SetHoleType(how.hand ? HoleType::Hand : HoleType::Arrow);
  hole.SetTo(button, options);
}

void PointGuideHandAt(WindowedTutorialStep& step, Button& button, Vector2 offset, float angle) {
  step.UnlockChildren({button.Object()});
  Hole& hole = step.CreateHole();
  // The hole type is NoVisual because the hand spawned below does the pointing.
  hole.SetHoleType(HoleType::NoVisual);
  hole.SetTo(button, {.canPass = step.CanPass, .area = RectTransform::Of(button.Object())});
  Vestra::GuideHandClick::Spawn(button.Object(), {.offset = offset, .angle = angle});
}

}  // namespace Ostrel
