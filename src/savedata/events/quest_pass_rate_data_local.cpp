#include "savedata/events/quest_pass_rate_data_local.h"

#include <algorithm>

#include "platform/object/described.h"
#include "scene/game_time.h"

namespace Vestra {

namespace {

// Only this board's event is run more than once.
constexpr auto repeated = MergeBoardIdent::LemonTree;

}  // namespace

DESCRIBE(QuestPassRateDataLocal) {
  FIELD(CategoryRepeatCount).Named("1");
  FIELD(Datas).Named("2");
}

DESCRIBE(QuestPassRateDataLocal::Quest) {
  FIELD(Id).Named("1");
  FIELD(Status).Named("2");
  FIELD(Category).Named("3");
  FIELD(RepeatCount).Named("4");
  FIELD(ConnectCount).Named("5");
  FIELD(StartDate).Named("6");
}

QuestPassRateDataLocal::Progress QuestPassRateDataLocal::SetStatus(MergeBoardIdent ident, int questId,
                                                                   QuestStatus status) {
  auto quest = std::ranges::find_if(
      Datas, [&](const Quest& data) { return data.Category == ident && data.Id == questId; });
  if (quest == Datas.end()) {
    quest = Datas.insert(Datas.end(), {.Id = questId, .Category = ident, .ConnectCount = 1});
  }
  quest->Status = status;
  if (status == QuestStatus::Start) {
    ++quest->RepeatCount;
    quest->StartDate = AppUtils::GetGameTime();
  }
  return {CategoryCount(ident), *quest};
}

void QuestPassRateDataLocal::IncConnectCount() {
  for (Quest& quest : Datas) quest.ConnectCount += quest.Status == QuestStatus::Start;
}

void QuestPassRateDataLocal::IncCategoryCount(MergeBoardIdent ident) {
  if (ident != repeated) return;
  ++CategoryRepeatCount[ident];
  std::erase_if(Datas, [](const Quest& quest) { return quest.Category == repeated; });
}

int QuestPassRateDataLocal::CategoryCount(MergeBoardIdent ident) const {
  if (ident != repeated) return 1;
  const auto found = CategoryRepeatCount.find(ident);
  return found == CategoryRepeatCount.end() ? 0 : found->second;
}

}  // namespace Vestra
