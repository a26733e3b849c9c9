#pragma once

#include <set>

#include "city/config/stickers/stickerbook_data.h"
#include "city/net/objects/player_data.h"
#include "core/reactive/read_only_property.h"
#include "core/results/request_result.h"

namespace Ostrel {

class StickerData;

ENUM(StickerState, UnAchieved, Achieved, Pasted);
ENUM(CollectionAwardState, NotAwarded, CanBeAwarded, Awarded);

// The player's album. Stickers are earned and pasted; full collections and reached stages give awards.
class StickerbookController final : public platform::Counted {
 public:
  using Collection = Stickerbook::StickerbookCollection;

  // Without a record the book is empty and locked.
  explicit StickerbookController(const std::optional<platform::JsonObject>& stickerbook);

  bool IsLocked = true;
  void Unlock();

  // --- Stickers
  StickerState GetStickerState(int stickerId) const;
  bool IsAnyStickersAchieved() const { return !achievedStickers.empty(); }
  void AddSticker(int stickerId);  // the server knows of it already
  bool TryPasteSticker(int collectionId, int stickerId);
  platform::Event<> OnAddSticker;
  static std::string GetStickerLocTag(const StickerData& sticker);

  // --- Collections
  int GetStickersCount(const Collection& collection, StickerState state) const;
  bool IsAnyStickerInState(const Collection& collection, StickerState state) const;
  bool HaveUnpastedStickers(const Collection& collection) const;
  void SetCollectionViewed(const Collection& collection);
  CollectionAwardState GetCollectionAwardState(int collectionId) const;
  // The caller gives what comes. Empty when it has been taken before.
  platform::Ptr<Vestra::RequestResult<FinishCollectionResponse>> GetCollectionAward(int collectionId);

  // --- Stages
  platform::Ptr<Stickerbook::StickerbookStage> CurrentStage;  // empty when the configuration lacks it
  int CollectionScore() const { return collectionScore; }
  void SetCollectionScore(int score);
  void AddCollectionScore(int count);
  platform::Event<> OnCollectionScoreChanged;
  bool HasWonAllStages() const;  // the last one is never won
  bool CanGetStageAward() const;
  platform::Ptr<Vestra::RequestResult<Resources>> GetCurrentStageAward();  // like that of a collection

  // --- Marks
  Vestra::ReadOnlyRxProperty<bool> HaveNotification() const {
    return Vestra::ReadOnlyRxProperty(haveNotification);
  }
  bool HaveUnseenUnlockItems() const { return haveUnseenUnlockItems; }
  void SetHaveUnseenUnlockItems(bool have);
  bool HaveCollectionNotification(int collectionId) const;
  bool HaveCollectionNotification(const Collection& collection) const;
  // The collection lacks the sticker of a building that the player has, and he has not looked yet.
  bool GetBuildingNotifier(const Collection& collection) const;
  void SetBuildingNotifier(const Collection& collection);

 private:
  bool CanGetCollectionAward(const Collection& collection) const;
  void RefreshNotification();

  int collectionScore = 0;
  std::set<int> awardedStages, awardedCollections, canBeAwardedCollections;
  std::set<int> newStickers, achievedStickers, unseenStickers, unpastedStickers;
  platform::Property<bool> haveNotification;
  bool haveUnseenUnlockItems = false;
};

StickerbookController& TheStickerbook();

}  // namespace Ostrel
