/*
 * Runs the window of a club through the life of its party, from the offer to the members who have
 * come. Init finds the party's configuration and subscribes to the club's state; from then on
 * Refresh picks the view and, once a party exists, follows its member list too. Purchases go
 * through the currency manager, and their callbacks act on the club or the party rather than on
 * the window. The window then catches up through the same events.
 */
#include "city/feature_windows/buildings/club_window.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/prices/speed_up_cost_db.h"
#include "city/config/progress/events_db.h"
#include "city/economy/currency_manager.h"
#include "city/entities/buildings/production_entities.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/buildings/reskin_window.h"
#include "city/hud/icons/icons_manager.h"
#include "city/hud/sprites/loadable_sprite.h"
#include "city/profile/profile_controller.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/social/windows/request_help_window.h"
#include "city/windows/widgets/avatar_behaviour.h"
#include "city/windows/widgets/timer_behaviour.h"
#include "city/windows/window_parts.h"
#include "core/constants/settings.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/canvas.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

// The first value is compared with the club's entity id. A club without a row here gets the
// generic click.
constexpr std::pair<int, AudioClipType> kSoundsOfClubs[] = {{7, AudioClipType::TennisPlaygroundOpen},
                                                            {54, AudioClipType::ClubOpen},
                                                            {82, AudioClipType::ClubOpen},
                                                            {213, AudioClipType::ClubOpen},
                                                            {55, AudioClipType::ConcertHallOpen},
                                                            {61, AudioClipType::VolleyballCourtOpen},
                                                            {76, AudioClipType::LoveShowOpen},
                                                            {78, AudioClipType::WeddingPalaceOpen},
                                                            {214, AudioClipType::FilmSetOpen},
                                                            {366, AudioClipType::StadiumOpen},
                                                            {3018, AudioClipType::WaterParkOpen}};

// Joins the party's localization id and an ending into a tag, such as "#" + id + "_PARTY_CAPTION".
std::string TextOfParty(const ClubEvent& event, std::string_view ending) {
  return Localization::Loc(Format("#{}{}", event.LocalizationId, ending));
}

}  // namespace

// --- A member

DESCRIBE(EventPanelBehaviour) {
  BASE(Component);
  FIELDS(TitleJob, Name, Avatar);
}

// Id and Index are kept because the window later looks for this pair to see whether a member
// already has a panel. The index also picks the job's text, so the first member gets the ending
// _JOB_0.
void EventPanelBehaviour::Init(int id, const ClubEvent& event, int index) {
  Id = id;
  Index = index;
  TitleJob->SetText(TextOfParty(event, Format("_JOB_{}", index)));
  // The player isn't looked up among the friends, so he needs a branch of his own.
  if (id == TheProfile().PlayerId) return ShowPlayer();
  const Ptr<Friend> guest = TheSocial().GetFriendById(id);
  SetShown(*Name, static_cast<bool>(guest));  // he may be no friend any more
  // Without a friend the panel still shows the job, and the avatar stays as the prefab has it.
  if (!guest) return;
  Name->SetText(guest->Name());
  Avatar->SetAvatar(guest->Avatar);
}

void EventPanelBehaviour::ShowPlayer() {
  ProfileController& player = TheProfile();
  Name->SetText(Localization::Loc("#ME"));
  Avatar->SetAvatar(player.Avatar());
  const Ref<SocialController> social = player.SocialController;
  if (!Vestra::Settings::Get().HasAccounts || social->IsLoggedIn(Socials::Facebook)) return;
  // The button is added to the avatar's parent only for a player who could still log in. The login
  // is owned by the social controller, so it doesn't depend on this panel.
  Avatar->Object().Parent()->Add<Button>().OnClick.Add(
      social, [social] { social->LogInAndResolve(Socials::Facebook).OwnedBy(social); });
}

// --- The window

DESCRIBE(EventWindowBehaviour) {
  BASE(BaseWindow);
  FIELDS(Title, DescFields, Item, rewardsIcons, StartPriceField, RewardCount, RewadPersonField,
         BotHirePriceField, SpeedUpField, Background, ReadyToStartHolder, StartedHolder, StartButton,
         SkinButton, MembersLayout, EventPanelBehaviourPrefab, InvitePanel, fullHousePanel, TimerBehaviour);
  OPERATIONS(StartEvent, CallFriend, SpeedUp, HireBot);
}

void EventWindowBehaviour::Init(const Ptr<ClubEntity>& club) {
  entity = club;
  // This comes before Refresh, which builds its texts and rewards from the party's data.
  clubEventData = TheDataBase().GetEventDataByBuildingId(club->Id());
  if (!clubEventData) Raise("The club {} has no party", club->Id());
  club->OnEntityStateChanged.Add(this, &EventWindowBehaviour::Refresh);
  IconsManager::Instance->SetItemIconToImage(*Item, clubEventData->Bonus->ItemId);
  for (const auto& icon : rewardsIcons)
    IconsManager::Instance->SetItemIconToImage(*icon, clubEventData->Bonus->ItemId);
  IconsManager::Instance->SetIconToImage(
      *Background, "Sprite/Windows/EventWindow/Backgrounds/" + clubEventData->Background);
  Title->SetText(TextOfParty(*clubEventData, "_PARTY_CAPTION"));
  StartPriceField->SetText(Localization::LocNumber(clubEventData->StartPrice));
  // A club may already be in the middle of a party when the window opens, so the first view is not
  // left to the next change of state.
  Refresh();
  ReskinWindow::Offer(*SkinButton, *club);
}

std::optional<TrackData> EventWindowBehaviour::GetTrackData() const {
  return TrackData{FirstSessionTrackName::build_party, clubEventData->EntityId};
}

AudioClipType EventWindowBehaviour::StartEventSound() const {
  for (const auto& [club, sound] : kSoundsOfClubs) {
    if (club == entity->Id()) return sound;
  }
  return AudioClipType::GenericClick;
}

void EventWindowBehaviour::Refresh() {
  // Taken once, when the first party state is seen. Without the check on eventState, later state
  // changes would subscribe to the members again and again. The party is kept after it ends.
  if (EventState* party = entity->StateAs<EventState>(); party && !eventState) {
    eventState = party;
    if (party->Timer) TimerBehaviour->SetTimer(*party->Timer);
    party->OnMembersChanged.Add(this, &EventWindowBehaviour::InProgressRefresh);
  }
  const bool isRunning = entity->IsIn(EntityStateType::Timer);
  // When the party is over, nothing can be bought for it any more.
  StartedHolder->FindOrAdd<CanvasGroup>().SetInteractable(isRunning);
  // In other states the last view stays as it was, with only the started part disabled above.
  if (!isRunning && !entity->IsIn(EntityStateType::Waiting)) return;
  // A running party opens with the club's own sound.
  OpenSound = isRunning ? StartEventSound() : AudioClipType::WindowOpen;
  UpdateWindow(isRunning);
  UpdateSpeedUpCost();
}

void EventWindowBehaviour::UpdateWindow(bool isRunning) {
  ReadyToStartHolder->SetActive(!isRunning);
  StartedHolder->SetActive(isRunning);
  SetShown(*StartButton, !isRunning);
  // The stem yields two tags: while the party runs, they end in _PARTY_DESCRIPTION_ACTIVE_TOP and
  // _PARTY_DESCRIPTION_ACTIVE_BOTTOM. Their texts are joined as two lines.
  const std::string stem = isRunning ? "_PARTY_DESCRIPTION_ACTIVE" : "_PARTY_DESCRIPTION";
  for (const auto& field : DescFields)
    field->SetText(TextOfParty(*clubEventData, stem + "_TOP") + "\n" +
                   TextOfParty(*clubEventData, stem + "_BOTTOM"));
  // Once there is a party, its real numbers replace the forecast below, which shows the full
  // length and the range of rewards.
  if (eventState) return InProgressRefresh();
  const int each = clubEventData->Bonus->Count();
  TimerBehaviour->TimeField->SetText(TimeFormatter::RunningTimeToString(
      clubEventData->Time, RunningTimeFormat::HHMMSS, StaticTimeFormat::SHORT));
  // From one member to a full house: with a bonus of 3 and a limit of 6 members it would read
  // 3-18.
  RewardCount->SetText(Format("{}-{}", each, each * EventState::MAX_EVENT_MEMBERS));
}

void EventWindowBehaviour::InProgressRefresh() {
  const std::vector<int> members = eventState->GetMembersList();
  const int each = clubEventData->Bonus->Count();
  const bool hasRoom = eventState->FreePlacesCount() > 0;
  // Three members with a bonus of 2 make 6.
  RewardCount->SetText(std::to_string(std::ssize(members) * each));
  // The price is looked up by the number of members, so it is asked for only while a place is
  // left.
  if (hasRoom) BotHirePriceField->SetText(std::to_string(BotPrice()));
  for (const auto& field : RewadPersonField) field->SetText(Format("+{}", each));
  InvitePanel->SetActive(hasRoom);
  fullHousePanel->SetActive(!hasRoom);
  for (int index = 0; const int id : members) {
    // Both values must match, as one id may fill several places. For members 7 and 7, the panel at
    // index 0 doesn't count for index 1, so a second one is made. Panels that match are left
    // alone.
    const auto isHis = [&](const auto& panel) { return panel->Id == id && panel->Index == index; };
    if (std::ranges::none_of(panels, isHis)) CreateNewPanel(id, index);
    ++index;
  }
}

void EventWindowBehaviour::CreateNewPanel(int id, int index) {
  SceneObject& panel = Instantiate(*EventPanelBehaviourPrefab, &*MembersLayout);
  // The new panel is already counted, so with 5 children it goes to index 3 and one older child
  // stays behind it at the end.
  panel.SetSiblingIndex(MembersLayout->ChildCount() - 2);
  panels.emplace_back(panel.Find<EventPanelBehaviour>())->Init(id, *clubEventData, index);
}

// The player who starts is a member already, so the first bot is priced by slot 0: with 3 members
// it is slot 2. The list must not be empty, and at() throws beyond the last slot.
int EventWindowBehaviour::BotPrice() const {
  return clubEventData->Slots.at(eventState->GetMembersList().size() - 1).Cost;
}

int EventWindowBehaviour::GetSpeedUpCost() const {
  return TheDataBase().SpeedUpCostDB->GetSpeedUpCost(eventState->TimeLeft(), SpeedUpCostType::events);
}

// Runs on each update, also before the party or without a timer, when there is no time left to
// price.
void EventWindowBehaviour::UpdateSpeedUpCost() {
  if (eventState && eventState->Timer) SpeedUpField->SetText(std::to_string(GetSpeedUpCost()));
}

// --- What is paid for happens also when the window has gone meanwhile

// It may begin or end while he buys what it costs.
static PayData UntilPartyChanges(ClubEntity& club) {
  // The three purchases below share this: a change of the club's state gives the signal to cancel.
  return {.CancelObservable = club.EntityStateChangedObservable().Signal()};
}

void EventWindowBehaviour::StartEvent() {
  // All that is needed is copied or held by the callback, which never touches the window.
  const auto onPaid = [club = Ref(*entity), party = clubEventData,
                       sound = StartEventSound()](PayResult paid) {
    if (paid != PayResult::Success) return;
    // The end is counted from the moment of payment, not from the click, so time spent on buying
    // doesn't shorten the party.
    club->InitEvent(party, DateTime::Now() + party->Time, {}, true);
    PlayCitySound(sound);
  };
  TheCurrencies().TryToBuyStartEvent(clubEventData->Id, {entity, onPaid}, UntilPartyChanges(*entity));
}

void EventWindowBehaviour::SpeedUp() {
  const auto onPaid = [window = Ref(*this), party = Ref(*eventState)](PayResult paid) {
    if (paid != PayResult::Success) return;
    party->FinishTimer();
    // The window may be gone by now, whereas the party is finished in either case.
    if (window) window->Close();
  };
  TheCurrencies().TryToBuySpeedUpEvent(entity->SceneId, clubEventData->Id, GetSpeedUpCost(),
                                       {eventState, onPaid}, UntilPartyChanges(*entity));
}

void EventWindowBehaviour::HireBot() {
  const auto onPaid = [party = Ref(*eventState)](PayResult paid) {
    // Nothing is redrawn here; the window follows through OnMembersChanged.
    if (paid == PayResult::Success) party->HireBot();
  };
  TheCurrencies().TryToBuyEventBot(clubEventData->Id, BotPrice(), {eventState, onPaid},
                                   UntilPartyChanges(*entity));
}

void EventWindowBehaviour::CallFriend() {
  // These values are read at the click, so the count is that of the members at this moment.
  RequestHelpWindow::OpenWindow({.ItemId = clubEventData->Bonus->ItemId,
                                 .Count = static_cast<int>(eventState->GetMembersList().size()),
                                 .Value = 5,
                                 .IsItem = false,
                                 .EventId = clubEventData->Id,
                                 .WithBot = false});
}

void EventWindowBehaviour::OnClose() { TimerBehaviour->Clear(); }

}  // namespace Ostrel
