#pragma once

#include "city/config/resource.h"
#include "core/results/callback.h"
#include "platform/object/math.h"

namespace platform {
class SceneObject;
}

namespace Ostrel {

ENUM(AwardDropType, Resource, Sticker);

class Award;
class AwardPart;

// What is seen of a part of an award: a component at the root of its template.
struct IAwardElement {
  virtual void Init(AwardPart& part, platform::Vector3 position) = 0;
  // onStartFly when it begins to move, after its own short pause; onEndFly on arrival.
  virtual void StartRelease(platform::Vector3 destination, Vestra::Callback<> onStartFly,
                            Vestra::Callback<> onEndFly) = 0;
  virtual void Remove() = 0;

 protected:
  ~IAwardElement() = default;
};

// So much of an award as flies at once. It counts when it arrives.
class AwardPart : public platform::Counted {
 public:
  explicit AwardPart(Award& owner);

  virtual AwardDropType DropType() const = 0;
  virtual void Collect() = 0;
  // False when it has counted without any flight.
  virtual bool TryRelease(platform::Vector3 destination, Vestra::Callback<> onStartReleaseNextAward);

  bool IsInited = false;
  void InitElement(int index, platform::Ref<IAwardElement> made);
  void CompleteRelease();  // only the first time
  bool IsReleaseComplete() const { return isReleaseComplete; }

 protected:
  virtual platform::Vector3 GetElementPosition(int index) const;

  const platform::Ref<Award> owner;

 private:
  platform::Ref<IAwardElement> element;
  bool isReleaseComplete = false;
};

// Its element starts a little aside, so that those of one award lie in a row.
class ResourceAwardPart : public AwardPart {
 public:
  ResourceAwardPart(Award& owner, platform::Ptr<Ostrel::Resource> resource);

  const platform::Ptr<Ostrel::Resource> Resource;
  const std::optional<int> ItemId;

  AwardDropType DropType() const override { return AwardDropType::Resource; }
  void Collect() override;
  bool TryRelease(platform::Vector3 destination, Vestra::Callback<> onStartReleaseNextAward) override;

 protected:
  platform::Vector3 GetElementPosition(int index) const override;
};

class ResourceAwardPartSingle final : public ResourceAwardPart {
 public:
  using ResourceAwardPart::ResourceAwardPart;

 protected:
  platform::Vector3 GetElementPosition(int index) const override {
    return AwardPart::GetElementPosition(index);
  }
};

class StickerAwardPart final : public AwardPart {
 public:
  StickerAwardPart(Award& owner, int stickerId) : AwardPart(owner), StickerId(stickerId) {}

  const int StickerId;

  AwardDropType DropType() const override { return AwardDropType::Sticker; }
  void Collect() override;
};

}  // namespace Ostrel
