#pragma once

#include <map>

#include "core/results/callback.h"
#include "platform/scenes/component.h"
#include "platform/stream/stream.h"

namespace Vestra {

class ChangeablePressInteractionObj;
class EventEntranceArrow;
class GDECustomQuestData;
class GDELocalEventData;
class GDEQuestData;
class QuestArrow;

// What points the player to orders: arrows over the garden's objects, and the signs over the city's buildings
// where a story event is entered. It is SceneGame's questMarkManager.
class QuestArrowController final : public platform::Component {
 public:
  static void Describe(platform::Description<QuestArrowController>);

  // --- Orders of the story. Only one that opens an event has a mark.
  static bool IsEventOpen(const GDEQuestData& data);
  static void SpawnQuestArrow(const GDEQuestData& data);
  static platform::Ref<QuestArrow> GetQuestArrow(platform::SceneObject& parent, const GDEQuestData& data);

  // --- Orders of the garden's objects. The notice tells whether it can be handed in.
  void SpawnCustomQuestArrow(ChangeablePressInteractionObj& obj, const GDECustomQuestData& data,
                             const platform::Stream<bool>& observableNotice, Callback<> onClicked,
                             bool isOpened);
  void DespawnCustomQuestArrow(const ChangeablePressInteractionObj& obj,
                               const GDECustomQuestData& data) const;
  void DespawnQuestArrow(const std::string& key) const;
  void DespawnQuestArrow(const std::string& areaKey, int index) const;
  void RemoveQuestArrow(const std::string& key) { questMarkList.erase(key); }

  // --- Story events
  void CheckEventEntranceArrow(const std::string& eventKey) const;
  static platform::Ref<EventEntranceArrow> GetEventEntranceArrow(platform::SceneObject& parent,
                                                                 const GDELocalEventData& data);
  void DespawnEventEntranceArrow(const std::string& key) const;
  void RemoveEventEntranceArrow(const std::string& key) { eventEnterMarkList.erase(key); }

 private:
  void OnStart() override;

  std::map<std::string, platform::Ref<QuestArrow>> questMarkList;
  std::map<std::string, platform::Ref<EventEntranceArrow>> eventEnterMarkList;
};

}  // namespace Vestra
