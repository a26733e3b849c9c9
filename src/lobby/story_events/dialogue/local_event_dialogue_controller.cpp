/*
 * Keeps the player's way through the story of the present event. A new event key makes Load gather
 * and sort its rows and mend the saved place; a change of place makes FollowPlace work out the
 * next quest, save its index and hand it to the board's quest controller. The place moves on
 * through TryPassToNextIndex for lines, Choose for options and CompleteQuest for quests. The
 * queries scan the sorted rows against the saved place and the saved selections, so they hold just
 * as long as those two agree.
 */
#include "lobby/story_events/dialogue/local_event_dialogue_controller.h"

#include "core/collections/sequences.h"
#include "lobby/story_events/event_quest_controllers.h"
#include "lobby/story_events/local_event_controller.h"
#include "merge/economy/get_reward_popup.h"
#include "merge/economy/rewards_info_data.h"
#include "savedata/document/user_data.h"
#include "savedata/events/event_data_local.h"
#include "savedata/tables/reward_data.h"
#include "telemetry/analytics/events/story_events.h"

namespace Vestra {

using namespace platform;
using Story = LocalEventDialogueController;

namespace {

bool IsOption(const Story::Row& row) { return row.SelectableIndex >= 0; }
// True for a plain row (negative) and for option 0, so that a choice whose options share one index
// is counted once.
bool StandsForItsIndex(const Story::Row& row) { return row.SelectableIndex <= 0; }
bool HasGift(const Story::Row& row) { return !row.AddRewardItem.empty(); }

QuestNeeds NeedsOf(const Story::Row& row) {
  return QuestNeeds(row, LocalEventController::GetBoardIdent(row.LocalEventKey));
}

// The two lists run in parallel; at() throws when a key has no count, after the earlier rewards
// have been granted.
void Grant(const std::vector<std::string>& keys, const std::vector<int>& counts) {
  for (std::size_t i = 0; i < keys.size(); ++i)
    RewardItemInfo(keys[i], counts.at(i)).GetReward(AnalyticsController::EarnedBy::ETC);
}

// Two stretches of an older story were moved.
int Renumbered(int index) {
  // Just the multiples of ten were moved, so 5095 stays 5095. Both stretches land on 5970 to 6080:
  // 5090 + 880 and 5520 + 450 both give 5970.
  if (index % 10 != 0) return index;
  return index >= 5090 && index <= 5200 ? index + 880 : index >= 5520 && index <= 5630 ? index + 450 : index;
}

}  // namespace

template <class Test>
StoryRows Story::Where(Test test) const {
  StoryRows found;
  std::ranges::copy_if(rows_, std::back_inserter(found), [&](const StoryRow& row) { return test(*row); });
  return found;
}

// Relies on the order that Load gives the rows: the first match is the one with the lowest index.
// Null means that there is none.
template <class Test>
StoryRow Story::FirstWhere(Test test) const {
  const auto found = std::ranges::find_if(rows_, [&](const StoryRow& row) { return test(*row); });
  return found == rows_.end() ? nullptr : *found;
}

Story::LocalEventDialogueController() {
  Instance = *this;
  Saved().EventKey.Values().Subscribe(this, &Story::Load);
  Saved().DialogueQuestID.Values().Subscribe(this, [this] { FollowPlace(); });
}

void Story::Load(const std::string& eventKey) {
  rows_.clear();
  for (Row& row : GDEDataManager::GetAllItems<Row>()) {
    if (row.LocalEventKey == eventKey) rows_.emplace_back(row);
  }
  // Stable, so that options sharing an index keep the order of the table, and At finds the first
  // of them.
  std::ranges::stable_sort(rows_, {}, [](const StoryRow& row) { return row->Index; });
  // Without rows the saved place is left alone; FollowPlace then saves 0 as the next quest and
  // gives the board none.
  if (rows_.empty()) return FollowPlace();
  Saved().SetDialogueID(Place() == 0 ? GetFirstIndex() : GetNextTargetIndex(Place()));
  // Counts the rows of branches not taken as well; FollowPlace replaces it with the end of what is
  // within reach.
  end_.Set(rows_.back()->Index + 1);
}

void Story::FollowPlace() {
  const StoryRow quest = GetNextQuestData();
  Saved().NextDialogueQuestID.Set(quest ? quest->Index : 0);
  // Past the last row nothing lies ahead and the old end stays. A last row 200 gives the end 201;
  // passing that row moves the place to 201, and Share becomes 1.
  if (const StoryRow last = GetMaxIndexData()) end_.Set(last->Index + 1);
  boardQuests_->OpenQuest(quest);
}

EventDataLocal& Story::Saved() const { return *userData_->EventDataLocal; }

StoryRow Story::GetData(std::string_view eventKey, int index) {
  // Searches the whole table, not the loaded rows. For index 120 it tries the key ending in
  // "_120", then the one ending in "_120_0", the first option of a choice.
  const StoryRow row = GDEDataManager::Get<Row>(Format("{}_{}", eventKey, index));
  return row ? row : GDEDataManager::Get<Row>(Format("{}_{}_0", eventKey, index));
}

StoryRow Story::At(int index) const {
  return FirstWhere([index](const Row& row) { return row.Index == index; });
}

bool Story::IsOnPath(const Row& row) const {
  return row.FromSelecting < 1 || Saved().ContainsDialogueSelection(row.FromSelecting);
}

// --- Where the player is

int Story::Place() const { return Saved().DialogueQuestID.Get(); }

float Story::Share() const { return end_.Get() < 1 ? 0 : static_cast<float>(Place()) / end_.Get(); }

StoryRow Story::GetMaxIndexData() const {
  const StoryRows ahead = Where([this](const Row& row) {
    return IsOption(row) ? row.Index == Place() : row.Index >= Place() && IsOnPath(row);
  });
  return ahead.empty() ? nullptr : ahead.back();
}

StoryRows Story::GetProgressDialogueQuests() const {
  // Options not taken are left out. An open choice appears once, as its option 0, and just while
  // the player stands at it.
  return Where([this](const Row& row) {
    return row.Index <= Place() && IsOnPath(row) &&
           (!IsOpenOption(row) || (row.SelectableIndex == 0 && row.Index == Place()));
  });
}

StoryRow Story::GetPreviousData(const Row& row) const {
  const StoryRows read = GetProgressDialogueQuests();
  const auto found = std::ranges::find(read, row.Index, [](const StoryRow& one) { return one->Index; });
  return found == read.begin() || found == read.end() ? nullptr : *(found - 1);
}

bool Story::IsSameActor(const StoryRow& a, const StoryRow& b) {
  return a && b && !a->Actor.empty() && a->Actor == b->Actor && a->ActorNameKey == b->ActorNameKey &&
         a->Type == b->Type;
}

// --- Going on

int Story::GetNextIndex(const Row& row) const {
  if (IsOption(row) && row.SelectingIndex > 0) return row.SelectingIndex;
  if (row.FromSelecting < 1) return GetNextIndex(row.Index);
  // Inside a branch the next row of the same branch comes first, then the main line. With rows 110
  // and 120 in branch 110, row 130 in branch 130 and 140 on the main line, 110 leads to 120, and
  // 120 skips 130 and leads to 140.
  for (const int line : {row.FromSelecting, 0}) {
    const StoryRow next =
        FirstWhere([&](const Row& later) { return later.Index > row.Index && later.FromSelecting == line; });
    if (next) return next->Index;
  }
  return row.Index + 1;
}

int Story::GetNextIndex(int from) const {
  const auto row = std::ranges::find(rows_, from, [](const StoryRow& one) { return one->Index; });
  // The distance is 0 for an unknown index and 1 for the last row; both give the place plus one.
  return rows_.end() - row < 2 ? Place() + 1 : row[1]->Index;
}

int Story::GetNextTargetIndex(int from) const {
  const int index = Renumbered(from);
  if (At(index)) return index;
  // The row has gone, so the player is put on the nearest later one that his selections allow. If
  // there is none, the renumbered index is returned although no row has it.
  const StoryRow next = FirstWhere(
      [&](const Row& row) { return row.Index > index && StandsForItsIndex(row) && IsOnPath(row); });
  return next ? next->Index : index;
}

bool Story::TryPassToNextIndex() {
  const StoryRow row = GetCurrentProgressData();
  if (!row || row->IsQuest() || IsOpenOption(*row)) return false;
  // The gift belongs to the row being left, so it is granted before the place moves.
  GetProgressReward(*row);
  Saved().SetDialogueID(GetNextIndex(*row));
  return true;
}

// --- Choices

bool Story::IsOpenOption(const Row& row) const {
  return IsOption(row) && !Saved().ContainsDialogueSelection(row.SelectingIndex);
}

StoryRows Story::GetSelectableDatas(int index) const {
  return Where([index](const Row& row) { return IsOption(row) && row.Index == index; });
}

std::optional<StoryRows> Story::GetSelectableDatasBeforeSelected(int minIndex, int maxIndex) const {
  StoryRows options =
      Where([&](const Row& row) { return IsOption(row) && row.Index >= minIndex && row.Index < maxIndex; });
  const auto isMade = [this](const StoryRow& option) {
    return Saved().ContainsDialogueSelection(option->Index);
  };
  // An empty list has to be excluded first, because all_of is true for it and a range without
  // choices would be reported as one whose choices are made.
  if (!options.empty() && std::ranges::all_of(options, isMade)) return {};
  return options;
}

bool Story::IsNextSelectable() const {
  const StoryRow quest = FirstQuestAhead();
  return quest && !GetSelectableDatasBeforeSelected(Place(), quest->Index).value_or(StoryRows()).empty();
}

void Story::Choose(const Row& option) {
  // Saved before the place moves, because FollowPlace reacts to the move and IsOnPath must by then
  // accept the rows of the chosen branch.
  Saved().AddDialogueSelection(option.SelectingIndex);
  Saved().SetDialogueID(GetNextIndex(option));
}

// --- Quests

StoryRow Story::FirstQuestAhead() const {
  return FirstWhere([this](const Row& row) {
    return row.Index >= Place() && row.IsQuest() && !IsOption(row) && IsOnPath(row);
  });
}

StoryRow Story::GetCurrentQuestData() const { return At(Saved().NextDialogueQuestID.Get()); }

StoryRows Story::GetNextQuestDatas() const {
  return Where([this](const Row& row) {
    return row.Index > Place() && row.IsQuest() && StandsForItsIndex(row) && IsOnPath(row);
  });
}

StoryRow Story::GetPastNeedItemData(ItemType itemType) const {
  return FirstWhere([&](const Row& row) {
    return row.Index < Place() && Contains(row.NeedItem, NameOf(itemType)) && StandsForItsIndex(row) &&
           IsOnPath(row);
  });
}

int Story::GetPastClearQuests() const {
  return static_cast<int>(
      Where([this](const Row& row) { return row.Index < Place() && row.IsQuest(); }).size());
}

int Story::GetQuestEventPoints(const StoryRow& row) { return row ? NeedsOf(*row).EventPoints() : 0; }

bool Story::IsCompletableQuest(const Row& row) { return NeedsOf(row).AreMet(); }

bool Story::IsCompletableQuest() const {
  const StoryRow quest = GetCurrentQuestData();
  return quest && IsCompletableQuest(*quest);
}

bool Story::CompleteQuest() {
  const StoryRow quest = GetCurrentQuestData();
  return quest && CompleteQuest(*quest);
}

bool Story::CompleteQuest(const Row& row) {
  // Compared by address: the row must be the very object held in the loaded rows, not a copy of
  // it.
  if (GetCurrentQuestData() != &row || !IsCompletableQuest(row)) return false;
  // The quest may lie ahead of the place. GetNextIndex falls back on the place plus one, so for a
  // last quest 100 met at place 80 the story would otherwise go on at 81 instead of 101.
  Saved().SetDialogueID(row.Index);
  NeedsOf(row).Take();
  GetQuestReward(row);
  GetProgressReward(row);
  AnalyticsController::LogEvent_CITYEVENT_PLAYTIME(row.LocalEventKey, row.Key);
  Saved().SetDialogueID(GetNextIndex(row));
  return true;
}

void Story::GetQuestReward(const Row& row) { Grant(row.RewardItem, row.RewardItemCount); }

// --- Gifts on the way

void Story::GetProgressReward(const Row& row) const {
  constexpr int blueGift = 2;
  if (!HasGift(row)) return;
  Grant(row.AddRewardItem, row.AddRewardItemCount);
  // The gift has been granted by now; without the popup merely the display is skipped.
  if (const auto popup = UIViewController::GetView<GetRewardPopup>("GetReward")) {
    const auto gift = RewardsInfoData::GetRewardsInfo(row.AddRewardItem, row.AddRewardItemCount);
    popup->SetViewDelayed(gift, blueGift + GetAddRewardIndex(row)).OwnedBy(popup);
  }
}

StoryRows Story::GetPreviousAddRewardQuests() const {
  return Where([this](const Row& row) { return row.Index < Place() && HasGift(row); });
}

int Story::GetAddRewardIndex(const Row& row) const {
  const StoryRows gifts = Where(HasGift);
  const auto found = std::ranges::find(gifts, row.Index, [](const StoryRow& gift) { return gift->Index; });
  // The position counts gift rows of all branches. 0 stands for the first gift and also for a row
  // without one.
  return found == gifts.end() ? 0 : static_cast<int>(found - gifts.begin());
}

int Story::GetProgressRewardIndex(int from) const {
  const StoryRow next = FirstWhere([from](const Row& row) { return row.Index > from && HasGift(row); });
  // With no gift ahead the last row is the goal. The rows must be loaded: for none, size() - 1
  // wraps round and at() throws.
  return (next ? next : rows_.at(rows_.size() - 1))->Index;
}

}  // namespace Vestra
