/*
 * Declares the player's card, its tutorial step, and the tooltip with the pictures to choose from.
 * The page opens the tooltip and hands it a callback; the tooltip builds one AvatarItem per
 * picture, and these write the choice to the profile without going back through the page.
 */
#pragma once

#include "city/feature_windows/stickerbook/stickerbook_window.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class InputField;
class RectTransform;
class Slider;
class Template;
class Text;
class ToggleGroup;
}  // namespace platform

namespace Ostrel {

class AudioInputField;
class LoadableSprite;

// The player's card: his picture and names, his level with what it brings, and his people.
class CityInfoPage final : public StickerbookPage {
 public:
  static void Describe(platform::Description<CityInfoPage>);
  static constexpr std::string_view PATH_PREFAB_REWARD = "Prefabs/UI/Windows/LevelUpWindows/RewardElement";
  // From this level on no next rewards are looked up, even if the level data still asks for
  // experience.
  static constexpr int MAX_LEVEL = 150;
  enum class TutorialStepType { AnyClick, RenameUser };
  class TutorialStep;

  StickerbookPageType Type() const override { return StickerbookPageType::CityInfo; }
  void OnOpenComplete() override;
  void OnWindowClose() override;

  // Raised at the end of each edit of the name, after the field has been set to the stored name,
  // whether or not the name changed.
  platform::Event<> OnNameEdited;

 private:
  void OnInit() override;
  void OnClickAvatarsTooltip();
  void OnNameEndEdit(const std::string& value);
  void OnCityNameEndEdit(const std::string& value);
  void OnGreetingEndEdit(const std::string& value);
  void UpdateAvatar();
  void UpdateExperience();
  void UpdateLevelReward();
  void UpdatePopulation();

  platform::Ptr<platform::Template> avatarsTooltipPrefab;
  // content is emptied and refilled with rewards on each change of experience, so nothing lasting
  // may be put under it; line is the pattern for the dividers.
  platform::Ref<platform::SceneObject> avatarsTooltipLayout, content, line, maxLevelDes;
  platform::Ref<platform::Button> avatarsTooltipButton;
  platform::Ref<AvatarBehaviour> avatar;
  platform::Ref<platform::InputField> nameInput, cityNameInput, greetingInput;
  platform::Ref<platform::RectTransform> namePencil;
  platform::Ref<platform::Slider> experienceSlider, populationSlider;
  platform::Ref<platform::Text> experienceTextField, levelText, populationTextField;
  // Transparent for as long as the avatar tooltip is there.
  platform::Ref<platform::CanvasGroup> canvasgroup;

  // Held from OnInit until the window closes, when each is removed from its field.
  std::vector<platform::Ptr<AudioInputField>> typingSounds_;
};

class CityInfoPage::TutorialStep final : public StickerbookPageStep {
 public:
  explicit TutorialStep(TutorialStepType type)
      : StickerbookPageStep(StickerbookWindow::PREFAB_PATH), type(type) {}

 private:
  void OnStartWindowStep() override;
  void OnEndStep() override;

  const TutorialStepType type;
  // Empty unless the step waits for a name; OnEndStep relies on that to know whether there is a
  // guide hand to take away.
  platform::Ptr<platform::Tie> waiting_;
};

class AvatarsTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<AvatarsTooltip>);

  using TooltipPanel::Init;
  void Init(Vestra::Callback<float> action, const OpenButtons& openButtons);  // told 1 when it has gone

 private:
  void CreateAvatarItem(platform::Ptr<LoadableSprite> sprite);

  platform::Ptr<platform::Template> avatarItemPrefab;
  platform::Ref<platform::SceneObject> avatarsLayout;
  platform::Ref<platform::ToggleGroup> avatarsGroup;
  // The choices offered to every player; the Facebook picture is not among them and is added at
  // run time.
  std::vector<platform::Ptr<platform::Sprite>> avatarSprites;
};

// The toggle beside it chooses its picture for the player.
class AvatarItem final : public platform::Component {
 public:
  static void Describe(platform::Description<AvatarItem>);

  void Init(platform::Ptr<LoadableSprite> sprite, platform::ToggleGroup& group);

 private:
  // Both get the same sprite.
  platform::Ref<AvatarBehaviour> avatar, selectedAvatar;
  platform::Ref<platform::SceneObject> fbIcon;
};

}  // namespace Ostrel
