#include "merge/economy/get_reward_popup.h"

#include "core/time/time_util.h"
#include "merge/economy/get_effect.h"
#include "platform/motion/animator.h"
#include "platform/object/described.h"
#include "platform/object/random.h"
#include "platform/stream/broker.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "savedata/document/user_data.h"
#include "savedata/player/reward_history_local.h"
#include "ui/sound/game_sound_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(GetRewardPopup) {
  BASE(BasePopup);
  FIELDS(goObjects, images, texts, _goTitle, _goContents, _animator);
}

static std::string AmountOfReward(std::string_view icon, int amount) {
  if (icon.contains("img_DecorItem") || icon == "tuxiang_tubiao_wanshengjie_fangzi") return "New!";
  if (icon.contains("huoli_wuqiong")) return TimeUtil::ToDayTimeString(TimeSpan::Minutes(amount));
  return amount > 0 ? Format("x{}", amount) : "";
}

void GetRewardPopup::SetView(Ptr<RewardsInfoData> rewardsInfo) {
  Record(*rewardsInfo);
  _animator->Object().SetActive(false);
  Show();
  Present(std::move(rewardsInfo));
}

Task<> GetRewardPopup::SetViewDelayed(Ptr<RewardsInfoData> rewardsInfo, int type) {
  constexpr float secondsToOpen = 1.35f;
  const auto tied = co_await EndWith(Ptr<Counted>(*this));
  Record(*rewardsInfo);
  if (timer) timer->Cut();
  ShowContents(false);
  Show();
  _animator->Object().SetActive(true);
  GameSoundController::Instance->PlaySfx(SFX::xu_liwu_dakai);
  _animator->SetTrigger(type == 1 ? "reward_green" : type == 2 ? "reward_blue" : "reward_purple");
  co_await Seconds(secondsToOpen);
  Present(std::move(rewardsInfo));
}

void GetRewardPopup::Test_Show() {
  UIViewController::GetView<GetRewardPopup>("GetReward")
      ->SetView(New<RewardsInfoData>(RandomInt(0, 2) == 0 ? "Coin" : "Energy", 100));
}

void GetRewardPopup::Record(const RewardsInfoData& rewards) {
  std::vector<std::pair<std::string, int>> named;
  for (int i = 0; i < rewards.Count(); ++i) {
    if (const auto [icon, amount] = rewards[i]; icon) named.emplace_back(icon->Name(), amount);
  }
  _userData->RewardHistory->AddRewardQueue(named);
}

void GetRewardPopup::ShowContents(bool show) {
  _goTitle->SetActive(show);
  _goContents->SetActive(show);
}

void GetRewardPopup::Present(Ptr<RewardsInfoData> rewards) {
  constexpr float secondsShown = 1.5f;
  _currentRewardsInfo = std::move(rewards);
  for (int i = 0; i < std::ssize(goObjects); ++i) {
    goObjects[i]->SetActive(i < _currentRewardsInfo->Count());
    if (i >= _currentRewardsInfo->Count()) continue;
    const auto [icon, amount] = (*_currentRewardsInfo)[i];
    images[i]->SetSprite(icon);
    texts[i]->SetText(AmountOfReward(icon ? icon->Name() : "", amount));
  }
  ShowContents(true);
  if (timer) timer->Cut();
  timer = InSeconds(secondsShown, this, [this] { LetFly(); });
}

void GetRewardPopup::LetFly() {
  Publish(UIViewPop{View});
  if (IsOpen()) {
    Hide();
  } else {
    _viewManager->Remove(*View);  // hidden below another one, it has nothing left to show
  }
  const RewardsInfoData& rewards = *_currentRewardsInfo;
  for (int i = 0; i < std::min<int>(rewards.Count(), images.size()); ++i) {
    const Vector3 from = images[i]->Object().Position();
    if (rewards.Type(i) == ItemType::None) {
      _getEffectManager->Get(rewards[i].first, from);
    } else {
      _getEffectManager->Get(rewards.Type(i), from);
    }
  }
}

}  // namespace Vestra
