/*
 * Holds the player's album as sets of ids, read once from the saved record and changed here as he
 * plays. A sticker comes in through AddSticker as unpasted, and TryPasteSticker makes it pasted,
 * which may complete its collection. Pasting and viewing change the sets at once and then tell the
 * server, while awards change them only when the server's answer arrives. One mark sums up what
 * waits for the player, and RefreshNotification works it out anew after the sets have changed.
 */
#include "city/profile/features/stickerbook_controller.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/languages/localization.h"
#include "city/config/stickers/stickers_db.h"
#include "city/economy/entities/entity_controller.h"
#include "city/net/network_controller.h"
#include "city/net/objects/news_data.h"
#include "city/net/requests/profile_requests.h"
#include "city/profile/profile_controller.h"
#include "platform/data/json.h"
#include "platform/files/key_value_file.h"

namespace Ostrel {

using namespace platform;
using Vestra::Report;
using Vestra::RequestResult;

namespace {

constexpr std::string_view BUILDING_NOTIFIER_KEY = "BUILDING_NOTIFIER_KEY_";

// Sends and does not wait. Where an answer matters, the request carries its own handler.
void TellBook(NetworkRequests::RequestPtr request) { NetworkController::Instance->SendRequest(request); }

std::set<int> SetOf(const std::vector<int>& ids) { return {ids.begin(), ids.end()}; }

// Takes the ids out of the set, and gives those that were in it.
std::vector<int> TakeOutOf(std::set<int>& set, const std::vector<int>& ids) {
  // Keeps the order of ids. An id listed twice is given once, as the second erase finds nothing:
  // {1, 2, 3} with ids 3, 5, 3 gives 3 and leaves {1, 2}.
  std::vector<int> taken;
  for (const int id : ids) {
    if (set.erase(id)) taken.push_back(id);
  }
  return taken;
}

// Empty both for an unknown sticker and for one that belongs to no building.
std::optional<int> BuildingOfSticker(int stickerId) {
  const auto sticker = TheDataBase().StickersDB->TryGetSticker(stickerId);
  return sticker ? sticker->EntityId : std::nullopt;
}

// Kept apart for each player on the device: building 12 of player 7 gives
// BUILDING_NOTIFIER_KEY_12_7. Without a player id the key ends in 0.
std::string NotifierKey(int entityId) {
  return Format("{}{}_{}", BUILDING_NOTIFIER_KEY, entityId, TheProfile().PlayerId.value_or(0));
}

// The building must be owned and unlocked, and its key must still read 0. SetBuildingNotifier ends
// this by writing 1.
bool IsUnnoticedBuilding(int entityId) {
  const EntityController& entities = OwnCity();
  return entities.GetEntityCount(entityId, false, false) > 0 && entities.IsEntityUnlocked(entityId, false) &&
         Preferences().GetInt(NotifierKey(entityId)) == 0;
}

}  // namespace

StickerbookController::StickerbookController(const std::optional<JsonObject>& stickerbook) {
  if (!stickerbook) return;
  const auto saved = FromJson<StickerbookData>(stickerbook->ToJson());
  IsLocked = saved.IsLocked;
  collectionScore = saved.StageScore;
  // Stays empty for an unknown stage, so the stage methods test it before use.
  CurrentStage = TheDataBase().StickerbookData->TryGetStage(saved.CurrentStage);
  awardedStages = SetOf(saved.AwardedStages);
  awardedCollections = SetOf(saved.AwardedCollections);
  achievedStickers = SetOf(saved.AchievedStickers);
  unseenStickers = SetOf(saved.UnseenStickers);
  unpastedStickers = SetOf(saved.UnpastedStickers);
  // The record names the learned stickers, not the new ones, so the new are all configured ones
  // less the learned: 1, 2, 3 with 1 and 3 learned leaves 2. In a locked book the set stays empty.
  if (!IsLocked) newStickers = SetOf(TheDataBase().StickerbookData->StickerIds);
  TakeOutOf(newStickers, saved.LearnedStickers);
  // Collections ready for an award are not in the record either. This reads the achieved, unpasted
  // and awarded sets, so it must come after they are filled.
  for (const auto& collection : TheDataBase().StickerbookData->Collections) {
    if (CanGetCollectionAward(*collection)) canBeAwardedCollections.insert(collection->Id);
  }
  RefreshNotification();
}

void StickerbookController::Unlock() {
  IsLocked = false;
  TellBook(NetworkRequests::UnlockStickerbookRequest());
}

// --- Stickers

StickerState StickerbookController::GetStickerState(int stickerId) const {
  // This test must come first: a sticker never earned is missing from unpastedStickers too, and
  // would pass for a pasted one.
  if (!achievedStickers.contains(stickerId)) return StickerState::UnAchieved;
  return unpastedStickers.contains(stickerId) ? StickerState::Achieved : StickerState::Pasted;
}

void StickerbookController::AddSticker(int stickerId) {
  if (!TheDataBase().StickersDB->ContainsSticker(stickerId))
    return Report::Error(Format("No sticker with id {}", stickerId));
  // The insert is also the test for a duplicate. Returning here keeps a sticker that is pasted
  // already from becoming unpasted again.
  if (!achievedStickers.insert(stickerId).second)
    return Report::Error(Format("Sticker {} already achieved", stickerId));
  unseenStickers.insert(stickerId);
  unpastedStickers.insert(stickerId);
  RefreshNotification();
  // Told last, so that listeners find the sets and the mark up to date.
  OnAddSticker();
}

bool StickerbookController::TryPasteSticker(int collectionId, int stickerId) {
  // The erase is also the test: a sticker that was never earned or is already pasted changes
  // nothing and sends nothing.
  if (!unpastedStickers.erase(stickerId)) return false;
  const auto collection = TheDataBase().StickerbookData->TryGetCollection(collectionId);
  // Must follow the erase, since the award needs every sticker to count as pasted. An unknown
  // collection only skips this step, and the sticker is still pasted.
  if (collection && CanGetCollectionAward(*collection)) canBeAwardedCollections.insert(collectionId);
  RefreshNotification();
  TellBook(NetworkRequests::PasteStickerRequest(stickerId));
  return true;
}

// The sticker of a building borrows the building's name, and must have an EntityId, or value()
// throws. Another one with id 15 gives #MOBILE_STICKER_NAME_15.
std::string StickerbookController::GetStickerLocTag(const StickerData& sticker) {
  if (sticker.Type == StickerType::Entity) return Localization::GetEntityNameTag(sticker.EntityId.value());
  return Format("#MOBILE_STICKER_NAME_{}", sticker.Id);
}

// --- Collections

int StickerbookController::GetStickersCount(const Collection& collection, StickerState state) const {
  return static_cast<int>(
      std::ranges::count(collection.StickerIds, state, [this](int id) { return GetStickerState(id); }));
}

bool StickerbookController::IsAnyStickerInState(const Collection& collection, StickerState state) const {
  return GetStickersCount(collection, state) > 0;
}

bool StickerbookController::HaveUnpastedStickers(const Collection& collection) const {
  return std::ranges::any_of(collection.StickerIds, [this](int id) { return unpastedStickers.contains(id); });
}

void StickerbookController::SetCollectionViewed(const Collection& collection) {
  // Both lists hold only what was really taken out, so a second look at the same collection sends
  // nothing. Unseen stickers play no part in the mark, so only learned ones refresh it.
  const std::vector<int> learned = TakeOutOf(newStickers, collection.StickerIds);
  const std::vector<int> seen = TakeOutOf(unseenStickers, collection.StickerIds);
  if (!learned.empty()) {
    RefreshNotification();
    TellBook(NetworkRequests::LearnStickerRequest(learned));
  }
  if (!seen.empty()) TellBook(NetworkRequests::SeeStickerRequest(seen));
}

bool StickerbookController::CanGetCollectionAward(const Collection& collection) const {
  return collection.CanBeFinished && !awardedCollections.contains(collection.Id) &&
         GetStickersCount(collection, StickerState::Pasted) == std::ssize(collection.StickerIds);
}

CollectionAwardState StickerbookController::GetCollectionAwardState(int collectionId) const {
  using enum CollectionAwardState;
  // Awarded goes before the other set. Readiness is looked up, not counted again, so whatever
  // completes a collection must also enter it in canBeAwardedCollections.
  if (awardedCollections.contains(collectionId)) return Awarded;
  return canBeAwardedCollections.contains(collectionId) ? CanBeAwarded : NotAwarded;
}

Ptr<RequestResult<FinishCollectionResponse>> StickerbookController::GetCollectionAward(int collectionId) {
  if (awardedCollections.contains(collectionId)) {
    Report::Error("Award already given");
    return {};
  }
  const auto result = New<RequestResult<FinishCollectionResponse>>();
  // Runs when the answer comes. The lambda holds its own copy of result, and the sets change
  // before OnResult, so whoever waits for it already sees the collection as awarded.
  const auto take = [=, this](const FinishCollectionResponse& answer) {
    awardedCollections.insert(collectionId);
    canBeAwardedCollections.erase(collectionId);
    RefreshNotification();
    result->OnResult(answer);
  };
  TellBook(NetworkRequests::FinishCollectionRequest(collectionId, {this, take}));
  return result;
}

// --- Stages

void StickerbookController::SetCollectionScore(int score) {
  // Tells listeners only of a real change. The mark is left to the caller, because a new score can
  // make a stage award due.
  if (std::exchange(collectionScore, score) != score) OnCollectionScoreChanged();
}

void StickerbookController::AddCollectionScore(int count) {
  SetCollectionScore(collectionScore + count);
  RefreshNotification();
}

bool StickerbookController::HasWonAllStages() const {
  return CurrentStage && CurrentStage->Id == TheDataBase().StickerbookData->LastStageId;
}

// Reaching the target is enough: with a target of 100, a score of 100 gives the award and 99 does
// not.
bool StickerbookController::CanGetStageAward() const {
  return CurrentStage && !awardedStages.contains(CurrentStage->Id) && !HasWonAllStages() &&
         collectionScore >= CurrentStage->TargetScore;
}

Ptr<RequestResult<Resources>> StickerbookController::GetCurrentStageAward() {
  if (!CurrentStage || awardedStages.contains(CurrentStage->Id)) {
    Report::Error(CurrentStage ? "Award already given" : "The stickerbook has no stage");
    return {};
  }
  const auto result = New<RequestResult<Resources>>();
  // Keeps the id of the stage that was asked for, since CurrentStage is replaced below. The server
  // names both the score that remains and the next stage.
  const auto take = [this, result, stageId = CurrentStage->Id](FinishStageResponse answer) {
    awardedStages.insert(stageId);
    SetCollectionScore(answer.RemainingScore);
    CurrentStage = TheDataBase().StickerbookData->TryGetStage(answer.StageId);
    RefreshNotification();
    result->OnResult(answer.Awards());
  };
  TellBook(NetworkRequests::FinishStageRequest(CurrentStage->Id, {this, take}));
  return result;
}

// --- Marks

void StickerbookController::RefreshNotification() {
  const bool hasWork = !newStickers.empty() || !unpastedStickers.empty() ||
                       !canBeAwardedCollections.empty() || CanGetStageAward();
  // While the book is locked, only the unseen unlock items count, whatever the sets hold.
  haveNotification.SetAndTell(IsLocked ? haveUnseenUnlockItems : hasWork);
}

void StickerbookController::SetHaveUnseenUnlockItems(bool have) {
  haveUnseenUnlockItems = have;
  RefreshNotification();
}

bool StickerbookController::HaveCollectionNotification(int collectionId) const {
  const auto collection = TheDataBase().StickerbookData->TryGetCollection(collectionId);
  return collection && HaveCollectionNotification(*collection);
}

bool StickerbookController::HaveCollectionNotification(const Collection& collection) const {
  // Asks about one collection what the mark asks about the whole book, leaving out stages and the
  // lock.
  return canBeAwardedCollections.contains(collection.Id) || HaveUnpastedStickers(collection) ||
         std::ranges::any_of(collection.StickerIds, [this](int id) { return newStickers.contains(id); });
}

bool StickerbookController::GetBuildingNotifier(const Collection& collection) const {
  return std::ranges::any_of(collection.StickerIds, [this](int id) {
    const std::optional<int> building = BuildingOfSticker(id);
    return !achievedStickers.contains(id) && building && IsUnnoticedBuilding(*building);
  });
}

// Writes the key of each building that GetBuildingNotifier would count, so that it no longer
// reports them. The flush comes once, after all the writes.
void StickerbookController::SetBuildingNotifier(const Collection& collection) {
  for (const int id : collection.StickerIds) {
    if (achievedStickers.contains(id)) continue;
    const std::optional<int> building = BuildingOfSticker(id);
    if (!building) break;  // collections list those of buildings first
    if (IsUnnoticedBuilding(*building)) Preferences().Set(NotifierKey(*building), 1);
  }
  Preferences().Flush();
}

StickerbookController& TheStickerbook() { return *ProfileController::Instance->StickerbookController; }

}  // namespace Ostrel
