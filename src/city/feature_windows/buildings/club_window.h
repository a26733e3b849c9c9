/*
 * Declares the window of a club's party and the panel that stands for one member in it. The window
 * keeps the club and its party's configuration from Init on, while the running party is picked up
 * later by Refresh. Panels are added as members arrive, and the public handlers are bound to
 * buttons by name through Describe.
 */
#pragma once

#include "city/windows/base_window.h"

namespace platform {
class Image;
class Template;
class Text;
}  // namespace platform

namespace Ostrel {

class AvatarBehaviour;
class ClubEntity;
class ClubEvent;
class EventState;
class TimerBehaviour;

// One member of a party, with his part in it.
class EventPanelBehaviour final : public platform::Component {
 public:
  static void Describe(platform::Description<EventPanelBehaviour>);

  void Init(int id, const ClubEvent& event, int index);
  // Together they identify a panel; an id alone may occur twice.
  int Id = 0, Index = 0;

 private:
  void ShowPlayer();

  platform::Ref<platform::Text> TitleJob, Name;
  platform::Ref<AvatarBehaviour> Avatar;
};

// The window of a club: what its party costs and brings, or who has come so far.
class EventWindowBehaviour final : public BaseWindow, public IWindowFromData<platform::Ptr<ClubEntity>> {
 public:
  static void Describe(platform::Description<EventWindowBehaviour>);
  static constexpr std::string_view PREFAB_PATH = "Prefabs/UI/Windows/EventWindow/EventWindow";

  using BaseWindow::Init;
  void Init(const platform::Ptr<ClubEntity>& club) override;
  std::optional<TrackData> GetTrackData() const override;

  void StartEvent();
  void CallFriend();
  void SpeedUp();
  void HireBot();

 private:
  // The price depends on the time left, so it has to be renewed while the window is open.
  void OnUpdate() override { UpdateSpeedUpCost(); }
  void OnClose() override;
  AudioClipType StartEventSound() const;
  // Runs from Init and again on each change of the club's state, so it must bear repetition.
  void Refresh();
  void UpdateWindow(bool isRunning);
  void InProgressRefresh();
  void CreateNewPanel(int id, int index);
  void UpdateSpeedUpCost();
  int GetSpeedUpCost() const;
  // Needs a party with at least one member.
  int BotPrice() const;

  platform::Ref<platform::Text> Title, StartPriceField, RewardCount, BotHirePriceField, SpeedUpField;
  std::vector<platform::Ref<platform::Text>> DescFields, RewadPersonField;
  platform::Ref<platform::Image> Item, Background;
  std::vector<platform::Ref<platform::Image>> rewardsIcons;
  platform::Ref<platform::SceneObject> ReadyToStartHolder, StartedHolder, MembersLayout, InvitePanel;
  platform::Ref<platform::SceneObject> fullHousePanel;  // in place of the invitations
  platform::Ref<platform::Button> StartButton, SkinButton;
  platform::Ptr<platform::Template> EventPanelBehaviourPrefab;
  platform::Ref<Ostrel::TimerBehaviour> TimerBehaviour;

  platform::Ptr<ClubEntity> entity;
  platform::Ptr<ClubEvent> clubEventData;
  platform::Ptr<EventState> eventState;  // empty before the party
  // Only ever grows while the window lives, one panel for each pair of id and index.
  std::vector<platform::Ref<EventPanelBehaviour>> panels;
};

}  // namespace Ostrel
