#include "ui/settings/settings_popup.h"

#include "app/messages.h"
#include "backend/logins/login_platform_controller.h"
#include "city/config/languages/localization.h"
#include "core/constants/environment.h"
#include "core/constants/testing.h"
#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "platform/content/terms.h"
#include "platform/device/services.h"
#include "platform/files/key_value_file.h"
#include "platform/sound/sound_items.h"
#include "platform/stream/broker.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/input/button.h"
#include "savedata/document/identifiers.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/player/settings_local.h"
#include "savedata/tables/data_load.h"
#include "savedata/tables/static_tables.h"
#include "ui/popups/indicator.h"
#include "ui/popups/testing.h"
#include "ui/sound/game_sound_controller.h"
#include "ui/testing.h"

namespace Vestra {
namespace {

using namespace platform;

struct SettingsStage : PopupStage {
  SettingsStage() {
    if (GDEDataManager::LoadCount() == 0) DataLoad::InitFromResources();
    UidController::Instance->SetId("player-1");
    save = UserProfileSaveController::InitUserData();
    UserData::Instance = save;
    container->Give(*save);
    container->Bind<CountingIndicator>();
    atlases->InstallBindings(*container);
  }
  UIView& Open(std::string_view name) {
    UIView& view = PopupStage::Open(name);
    Run(1);
    return view;
  }
  static SceneObject& In(UIView& view, std::string_view path) { return *view.Object().FindChild(path); }
  static void Click(UIView& view, std::string_view path) { In(view, path).Find<Button>()->Click(); }

  Ptr<Services> services = New<Services>();
  Ptr<AtlasConfig> atlases = New<AtlasConfig>();
  Ptr<UserData> save;
};

TEST_CASE_FIXTURE(SettingsStage, "clicks are heard unless the player has switched the sounds off") {
  container->Bind<GameSoundController>();
  container->Resolve<GameSoundController>();
  const SoundItems& sounds = SceneObject::Make().Add<SoundItems>();
  Button& button = SceneObject::Make().Add<Button>();
  UniRxAssistant::OnClickSoundAsObservable(button).Subscribe(button, [] {});
  for (const bool isOn : {false, true}) {
    save->Settings->OptionSoundEffect.Set(isOn);
    button.Click();
    CHECK(sounds.IsPlaying("xu_changjiande_dianji") == isOn);
  }
}

TEST_CASE_FIXTURE(SettingsStage, "the settings") {
  const PublishedGame published;
  save->ProfileData->NickName.Set("Ada");
  UIView& view = Open("Settings");
  CHECK(In(view, "Panel/Content/Player/Title/Name").Find<Text>()->GetText() == "Ada");
  CHECK(In(view, "Panel/Content/Player/Number").Find<Text>()->GetText() == "Save player-1");
  CHECK(In(view, "Panel/Content/Version")
            .Find<Text>()
            ->GetText()
            .starts_with("Version " + GlobalVars::Version()));

  CHECK(In(view, "Panel/Content/Music/Switch/On").IsSwitchedOn());
  Click(view, "Panel/Content/Music/Switch");
  CHECK_FALSE(save->Settings->OptionBGM.Get());
  CHECK(In(view, "Panel/Content/Music/Switch/Off").IsSwitchedOn());
  CHECK_FALSE(In(view, "Panel/Content/Music/Switch/On").IsSwitchedOn());

  CHECK(In(view, "Panel/Content/Account/LoggedOut").IsSwitchedOn());
  Click(view, "Panel/Close");
  CHECK(view.IsHiding());
}

TEST_CASE_FIXTURE(SettingsStage, "whoever has signed in can sign out again") {
  const PublishedGame published;
  TheLogins().SetFacebookId("friend");
  UIView& view = Open("Settings");
  Click(view, "Panel/Content/SignIn/Facebook");
  Run(1);
  CHECK(TheLogins().IsLogin());
  views->GetView("Request")->Object().FindChild("Panel/Yes")->Find<Button>()->Click();
  CHECK_FALSE(TheLogins().IsLogin());
}

TEST_CASE_FIXTURE(SettingsStage,
                  "reminders: a generator without a choice is silent until it is switched on") {
  UIView& view = Open("Notification");
  const auto isOn = [&](std::string_view row) {
    return In(view, Format("Panel/Content/{}/Switch/On", row)).IsSwitchedOn();
  };
  CHECK(isOn("Chests"));
  Click(view, "Panel/Content/All/Switch");
  CHECK_FALSE(save->Settings->OptionNotification.Get());
  CHECK(isOn("Chests"));

  CHECK(isOn("Generator1"));
  Click(view, "Panel/Content/Generator1/Switch");
  CHECK_FALSE(*save->Settings->OptionNotification_SpawnerList.Find(ItemCategory::huayuan_gongjuxiang));
  save->Settings->OptionNotification_SpawnerList.Clear();
  Click(view, "Panel/Content/Generator1/Switch");
  CHECK(isOn("Generator1"));
}

TEST_CASE_FIXTURE(SettingsStage, "another language is kept before the game begins anew") {
  save->Init();
  const auto device = container->Make<UserProfileSaveController>();
  const GivenContent french("texts/terms_french.json", R"({"French": {"Dialog_OK": "D'accord"}})");
  UIView& view = Open("Language");
  const std::string_view list = "Panel/Content/List/";
  CHECK(In(view, Format("{}Language1/Chosen", list)).IsSwitchedOn());
  const std::size_t count = Terms::Languages().size();
  CHECK(In(view, Format("{}Language{}", list, count)).IsSwitchedOn());
  CHECK_FALSE(In(view, Format("{}Language{}", list, count + 1)).IsSwitchedOn());

  std::string kept;
  Receive<ReloadMain>().Subscribe(*container, [&] { kept = Preferences().GetText("Localize"); });
  Click(view, Format("{}Language2/Choose", list));
  Run(1);
  const auto question = views->GetView("Request");
  question->Object().FindChild("Panel/Yes")->Find<Button>()->Click();
  CHECK(kept == "French");
  CHECK(UserProfileSaveController::Load(false)->Settings->SelectedLanguage == "French");

  Ostrel::Localization::Start();  // the city comes back in the same language
  Ostrel::Localization::SyncMergeLanguage();
  CHECK(Terms::Language() == "French");
  Preferences().Delete(Ostrel::Localization::SAVE_LANG_KEY);
  Ostrel::Localization::Start();
  Terms::SetLanguage("English");
  TakeErrors();  // it has no French texts here
}

TEST_CASE_FIXTURE(SettingsStage, "leaving the game asks for the player's own number") {
  UserProfileSaveController::Save(*save, true);
  TheLogins().SetFacebookId("friend");
  UIView& view = Open("GameLeave");
  const auto number = In(view, "Panel/Content/Number").Find<InputField>();
  number->SetText("player-1 ");
  Click(view, "Panel/Content/Leave");
  CHECK(UserProfileSaveController::ExistSaveData());
  number->SetText("player-1");
  Click(view, "Panel/Content/Leave");
  CHECK_FALSE(UserProfileSaveController::ExistSaveData());
  CHECK(UidController::Instance->EmptyId());
  CHECK_FALSE(TheLogins().IsLogin());
  CHECK(view.IsHiding());
  TakeErrors();
}

}  // namespace
}  // namespace Vestra
