#pragma once

#include "city/profile/awards/award_part.h"

namespace Ostrel {

class AwardRoute;
class BaseWindow;
class Entity;

// One grant on its way to the player: built, then released once. Each part starts when the one before it
// begins to move.
class Award : public platform::Counted {
 public:
  explicit Award(platform::Vector3 position) : position(position) {}

  void Add(const Resources& resources);  // each divided into parts
  void AddSingle(platform::Ptr<Resource> resource);
  bool HaveParts() const { return !parts.empty(); }
  bool IsComplete() const;
  int CountNotYetHis(int itemId) const;  // of what it brings, and has not credited

  // An award that has to wait for the windows forgets the callback.
  void Release(Vestra::Callback<> onAllPartsReleased = {});

  // --- For its parts
  virtual int PartPositionOffset() const = 0;
  virtual platform::Vector3 GetPosition(const AwardPart&) const { return position; }
  virtual void OnPartReleaseComplete(AwardPart& part) { part.Collect(); }

 protected:
  virtual bool CanRelease() { return true; }
  virtual bool Credits() const { return true; }
  virtual void StartRelease();
  virtual platform::Vector3 GetDestination(const AwardPart& part) const;
  virtual platform::Ref<IAwardElement> MakeElement(const AwardPart& part) = 0;
  void CompleteAtOnce();

  std::vector<platform::Ptr<AwardPart>> parts;

 private:
  void ReleaseNextPart();
  void OnAllPartsReleased();

  Vestra::Callback<> onAllPartsReleased;
  const platform::Vector3 position;
  int partIndex = 0;
};

// Flies over the map. It waits while windows are open, and counts at once when one opens over it.
class MapAward final : public Award {
 public:
  MapAward();  // from the middle of the view
  explicit MapAward(platform::Vector3 position) : Award(position) {}
  explicit MapAward(Entity& entity);

  void AddSticker(int stickerId);
  // Only for the eye: nothing is credited.
  void FakeRelease(Vestra::Callback<> onFirstPartReleased);

  int PartPositionOffset() const override { return 50; }
  void OnPartReleaseComplete(AwardPart& part) override;

 private:
  bool CanRelease() override;
  bool Credits() const override { return !isFakeRelease; }
  bool ShouldBeWaiting() const;
  void StartRelease() override;
  platform::Ref<IAwardElement> MakeElement(const AwardPart& part) override;

  bool isEntityAward = false, isFakeRelease = false;
  Vestra::Callback<> onFirstPartReleased;
};

// Flies inside a window, and counts at once when that begins to close.
class WindowAward final : public Award {
 public:
  WindowAward(BaseWindow& window, std::optional<platform::Vector3> position, platform::Ptr<AwardRoute> route);

  int PartPositionOffset() const override { return 5; }
  platform::Vector3 GetPosition(const AwardPart& part) const override;

 private:
  void StartRelease() override;
  platform::Vector3 GetDestination(const AwardPart& part) const override;
  platform::Ref<IAwardElement> MakeElement(const AwardPart& part) override;

  const platform::Ref<BaseWindow> window;
  const platform::Ptr<AwardRoute> route;
};

}  // namespace Ostrel
