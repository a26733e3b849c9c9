#pragma once

#include <string>

#include "core/constants/merge_game.h"

// What the features of the merge game tell each other.
namespace Vestra {

// --- Purchases; one in the store sends both, in this order

struct PurchasedInAppMsg {
  std::string ShopKey;
};
struct PurchasedMsg {
  std::string ShopKey;
};

// --- The lobby

struct ChangeLobbyObjectMsg {  // an object of an area shows another variant
  std::string AreaKey;
  int ObjIndex = 0;
  std::string DataKey;
  int DataIndex = 0;
};
struct AddLobbyObject {
  std::string ObjectKey;
};
struct LobbyUIChangedMsg {
  int Count = 0;  // of what covers the lobby now
};
struct QuestEffectComplete {  // on the map
  std::string MapArea;
  int Index = 0;
};

// --- Lobby events

struct MultipleTimeUpdateMsg {
  std::string EventKey;
  bool FromTimer = false;  // the period ran out; else a rewarded ad made it longer
};
struct PurchaseLobbyObjectMsg {
  std::string EventKey, ObjectKey;
};
struct LobbyEventPointEarnedMsg {
  std::string Key;
  LobbyEventType EventType{};
};

ENUM(PIggyBankUpdateType, None, Add, Remove);
struct PiggyBankUpdate {
  PIggyBankUpdateType UpdateType{};
  std::string PiggyBankKey;
};

// --- Steps of the start and of quests

struct UserDataInitialized {};
struct ManagerInitialized {
  std::string Key;  // "All": the container knows every manager
};
struct GameInitialized {};          // the first popups are done,
struct GameInitializedDialogue {};  // and the first dialogues
struct SceneGameQuestFinished {};
struct SceneGameShowingQuestFinished {};

}  // namespace Vestra
