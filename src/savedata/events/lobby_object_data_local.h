#pragma once

#include <string>

#include "platform/loop/time.h"
#include "platform/object/counted.h"
#include "platform/object/enum.h"
#include "platform/object/ordered_map.h"

namespace Vestra {

// The decorations of the lobby that the player owns, by their keys.
class LobbyObjectDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<LobbyObjectDataLocal>);

  struct LobbyObjectDetailData {
    static void Describe(platform::Description<LobbyObjectDetailData>);
    bool IsNew = false;  // not yet selected in its list
    bool IsEverChosen = false;
    platform::DateTime GetTime;
  };
  struct InteractiveDialogueData {
    static void Describe(platform::Description<InteractiveDialogueData>);
    int index = 0;
    platform::DateTime latestInteractTime;
  };

  platform::OrderedMap<std::string, LobbyObjectDetailData> LobbyObjects;
  platform::OrderedMap<std::string, InteractiveDialogueData> InteractiveDialogueIndex;

  bool HaveObject(std::string_view key) const { return LobbyObjects.contains(key); }
  void AddObject(const std::string& key);  // leaves one that is owned as it is
  bool IsNewObject(std::string_view key) const;
  void SelectObject(std::string_view key);
  bool IsEverChosenObject(std::string_view key) const;
  void ChooseObject(std::string_view key);
  InteractiveDialogueData GetInteractiveDialogueData(const std::string& key) {
    return InteractiveDialogueIndex[key];
  }
  void SetInteractiveDialogueIndex(const std::string& key, int index);
};

}  // namespace Vestra
