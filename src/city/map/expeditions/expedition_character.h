#pragma once

#include <deque>

#include "city/config/ground/expedition_data.h"
#include "city/entities/direction.h"
#include "city/map/expeditions/cell_search.h"
#include "core/results/callback.h"
#include "platform/draw/sprite.h"
#include "platform/scenes/component.h"

namespace platform {
class SpriteRenderer;
}

namespace Ostrel {

class Entity;
class ZoneManager;

struct ExpeditionAnimDir {
  static void Describe(platform::Description<ExpeditionAnimDir>);

  std::string Name;
  ExpeditionCharacterAnimationType Type = ExpeditionCharacterAnimationType::work;
  std::vector<platform::Ptr<platform::Sprite>> Se, Sw;  // seen from the front, and from behind
};

struct ExpeditionAnim {
  static void Describe(platform::Description<ExpeditionAnim>);

  platform::Ptr<platform::Sprite> idleSpriteSW, idleSpriteNE;
  std::vector<ExpeditionAnimDir> Anims;
};

// The explorer: he walks up to each obstacle that the player has paid for, and works at it until it is gone.
class ExpeditionCharacter final : public platform::Component {
 public:
  using Vector2i = Vestra::Vector2i;
  using Work = Vestra::Callback<Vestra::Callback<>>;  // is given what it must call when it is over

  static constexpr std::string_view PREFAB = "Prefabs/Map/Characters/expedition/lee";

  static void Describe(platform::Description<ExpeditionCharacter>);

  // A tile: where he stood last, if he may stand there.
  static Vector2i GetStartPosition(const ExpeditionData& expeditionData, const ZoneManager* zones);
  void Init(Vector2i pos, ZoneManager& zones, std::optional<ExpeditionCharacterData> data);
  Vector2i GetPosition() const;  // in the arrays

  void AddObstacleInQueue(Entity& entity, Work work);
  bool IsObstacleInQueue(const Entity& entity) const;
  void ShowTalkingAnimation(std::string animationName, Work talk);  // all else waits for it

  // Sets him at the edge of the known, and gives the cell where the way to the entity goes on.
  Vector2i GetTutorPath(const Entity& entity);

 private:
  struct Action final : platform::Counted {
    std::string animationName;
    platform::Ref<Entity> obstacle;
    Work work;  // until it has begun
    bool isWalk = false, playsOnce = false, Finished = false;
    CellList path;  // of a walk; it ends before the goal
    Vector2i destinationPoint;
    float animTime = 0;
  };

  void OnUpdate() override;
  void OnDestroy() override;
  void Enqueue(platform::Ptr<Action> action);
  void Start(Action& action);
  void PlanWalk(Action& walk) const;
  void Walk(Action& walk);
  void Animate(Action& action);
  void TryStartIdleAction();
  void Show(const platform::Ptr<platform::Sprite>& sprite);
  void StandAt(platform::Vector2 cell);
  bool IsSeenFromBehind() const { return direction_ == Direction::ne || direction_ == Direction::nw; }
  void SavePosition() const;

  platform::Ref<platform::SpriteRenderer> spriteRenderer;
  ExpeditionAnim anim;

  platform::Ref<ZoneManager> zoneManager;
  std::optional<ExpeditionCharacterData> expeditionCharacterData;
  Vector2i Indent;
  platform::Vector2 cell_;  // in the arrays
  Direction direction_ = Direction::none;
  float secondsUntilIdle_ = 0;
  std::deque<platform::Ptr<Action>> queue;  // the first is running
};

}  // namespace Ostrel
