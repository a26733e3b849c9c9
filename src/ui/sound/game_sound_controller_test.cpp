#include "ui/sound/game_sound_controller.h"

#include "merge/board/board_messages.h"
#include "platform/device/services.h"
#include "platform/sound/sound_items.h"
#include "platform/stream/broker.h"
#include "savedata/document/user_data.h"
#include "savedata/player/settings_local.h"
#include "savedata/tables/data_load.h"
#include "savedata/tables/static_tables.h"
#include "ui/testing.h"

using namespace platform;
using namespace Vestra;

namespace {

struct SoundStage : PopupStage {
  SoundStage() {
    container->Bind<UserData>();
    container->Bind<GameSoundController>();
    container->Resolve<GameSoundController>();
    Frame();
  }
  SettingsLocal& Settings() const { return *container->Resolve<UserData>().Settings; }

  template <class Sound>
  std::string Playing() const {
    std::string names;
    for (const Sound sound : ValuesOf<Sound>()) {
      if (items->IsPlaying(NameOf(sound))) names += NameOf(sound);
    }
    return names;
  }
  std::string TakeEffect() {
    const std::string effect = Playing<SFX>();
    items->Stop(effect);
    return effect;
  }

  const Ptr<Services> services = New<Services>();  // an event asks for the version
  const Ref<SoundItems> items = SceneObject::Make().Add<SoundItems>();
};

}  // namespace

TEST_CASE_FIXTURE(SoundStage, "music: it follows the board, the player's switch and Christmas") {
  CHECK(Playing<BGM>() == "xu_datang_huanjing");
  Publish(BoardChanged{MergeBoardIdent::Main});
  Publish(BoardChanged{MergeBoardIdent::Season});
  CHECK(Playing<BGM>() == "xu_zhuhebinjiemian");
  Publish(BoardChanged{MergeBoardIdent::CityMan});
  CHECK(Playing<BGM>() == "");

  UserData::Instance = container->Resolve<UserData>();
  GDEDataManager::Load(R"({"LobbyEvent": {"Christmas_0": {"Key": "Christmas_0", "PointStartDate": 20000101,
                           "PointStartDateMin": 29990101, "PointEndDate": 29990101}}})");
  const Finally restore([] { DataLoad::InitFromResources(); });
  Publish(BoardChanged{MergeBoardIdent::None});
  CHECK(Playing<BGM>() == "sh_christmas_lobby_loop");
  Publish(BoardChanged{MergeBoardIdent::Season});
  CHECK(Playing<BGM>() == "sh_christmas_missiongame_loop");
  Settings().OptionBGM.Set(false);
  CHECK(Playing<BGM>() == "");
  Settings().OptionBGM.Set(true);
  CHECK(Playing<BGM>() == "sh_christmas_missiongame_loop");
}

TEST_CASE_FIXTURE(SoundStage, "music: an event's popup brings its own, and takes it away again") {
  const GivenContent notice("templates/UI/View/View - SummerNotice.json",
                            R"({"UIView": {}, "BasePopup": {}})");
  Open("SummerNotice");
  Open("A");
  Run(0.1f);
  CHECK(Playing<BGM>() == "xu_xiatian_tanchu_huanxing");
  views->HideAll();
  Run(0.1f);
  CHECK(Playing<BGM>() == "xu_datang_huanjing");
}

TEST_CASE_FIXTURE(SoundStage, "effects: popups and merges are heard") {
  Open("A");
  CHECK(TakeEffect() == "xu_changjiande_tanchu");
  views->PopLastByBackButton();
  CHECK(TakeEffect() == "xu_changjiande_tanchu");

  if (GDEDataManager::LoadCount() == 0) DataLoad::InitFromResources();
  const std::pair<ItemType, std::string_view> merges[] = {{ItemType::XP_02, "xu_jingyan_hebing_2"},
                                                          {ItemType::huayuan_gongjuxiang_08, "xu_hebing_8"},
                                                          {ItemType::huayuan_gongjuxiang_09, "xu_hebing_1"}};
  for (const auto& [item, sound] : merges) {
    Publish(ItemMerge{item, item, item});
    CHECK(TakeEffect() == sound);
  }
}
