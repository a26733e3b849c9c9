#pragma once

#include <deque>

#include "city/tutorials/tutorial_step.h"
#include "core/geometry/vector2i.h"
#include "core/results/singletons.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class Entity;
class Hole;
class InTimeTutorialController;
class ResourceType;
class TutorialAssistElement;
enum class AwardType;
enum class EntityClass;

// Plays the city's tutorials, one at a time and step by step.
class TutorialController final : public Vestra::SingletonBehaviour<TutorialController> {
 public:
  static void Describe(platform::Description<TutorialController>);
  using Tutorial = platform::Ptr<BaseTutorial>;

  void Init();  // when the city has loaded
  void Dispose();

  bool IsActive() const { return isActive_; }
  static bool IsHandFull();  // he is moving or placing something
  // One that meets another is lost, unless it can be queued. Then it waits for his hand, too.
  void StartTutorial(Tutorial tutor, bool canBeQueried = false, bool waitWindowClose = false);
  void StartTutorialAfterWindowsShown(Tutorial tutorial);
  void QueueTutorial(Tutorial tutor) { queue.push_back(std::move(tutor)); }
  void EndCurrentTutorial(bool skip = false);
  void CheckQueue();
  const platform::Ptr<TutorialStep>& CurrentStep() const { return currentStep; }

  bool IsThisNextWindow(std::string_view windowName) const;  // the only kind that may open meanwhile
  bool IsTutorsInQuery() const { return !queue.empty(); }
  template <class Kind>
  bool IsTutorialInQueueOrActive() const {
    for (const Tutorial& waiting : queue)
      if (dynamic_cast<const Kind*>(waiting.Get())) return true;
    return dynamic_cast<const Kind*>(currentTutorial.Get());
  }

  platform::Event<> OnStartTutorial, OnTutorialFinished;
  platform::Event<> OnInactive;  // one has ended, and none has followed it
  platform::SignalStream LastTutorialClosed() const { return LastTutorialClosedSubject; }
  platform::SignalStream NoTutorialInQueueOrOpenObservable();  // once; at once when it is so

  // --- The first one of a new player
  bool IsFirstStartTutorialFinished() const { return firstStartTutorialFinished; }
  void SetFirstStartTutorialFinished(bool finished);
  bool firstStartTutorialFinished = false;
  platform::Event<> OnStartTutorFinished;
  platform::SignalStream StartTutorFinishedObservable();  // once; at once when it is so
  void StartFirstStartTutorialIfNotFinished();

  bool IsInitRequestCompleted = false;
  platform::Event<> OnInitRequestCompleted;
  void InitRequestCompleted();

  platform::Ref<Ostrel::Hole> Hole;  // there from Init on
  void DestroyCanvasHole();
  void SetHoleToMap(Vestra::Vector2i target, Vestra::Vector2i size);  // marks these cells instead

  platform::Ptr<Ostrel::InTimeTutorialController> InTimeTutorialController;  // once the game has loaded

  // --- The way to something, in tutorial_entries.cpp. Each is lost when another tutorial is running.
  void EntityShow(int id, std::optional<bool> existing = {}, bool mergeHandClick = false);
  void StartShowBuilding(Entity& entity);
  void StartShowBuilding(int entityId);
  void StartShowAnyEntity(EntityClass type, bool finished, bool canBeMapObject);
  void StartShowBuildingsForPopulation();
  void StartCollectFromBuilding(int entityId);  // 0: any
  void StartCollectFromHouse(int itemId);
  void StartProduction(int entityId, int id, bool isComplete);
  void StartProductionWithHelp(int id, int productionId);
  void ProduceEarn(AwardType currencyType);
  void ProduceEarn(int id);
  void StartResourceTutorial(AwardType type);
  void StartResourceTutorial(const ResourceType& resourceType);
  void StartShowExpansion(int id);
  void OpenLocation(std::string_view id);
  void StartZoomTutorial();
  void StartMoveEntityTutorial();
  void StartRotateEntityTutorial();
  void ShowQuest(int id);
  void StartBingoShowTutorial();
  void StartFriendWindow() { StartShowFriendsWindow(); }
  void StartShowFriendsWindow();
  void StartHelpFriends();
  void StartHelpingWill();
  void StartAddRandomFriend();
  void StartShowConnectFB();
  void StartSwitchMusicTutorial();
  // These wait for their turn.
  void StartBuildPlacedBuilding(int itemId, bool toQueue = false);
  void StartMainQuestTutorialIfNotFinished();
  void StartSeaOrderBoardTutorialIfNotFinished();

 private:
  struct Ties final : platform::Counted {};

  void StartFirstStep();
  void ActivateStep();
  void StartCurrentStep();
  void LeaveStep();
  void ShowAssist();
  void DestroyAssist();
  void OnWindowClosed();
  void OnLocationStartLoad();

  bool isActive_ = false;
  Tutorial currentTutorial;
  platform::Ptr<TutorialStep> currentStep;
  std::size_t step = 0;  // the next one
  std::deque<Tutorial> queue;
  platform::Ref<TutorialAssistElement> currentAssistElement;
  platform::Ptr<TutorialAssistData> oldAssistData;
  platform::Ptr<platform::Counted> duringStep_;  // owns what is heard of the current one
  platform::Ptr<platform::Counted> watchingWindows_;
  platform::Subject<platform::Nothing> LastTutorialClosedSubject;
};

TutorialController& TheTutorials();

}  // namespace Ostrel
