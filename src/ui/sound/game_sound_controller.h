#pragma once

#include <string_view>

#include "core/constants/merge_game.h"
#include "core/reactive/disposables.h"
#include "platform/container/need.h"
#include "platform/loop/task.h"
#include "ui/popups/ui_view_controller.h"
#include "ui/sound/sounds.h"

namespace Vestra {

class SettingsLocal;
class UserData;
struct ItemMerge;
struct ItemSpawn;
struct PopupMusic;

// All sounds of the merge game go through here. It asks the player's settings, takes the music from the board
// that is open, and answers merges and popups with their sounds. A sound without an item is silent.
class GameSoundController final : public platform::Implements<platform::IDispose> {
 public:
  static inline platform::Ref<GameSoundController> Instance;
  GameSoundController();

  // --- Music. A track that plays is never begun anew.

  void PlayBGM();  // of the board, or of the lobby
  void PlayBGM(bool onOff);
  void PlayBGM(BGM bgm);      // in place of all others
  void PlayJustBGM(BGM bgm);  // beside them
  void StopBGM(BGM item);
  static void StopAllBGM() { Stop_BGMExcept(BGM::None); }
  static void Stop_BGMExcept(BGM exceptBGM);
  // For screens that come before the player's settings.
  static void JustPlayBGM(BGM bgm = BGM::xu_datang_huanjing);

  // Popups of an event bring its music along.
  void StartChristmasBGMPopupLoop();
  void StartSpringBGMPopupLoop();
  void StartSummerBGMPopupLoop();
  void StartSummerSpecificBGMPopupLoop();

  // --- Effects and voices

  void PlaySfx(SFX fx) { PlaySfx(platform::NameOf(fx)); }
  void PlaySfx(LobbySFX fx) { PlaySfx(platform::NameOf(fx)); }
  void PlaySfx(std::string_view fx);
  void StopSfx(SFX fx) { StopSfx(platform::NameOf(fx)); }
  void StopSfx(LobbySFX fx) { StopSfx(platform::NameOf(fx)); }
  void StopSfx(std::string_view fx);
  void PlayVoice(VoiceSound voice) { PlaySfx(platform::NameOf(voice)); }
  void PlayVoice(std::string_view voiceKey) { PlaySfx(voiceKey); }

  void Dispose() override { Instance = nullptr; }

 private:
  SettingsLocal& Settings() const;
  platform::Task<> Begin();
  void SetMessages();
  void PlayMergeSound(const ItemMerge& merge);
  void PlaySpawnSound(const ItemSpawn& spawn);
  void Follow(const PopupMusic& music);
  void PlayFor(const PopupMusic& music);

  platform::Need<UserData> _userData;
  platform::Need<SceneDisposable> _disposable;
  platform::Need<UIViewController> _uiViewManager;
  MergeBoardIdent state = MergeBoardIdent::None;  // the lobby
};

}  // namespace Vestra
