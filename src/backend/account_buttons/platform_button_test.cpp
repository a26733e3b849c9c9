#include "backend/account_buttons/platform_button.h"

#include "backend/saves/nakama_storage_api.h"
#include "city/profile/profile_controller.h"
#include "core/constants/environment.h"
#include "core/constants/testing.h"
#include "core/resources/atlas_config.h"
#include "local/backend/backend.h"
#include "platform/device/services.h"
#include "platform/files/files.h"
#include "platform/files/folders.h"
#include "platform/scenes/application.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/shop_local.h"
#include "savedata/tables/data_load.h"
#include "savedata/tables/static_tables.h"
#include "ui/popups/dialog_popups.h"
#include "ui/popups/testing.h"
#include "ui/testing.h"
#include "ui/title/save_choice.h"

namespace Vestra {
namespace {

using namespace platform;

// The settings are open on a device, and Ann has a Facebook account.
struct SignInStage : PopupStage {
  const PublishedGame published;
  SignInStage() {
    if (GDEDataManager::LoadCount() == 0) DataLoad::InitFromResources();
    const EnvironmentData& server = EnvironmentData::ProductionEnv();
    backend = New<LocalBackend>(InFolder(Folders().home, "backend.json"), server.ServerKey);
    ServeHost(server.ServerHost, *backend);
    SceneObject& object = SceneObject::Make("Backend");
    object.Add<Ostrel::ProfileController>().MergeUdid = "device-1";
    object.Add<NakamaSessionApi>();
    object.Add<NakamaStorageApi>();
    save = UserProfileSaveController::InitUserData();
    UserData::Instance = save;
    container->Give(*save);
    container->Bind<CountingIndicator>();
    atlases->InstallBindings(*container);
    container->Bind<UserProfileSaveController>().AtOnce();
  }
  const Ptr<AtlasConfig> atlases = New<AtlasConfig>();
  ~SignInStage() { backend->Save(); }
  static std::string Due(const UserData& save) {
    std::string due;
    for (const StorePurchase& bought : save.Shop->StorePurchases) {
      if (bought.IsDue) due += bought.Transaction;
    }
    return due;
  }
  void SignIn() {
    services->script->Plan("facebook.login", {ServiceAnswer::Ok, std::string(People()[0].id)});
    NakamaSessionApi::Instance->Authenticate().OwnedBy(*backend);
    Run(0.5f);
    UIView& settings = Open("Settings");
    Run(1);
    settings.Object().FindChild("Panel/Content/SignIn/Facebook")->Find<Button>()->Click();
    Run(2);
  }

  Ptr<Services> services = New<Services>();
  Ptr<LocalBackend> backend;
  Ptr<UserData> save;
};

TEST_CASE_FIXTURE(SignInStage, "the game is kept with the player's Facebook account") {
  SignIn();
  CHECK(TheLogins().FacebookId == People()[0].id);
  CHECK(backend->Users().begin()->value.AsObject().GetText("facebookId") == People()[0].id);

  const auto button = Open("Settings").Object().FindChild("Panel/Content/SignIn/Facebook");
  Run(1);
  CHECK(button->Find<Text>()->GetText() == "Facebook: sign out");
  button->Find<Button>()->Click();
  Run(1);
  UIViewController::CheckView<RequestPopup>("Request")
      ->Object()
      .FindChild("Panel/Yes")
      ->Find<Button>()
      ->Click();
  Run(1);
  CHECK(button->Find<Text>()->GetText() == "Facebook: sign in");
}

TEST_CASE_FIXTURE(SignInStage, "an account that has a save already") {
  save->Shop->StorePurchases.push_back({"paid there", "StarterPack_0"});
  NakamaStorageApi::Instance->SaveUserData(save).OwnedBy(*backend);
  Run(1);
  const JsonObject other = backend->Users().begin()->value.AsObject();
  other.Set("facebookId", People()[0].id);
  Ostrel::TheProfile().MergeUdid = "device-2";
  NakamaSessionApi::Instance->Invalidate();
  save->Shop->StorePurchases = {{"paid here", "StarterPack_0"}};
  UserProfileSaveController::Save(*save, true);
  SignIn();
  const auto choice = UIViewController::CheckView<UserProfileSelectPopup>("UserDataDiff");
  REQUIRE(choice);
  CHECK(container->Resolve<CountingIndicator>().count == 0);  // it would cover the choice
  CHECK_FALSE(TheLogins().IsLogin());
  const auto click = [&](std::string_view path) {
    choice->Object().FindChild(path)->Find<Button>()->Click();
  };
  const auto owner = [&](std::string_view device) { return backend->Section("devices").GetText(device); };
  SUBCASE("the player goes on with the device's save") {
    click("Panel/Content/Device");
    click("Panel/Content/Select");
    Run(2);
    CHECK(TheLogins().FacebookId == People()[0].id);
    CHECK(other.GetText("facebookId").empty());
    CHECK(UserProfileSaveController::ExistSaveData());
    CHECK(Due(*save) == "paid there");
  }
  SUBCASE("the player goes on with the account's") {
    click("Panel/Content/Cloud");
    click("Panel/Content/Select");
    Run(2);
    CHECK(owner("device-2") == owner("device-1"));
    CHECK(Application::IsQuitting());
    Application::End();  // writes nothing any more
    CHECK(Due(*UserProfileSaveController::Load(false)) == "paid here");
    TakeErrors();
  }
}

}  // namespace
}  // namespace Vestra
