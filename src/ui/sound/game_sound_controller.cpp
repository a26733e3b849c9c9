#include "ui/sound/game_sound_controller.h"

#include <algorithm>

#include "lobby/events/lobby_event_controller.h"
#include "merge/board/board_messages.h"
#include "platform/sound/sound_items.h"
#include "platform/stream/broker.h"
#include "platform/stream/timing.h"
#include "savedata/document/user_data.h"
#include "savedata/player/settings_local.h"
#include "savedata/tables/items/data_item.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

using namespace platform;

// While one of these popups is open, its event's track plays.
struct PopupMusic {
  BGM track;
  bool followsEveryChange;  // also when popups are taken from the stack silently
  std::vector<std::string_view> views;

  bool Has(std::string_view view) const { return std::ranges::find(views, view) != views.end(); }
};

namespace {

const PopupMusic christmas{
    BGM::sh_christmas_popup_loop,
    false,
    {"ChristmasBooster", "ChristmasCalendar", "ChristmasEnd", "ChristmasShop", "ChristmasPack",
     "ChristmasShopPack", "ChristmasTriplePack", "TutorialChristmasBooster", "TutorialChristmasPoint",
     "SeasonQuest", "SeasonPassPurchase", "SeasonStep", "LobbyEventChangeObject"}};
const PopupMusic spring{BGM::xu_chuntian_tanchu_huanxing,
                        false,
                        {"SpringNotice", "SpringBooster", "EventPassPurchase_Spring_0", "EventPass_Spring_0",
                         "TutorialSpringPass", "TutorialSpringBooster"}};
const PopupMusic summer{
    BGM::xu_xiatian_tanchu_huanxing,
    true,
    {"SummerNotice", "TutorialSummerPoint", "SummerPack", "SummerCalendar", "ShopPackTimeLimit",
     "ShopPackTimeLimit2", "ShopPackTimeLimit3", "LobbyEventChangeObject"}};
const PopupMusic piggyBank{
    BGM::xu_zhenzhu_guan_tanchu_huanxing, true, {"SummerPiggyBank", "TutorialSummerPiggyBank"}};

bool IsChristmas() { return LobbyEventController::CanEarnEventPoint(LobbyEvent::Christmas_0); }

void PlayAnew(std::string_view id) {
  const auto sounds = SoundItems::Instance();
  if (sounds && !sounds->IsPlaying(id)) sounds->Play(id);
}

void StopPlaying(std::string_view id) {
  const auto sounds = SoundItems::Instance();
  if (sounds && sounds->IsPlaying(id)) sounds->Stop(id);
}

}  // namespace

GameSoundController::GameSoundController() {
  Instance = *this;
  SetMessages();
  Begin().OwnedBy(_disposable);
}

SettingsLocal& GameSoundController::Settings() const { return *_userData->Settings; }

Task<> GameSoundController::Begin() {
  co_await Until([] { return static_cast<bool>(SoundItems::Instance()); });
  Settings().OptionBGM.Subscribe(_disposable, [this](bool isOn) { PlayBGM(isOn); });
  StartSummerBGMPopupLoop();
  StartSummerSpecificBGMPopupLoop();
}

// --- Music

void GameSoundController::PlayBGM() {
  constexpr BGM ofMainBoard = BGM::xu_zhuhebinjiemian;
  const BGM ofLobby = IsChristmas() ? BGM::sh_christmas_lobby_loop : BGM::xu_datang_huanjing;
  // The way between the two is taken often, and would stop for as long as the next music is written.
  if (const auto sounds = SoundItems::Instance())
    sounds->Prepare(NameOf(state == MergeBoardIdent::None ? ofMainBoard : ofLobby));
  switch (state) {
    case MergeBoardIdent::None:
      return PlayBGM(ofLobby);
    case MergeBoardIdent::Main:
      return PlayBGM(ofMainBoard);
    case MergeBoardIdent::LemonTree:
      return PlayBGM(BGM::xu_zhuhebinjiemian_nmy);
    case MergeBoardIdent::FlowerGarden:
      return PlayBGM(BGM::xu_hua_keneng_bgm);
    case MergeBoardIdent::Fortress:
      return PlayBGM(BGM::xu_duihua_shenmi_huanxing);
    case MergeBoardIdent::Season:
      if (IsChristmas()) PlayBGM(BGM::sh_christmas_missiongame_loop);
      return;  // at other times, what plays goes on
    default:
      return StopAllBGM();
  }
}

void GameSoundController::PlayBGM(bool onOff) { onOff ? PlayBGM() : StopAllBGM(); }

void GameSoundController::PlayBGM(BGM bgm) {
  Stop_BGMExcept(bgm);
  PlayJustBGM(bgm);
}

void GameSoundController::PlayJustBGM(BGM bgm) {
  if (Settings().OptionBGM.Get()) PlayAnew(NameOf(bgm));
}

void GameSoundController::StopBGM(BGM item) { StopPlaying(NameOf(item)); }

void GameSoundController::Stop_BGMExcept(BGM exceptBGM) {
  for (const BGM track : ValuesOf<BGM>()) {
    if (track != exceptBGM) StopPlaying(NameOf(track));
  }
}

void GameSoundController::JustPlayBGM(BGM bgm) {
  Stop_BGMExcept(bgm);
  PlayAnew(NameOf(bgm));
}

// --- Effects and voices

void GameSoundController::PlaySfx(std::string_view fx) {
  const auto sounds = SoundItems::Instance();
  if (Settings().OptionSoundEffect.Get() && sounds && sounds->Has(fx)) sounds->Play(fx);
}

void GameSoundController::StopSfx(std::string_view fx) {
  if (Settings().OptionSoundEffect.Get()) StopPlaying(fx);
}

void GameSoundController::SetMessages() {
  Receive<BoardChanged>().Subscribe(_disposable, [this](const BoardChanged& message) {
    if (!Settings().OptionBGM.Get() || !SoundItems::Instance()) return;
    state = message.Ident;
    PlayBGM();
  });
  Receive<ItemMerge>().Subscribe(_disposable, [this](const ItemMerge& merge) { PlayMergeSound(merge); });
  Receive<ItemSpawn>().Subscribe(_disposable, [this](const ItemSpawn& spawn) { PlaySpawnSound(spawn); });
  Receive<UIViewPush>().Subscribe(_disposable, [this] { PlaySfx(SFX::xu_changjiande_tanchu); });
  Receive<UIViewPop>().Subscribe(_disposable, [this] { PlaySfx(SFX::xu_changjiande_tanchu); });
}

// Higher levels sound higher, and the ninth begins anew.
void GameSoundController::PlayMergeSound(const ItemMerge& merge) {
  const auto row = DataItem::GetData(merge.From);
  if (!row) return;
  const int step = (row->Level - 1) % 8;
  constexpr int experience = 60, eventExperience = 6330;
  const int category = static_cast<int>(DataItem::GetCategory(merge.From));
  const bool isExperience = category == experience || category == eventExperience;
  const SFX first = isExperience ? SFX::xu_jingyan_hebing_1 : SFX::xu_hebing_1;
  const int steps = isExperience ? 5 : 8;
  PlaySfx(static_cast<SFX>(static_cast<int>(first) + (step >= 0 && step < steps ? step : steps - 1)));
}

void GameSoundController::PlaySpawnSound(const ItemSpawn& spawn) {
  switch (spawn.spawnedFrom) {
    case ItemSpawn::SpawnedFrom::FromCoord:
    case ItemSpawn::SpawnedFrom::ByConsumed:
      return PlaySfx(SFX::ProduceItem);
    case ItemSpawn::SpawnedFrom::ByBubble:
      return PlaySfx(SFX::xu_qipao_xiuxi);
    default:
      return;
  }
}

// --- The music of popups

void GameSoundController::StartChristmasBGMPopupLoop() { Follow(christmas); }
void GameSoundController::StartSpringBGMPopupLoop() { Follow(spring); }
void GameSoundController::StartSummerBGMPopupLoop() { Follow(summer); }
void GameSoundController::StartSummerSpecificBGMPopupLoop() { Follow(piggyBank); }

void GameSoundController::Follow(const PopupMusic& music) {
  const auto isMine = [&music](const auto& message) {
    return message.View && music.Has(message.View->ViewName());
  };
  const SignalStream changes =
      Merge(Receive<UIViewPush>().Filter(isMine).Signal(), Receive<UIViewPop>().Filter(isMine).Signal(),
            music.followsEveryChange ? Receive<UIViewStackUpdate>().Signal() : Silent());
  constexpr int settled = 2;  // frames, after which popups that follow each other have changed places
  changes.DelayFrames(settled).Subscribe(_disposable, [this, &music] { PlayFor(music); });
}

void GameSoundController::PlayFor(const PopupMusic& music) {
  // A decoration of any event is tried in the garden to the tune that plays.
  const auto changing = UIViewController::CheckView<BasePopup>("LobbyEventChangeObject");
  if (changing && changing->IsShown()) return;
  const bool isOpen =
      std::ranges::any_of(music.views, [this](auto name) { return _uiViewManager->ContainsName(name); });
  if (!isOpen) return PlayBGM();
  if (state != MergeBoardIdent::Season) PlayBGM(music.track);
}

}  // namespace Vestra
