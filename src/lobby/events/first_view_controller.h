#pragma once

#include <string>

#include "core/results/callback.h"
#include "platform/container/need.h"
#include "platform/container/roles.h"
#include "platform/loop/task.h"
#include "platform/stream/stream.h"

namespace Vestra {

class DeepLinkRewardController;
class GDELobbyEventData;
class LobbyEventController;
class QuestController;
class SceneDisposable;
class UserData;

// When the player last saw a view, by its name. The save keeps it.
namespace SeenMarkers {
bool Has(std::string_view name);
void Set(const std::string& name);
bool HasCooled(std::string_view name, int hours);  // also when he never saw it
}  // namespace SeenMarkers

// Greets the player once the lobby is ready: with the ends of events that are over, notices of those that
// come, and an offer. What is not due yet is watched for.
class FirstViewController final : public platform::Implements<platform::IInitialize> {
 public:
  static inline platform::Ref<FirstViewController> Instance;
  FirstViewController() { Instance = *this; }

  void Initialize() override;
  platform::Task<> StartInitializeAsync();
  static platform::Task<> WaitSceneGameAsync();

  // --- The steps. True: it has opened something, a notice was due, or an offer waits for its turn.
  bool ShowStarterPack();
  bool ShowMysteryIsland();
  bool ShowShopAdvancedPopups();
  bool ShowLobbyEventNoticePopups();
  void ShowHalloweenEnd();
  bool ShowLobbyEventEndPopups();
  bool ShowPeriodicalEventPopups();
  bool TryShowNewProfilePopup();

  void StartObserveLobbyEventDialogue();  // each event opens with a conversation, once
  // That conversation now, unless it has been held: whatever else is told of the event comes after it.
  platform::Task<> TellOpening(platform::Ref<GDELobbyEventData> event);

 private:
  using Event = GDELobbyEventData;

  platform::Task<bool> IntroduceBoosterPack();
  platform::Task<> ShowFirst(bool isShowBoosterPack);
  void ShowBoosterPack();
  bool ShowOffers();
  platform::Task<> Offer(std::string view, bool (FirstViewController::*stands)() const);
  bool IsStarterPackDue() const;
  bool IsIslandDue() const;
  void ShowBingoEndPopups();
  platform::Task<> ShowInTurn(Callback<> show);
  platform::SignalStream QuestsAndDays() const;
  static void ShowNoticePopup(const Event& event);
  bool ShowEndOf(const Event& event);

  bool AwaitsDialogue(const Event& event) const;
  bool NeedToStartDialogue() const;
  bool CheckStartDialogue();
  platform::Task<> PlayStartDialogue(platform::Ref<Event> event);
  void SetSpecific(const Event& event);
  void PutUpEasterGate();

  platform::Need<UserData> _userData;
  platform::Need<QuestController> _questManager;
  platform::Need<LobbyEventController> _lobbyEventManager;
  platform::Need<DeepLinkRewardController> _deepLinkRewardController;
  platform::Need<SceneDisposable> _disposable;
  bool isDialogueDue_ = false;  // an event is about to open with its conversation
};

}  // namespace Vestra
