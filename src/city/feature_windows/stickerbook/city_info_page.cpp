/*
 * Fills the player's card from the profile and writes edits back to it. OnInit draws everything
 * once and then ties the Update methods to the profile's events, so a change made elsewhere
 * reaches the card by the same path. Typed text passes through FilterUserInput before it is
 * stored. The avatar tooltip writes only the chosen name to the profile, whose avatar event is
 * tied to the redraw here. The tutorial step waits on OnNameEdited, which the name field raises
 * after each edit.
 */
#include "city/feature_windows/stickerbook/city_info_page.h"

#include "city/config/database/data_base_controller.h"
#include "city/config/progress/levels_db.h"
#include "city/economy/population.h"
#include "city/feature_windows/rewards/level_rewards.h"
#include "city/hud/audio/audio_components.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/profile/profile_controller.h"
#include "city/social/social_controller.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/in_time_tutorial_controller.h"
#include "city/tutorials/library/feature_tutorials.h"
#include "city/tutorials/tutorial_lock.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/part_award_element.h"
#include "city/windows/window_parts.h"
#include "core/helpers/scene_objects.h"
#include "core/resources/resources_manager.h"
#include "core/text/blanks.h"
#include "core/widgets/bubbleup_notice.h"
#include "merge/guide/guide_hand.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "social/profile/profile_popups.h"
#include "social/profile/town_profile.h"

namespace Ostrel {

using namespace platform;

namespace {

// Text that needs shaping is shaped first, so the stop list sees the shaped form and the result
// keeps it.
std::string FilterUserInput(const std::string& value) {
  return TheDataBase().ChinaStopList->GetClearString(NeedsShaping(value) ? ShapeArabic(value) : value);
}

}  // namespace

DESCRIBE(CityInfoPage) {
  BASE(StickerbookPage);
  FIELDS(avatarsTooltipPrefab, avatarsTooltipLayout, avatarsTooltipButton, avatar, nameInput, namePencil,
         cityNameInput, greetingInput, experienceSlider, experienceTextField, levelText, maxLevelDes,
         populationSlider, populationTextField, content, line, canvasgroup);
}

void CityInfoPage::OnInit() {
  using Self = CityInfoPage;
  ProfileController& profile = TheProfile();
  UpdateAvatar();
  UpdateExperience();
  UpdatePopulation();
  // The text is set before the listener is added, so filling the field cannot be taken for an edit
  // by the player.
  const auto bind = [&](InputField& field, const std::string& text, auto onEndEdit) {
    field.SetText(text);
    typingSounds_.push_back(New<AudioInputField>(field));
    field.OnEndEdit.Add(this, onEndEdit);
  };
  bind(*nameInput, profile.Name, &Self::OnNameEndEdit);
  bind(*cityNameInput, profile.CityName, &Self::OnCityNameEndEdit);
  bind(*greetingInput, profile.Greeting, &Self::OnGreetingEndEdit);
  avatarsTooltipButton->OnClick.Add(this, &Self::OnClickAvatarsTooltip);
  profile.OnAvatarChanged.Add(this, &Self::UpdateAvatar);
  profile.Level->OnExperienceChanged.Add(this, &Self::UpdateExperience);
  profile.Population->OnMaxPopulationChange.Add(this, &Self::UpdatePopulation);
  profile.Population->OnCurrentPopulationChange.Add(this, &Self::UpdatePopulation);
}

void CityInfoPage::OnOpenComplete() {
  InTimeTutorialController::TryStartOneShotTutorial<StickerbookCityInfoTutorial>(
      InTimeTutorialController::STICKERBOOK_CITY_INFO);
}

void CityInfoPage::OnWindowClose() {
  // The list is emptied as it is walked, so each sound is removed once even if closing is reported
  // again.
  for (const auto& sound : std::exchange(typingSounds_, {})) sound->Remove();
  Untie();
}

void CityInfoPage::OnNameEndEdit(const std::string& value) {
  if (!ProfileController::Instance) return;  // an edit ends also when the game does
  using Vestra::SetNicknamePopup;
  const std::string name = FilterUserInput(value);
  // Three outcomes: a changed name of good length is stored, a changed name of bad length only
  // brings the warning, and an unchanged one does nothing. The length is measured on the typed
  // text without its outer blanks.
  if (name != TheProfile().Name && SetNicknamePopup::HasGoodLength(Vestra::WithoutBlanksAround(value))) {
    Vestra::TownProfile::NoteNameChosen();
    TheProfile().SetName(name);
  } else if (name != TheProfile().Name) {
    Vestra::BubbleupNoticeView::Toast(SetNicknamePopup::LengthWarning());
  }
  // Puts back the stored name, which undoes a refused one and shows the filtered form of an
  // accepted one.
  nameInput->SetText(TheProfile().Name);
  // Raised for refused and unchanged names too, so the tutorial step that waits for it cannot get
  // stuck on them.
  OnNameEdited();
}

void CityInfoPage::OnCityNameEndEdit(const std::string& value) {
  if (!ProfileController::Instance) return;
  const std::string name = FilterUserInput(value);
  if (name == TheProfile().CityName) return;
  cityNameInput->SetText(name);
  TheProfile().RenameCity(name);
}

void CityInfoPage::OnGreetingEndEdit(const std::string& value) {
  if (!ProfileController::Instance) return;
  greetingInput->SetText(FilterUserInput(value));
  TheProfile().SetGreeting(greetingInput->GetText());
}

void CityInfoPage::UpdateAvatar() { avatar->SetAvatar(TheProfile().Avatar()); }

void CityInfoPage::UpdateExperience() {
  const Level& level = *TheProfile().Level;
  const Ptr<LevelData> row = level.CurrentLevelData();
  levelText->SetText(std::to_string(row->Level));
  if (const std::optional<int> needed = level.ExpToNextLevel()) {
    // A level with a next one must have this total, or value() throws. With a total of 200 and 50
    // still needed, the text is "150/200" and the slider stands at 0.75.
    const int total = row->TotalExpToNextLevel.value();
    experienceTextField->SetText(Format("{}/{}", total - *needed, total));
    experienceSlider->SetValue(1 - static_cast<float>(*needed) / static_cast<float>(total));
  } else {
    experienceTextField->SetText("MAX");
    experienceSlider->SetValue(1);
  }
  UpdateLevelReward();
}

void CityInfoPage::UpdateLevelReward() {
  // Runs before the return below, so the rewards of the last level do not stay on view at the top.
  // The pattern in line must not be a child of content, or it would be destroyed here too.
  Utils::DestroyAllChildren(*content);
  const Level& level = *TheProfile().Level;
  const int now = level.Value.Get();
  // At 149 the rewards for reaching 150 are shown; at 150, or when no further experience is asked
  // for, the note about the top level takes their place.
  const bool isAtTop = now >= MAX_LEVEL || !level.ExpToNextLevel();
  maxLevelDes->SetActive(isAtTop);
  if (isAtTop) return;
  const auto prefab = ResourcesManager::Instance->LoadAsset<Template>(PATH_PREFAB_REWARD);
  const auto add = [&]() -> PartAwardElement& {
    // A divider goes before each element but the first, so three rewards give five children. The
    // copy is switched on whatever the state of its pattern.
    if (content->ChildCount() > 0) Instantiate(*line, &*content).SetActive(true);
    PartAwardElement& element = *Instantiate(*prefab, &*content).Find<PartAwardElement>();
    element.ResetAlpha();
    return element;
  };
  const LevelRewards rewards{now, now + 1};
  for (const Ptr<Resource>& award : rewards.CityAwards()) add().Init(*award, false);
  for (const auto& [type, count] : rewards.MergeItems()) add().Init(type, false, count);
}

void CityInfoPage::UpdatePopulation() {
  const Population& people = *TheProfile().Population;
  // The maximum is raised to at least 1 for the division only: 0 of 0 gives an empty slider, while
  // the text still says "0/0".
  populationSlider->SetValue(static_cast<float>(people.Current()) /
                             static_cast<float>(std::max(1, people.Max())));
  populationTextField->SetText(Format("{}/{}", people.Current(), people.Max()));
}

void CityInfoPage::OnClickAvatarsTooltip() {
  auto& tooltip = *Instantiate(*avatarsTooltipPrefab, &*avatarsTooltipLayout).Find<AvatarsTooltip>();
  // Hides the group while the tooltip is open; the callback passed below sets its alpha back to 1
  // when the tooltip is destroyed.
  canvasgroup->SetAlpha(0);
  tooltip.Init({canvasgroup, &CanvasGroup::SetAlpha}, {avatarsTooltipButton->Object()});
}

// --- For tutorials

void CityInfoPage::TutorialStep::OnStartWindowStep() {
  if (type == TutorialStepType::AnyClick) return WaitAnyClickToFinish();
  auto& page = PageOf<CityInfoPage>(StickerbookPageType::CityInfo);
  SceneObject& name = page.nameInput->Object();
  waiting_ = page.OnNameEdited.Add(this, [this] { Finish(); });
  UILock->UnlockChild(name);
  const Vector2 screen{1080, 1920};
  // The shares of the 1080 by 1920 screen come to an offset of 140.4 across, and a move to 172.8
  // across and -57.6 in height.
  Vestra::GuideHandClick::Spawn(
      name, {.offset = screen * Vector2(0.13f, 0), .moveTo = screen * Vector2(0.16f, -0.03f)});
  CreateHole().SetTo(*page.namePencil, {.area = RectTransform::Of(name)});
}

void CityInfoPage::TutorialStep::OnEndStep() {
  // Set only by the renaming step, so a step that waits for any click leaves the guide hand alone.
  if (waiting_) {
    waiting_->Cut();
    Vestra::GuideHandClick::Despawn();
  }
  WindowedTutorialStep::OnEndStep();
}

// --- Choosing a picture

DESCRIBE(AvatarsTooltip) {
  BASE(TooltipPanel);
  FIELDS(avatarItemPrefab, avatarsLayout, avatarsGroup, avatarSprites);
}

void AvatarsTooltip::Init(Vestra::Callback<float> action, const OpenButtons& openButtons) {
  Init(openButtons);
  // Tied to destruction and not to a button, so the group reappears however the tooltip goes away.
  OnDestroyed.Add(this, [action] { action(1); });
  const auto facebook = TheSocial().GetSocial(Socials::Facebook);
  // The Facebook picture comes first, and only when that network is there and has an avatar; the
  // built-in ones follow in their listed order.
  if (facebook && facebook->Avatar()) CreateAvatarItem(facebook->Avatar());
  for (const Ptr<Sprite>& picture : avatarSprites) CreateAvatarItem(New<AssetSprite>(picture));
}

void AvatarsTooltip::CreateAvatarItem(Ptr<LoadableSprite> sprite) {
  Instantiate(*avatarItemPrefab, &*avatarsLayout).Find<AvatarItem>()->Init(std::move(sprite), *avatarsGroup);
}

DESCRIBE(AvatarItem) {
  BASE(Component);
  FIELDS(avatar, selectedAvatar, fbIcon);
}

void AvatarItem::Init(Ptr<LoadableSprite> sprite, ToggleGroup& group) {
  // The sprite's name is the key for everything here: it names the object, decides on the Facebook
  // icon, and is compared with and saved as the player's AvatarName.
  const std::string name = sprite->Name();
  Object().SetName(name);
  avatar->SetAvatar(sprite);
  selectedAvatar->SetAvatar(sprite);
  fbIcon->SetActive(name == "facebook");
  Toggle& toggle = *Object().Find<Toggle>();
  toggle.SetGroup(group);
  toggle.SetOn(name == TheProfile().AvatarName);
  // Added after SetOn, so marking the present picture does not count as a choice. Switching off is
  // ignored, since the toggle that goes on brings the new name.
  toggle.OnValueChanged.Add(this, [name](bool isOn) {
    if (isOn) TheProfile().SetAvatarName(name);
  });
}

}  // namespace Ostrel
