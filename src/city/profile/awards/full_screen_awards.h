#pragma once

#include "city/profile/awards/award_part.h"

namespace Ostrel {

class FullScreenAwardView;

using OnFullScreenAwardCompleteHandler =
    Vestra::Callback<bool>;  // whether a location began to load meanwhile

// One resource or sticker that is shown large before it is given.
class IFullScreenAward : public platform::Counted {
 public:
  const OnFullScreenAwardCompleteHandler OnComplete;
  const bool AllowOverWindow;

  virtual AwardDropType DropType() const = 0;
  // position: where it was shown on the canvas.
  virtual void GiveAward(bool isInstant, std::optional<platform::Vector3> position) = 0;

 protected:
  IFullScreenAward(OnFullScreenAwardCompleteHandler onComplete, bool allowOverWindow)
      : OnComplete(std::move(onComplete)), AllowOverWindow(allowOverWindow) {}
};

class FullScreenResourceAward final : public IFullScreenAward {
 public:
  explicit FullScreenResourceAward(platform::Ptr<Ostrel::Resource> resource,
                                   OnFullScreenAwardCompleteHandler onComplete = {},
                                   bool allowOverWindow = false)
      : IFullScreenAward(std::move(onComplete), allowOverWindow), Resource(std::move(resource)) {}

  const platform::Ptr<Ostrel::Resource> Resource;

  AwardDropType DropType() const override { return AwardDropType::Resource; }
  void GiveAward(bool isInstant, std::optional<platform::Vector3> position) override;
};

class FullScreenStickerAward final : public IFullScreenAward {
 public:
  explicit FullScreenStickerAward(int stickerId, OnFullScreenAwardCompleteHandler onComplete = {},
                                  bool allowOverWindow = false)
      : IFullScreenAward(std::move(onComplete), allowOverWindow), StickerId(stickerId) {}

  const int StickerId;

  AwardDropType DropType() const override { return AwardDropType::Sticker; }
  void GiveAward(bool isInstant, std::optional<platform::Vector3> position) override;
};

// Shows such awards one at a time. Each is given exactly once: when its showing ends, or at once when a
// location loads.
class FullScreenAwardController final : public platform::Counted {
 public:
  FullScreenAwardController();

  void AddAward(platform::Ptr<IFullScreenAward> award);

 private:
  bool MayShow(const IFullScreenAward& award) const;
  void CreateView(platform::Ptr<IFullScreenAward> award);
  void OnViewDestroyed();
  void GiveAward(IFullScreenAward& award, std::optional<platform::Vector3> position);
  void TryShowNext();
  void OnWindowOpeningStart();
  void OnLocationStartLoad();
  void OnLocationLoaded() { isLocationLoading = false; }

  std::vector<platform::Ptr<IFullScreenAward>> queue;
  platform::Ptr<FullScreenAwardView> currentView;
  bool isLocationLoading = false;
};

}  // namespace Ostrel
