#pragma once

#include <optional>
#include <string>

#include "city/config/resource.h"
#include "city/entities/direction.h"
#include "city/entities/states/entity_state.h"
#include "core/geometry/vector2i.h"
#include "core/results/callback.h"
#include "platform/data/json_object.h"
#include "platform/stream/stream.h"

namespace Ostrel {

class BaseInputHandler;
class EntityBehaviour;
class EntityData;
class EntityIsometricData;
class IEntityTooltipController;
class PreparingState;
class SkinData;
struct EntityOnMap;
struct MinMax;
enum class PreparingType;

// What an entity is made from.
struct EntityOrigin {
  std::string Location = "def";
  Vestra::Vector2i Position;
  Ostrel::Direction Direction = Direction::none;
  int SceneId = 0;
  int EntityId = 0;
  bool Stored = false;
  platform::Ptr<EntityData> Data = {};  // none: it is looked up by EntityId
  std::optional<int> EditorId = {}, EnergyHealth = {};
  std::optional<platform::JsonArray> DestroyBonus = {};
  bool OfFriend = false;
};

// One thing of a location: a building, a decoration, a piece of road, an obstacle. It exists also while it is
// not shown.
class Entity : public platform::Counted {
 public:
  using Answered = Vestra::Callback<platform::JsonObject>;
  // Sends the request of an action, and hands it what is to be called with the answer.
  using PrepareHandler = Vestra::Callback<Answered>;

  // Of the kind that its row asks for. Empty, and reported, when there is no such row. What is missing in the
  // server's object raises.
  static platform::Ptr<Entity> CreateEntity(const EntityOrigin& origin);
  static platform::Ptr<Entity> CreateEntity(const platform::JsonObject& json, bool ofFriend = false);
  static platform::Ptr<Entity> CreateEntity(int entityId, const Entity& e);  // in the place of e

  explicit Entity(platform::Ptr<EntityState> initialState = {});
  ~Entity() override;

  std::string Location;
  int SceneId = 0;
  std::optional<int> EditorId;  // of what the makers of the map have put there
  platform::Ptr<EntityData> Data;
  platform::Ptr<EntityIsometricData> IsometricData;
  platform::Ref<Ostrel::EntityBehaviour> EntityBehaviour;  // while it is shown
  bool IsFlyingToWarehouse = false;
  bool HaveNewSkinOffer = false;
  bool OfFriend = false;  // it stands in a city that the player only visits

  platform::Event<platform::Ptr<EntityState>> OnEntityStateChanged;
  platform::Event<Entity&> OnDestroyEventView, OnEnableChange;
  platform::Stream<platform::Ptr<EntityState>> EntityStateChangedObservable();
  platform::Stream<platform::Ref<Entity>> EntityEnableChangeObservable();
  platform::Stream<platform::Ref<Entity>> DestroyViewObservable();
  platform::Stream<platform::Ref<Entity>> NeighbourChangedObservable() const {
    return neighbourChangedSubject;
  }

  // Null when it is of another kind.
  template <class Kind>
  Kind* As() {
    return dynamic_cast<Kind*>(this);
  }
  template <class Kind>
  const Kind* As() const {
    return dynamic_cast<const Kind*>(this);
  }

  const platform::Ptr<EntityState>& State() const { return state; }  // may be empty
  bool IsIn(EntityStateType type) const { return state && state->StateType == type; }
  template <class Kind>
  Kind* StateAs() const {
    return dynamic_cast<Kind*>(state.Get());
  }
  virtual void SetFirstState();

  int Id() const;  // of its row
  Ostrel::Direction Direction() const;
  EntityOnMap OnMap() const;  // as requests name it

  bool Stored() const { return stored; }
  virtual void SetStored(bool value) { stored = value; }
  bool Enabled() const { return enabled; }  // it works: it has the road that it needs
  virtual void SetEnabled(bool value);
  const platform::Ptr<Ostrel::SkinData>& SkinData() const { return skinData; }
  void SetSkinData(platform::Ptr<Ostrel::SkinData> value);

  bool IsMovable() const;
  virtual bool CanMoveToWarehouse() const;
  MinMax MakeCullingBounds() const;  // of its footprint

  void NotifyNeighbourAdded(Entity& neighbour) { neighbourChangedSubject.Send(neighbour); }
  void NotifyNeighbourRemoved(Entity& neighbour) { neighbourChangedSubject.Send(neighbour); }

  virtual platform::Ptr<BaseInputHandler> CreateInputHandler();
  virtual platform::Ptr<IEntityTooltipController> CreateTooltipController();  // may be empty

  void DestroyView();  // it can be shown again
  virtual void Destroy();
  virtual std::string ToString() const;

 protected:
  virtual void Init(const EntityOrigin& origin);
  void SetState(platform::Ptr<EntityState> value);
  void SetPlainState(EntityStateType type) { SetState(platform::New<EntityState>(type)); }

  // An action that the server confirms: onPrepared runs once the state's time is over and the answer has
  // come. The caller sends the request, with what is returned as its callback.
  Answered MakePrepareState(const platform::Ptr<PreparingState>& prepareState, Vestra::Callback<> onPrepared);
  Answered MakePrepareState(PreparingType type, Vestra::Callback<> onPrepared);
  void Prepare(PreparingType type);

  void GiveBuildingAwards(const Resources& awards) const;
  // For an answer with awards: they are given also when the entity has left the city meanwhile.
  Vestra::Callback<Resources> GivingAwards(Answered then = {});

 private:
  platform::Ptr<Ostrel::SkinData> skinData;
  platform::Ptr<EntityState> state;
  bool stored = false;
  bool enabled = true;
  bool isDestroyingView_ = false;
  platform::Subject<platform::Ref<Entity>> neighbourChangedSubject;
};

}  // namespace Ostrel
