#include "app/downloads/addressable_controller.h"
#include "app/downloads/contents_download_controller.h"
#include "app/downloads/download_popups.h"
#include "app/testing.h"
#include "platform/content/delivery.h"
#include "platform/files/zip.h"
#include "platform/net/http_service.h"
#include "platform/net/reachability.h"
#include "platform/net/testing.h"
#include "platform/scenes/template.h"
#include "platform/stream/broker.h"
#include "platform/ui/canvas.h"
#include "platform/ui/ui_view.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/events/quest_local.h"
#include "savedata/testing.h"

using namespace platform;
using namespace Vestra;

namespace {

// A device that lacks Brown, who waits at the server.
template <class Program>
struct WithoutBrown : Program {
  WithoutBrown() {
    server->files["/android/bundles/catalogue.json"] = catalogue;
    server->files["/android/bundles/people"] = bundle;
  }
  ~WithoutBrown() { SetNetworkReachable(true); }

  static Task<> Keep(Task<bool> download, Completion<bool> end) { end.Set(co_await download); }
  bool Await(Task<bool> download) {
    const Completion<bool> end;
    Keep(std::move(download), end).OwnedBy(Process());
    FramesUntil(*this, [&] { return end.IsSet(); });
    return end.operator co_await().await_resume();
  }

  const std::string bundle = Zip({{"templates/People/Brown.json", R"({"RectTransform": {}})"}});
  const std::string catalogue = Format(
      R"({{"bundles": [{{"name": "people", "hash": "{}", "size": {}}}], "assets": [)"
      R"({{"key": "Brown", "labels": ["All", "sd"], "path": "templates/People/Brown.json", "bundle": "people"}}]}})",
      ContentHash(bundle), bundle.size());
  const GivenContent shipped{"catalogue.json", catalogue};
  const Ptr<FileServer> server = New<FileServer>();
  AddressableController& content = *AddressableController::Instance;
};

struct Downloads : WithoutBrown<SaveWorld> {
  Downloads() { ServeHost("merge.localhost", *server); }
};

}  // namespace

TEST_CASE("sizes are told in the unit that suits them") {
  const std::pair<std::int64_t, const char*> sizes[] = {
      {0, "0 bytes"}, {1023, "1023 bytes"}, {1024, "1.00 KB"}, {1048576, "1.00 MB"}, {1073741824, "1.00 GB"}};
  for (const auto& [size, text] : sizes) CHECK(AddressableController::DownloadSizeToString(size) == text);
}

TEST_CASE_FIXTURE(Downloads, "what the lobby cannot do without is fetched on the title") {
  const auto save = UserProfileSaveController::InitUserData();
  CHECK(ContentsDownloadController::GetEssentialAssets(save).empty());
  CHECK(Await(content.DownloadResourcesOnStartScene(save, {}, {})));
  CHECK(content.NeedResourceDownload("Brown"));

  save->Quest->Completed.Add(67999);
  SetNetworkReachable(false);
  CHECK_FALSE(Await(content.DownloadResourcesOnStartScene(save, {}, {})));
  CHECK_FALSE(content.LoadAsset<Template>("Brown"));
  SetNetworkReachable(true);
  server->files["/android/bundles/people"] = bundle.substr(0, bundle.size() / 2);
  CHECK_FALSE(Await(content.DownloadResourcesOnStartScene(save, {}, {})));
  server->files["/android/bundles/people"] = bundle;
  CHECK(Await(content.DownloadResourcesOnStartScene(save, {}, {})));
  CHECK(content.LoadAsset<Template>("Brown"));
  CHECK_FALSE(content.HasDownloadable());
  TakeErrors();

  CHECK(content.NeedResourceDownload("Nobody"));
  CHECK(content.GetDownloadSize({"Nobody"}) == 0);
  CHECK_FALSE(content.LoadAsset<Template>("Nobody"));
  const auto errors = TakeErrors();
  REQUIRE(errors.size() == 1);
  CHECK(errors[0].contains("#Addressables# InvalidKey : Nobody"));
}

TEST_CASE_FIXTURE(Downloads, "what is asked for before it was downloaded is fetched at once") {
  CHECK(content.LoadAssetsAll<Template>({"Brown"}).size() == 1);
  CHECK(content.GetDownloadSize({"Brown"}) == 0);
}

TEST_CASE_FIXTURE(Downloads, "what the server does not have is reported") {
  server->files.erase("/android/bundles/people");
  CHECK_FALSE(content.LoadAsset<Template>("Brown"));
  CHECK_FALSE(TakeErrors().empty());
}

TEST_CASE_FIXTURE(Downloads, "a download that stops halfway can be begun again") {
  Canvas::SetScreen({1080, 1920});
  SceneObject& canvas = SceneObject::Make("Canvas");
  canvas.Add<RectTransform>();
  canvas.Add<Canvas>();
  SceneObject& object = Instantiate(*Template::Load("Title/Download"), &canvas);
  const Ptr<Job> waiting = object.Find<DownloadAssetsTitlePopup>()->WaitForComplete().OwnedBy(Process());
  const auto isOn = [&](std::string_view part) { return object.FindChild(part)->IsActive(); };
  const auto download = [&] { object.FindChild("Panel/Offer/Download")->Find<Button>()->Click(); };
  Run(0.5f);
  CHECK(isOn("Panel/Offer"));

  SetNetworkReachable(false);
  download();
  CHECK(isOn("Panel/NoNetwork"));
  CHECK(isOn("Panel/Offer"));

  SetNetworkReachable(true);
  server->files["/android/bundles/people"] = bundle.substr(0, bundle.size() / 2);
  download();
  CHECK(isOn("Panel/Progress"));
  FramesUntil(*this, [&] { return isOn("Panel/Offer"); });
  CHECK(waiting->Running());

  server->files["/android/bundles/people"] = bundle;
  download();
  FramesUntil(*this, [&] { return !waiting->Running(); });
  CHECK_FALSE(content.NeedResourceDownload("Brown"));
  TakeErrors();
}

TEST_CASE_FIXTURE(WithoutBrown<StartedGame>,
                  "the lobby offers the download from its quest on, until all is there") {
  Start();
  REQUIRE(Arrives());
  ServeHost("merge.localhost", *server);
  Run(1);
  const Ref<SceneObject> button = Scenes::FindObject("LobbyHud")->FindChild("Buttons/Social/Download");
  CHECK_FALSE(button->IsActive());
  TheSave().Quest->Completed.Add(1060);
  Run(1);
  REQUIRE(button->IsActive());

  button->Find<Button>()->Click();
  Run(0.5f);
  const auto popup = UIViewController::GetView<DownloadAssetsPopup>("DownloadAssets");
  Publish(ViewButtonMessage{"Back"});
  REQUIRE(popup->IsShown());  // the offer is left only by its own buttons
  popup->Object().FindChild("Panel/Offer/Download")->Find<Button>()->Click();
  SUBCASE("the player waits") {}
  SUBCASE("he closes it meanwhile") {
    Publish(ViewButtonMessage{"Back"});
    CHECK_FALSE(popup->IsShown());
  }
  REQUIRE(RunUntil([&] { return !content.HasDownloadable(); }));
  Run(2);
  CHECK_FALSE(popup->IsShown());
  CHECK_FALSE(button->IsActive());
  TakeErrors();
}
