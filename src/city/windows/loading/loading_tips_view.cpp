/*
 * Shows one random tip after another in an endless task. A tip stays until its time is up or until
 * a new download text raises a flag that the waiting task looks at. When the game itself is
 * loading and the profile turns out to be a new player's, the loop ends, and the first-launch tips
 * are shown once in order. Picking goes from a type to an index, and from these to a language key.
 */
#include "city/windows/loading/loading_tips_view.h"

#include "city/config/table.h"
#include "city/profile/profile_controller.h"
#include "core/collections/sequences.h"
#include "platform/loop/frame.h"
#include "platform/object/described.h"
#include "platform/object/random.h"

namespace Ostrel {

using namespace platform;

DESCRIBE(LoadingTipsView) {
  BASE(Component);
  FIELD(tipTextFiled);
}

namespace {

constexpr float TIP_DURATION = 4, FIRST_LAUNCH_TIP_DURATION = 5;  // seconds
constexpr float JOKE_PROBABILITY = 0.2f, STORY_PROBABILITY = 0.3f, FRIEND_JOKE_PROBABILITY = 0.4f;
constexpr int firstLaunchTips = 3;
constexpr std::string_view chinaForbiddenTips[] = {"#MOBILE_VISIT_FRIEND_CITY_LOADING_TIP_5"};

// Keys that end with a number from 1 on.
struct Keys {
  std::string_view start;
  int count;
};
// Indexed by TipType, so the order must be that of the enum.
constexpr Keys keys[] = {
    {"TIP_", 10}, {"JOKE_", 10}, {"STORY_", 10}, {"FRIEND_TIP_", 4}, {"FRIEND_JOKE_", 10}};
constexpr Keys moreFriendTips{"#MOBILE_VISIT_FRIEND_CITY_LOADING_TIP_", 8};

}  // namespace

void LoadingTipsView::Init(LoaderType type, const Stream<std::string>& downloadTextChanged) {
  loaderType = type;
  downloadTextChanged.Subscribe(this, [this] { isNextWanted_ = true; });
  ShowTips().OwnedBy(this);
}

Task<> LoadingTipsView::ShowTips() {
  while (true) {
    currentTipData = PickTip();
    co_await ShowUntilNext(KeyOf(*currentTipData), TIP_DURATION);
    // Asked again after each tip, since the profile may not exist yet when the screen opens. Even
    // a new player therefore sees one ordinary tip first.
    const bool isNew = ProfileController::Instance && TheProfile().IsNewPlayer;
    if (loaderType == LoaderType::LoadGame && isNew) break;
  }
  currentTipData.reset();
  for (int number = 1; number <= firstLaunchTips; ++number) {
    co_await ShowUntilNext(Format("#MOBILE_LOADING_SCREEN_FIRST_LAUNCH_{}", number),
                           FIRST_LAUNCH_TIP_DURATION);
  }
}

Task<> LoadingTipsView::ShowUntilNext(std::string key, float duration) {
  tipTextFiled->SetAsLangKey(key);
  // Clearing the flag here makes one change of the download text end one tip, not the following
  // one too.
  isNextWanted_ = false;
  const double end = GameTime() + duration;
  co_await Until([&] { return isNextWanted_ || GameTime() >= end; });
}

LoadingTipsView::TipData LoadingTipsView::PickTip() const {
  while (true) {
    const TipType type = PickType();
    // Friend tips come from two series that share one range of indexes: 4 of their own, then 8
    // more, 12 in all.
    const int count =
        keys[static_cast<int>(type)].count + (type == TipType::FriendTip ? moreFriendTips.count : 0);
    const TipData tip{type, RandomInt(0, count)};
    const bool isForbidden = Localization::IsChinaDevice && Vestra::Contains(chinaForbiddenTips, KeyOf(tip));
    // A refused tip is drawn again from its type on. Before the first tip there is nothing to
    // compare with, so no tip counts as a repeat.
    if (tip != currentTipData && !isForbidden) return tip;
  }
}

LoadingTipsView::TipType LoadingTipsView::PickType() const {
  const float chance = RandomShare();
  if (loaderType == LoaderType::ToFriend) {
    return chance < FRIEND_JOKE_PROBABILITY ? TipType::FriendJoke : TipType::FriendTip;
  }
  if (chance < JOKE_PROBABILITY) return TipType::Joke;
  // One draw decides among three: below 0.2 a joke, from there to 0.5 a story, above that a tip.
  return chance < JOKE_PROBABILITY + STORY_PROBABILITY ? TipType::Story : TipType::Tip;
}

std::string LoadingTipsView::KeyOf(const TipData& tip) {
  const Keys& own = keys[static_cast<int>(tip.type)];
  if (tip.index < own.count) return Format("#MOBILE_LOADING_SCREEN_{}{}", own.start, tip.index + 1);
  // Friend tip index 3 still gives FRIEND_TIP_4, while index 4 is number 1 of the second series
  // and index 8 its number 5.
  return Format("{}{}", moreFriendTips.start, tip.index - own.count + 1);
}

}  // namespace Ostrel
