#include "app/messages.h"
#include "app/start_controller.h"
#include "app/testing.h"
#include "app/title/start_scene.h"
#include "backend/saves/nakama_storage_api.h"
#include "city/map/map.h"
#include "core/codecs/crypto_util.h"
#include "core/codecs/gzip_util.h"
#include "core/codecs/save_load_tool.h"
#include "core/constants/merge_game.h"
#include "platform/net/http_service.h"
#include "platform/stream/broker.h"
#include "platform/ui/ui_view.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/document/user_profile_save_server_controller.h"
#include "savedata/events/quest_local.h"
#include "ui/restart/restart_popups.h"
#include "ui/restart/update_popup.h"
#include "ui/screens/screen_controller.h"
#include "ui/title/title_views.h"

using namespace platform;
using namespace Vestra;

namespace {

// The merge game's API, which knows of newer versions.
struct NewerVersions final : HttpService {
  void Serve(Ptr<HttpExchange> exchange) override {
    if (exchange->question.target != "/version") return exchange->Answer({.status = 404});
    const std::string answer = Format(
        R"({{"status": "ok", "optionData": {{"VersionAosMin": "{}", "VersionAosMax": "99999"}}}})", oldest);
    exchange->AnswerText(*CryptoUtil::EncryptAes128ToBase64(answer, CryptoUtil::NetworkKey()));
  }
  int oldest = 0;  // that may still be played
};

struct TitledGame : StartedGame {
  TitledGame() {
    clock.Set(DateTime(2026, 3, 14, 10, 0, 0, DateKind::Utc));  // no day ends while somebody is away
    Start();
    REQUIRE(RunUntil([this] {  // he looks at something else while it loads
      ComeBackAfter({});
      return MainController::Instance && MainController::Instance->IsGameLoaded;
    }));
    Run(0.5f);
  }
  bool IsOnTitle() {
    return RunUntil([] { return Scenes::IsLoaded(SceneName::StartScene); });
  }
  bool IsInGame() {
    return RunUntil(
        [] {
          return Scenes::IsLoaded(SceneName::GameScene) && SceneGame::Exist() && !StartGameCanvas::Instance;
        },
        20);
  }
  void ComeBackAfter(TimeSpan time) {
    Application::Pause(true);
    clock.Move(time);
    Application::Pause(false);
  }
  template <class T>
  void Await(Task<T> task) {
    const auto finish = [](Task<T> begun) -> Task<> { co_await begun; };
    const Ptr<Job> job = finish(std::move(task)).OwnedBy(Process());
    REQUIRE(RunUntil([&] { return !job->Running(); }));
  }
  // On another device, with ten quests.
  void PlayOnElsewhere() {
    const auto save = UserProfileSaveController::InitUserData();
    save->UDID = "another device";
    for (int quest = 1000; quest < 1100; quest += 10) save->Quest->Completed.Add(quest);
    Await(NakamaStorageApi::Instance->SaveUserData(save));
  }
  void UploadText(std::string_view save) {
    Await(NakamaStorageApi::Instance->Upload(
        {{std::string(NakamaStorageApi::SAVE_UPLOAD_KEY), *GzipUtil::Compress(save)}}));
  }
  void GoToTitle() {
    SceneGame::LoadTitleScene().OwnedBy(Process());
    REQUIRE(IsOnTitle());
  }
  void Restart() {
    Publish(ReloadMain());
    RunUntil([] { return !StartController::Instance->IsUnloading(); });
  }
  static void Click(std::string_view path) {
    Scenes::Find<StartScene>()->Object().FindChild(path)->Find<Button>()->Click();
  }
  static bool IsShown(std::string_view popup) {
    const auto title = Scenes::Find<StartScene>();
    return title && title->Object().FindChild(popup)->Find<UIView>()->IsVisible();
  }
};

}  // namespace

TEST_CASE_FIXTURE(TitledGame, "title: the game begins anew from it, as often as one likes") {
  std::size_t objects = 0;
  for (int round = 0; round < 4; ++round) {
    const auto dialog =
        UIViewController::GetView<DialogPlatformLoginSuccessPopup>("DialogPlatformLoginSuccess");
    REQUIRE(dialog);
    dialog->Show("Popup_desc_googlesuccess");
    dialog->Object().FindChild("Panel/Yes")->Find<Button>()->Click();
    REQUIRE(IsOnTitle());
    CHECK_FALSE(Scenes::IsLoaded(SceneName::GameScene));
    CHECK(Scenes::IsLoaded(StartController::MAIN_SCENE));
    CHECK(StartGameCanvas::Instance);
    REQUIRE(IsInGame());
    CHECK_FALSE(Scenes::IsLoaded(SceneName::StartScene));
    Ostrel::TheMap().ForceClearMap();  // its walkers and cars come and go by chance
    Run(2);
    if (round == 1) objects = ObjectsBesidePictures();
  }
  CHECK(ObjectsBesidePictures() <= objects);
}

TEST_CASE_FIXTURE(TitledGame, "title: a closed account and a save of a newer version stay on it") {
  std::string player;
  SUBCASE("banned") {
    auto& session = *NakamaSessionApi::Instance;
    if (!session.Account) session.Authenticate().OwnedBy(Process());
    REQUIRE(RunUntil([&] { return session.Account.has_value(); }));
    player = session.Account->id;
    servers->backend->SetBanned(player, true);
    session.Invalidate();
    GoToTitle();
    CHECK(RunUntil([] { return IsShown("Banned"); }, 20));
  }
  SUBCASE("newer save") {
    GoToTitle();
    const auto save = UserProfileSaveController::InitUserData();
    std::string json = ToJson(*save);
    const std::string version = Format("\"DataVersion\":{}", save->DataVersion);
    REQUIRE(json.contains(version));
    json.replace(json.find(version), version.size(), "\"DataVersion\":26");
    UserProfileSaveController::Save(json, false);
    CHECK(RunUntil([] { return IsShown("Update"); }, 20));
    CHECK_FALSE(Scenes::Find<StartScene>()->Object().FindChild("Update/Panel/No")->IsActive());
  }
  Run(5);
  CHECK(Scenes::IsLoaded(SceneName::StartScene));

  // A full restart leaves nothing of it behind.
  if (!player.empty()) servers->backend->SetBanned(player, false);
  UserProfileSaveController::ClearSave();
  Restart();
  CHECK_FALSE(Scenes::IsLoaded(SceneName::StartScene));
  CHECK(Arrives());
  CHECK_FALSE(StartGameCanvas::Instance);
  TakeErrors();
}

TEST_CASE_FIXTURE(TitledGame, "title: who comes back after a while goes on where his newest save is") {
  const auto staysInGame = [&] {
    return !RunUntil([] { return Scenes::IsLoaded(SceneName::StartScene); }, 4);
  };
  ComeBackAfter(TimeSpan::Minutes(2.9));
  CHECK(UserProfileSaveController::Instance->EnableAutoSave);
  ComeBackAfter(TimeSpan::Minutes(3));
  CHECK(staysInGame());
  CHECK(UserProfileSaveController::Instance->EnableAutoSave);

  PlayOnElsewhere();
  ComeBackAfter(TimeSpan::Minutes(5));
  SUBCASE("he waits for the cloud") {}
  SUBCASE("he looks away before it has answered") { ComeBackAfter(TimeSpan::Seconds(10)); }
  SUBCASE("he stays away while it answers") {
    Application::Pause(true);
    CHECK(staysInGame());
    Application::Pause(false);
  }
  CHECK_FALSE(UserProfileSaveController::Instance->EnableAutoSave);
  REQUIRE(IsOnTitle());
  REQUIRE(IsInGame());
  CHECK(TheSave().Quest->Completed.Size() == 10);
}

TEST_CASE_FIXTURE(TitledGame, "title: an update can be put off while the version is not too old") {
  const auto api = New<NewerVersions>();
  ServeHost("merge.localhost", *api);
  for (const bool tooOld : {false, true}) {
    api->oldest = tooOld ? 99999 : 0;
    GoToTitle();
    REQUIRE(RunUntil([] { return IsShown("Update"); }));
    const Ref<SceneObject> later = Scenes::Find<StartScene>()->Object().FindChild("Update/Panel/No");
    CHECK(later->IsActive() != tooOld);
    Run(3);
    CHECK_FALSE(Scenes::IsLoaded(SceneName::GameScene));
    if (!tooOld) later->Find<Button>()->Click();
    CHECK(IsInGame() != tooOld);
  }
  TakeErrors();  // it knows nothing else
}

TEST_CASE_FIXTURE(TitledGame, "title: after hours the whole game begins anew instead, and only that") {
  const Ref<MainController> first = MainController::Instance;
  for (const int minutes : {118, 2}) {  // until 11:58 and 12:00
    ComeBackAfter(TimeSpan::Minutes(minutes));
    Run(3);
    CHECK(first);
  }
  ComeBackAfter(TimeSpan::Hours(3));
  CHECK(StartController::Instance->IsUnloading());
  REQUIRE(RunUntil([&] { return !first; }));
  REQUIRE(Arrives());

  const Ref<MainController> second = MainController::Instance;
  ComeBackAfter(TimeSpan::Hours(5));
  REQUIRE(RunUntil([&] { return !second; }));
  REQUIRE(Arrives());
  CHECK_FALSE(RunUntil([] { return Scenes::IsLoaded(SceneName::StartScene); }, 3));
  CHECK(UserProfileSaveController::Instance->EnableAutoSave);
}

TEST_CASE_FIXTURE(TitledGame,
                  "title: a device without a save is asked, also right after an update was put off") {
  PlayOnElsewhere();
  const auto api = New<NewerVersions>();
  ServeHost("merge.localhost", *api);
  GoToTitle();
  UserProfileSaveController::ClearSave();
  REQUIRE(RunUntil([] { return IsShown("Update"); }));
  Click("Update/Panel/No");
  REQUIRE(RunUntil([] { return IsShown("SaveChoice"); }));

  std::size_t quests = 0;
  SUBCASE("a new game") { Click("SaveChoice/Panel/Content/Device"); }
  SUBCASE("the cloud's") {
    Click("SaveChoice/Panel/Content/Cloud");
    quests = 10;
  }
  Click("SaveChoice/Panel/Content/Select");
  REQUIRE(IsInGame());
  CHECK(TheSave().Quest->Completed.Size() == quests);
  // Or the next start would clear it.
  CHECK(TheSave().UDID == servers->city->Player().GetText("merge_udid"));
  TakeErrors();
}

TEST_CASE("title: a save of a newer version is left alone, also one that can't be read here") {
  const struct {
    std::string_view name;
    void (*go)(TitledGame&);
  } ways[] = {
      {"on the title", [](TitledGame& game) { game.GoToTitle(); }},
      {"at the start", [](TitledGame& game) { game.Restart(); }},
  };
  std::string newer = R"({"DataVersion": 26, "InventoryAmount": {"bag": 9}})";
  bool isInCloud = true;
  SUBCASE("the cloud's") { newer = R"({"DataVersion": 26, "InventoryAmount": 9})"; }
  SUBCASE("the cloud's, in another shape") {}
  SUBCASE("the device's, in another shape") { isInCloud = false; }

  for (const auto& [name, go] : ways) {
    CAPTURE(name);
    TitledGame game;
    game.PlayOnElsewhere();
    UserProfileSaveServerController::Instance->SetState(false);
    UserProfileSaveController::Instance->EnableAutoSave = false;
    if (isInCloud) {
      game.UploadText(newer);
    } else {
      UserProfileSaveController::Save(newer, true);
    }
    const std::string before = SaveLoadTool::LoadES3String("UserData", "");
    go(game);
    REQUIRE(game.RunUntil([] { return UIView::FindVisible("Update"); }));
    game.Run(3);
    CHECK_FALSE(Scenes::IsLoaded(SceneName::GameScene));
    CHECK(SaveLoadTool::LoadES3String("UserData", "") == before);
    game.TakeErrors();
  }
}

TEST_CASE_FIXTURE(TitledGame, "title: nobody plays on over the cloud save of a newer version") {
  PlayOnElsewhere();
  UserProfileSaveServerController::Instance->SetState(false);
  UploadText(R"({"DataVersion": 26, "InventoryAmount": {"bag": 9}})");
  SUBCASE("after a while") { ComeBackAfter(TimeSpan::Minutes(5)); }
  SUBCASE("after a minute") { ComeBackAfter(TimeSpan::Minutes(1)); }
  SUBCASE("on a device left open") { UserProfileSaveServerController::Instance->SendToServer(); }
  REQUIRE(IsOnTitle());
  CHECK(RunUntil([] { return IsShown("Update"); }));
  TakeErrors();
}

TEST_CASE_FIXTURE(TitledGame, "title: a save that began on another device becomes this one's too") {
  PlayOnElsewhere();
  SUBCASE("on the title") { GoToTitle(); }
  SUBCASE("at the start") { Restart(); }
  REQUIRE(IsInGame());
  REQUIRE(Arrives());
  UserProfileSaveServerController::Instance->SetState(false);
  TheSave().Quest->Completed.Add(1100);
  Restart();
  REQUIRE(Arrives());
  CHECK(TheSave().Quest->Completed.Size() == 11);
}

TEST_CASE_FIXTURE(TitledGame, "title: leaving the game keeps what was just played, unless it was deleted") {
  UserProfileSaveServerController::Instance->SetState(false);
  TheSave().Quest->Completed.Add(1000);
  bool isDeleted = false;
  const auto confirm = [this] {
    UIViewController::GetView<DialogPlatformLoginSuccessPopup>("DialogPlatformLoginSuccess")
        ->Show("Popup_desc_googlesuccess");
    Taps("OK");
    REQUIRE(IsOnTitle());
  };
  SUBCASE("after signing in") { confirm(); }
  SUBCASE("deleted") {
    isDeleted = true;
    UserProfileSaveController::DeleteAll();
    SUBCASE("to the title") { confirm(); }
    SUBCASE("by a restart") { Restart(); }
  }
  CHECK(UserProfileSaveController::ExistSaveData() != isDeleted);
  CHECK(UserProfileSaveController::Load(false)->Quest->Completed.Size() == (isDeleted ? 0 : 1));
}

TEST_CASE_FIXTURE(TitledGame,
                  "title: within the game an update is offered after a moment, and every half hour") {
  const auto api = New<NewerVersions>();
  ServeHost("merge.localhost", *api);
  const Ref<SceneObject> later = UpdatePopup::Instance->Object().FindChild("Panel/No");
  Run(4);
  CHECK_FALSE(UpdatePopup::Instance->IsOpen());
  Run(1);
  REQUIRE(later->IsActive());
  later->Find<Button>()->Click();

  api->oldest = 99999;
  servers->cityServer->answersOnceSaved = false;  // the disk can't keep up with such seconds
  for (int second = 10; second < 30 * 60; ++second) Frame(1);
  CHECK_FALSE(UpdatePopup::Instance->IsOpen());
  Run(11);
  CHECK(UpdatePopup::Instance->IsOpen());
  CHECK_FALSE(later->IsActive());

  // Not even the top HUD, which stands before other popups, can be pressed.
  ScreenController::Instance->Transition(ScreenState::MissionGame);
  Run(2);
  const Ref<SceneObject> coins = Scenes::FindObject("TopHud")->FindChild("Bar/Parts/Coin");
  std::vector<Graphic*> hits;
  EventSystem::HitAll(coins->World().origin.XY(), hits);
  REQUIRE(hits.size() > 1);
  CHECK(hits.front()->Object().FindAbove<UpdatePopup>());
  TakeErrors();
}
