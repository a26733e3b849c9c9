#include "platform/data/json.h"
#include "platform/loop/world.h"
#include "savedata/events/periodical_event_local.h"
#include "savedata/events/quest_pass_rate_data_local.h"

namespace Vestra {
namespace {

using namespace platform;

TEST_CASE_FIXTURE(World, "the pass that is played writes through to the saved one") {
  const auto event = New<PeriodicalEventLocal>();
  const auto saved = event->GetPass(2, DateTime(2024, 1, 1));
  saved->GetRewardStep.Add(1);
  const auto working = New<PeriodicalEventPassLocal>();
  working->DeepCopyFrom(saved);
  CHECK(working->Index.Get() == 2);
  working->Exp.Set(40);
  working->GetRewardStep.Add(3);
  CHECK(saved->Exp.Get() == 40);
  CHECK(saved->GetRewardStep.Get() == std::vector{1, 3});

  const auto next = event->GetPass(3, DateTime(2024, 1, 8));
  working->DeepCopyFrom(next);  // the former one keeps what it had
  CHECK(saved->Exp.Get() == 40);
  working->Dispose();
  working->Exp.Set(50);
  CHECK(next->Exp.Get() == 0);
  CHECK(event->GetPassInitialize() == next);
}

TEST_CASE_FIXTURE(World, "a new run of the lemon event times its quests anew") {
  using Rate = QuestPassRateDataLocal;
  const auto rate = New<Rate>();
  rate->SetStatus(MergeBoardIdent::LemonTree, 5, Rate::QuestStatus::Start);
  CHECK(rate->SetStatus(MergeBoardIdent::LemonTree, 5, Rate::QuestStatus::Start).quest.RepeatCount == 2);
  rate->SetStatus(MergeBoardIdent::Main, 1000, Rate::QuestStatus::Start);
  rate->IncConnectCount();
  CHECK(rate->GetDatas().back().ConnectCount == 2);
  rate->IncCategoryCount(MergeBoardIdent::Main);
  rate->IncCategoryCount(MergeBoardIdent::LemonTree);
  const auto again = rate->SetStatus(MergeBoardIdent::LemonTree, 5, Rate::QuestStatus::Clear);
  CHECK(again.categoryCount == 1);
  CHECK(again.quest.RepeatCount == 0);
  CHECK(rate->SetStatus(MergeBoardIdent::Main, 1000, Rate::QuestStatus::Clear).categoryCount == 1);
  CHECK(ToJson(*rate).starts_with(R"({"1":{"LemonTree":1},"2":[{"1":1000,"2":2,"3":1,"4":1,"5":2,"6":")"));
}

}  // namespace
}  // namespace Vestra
