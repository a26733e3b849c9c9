#pragma once

#include "city/config/quests/exercise_description.h"
#include "city/config/resource.h"

namespace Ostrel {

// What a quest wants and gives.
struct QuestContent {
  int Id = 0;
  std::vector<int> Parents;  // the first one is followed
  Resources Awards;
  std::optional<int> Level;
  Ostrel::Exercises Exercises;
  std::optional<platform::TimeSpan> Time;  // none: as long as it takes
  QuestEventType EventType = QuestEventType::None;
  std::optional<int> EventId;
  bool IgnoreEvent = false;
  std::string Icon;
  std::string Personage;  // who gives it
  bool Restartable = false;
  bool IsQuestHolder = false;
  bool IsQuestWindowHidden = false;
  QuestCompleteWindowType CompleteWindowType = QuestCompleteWindowType::Default;
  std::string QuestGroupType;  // the lists sort by it
};

class QuestDescription : public platform::Counted, public QuestContent {
 public:
  explicit QuestDescription(QuestContent content);  // raises when its windows would have nothing to show

  virtual int StatisticId() const { return Id; }
};

}  // namespace Ostrel
