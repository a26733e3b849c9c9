/*
 * Runs the HUD seen while visiting a friend's city or that of a recommended player. Init fills in
 * the visited person and subscribes to the visit's events; UpdateView then picks between the help
 * panel for friends and the recommendation panel for others. Each use of help removes one piece of
 * energy and refreshes the tray, the home button and the card for the next friend. CanStillHelp is
 * the shared test behind the last two, and the state of the visit itself lives in
 * FriendProfileController.
 */
#include "city/hud/panels/hud_friend.h"

#include "city/config/languages/localization.h"
#include "city/config/languages/localization_component.h"
#include "city/entities/entity.h"
#include "city/entities/entity_behaviour.h"
#include "city/feature_windows/locations/map_window.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/hud/ways_out.h"
#include "city/profile/friend_profile_controller.h"
#include "city/social/friend.h"
#include "city/social/windows/friend_dialogs.h"
#include "city/social/windows/friend_elements.h"
#include "city/windows/tooltips/tooltip_panel.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/element_number_field.h"
#include "city/windows/widgets/map_award_element.h"
#include "core/resources/resources_manager_ext.h"
#include "platform/draw/text/reading.h"
#include "platform/object/described.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(HUDFriend) {
  BASE(HudBase);
  FIELDS(EnergyPanel, CityNameField, FriendName, FriendAvatar, FriendLevel, RemoveButton, ThanksMessage);
  FIELDS(HomeButton, BlueHomeButtonBg, GoldenHomeButtonBg, GreetingButton, AvatarButton);
  FIELDS(RecommendedFriendPanel, NextFriendElement, NextBestFriendElement);
  OPERATIONS(RemoveFriend, OpenSocials, OpenMap, OnHomeClick);
}

void HUDFriend::Init(Friend& visited) {
  HudBase::Init();
  // Set before anything below, because IsFriend and UpdateView read it.
  friend_ = visited;
  CityNameField->SetText(visited.CityName);
  // A person without a personal name gets no name field at all, and the empty text replaces
  // whatever stood there.
  FriendName->Object().SetActive(visited.PersonalName.has_value());
  FriendName->SetText(visited.PersonalName.value_or(""));
  FriendLevel->SetAsFunc([level = visited.Level] { return Localization::LocNumber(level); });
  FriendAvatar->SetAvatar(visited.Avatar);
  RecommendedFriendPanel->Object().SetActive(!IsFriend());
  RecommendedFriendPanel->Init(visited);
  UpdateView();

  FriendProfileController& visit = *FriendProfileController::Instance;
  AvatarButton->OnClick.Add(this, &HUDFriend::OnGreetingButtonClicked);
  GreetingButton->OnClick.Add(this, &HUDFriend::OnGreetingButtonClicked);
  // On a China device the greeting waits behind this button, which is shown if there is a text.
  // Elsewhere the button starts hidden and the panel opens by itself on the next line.
  GreetingButton->Object().SetActive(!visit.Greeting.empty() && Localization::IsChinaDevice);
  if (!Localization::IsChinaDevice) OpenGreetingPanel(false);

  UntilClose(visit.OnHelpEnergyUsed.Add(this, &HUDFriend::OnHelpEnergyUsed));
  UntilClose(visit.OnFriendCanAcceptHelpChanged.Add(this, [this] {
    TryToShowNextFriendButton(true);
    UpdateHomeButton();
  }));
  UntilClose(visited.OnStatusChanged.Add(this, &HUDFriend::UpdateView));
  // The base decides about the lobby's canvas by whether this is a visit, so it is asked again
  // here.
  CheckEditorModeChange();
  // UpdateView has already placed the card without animation; when no help can be accepted from
  // the start, it is shown again with it.
  if (!visit.FriendCanAcceptHelp()) TryToShowNextFriendButton(true);
}

bool HUDFriend::IsFriend() const { return friend_->Status() == FriendStatus::Friend; }

// Both the person and the visit must still allow help; either one failing ends it.
bool HUDFriend::CanStillHelp() const {
  return friend_->CanBeHelped() && FriendProfileController::Instance->FriendCanAcceptHelp();
}

// Runs at the start and again whenever the person's status changes, so a recommended player who
// becomes a friend gets the energy panel during the visit.
void HUDFriend::UpdateView() {
  if (IsFriend()) {
    RecommendedFriendPanel->Object().SetActive(false);
    EnergyPanel->Init(friend_->HelpEnergyLeft);
    UpdateEnergyTray();
    // Must come before the next line, which reads the NextFriend chosen here.
    FriendProfileController::Instance->SelectNextFriend();
    TryToShowNextFriendButton(false);
  } else {
    RecommendedFriendPanel->UpdateView();
  }
  UpdateHomeButton();
  EnergyPanel->Object().SetActive(IsFriend());
  RemoveButton->Object().SetActive(friend_->CanRemove());
}

// Nothing lies on it after the last help.
void HUDFriend::UpdateEnergyTray() {
  // Just the image is switched off; the panel's object stays active.
  EnergyPanel->Object().Find<Image>()->SetEnabled(static_cast<bool>(EnergyPanel->GetNext()));
}

// It turns golden when there is nothing left to do here.
void HUDFriend::UpdateHomeButton() {
  // A friend with help left keeps the blue background, and one with none left gets the golden one.
  // Someone who is not a friend always has blue.
  const bool isDone = IsFriend() && !CanStillHelp();
  GoldenHomeButtonBg->SetActive(isDone);
  BlueHomeButtonBg->SetActive(!isDone);
}

void HUDFriend::OnHelpEnergyUsed(Entity& entity) {
  // The flying award needs something on the map to start from; without it the energy is still
  // taken off below.
  if (entity.EntityBehaviour)
    MaterialElement::Create().Init(0, AwardType::friendEnergy, *entity.EntityBehaviour, true);
  // The piece has to go before UpdateEnergyTray asks whether another is left.
  EnergyPanel->Remove(1);
  UpdateEnergyTray();
  TryToShowNextFriendButton(true);
  UpdateHomeButton();
}

void HUDFriend::TryToShowNextFriendButton(bool showAnimation) {
  const Ptr<Friend> next = FriendProfileController::Instance->NextFriend;
  // Both cards are hidden first, so at most one is visible afterwards and an early return leaves
  // none.
  for (const auto& card : {NextFriendElement, NextBestFriendElement}) card->Object().SetActive(false);
  if (!IsFriend() || CanStillHelp() || !next) return;
  // A recently active friend gets the best-friend card, any other the plain one.
  const auto card = next->IsRecentActive() ? NextBestFriendElement : NextFriendElement;
  card->Object().SetActive(true);
  card->Init(next, showAnimation);
}

void HUDFriend::OnGreetingButtonClicked() {
  // The button is hidden while the panel is open and comes back through OnDestroyed, so it cannot
  // open a second panel meanwhile.
  GreetingButton->Object().SetActive(false);
  OpenGreetingPanel(false);
}

void HUDFriend::OpenGreetingPanel(bool autoClose) {
  const std::string& greeting = FriendProfileController::Instance->Greeting;
  if (greeting.empty()) return;
  const auto panel = ResourcesManagerExt::InstantiatePrefab<TooltipPanel>(
      *ResourcesManager::Instance, GREETING_MESSAGE_PREFAB_PATH, &*TopPanel);
  const auto untilRead = TimeSpan::Seconds(SecondsToRead(greeting, 2));
  // The reading time is passed on just for autoClose. Both calls in this class give false, so the
  // panel receives no time.
  panel->Init(autoClose ? std::optional(untilRead) : std::nullopt, {AvatarButton->Object()});
  // Also brings the button out where Init had hidden it, so a greeting that opened by itself can
  // be read again.
  panel->OnDestroyed.Add(GreetingButton, [button = GreetingButton] { button->Object().SetActive(true); });
  panel->Object().FindBelow<Text>()->SetText(greeting);
}

void HUDFriend::OpenSocials() { OpenSocialWindow(); }

void HUDFriend::OnHomeClick() { FriendProfileController::Instance->LeaveFriendCity(); }

// A visit can be left at any time, so this reports true without a condition.
bool HUDFriend::GoBack() {
  OnHomeClick();
  return true;
}

// Removes nothing by itself; it opens the dialog, and a change of status would reach the view
// through OnStatusChanged.
void HUDFriend::RemoveFriend() { FriendDialog::OpenRemoveFriendDialog(*friend_); }

void HUDFriend::OpenMap() { MapWindow::AddToQueue(true); }

}  // namespace Ostrel
