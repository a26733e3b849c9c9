#pragma once

#include <string>

#include "city/windows/loading/loader_behaviour.h"
#include "platform/loop/task.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// What has been reached, in the order of loading. Each has its share of the progress bar, which differs by
// where the player goes.
ENUM(LoadingPoint, LoadFriendStart, MainController1, MainController2, BundlesForProfile, Background,
     BundlesForEntities, VisibleEntity, InvisibleEntity, EditModeEntity, MainController3, None);

// Covers the screen while the game starts or the player travels, and makes one even progress of what those
// who load report.
class LoaderManager final : public platform::Counted {
 public:
  void ShowFirstLoadScreen() { StartLoad(LoaderType::LoadGame); }
  void ShowLocationLoadScreen(const std::string& locationId, bool isFriend);
  platform::Ptr<platform::Job> LoadLocationAsync(const std::string& locationId, bool isFriend = false);
  void OpenLoadingScreen(LoaderType type);  // in place of the present one; the progress goes on

  // The bar goes to the end of the point's share within so many seconds; of one of `count` equal parts of it.
  void SetProgress(LoadingPoint step, float duration);
  void SetProgressInLoop(LoadingPoint step, int count, int index);

  void SetTag(std::string_view tag);  // where loading stands, for those who look for what holds it up
  std::string GetTag() const;

  void FireDownloadingTitleChanged(const std::string& titleText) { downloadingTitleChanged_.Send(titleText); }
  platform::Stream<std::string> DownloadingTitleChangedObservable() const { return downloadingTitleChanged_; }

  platform::Ref<LoaderBehaviour> CurrentLoader;

 private:
  void StartLoad(LoaderType type);
  void UpdateProgress(LoadingPoint point);
  void Close();

  platform::Ptr<platform::Tie> ending_;
  LoaderType loaderType{};
  float progress = 0;      // of the points that are behind
  float fullProgress = 1;  // of all
  LoadingPoint lastStep = LoadingPoint::None;
  platform::Subject<std::string> downloadingTitleChanged_;
};

LoaderManager& TheLoader();

}  // namespace Ostrel
