/*
 * Runs the factories of the flower garden, each content object working on one saved factory. A
 * round goes from a drawn quest through timed work to bags that are taken out one at a time, and
 * the next quest is drawn only when none are left. Process derives the visible state from the
 * saved times. It runs on construction, after work is started or skipped, and on each fixed step,
 * so work that ended while the game was closed is settled as soon as the factory is loaded.
 */
#include "merge/board/flower_garden/garden_factories.h"

#include <algorithm>
#include <cmath>

#include "merge/board/calculators.h"
#include "merge/economy/fund_controller.h"
#include "platform/object/random.h"
#include "savedata/document/user_data.h"
#include "savedata/garden/flower_garden_local.h"
#include "savedata/tables/flower_tables.h"
#include "savedata/tables/items/data_item.h"
#include "scene/game_time.h"
#include "scene/wrong_clock.h"

namespace Vestra {

using namespace platform;

FlowerGardenFactoryContent::FlowerGardenFactoryContent(FlowerGardenFactoryLocal& saved) : saved_(saved) {
  Process();
}

const Property<bool>& FlowerGardenFactoryContent::IsOpen() const { return saved_->IsOpen; }
const ReactiveList<ItemType>& FlowerGardenFactoryContent::QuestItems() const { return saved_->QuestItems; }
int FlowerGardenFactoryContent::NumberProgress() const { return saved_->NumberProgress; }
const Property<int>& FlowerGardenFactoryContent::ObservableProductAmount() const {
  return saved_->ProductAmount;
}

bool FlowerGardenFactoryContent::IsWorking() const {
  // A default DateTime means that no time is set; ProductComplete puts both back to it.
  return IsOpen().Get() && saved_->Start.Get() != DateTime() && saved_->End.Get() != DateTime();
}

void FlowerGardenFactoryContent::Process() {
  const DateTime now = DateTime::Now();
  saved_->Start.Set(AppUtils::NoFurtherAhead(saved_->Start.Get()));
  // End is allowed the length of the job, since that is how far ahead Complete sets it. Both times
  // are corrected before anything is derived from them.
  saved_->End.Set(AppUtils::NoFurtherAhead(saved_->End.Get(), TimeSpan::Seconds(saved_->Duration)));
  // Has to come before the quest check: the bags it lays out keep a new quest from being drawn in
  // the same pass.
  if (IsWorking() && saved_->End.Get() <= now) ProductComplete();
  PossibleQuest.Set(IsOpen().Get() && !IsWorking() && saved_->ProductAmount.Get() == 0);
  // The drawn items stay in the list until ProductComplete clears it, so repeated passes do not
  // draw again.
  if (PossibleQuest.Get() && QuestItems().IsEmpty()) DrawQuest();

  // Read only now, since ProductComplete may have cleared the times and the price above.
  const DateTime start = saved_->Start.Get(), end = saved_->End.Get();
  const int fullPrice = saved_->TimeSkipJewel.Get();
  // Rounded up, so 0.2 seconds left still show as 1 and InProduction does not turn false before
  // the work has ended.
  ObservableRemainTime.Set(IsWorking() ? std::max(0, static_cast<int>(std::ceil((end - now).TotalSeconds())))
                                       : 0);
  InProduction.Set(ObservableRemainTime.Get() > 0);
  TimeSkipJewel.Set(IsWorking() && fullPrice > 0 ? CalcFund::CalcJewelProgressTime(fullPrice, start, end, now)
                                                 : InvalidJewel);
}

bool FlowerGardenFactoryContent::TryOpen() {
  if (IsOpen().Get()) return false;
  const auto reason = FundController::JewelSpent::FlowerGardenFactory_Unlock;
  // The result of the payment becomes the open state, so a refused payment leaves the factory
  // closed. The check above keeps an open one from being paid for twice.
  saved_->IsOpen.Set(
      FundController::Instance->UseJewel(GetOpenJewel(), {}, reason, {std::string("FlowerGardenFactory")}));
  return IsOpen().Get();
}

// Longer work gives more. The first is always one that the guide can explain.
void FlowerGardenFactoryContent::DrawQuest() {
  constexpr int secondsForAnotherBag = 600, mostBags = 3;
  const auto job = FlowerGardenFactoryQuestData::GetRandom();
  // Counts the quests drawn, and the old value 0 marks the first. Only its two items are fixed;
  // its length and price come from the random job like any other.
  const bool isFirst = saved_->NumberProgress++ == 0;
  saved_->Duration = job.seconds;
  saved_->TimeSkipJewel.Set(job.timeSkipJewel);
  // Whole division: 300 seconds give 1 bag, 600 give 2, 1200 give 3, and 1800 would give 4 but are
  // held at 3.
  saved_->ReservAmount.Set(std::min(mostBags, 1 + job.seconds / secondsForAnotherBag));
  saved_->QuestItems.Add(isFirst ? ItemType::hua_shui_03 : job.first);
  saved_->QuestItems.Add(isFirst ? ItemType::hua_turang_02 : job.second);
}

// Starts the work, and the bags come when it ends. The length was set by DrawQuest, so a quest
// must have been drawn before.
void FlowerGardenFactoryContent::Complete() {
  saved_->Start.Set(DateTime::Now());
  saved_->End.Set(DateTime::Now() + TimeSpan::Seconds(saved_->Duration));
  Process();
}

bool FlowerGardenFactoryContent::TrySpeedUp() {
  if (TimeSkipJewel.Get() <= InvalidJewel) return false;
  // Gathered before ProductComplete, which clears the start time that the elapsed seconds are
  // counted from.
  const FundController::Details details{
      std::string("FlowerGardenFactory"),
      static_cast<int>((DateTime::Now() - saved_->Start.Get()).TotalSeconds()), ObservableRemainTime.Get()};
  if (!FundController::Instance->UseJewel(TimeSkipJewel.Get(), {}, FundController::JewelSpent::Time_Skip,
                                          details))
    return false;
  ProductComplete();
  Process();
  return true;
}

void FlowerGardenFactoryContent::ProductComplete() {
  // Bags still waiting are not overwritten, and the saved job stays untouched in that case.
  if (saved_->ProductAmount.Get() != 0) return;
  saved_->ProductAmount.Set(saved_->ReservAmount.Get());
  saved_->Start.Set({});
  saved_->End.Set({});
  saved_->TimeSkipJewel.Set(0);
  saved_->ReservAmount.Set(0);
  // The empty list is what lets Process draw the next quest once the bags are gone.
  saved_->QuestItems.Clear();
}

// The kind of bag is chosen at the moment of taking; only the number is saved. After the last bag,
// the next Process makes a new quest possible.
std::optional<ItemType> FlowerGardenFactoryContent::TabProduct() {
  if (saved_->ProductAmount.Get() < 1) return {};
  saved_->ProductAmount.Set(saved_->ProductAmount.Get() - 1);
  const std::vector<ItemType>& bags = DataItem::GetItemTypes(ItemCategory::hua_shenmidai);
  return bags.at(RandomInt(0, static_cast<int>(bags.size())));
}

void FlowerGardenFactoryContentController::Init() {
  // A second call changes nothing. Contents are added in the order of the saved factories, so an
  // index means the same in both lists.
  if (!factories_.IsEmpty()) return;
  for (const auto& saved : userData_->FlowerGardenLocal->Factories)
    factories_.Add(New<FlowerGardenFactoryContent>(*saved));
}

Stream<Ref<FlowerGardenFactoryContent>> FlowerGardenFactoryContentController::ObservableGetContainer(
    int index) const {
  return factories_.Additions()
      .Filter([index](const auto& added) { return added.index == index; })
      .Map([](const auto& added) { return Ref<FlowerGardenFactoryContent>(added.value); });
}

void FlowerGardenFactoryContentController::FixedStep(float) {
  // This is how work that runs out is noticed without the player doing anything.
  for (const auto& factory : factories_) factory->Process();
}

}  // namespace Vestra
