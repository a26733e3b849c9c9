#pragma once

#include <optional>
#include <vector>

#include "city/config/resource.h"
#include "city/entities/direction.h"
#include "city/entities/placing/move_action.h"
#include "core/geometry/vector2i.h"
#include "core/results/callback.h"
#include "platform/loop/task.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class Entity;
class EntityData;
class EntityPlaceFinder;
class Grid;
class Map;

ENUM(EntityPlaceShopOfferType, Default, BingoShop);

// What is being bought.
class IEntityPlaceShopOffer : public platform::Counted {
 public:
  using OnBought = Vestra::Callback<int, Resources>;  // the scene id, and the awards of the server's answer

  virtual EntityPlaceShopOfferType Type() const = 0;
  virtual Ostrel::EntityData& EntityData() const = 0;
  virtual Resources Price() const = 0;
  virtual platform::SignalStream Ends() const = 0;          // it is sold no longer
  virtual bool IsLimited() const = 0;                       // one cannot simply go on with another
  virtual void Buy(Entity& entity, OnBought callback) = 0;  // tells the server
};

class EntityPlaceShopOffer final : public IEntityPlaceShopOffer {
 public:
  explicit EntityPlaceShopOffer(Ostrel::EntityData& entityData);

  EntityPlaceShopOfferType Type() const override { return EntityPlaceShopOfferType::Default; }
  Ostrel::EntityData& EntityData() const override { return *data_; }
  Resources Price() const override;
  platform::SignalStream Ends() const override { return platform::Silent(); }
  bool IsLimited() const override { return false; }
  void Buy(Entity& entity, OnBought callback) override;

 private:
  platform::Ptr<Ostrel::EntityData> data_;
};

// Brings entities onto the map, from the shop, an item or the warehouse, and takes them off it. When the
// player has confirmed a place, it tells the server.
class EntityPlaceManager final : public platform::Counted {
 public:
  // They are handed what would be chosen without them, and may change it.
  using PlaceFinderMethod = Vestra::Callback<Entity&, Vestra::Vector2i&>;
  using RotationFinderMethod = Vestra::Callback<Direction&>;

  explicit EntityPlaceManager(Map& map);

  platform::Event<EntityBehaviour&, EntityPlaceShopOfferType> OnPlaceEntityFromShop;
  platform::Event<EntityBehaviour&> OnPlaceEntityFromItem, OnPlaceEntityFromWarehouse;
  platform::Event<Entity&> OnPlaceEntityToWarehouse;
  platform::Event<> OnEndBuildSequence;  // of several from the warehouse
  platform::SignalStream OneByOneCompleteObservable() const { return oneByOneCompleteSubject; }

  const platform::Ptr<Ostrel::EntityPlaceFinder> EntityPlaceFinder;
  void SetPlaceFinderMethod(PlaceFinderMethod method) { placeFinderMethod = std::move(method); }
  void SetRotationFinderMethod(RotationFinderMethod method) { rotationFinderMethod = std::move(method); }

  // --- The player gets one in his hand
  void PlaceEntityFromShop(EntityData& entityData);
  void PlaceEntityFromShop(platform::Ptr<IEntityPlaceShopOffer> offer);
  void PlaceEntityFromItem(int itemId);
  void PlaceEntityFromItemOneByOne(std::vector<int> itemIdsChain);
  void PlaceEntityFromWarehouse(int id, bool isNext = false);  // the first stored one of this row
  void PlaceEntityFromWarehouse(platform::Ref<Entity> entity, bool isNext = false);

  std::optional<Resources> CurrentPrice() const;  // of what is being bought
  std::optional<int> FromItemId;
  bool IsNext() const { return isNext_; }  // it follows another of its kind out of the warehouse

  // --- He has decided
  void PlaceEntity(Entity& entity, bool fromWarehouse = false);
  void PlaceEntityFromShopToWarehouse(Entity& entity);
  void PutEntityToWarehouse(Entity& entity, bool animate, bool removeFromMap);
  void TakeAway(Entity& entity);  // at a start, before it is shown: it may no longer stand there

  // --- Steps of that
  void PlaceEntityOnMap(Entity& entity);
  void PlaceEntityOnMap(Entity& entity, Grid& grid);
  void TryShowEntity(Entity& entity, bool visible, bool subLocation = false);
  EntityBehaviour& InitNewBehaviour(Entity& entity);
  // It may ask the player. Whether he has paid.
  static platform::Task<bool> PayInShop(Resources price, platform::SignalStream priceEnds);
  platform::Ptr<Entity> CreateEntity(int entityId, Vestra::Vector2i position, Direction direction,
                                     bool stored) const;

 private:
  platform::Task<> BuyIntoWarehouse(platform::Ptr<Entity> entity, platform::Ptr<IEntityPlaceShopOffer> offer);
  platform::Task<> PlaceEntityFromItemOneByOneRoutine(std::vector<int> itemIdsChain);
  EntityBehaviour& CreateNewBehaviour(Entity& entity, MoveEntityAction action, bool visible = true,
                                      bool subLocation = false) const;
  EntityBehaviour& HandOver(Entity& entity, MoveEntityAction action);
  void CheckCurrentAction();
  bool ChainFromWarehouse(Entity& entity);
  void AddRemainBuildActions(Entity& entity, Vestra::Callback<> next);
  void ForgetOfferAfter(Entity& entity);
  void EndBuildSequence();

  void PutEntityToWarehouseInternal(Entity& entity, bool removeFromMap);
  void ActionFinished(Entity& entity, bool fromWarehouse);
  void MovingFromWarehouseFinished(Entity& entity);
  void PurchaseFinished(Entity& entity);
  void ItemFinished(Entity& entity);
  void OnBuyResponse(int sceneId, const Resources& awards);

  platform::Ref<Map> map;
  platform::Ref<EntityBehaviour> currentBehaviourUnderAction;
  platform::Ptr<IEntityPlaceShopOffer> shopOffer;
  PlaceFinderMethod placeFinderMethod;
  RotationFinderMethod rotationFinderMethod;
  platform::Subject<platform::Nothing> oneByOneCompleteSubject;
  bool isNext_ = false;
};

}  // namespace Ostrel
