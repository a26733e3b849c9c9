#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "platform/object/enum.h"
#include "platform/stream/stream.h"

// What the things of the garden can depend on.
namespace Vestra {

class MapAdditionalDataLocal;

ENUM(ActiveQuestType, None, IsOpened, IsCleared, BeforeCleared, BeforeOpened);
// Despite its name, IsSoldOut holds while the entry can still be bought.
ENUM(ActivePurchaseType, None, EverPurchased, IsSoldOut, BeforePurchased);
ENUM(ActiveTimeType, None, Before, After);
ENUM(ActiveZoomType, None, Bigger, Smaller);

struct ActiveByQuestData {
  static void Describe(platform::Description<ActiveByQuestData>);
  int questId = 0;
  ActiveQuestType activeQuestType{};
  bool CheckCondition() const;
  static platform::SignalStream Changes();
};

struct ActiveByPurchaseData {
  static void Describe(platform::Description<ActiveByPurchaseData>);
  std::string shopKey;
  ActivePurchaseType activePurchaseType{};
  bool CheckCondition() const;
};

struct ActiveByTimeData {
  static void Describe(platform::Description<ActiveByTimeData>);
  int date = 0;  // 20240131, from its first moment on
  ActiveTimeType activeTimeType{};
  bool CheckCondition() const;
};

struct ActiveByZoomData {
  static void Describe(platform::Description<ActiveByZoomData>);
  float value = 0;  // a size of the camera
  ActiveZoomType activeTimeType{};
  bool CheckCondition() const;
};

struct ActiveByMapAdditionalData {
  static void Describe(platform::Description<ActiveByMapAdditionalData>);
  std::string key;
  int value = 0;
  bool CheckCondition() const;
  static MapAdditionalDataLocal& Saved();
  static platform::SignalStream Changes();
};

template <class Condition>
bool AllHold(const std::vector<Condition>& conditions) {
  return std::ranges::all_of(conditions, &Condition::CheckCondition);
}

// The line of a dialogue, when it is shown or when the player goes on from it.
struct DialoguePassed;
struct DialogueMoment {
  static void Describe(platform::Description<DialogueMoment>);
  int dialogueGroup = 0, dialogueIndex = 0;
  bool isStart = false;
  float delaySec = 0;
  bool Is(const DialoguePassed& passed) const;
};

}  // namespace Vestra
