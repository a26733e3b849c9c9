/*
 * Checks the lobby root's life, its quest messages, its reset callbacks and the developers'
 * command. The Lobby fixture subscribes to four messages and writes each as a word into one
 * string, so a single comparison covers both what was published and in which order. Cases first
 * make a root, then call Instance() to have it found, and drain the "root " this writes before
 * checking anything else.
 */
#include "scene/scene_game.h"

#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/files/key_value_file.h"
#include "platform/loop/world.h"
#include "platform/stream/broker.h"
#include "ui/game_messages.h"

using namespace platform;
using namespace Vestra;

namespace {

struct Lobby : World {
  Lobby() {
    Receive<SceneGameInitialized>().Subscribe(Process(), [this] { told += "root "; });
    Receive<QuestEffectComplete>().Subscribe(Process(), [this](const QuestEffectComplete& quest) {
      told += Format("{}:{} ", quest.MapArea, quest.Index);
    });
    Receive<SceneGameQuestFinished>().Subscribe(Process(), [this] { told += "done "; });
    Receive<SceneGameShowingQuestFinished>().Subscribe(Process(), [this] { told += "shown "; });
  }
  // The preloaded template is static and would otherwise carry over into the next case.
  ~Lobby() { SceneGame::ReloadDomain(); }
  // Empties the record, so each check sees only what was told since the one before.
  std::string Told() { return std::exchange(told, {}); }

  std::string told;
};

}  // namespace

TEST_CASE_FIXTURE(Lobby, "the scene root is made, found once and gone again") {
  CHECK_FALSE(SceneGame::Instance());
  CHECK(Told() == "");

  const Ptr<Job> load = SceneGame::AsyncLoadSceneGame().OwnedBy(Process());
  Run(0.1f);
  CHECK_FALSE(load->Running());
  SceneGame::InstantiateSceneGame();
  // Making the root does not register it; that happens in the Instance() call below.
  CHECK_FALSE(SceneGame::Exist());
  const Ref<SceneGame> root = SceneGame::Instance();
  REQUIRE(root);
  CHECK(SceneGame::Exist());
  CHECK(SceneGame::Instance() == root);
  CHECK(Told() == "root ");
  CHECK(root->gamePools);
  CHECK(root->SceneGameCanvas);

  // Hidden behind a board it is still known.
  root->Object().SetActive(false);
  CHECK(SceneGame::Instance() == root);

  // What waits for the lobby ends with it.
  const Ptr<Job> waiting = Frames(1000).OwnedBy(SceneGame::CancellationToken());
  const Ptr<Job> leaving = SceneGame::DestroySelf().OwnedBy(Process());
  CHECK(waiting->Running());
  // Destroy has only marked the root so far. This frame removes it along with the wait it owned,
  // and after one more the leaving task must have finished too.
  Frame();
  CHECK_FALSE(waiting->Running());
  CHECK_FALSE(SceneGame::Exist());
  Frame();
  CHECK_FALSE(leaving->Running());
  // Without a root there is nothing to wait for, so the task is over at once.
  CHECK_FALSE(SceneGame::DestroySelf().OwnedBy(Process())->Running());

  SceneGame::InstantiateSceneGame();
  CHECK(SceneGame::Instance());
  // A second root is announced again, because the reference to the first one had turned empty.
  CHECK(Told() == "root ");
  SceneGame::Cleanup();
  CHECK_FALSE(SceneGame::Exist());
}

TEST_CASE_FIXTURE(Lobby, "quests on the map hold others back until they are over") {
  SceneGame::InstantiateSceneGame();
  SceneGame& root = *SceneGame::Instance();
  Told();

  CHECK_FALSE(root.WaitDoingQuestFinishedAsync().OwnedBy(Process())->Running());
  root.DoQuestEventAsync("CH_Hall", 1012).OwnedBy(Process());
  // No frame passes in between: the task runs through as soon as it is owned. Index 0 below skips
  // the quest message but still tells of the end.
  CHECK(Told() == "CH_Hall:1012 done ");
  root.DoQuestEventAsync("CH_Hall", 0).OwnedBy(Process());
  CHECK(Told() == "done ");
  CHECK_FALSE(root.DoingQuest);

  // The flag is false already, so this tells nothing, and the repeated true is ignored as well.
  // That leaves exactly one "shown " for the change back to false.
  root.SetShowingQuest(false);
  root.SetShowingQuest(true);
  root.SetShowingQuest(true);
  const Ptr<Job> offer = root.WaitShowingQuestFinishedAsync().OwnedBy(Process()),
                 popup = root.WaitShowingQuestFinishedAsync().OwnedBy(Process());
  CHECK((offer->Running() && popup->Running()));
  root.SetShowingQuest(false);
  CHECK(Told() == "shown ");
  CHECK_FALSE((offer->Running() || popup->Running()));

  // An empty callback must be accepted; only the second call leaves a word once the 0.4 seconds
  // have passed.
  root.CheckAndLoadSceneGameWithCallback("CH_Hall", 1, 0.4f, {});
  root.CheckAndLoadSceneGameWithCallback("CH_Hall", 1, 0.4f, {&root, [this] { told += "there "; }});
  Run(0.5f);
  CHECK(Told() == "there ");
}

TEST_CASE_FIXTURE(Lobby, "what waits for the lobby's return is called once") {
  SceneGame::InstantiateSceneGame();
  SceneGame& root = *SceneGame::Instance();
  Told();
  const Callback<> tell(&root, [this] { told += "back "; });
  root.AddResetEvent(tell);
  root.AddResetEvent({&root, [&] {
                        root.AddResetEvent(tell);
                        Raise("a dialogue that can't begin");
                      }});
  root.AddResetEvent(tell);
  root.Reset();
  root.Reset();
  // The first and third actions each tell "back ", while the second raises in between and leaves
  // one error. The action it added during the run is dropped, so the second Reset adds nothing.
  CHECK(Told() == "back back ");
  CHECK(TakeErrors().size() == 1);
}

TEST_CASE_FIXTURE(Lobby, "developers go back to the title and wipe the device") {
  const Ptr<Services> services = New<Services>();
  SceneGame::InstantiateSceneGame();
  // The root looks for the services in OnStart, so they must exist before this frame, in which the
  // command is registered.
  Frame();
  REQUIRE(SceneGame::Instance());
  services->console->Run("回到标题场景");
  // Going back takes several frames, first for the root to go and then for the scene to load; six
  // is the upper limit.
  for (int i = 0; i < 6 && Scenes::Active().Name() != "StartSceneInStoryGame"; ++i) Frame();
  CHECK(Scenes::Active().Name() == "StartSceneInStoryGame");
  // The command was added on behalf of the root and has gone with it.
  CHECK(services->console->Actions().empty());

  const std::string file = InFolder(Folders().data, "UserData");
  WriteFile(file, "{}");
  Preferences().Set("Language", "English");
  SceneGame::RemoveAllDatas();
  CHECK_FALSE(FileExists(file));
  CHECK_FALSE(Preferences().Has("Language"));
}
