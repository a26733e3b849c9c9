#pragma once

#include <optional>

#include "city/config/languages/localization_component.h"
#include "city/windows/loading/loader_behaviour.h"
#include "platform/loop/task.h"
#include "platform/stream/stream.h"

namespace Ostrel {

// The line on the loading screen with tips, jokes and pieces of the story. To a new player it tells the three
// tips that come first of all.
class LoadingTipsView final : public platform::Component {
 public:
  static void Describe(platform::Description<LoadingTipsView>);

  // Whenever the text about the download changes, the next tip comes too.
  void Init(LoaderType type, const platform::Stream<std::string>& downloadTextChanged);

 private:
  INNER_ENUM(TipType, Tip, Joke, Story, FriendTip, FriendJoke);
  struct TipData {
    TipType type;
    int index;
    bool operator==(const TipData&) const = default;
  };

  platform::Task<> ShowTips();
  platform::Task<> ShowUntilNext(std::string key, float duration);
  TipData PickTip() const;
  TipType PickType() const;
  static std::string KeyOf(const TipData& tip);

  platform::Ref<LocalizationComponent> tipTextFiled;
  LoaderType loaderType = LoaderType::LoadGame;
  std::optional<TipData> currentTipData;
  bool isNextWanted_ = false;
};

}  // namespace Ostrel
