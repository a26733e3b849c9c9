/*
 * Holds the shared parts of the quest rows: counting met needs, filling event rows from their
 * table, and keeping lists sorted.
 */
#include "merge/quests/quest_progress.h"

#include <algorithm>

#include "savedata/tables/rows/events.h"

namespace Vestra {

using namespace platform;

int QuestItems::MetCount() const {
  return static_cast<int>(std::ranges::count_if(Items, &QuestItem::IsComplete));
}

QuestLocalEvent::QuestLocalEvent(const GDELocalEventData& row, std::string descKey)
    : EventKey(row.Key),
      NameKey(row.NameKey),
      DescKey(std::move(descKey)),
      AreaKey(row.MarkAreaKey),
      ObjIndex(row.MarkObjIndex) {
  Type = "OpenedEvent";
}

QuestOpenedLocalEvent::QuestOpenedLocalEvent(const GDELocalEventData& row)
    : QuestLocalEvent(row, row.DescriptionKey) {}

QuestRewardLocalEvent::QuestRewardLocalEvent(const GDELocalEventData& row)
    : QuestLocalEvent(row, row.RewardDescriptionKey) {}

// Sorts after every insertion, because First, and with it the group's id, type and order, reads
// the front record.
void QuestGroup::Add(Ptr<IQuestProgress> record) {
  dataList.push_back(std::move(record));
  SortByOrder(dataList);
}

// Stable, so rows of equal order do not swap places when a list is sorted again.
void SortByOrder(QuestRecords& records) {
  std::ranges::stable_sort(records, std::greater(), [](const auto& record) { return record->SortOrder(); });
}

}  // namespace Vestra
