#pragma once

#include <vector>

#include "core/constants/merge_game.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"
#include "platform/object/ordered_map.h"

namespace Vestra {

// How long the player takes for each quest.
class QuestPassRateDataLocal final : public platform::Counted {
 public:
  static void Describe(platform::Description<QuestPassRateDataLocal>);

  INNER_ENUM(QuestStatus, None, Start, Clear);
  struct Quest {
    static void Describe(platform::Description<Quest>);
    int Id = 0;
    QuestStatus Status = QuestStatus::None;
    MergeBoardIdent Category = MergeBoardIdent::None;
    int RepeatCount = 0;   // starts of the quest
    int ConnectCount = 0;  // starts of the game while it was open
    platform::DateTime StartDate;
  };
  struct Progress {
    int categoryCount;
    Quest quest;
  };

  Progress SetStatus(MergeBoardIdent ident, int questId, QuestStatus status);
  void IncConnectCount();
  void IncCategoryCount(MergeBoardIdent ident);  // a new run of an event: its quests are timed anew
  std::vector<Quest>& GetDatas() { return Datas; }

 private:
  int CategoryCount(MergeBoardIdent ident) const;

  platform::OrderedMap<MergeBoardIdent, int> CategoryRepeatCount;
  std::vector<Quest> Datas;
};

}  // namespace Vestra
