#pragma once

#include "city/config/quests/exercise_description.h"

namespace platform {
class JsonValue;
}

namespace Ostrel {

// What the screens of quests say about a task: a text with a value for its places, or a wording that depends
// on more. From nullptr: nothing.
class ExerciseText {
 public:
  using Value = platform::JsonValue(const ExerciseDescription& exercise);
  using Wording = std::string(const ExerciseDescription& exercise);

  constexpr ExerciseText(std::nullptr_t) {}
  constexpr ExerciseText(const char* key, Value* value = nullptr) : key_(key), value_(value) {}
  constexpr ExerciseText(Wording* wording) : wording_(wording) {}

  explicit operator bool() const { return !key_.empty() || wording_; }
  std::string operator()(const ExerciseDescription& exercise) const;
  std::string_view Key() const { return key_; }  // empty for a wording

 private:
  std::string_view key_;
  Value* value_ = nullptr;
  Wording* wording_ = nullptr;
};

// The words for the table of all tasks.
namespace ExerciseTexts {

ExerciseText::Value Count, OnlyCount, CountOfEntity, EntityAccusative, ShowEntity, OldBuilding,
    ShowOldBuilding, QuestName;
ExerciseText::Wording Production, FillShop, CollectFromBuilding, ClearJunk, Party, HelpFriends, Items,
    MergeQuest;
ExerciseText::Wording ProductionHint, BuildingHint, FillShopHint, CollectFromBuildingHint, PartyHint,
    HelpFriendsHint, ItemsHint;

}  // namespace ExerciseTexts

}  // namespace Ostrel
