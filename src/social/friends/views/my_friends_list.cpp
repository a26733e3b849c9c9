/*
 * Shows the player's own friends, sends or takes presents for all of them at once, and runs the
 * gauge that pays a reward when enough presents have come in. The gauge lives in saved data:
 * CurrentPresentIndex picks the step and CurrentPresentCount holds the progress, and changes reach
 * SetMaxPresent and MoveGauge through subscriptions. MoveGauge ends by trying to pay out, which
 * changes both values and so sets it going again. The bulk buttons split friends into real ones,
 * who need an answer from the server, and scripted ones, who are settled on the device.
 */
#include "core/helpers/debug.h"
#include "core/resources/atlas_config.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/reward_controller.h"
#include "merge/presses.h"
#include "merge/shop/shop_controller.h"
#include "merge/shop/shop_views.h"
#include "platform/object/described.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/social/friends_data_local.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/shop/data_shop.h"
#include "savedata/tables/static_tables.h"
#include "social/common/guide_bubbles.h"
#include "social/common/notice_popups.h"
#include "social/friends/service/nakama_friend_service.h"
#include "social/friends/views/friend_lists.h"
#include "social/friends/views/friend_rows.h"
#include "social/friends/views/friends_popups.h"
#include "telemetry/analytics/events/social_events.h"

namespace Vestra {

using namespace platform;
using ShopViews::Switch;

DESCRIBE(Friends_MyListView) {
  BASE(Friends_BaseListView);
  FIELDS(Btn_GiveAllOn, Btn_GiveAllOff, Btn_ReceiveAll, Btn_Present, Slider_Gift, Text_GiftCount,
         Text_MainDesc, Img_Present);
}

void Friends_MyListView::OnInjected() {
  Friends_BaseListView::OnInjected();
  FriendsMyListView = *this;
  if (Btn_GiveAllOn) Btn_GiveAllOn->OnClick.Add(this, &Friends_MyListView::OnSendPresentsToAllFriends);
  if (Btn_ReceiveAll) Btn_ReceiveAll->OnClick.Add(this, &Friends_MyListView::OnReceivePresentsFromAllFriends);

  // A new index means a new goal and new rewards, so the step is looked up again and the box
  // redrawn. OnTryGetPresentClicked and SetMaxPresent rely on this when they set the index.
  Saved().CurrentPresentIndex.Subscribe(this, [this] {
    SetMaxPresent();
    ShowBox();
  });
  // The first values are put up at once, without the animation that later changes get.
  Slider_Gift->SetValue(Fullness());
  ShowCount(Saved().CurrentPresentCount.Get());
  // The presents take a second to fly there.
  Merge(Saved().CurrentPresentCount.Values().Signal(), maxPresentCount.Values().Signal())
      .Delay(1)
      .Subscribe(this, &Friends_MyListView::MoveGauge);
}

Task<> Friends_MyListView::SetViewAsync() {
  co_await Friends_BaseListView::SetViewAsync();
  // Pays out a gauge that is already full when the list opens; below the goal this does nothing.
  OnTryGetPresentClicked();
  SetButtons();
  Switch(Text_MainDesc, _datas.empty());
}

// One of the three buttons shows at a time. Taking goes before giving: with 2 friends to take from
// and 5 to give to, Btn_ReceiveAll is on, and Btn_GiveAllOn follows once nothing is left to take.
void Friends_MyListView::SetButtons() {
  const bool takes = std::ranges::any_of(_datas, [&](const auto& row) { return Saved().CanReceive(*row); });
  const bool gives = std::ranges::any_of(_datas, [&](const auto& row) { return Saved().CanGive(*row); });
  Switch(Btn_ReceiveAll, takes);
  Switch(Btn_GiveAllOn, !takes && gives);
  Switch(Btn_GiveAllOff, !takes && !gives);
  if (const auto popup = Object().FindAbove<FriendsPopup>(Inactive::Include)) popup->PointAtTutorialFriend();
}

// --- The gauge

// After the last step the first one follows.
void Friends_MyListView::SetMaxPresent() {
  const int index = Saved().CurrentPresentIndex.Get();
  // The keys count from 1 and the index from 0, so index 0 reads Friends_PresentRewardKeys1.
  const auto step = GDEDataManager::Get<GDEGame_BaseData>(Format("Friends_PresentRewardKeys{}", index + 1));
  // Past the last step the index goes back to 0, and the subscription in OnInjected calls this
  // method again for that step. A missing first step is logged instead, as there is nothing to
  // fall back to.
  if (!step && index != 0) return Saved().CurrentPresentIndex.Set(0);
  if (!step) return Debug::LogError("No friend gift reward data!");
  maxPresentCount.Set(step->Var_1);
  if (step->Var_2.empty()) return;
  rewardList = step->Var_2;
  rewardCount = step->Var_3;
}

// Not capped: 12 presents against a goal of 10 give 1.2, which still counts as full. A goal of 0
// gives 0, so nothing is divided by zero and no reward is paid.
float Friends_MyListView::Fullness() const {
  const int need = maxPresentCount.Get();
  return need > 0 ? static_cast<float>(Saved().CurrentPresentCount.Get()) / static_cast<float>(need) : 0;
}

void Friends_MyListView::ShowBox() {
  Switch(Img_Present[0], Fullness() < 1);
  Switch(Img_Present[1], Fullness() >= 1);
}

// _beforePresentCount keeps the number on screen, and the next MoveGauge counts on from there,
// even if the last run was cut short.
void Friends_MyListView::ShowCount(int count) {
  _beforePresentCount = count;
  Text_GiftCount->SetText(Format("{} / {}", count, maxPresentCount.Get()));
}

void Friends_MyListView::MoveGauge() {
  constexpr float seconds = 0.6f;
  // Runs left over from an earlier change are stopped first, or two animations would write
  // different values to the same slider and text.
  slide_.Kill();
  counting_.Kill();
  // At the end a full gauge pays out, which lowers the count and brings another MoveGauge. A
  // surplus that covers several steps is thus paid one step at a time.
  slide_ = Animate(*this, Slider_Gift->Value(), Fullness(), seconds, [this](float fill) {
             Slider_Gift->SetValue(fill);
           }).OnCompleted(this, [this] { OnTryGetPresentClicked(); });
  counting_ = Animate(*this, _beforePresentCount, Saved().CurrentPresentCount.Get(), seconds,
                      [this](int count) { ShowCount(count); });
  ShowBox();
}

void Friends_MyListView::AddPresent(int count, const Vector3& fromPosition) {
  _friendsManager->CountPresents(count, fromPosition);
  PlaySfx(SFX::xu_qingqiao_huoli);
}

// A key that is neither a currency, nor energy, nor an entry in DataShop is taken for the name of
// an item type.
static bool IsItemReward(const std::string& key) {
  return key != "Coin" && key != "Diamond" && key != "Energy" && !DataShop::GetData(key);
}

// Items are handed out singly, so an amount of 3 makes three GetReward calls. A shop key is passed
// on once, whatever the amount.
static void GrantPresentReward(const std::string& key, int amount) {
  if (key == "Coin") return FundController::Instance->AddGold(amount, FundController::CoinEarnedBy::ETC);
  if (key == "Diamond")
    return FundController::Instance->AddJewel(amount, FundController::JewelEarnedBy::Friend,
                                              {std::string("Present")});
  if (key == "Energy") return EnergyController::Instance->AddEnergy(amount);
  if (!IsItemReward(key)) return ShopController::Instance->PurchasedMsg_Force(key);
  for (int i = 0; i < amount; ++i)
    RewardController::Instance->GetReward(DataItem::GetItemType(key),
                                          {.earnedBy = RewardController::EarnedBy::FriendPresent});
}

// Lets the first reward stand for the whole list, which must not be empty; the caller has checked
// that.
void Friends_MyListView::FlyReward() {
  const Image& box = *Img_Present[1];
  if (!IsItemReward(rewardList[0]))
    return GetEffectController::Instance->Get(box.GetSprite(), box.Object().Position());
  GetEffectController::Instance->Get(DataItem::GetItemType(rewardList[0]), box.Object().Position());
}

// Also called without a click, by SetViewAsync and MoveGauge, so a gauge below its goal just
// returns false.
bool Friends_MyListView::OnTryGetPresentClicked() {
  if (Fullness() < 1 || rewardList.empty()) return false;
  FriendsDataLocal& saved = Saved();
  PlayClick();
  PlaySfx(SFX::xu_qingqiao_huoli);
  // The surplus is kept: 12 presents against a goal of 10 leave 2 for the next step.
  saved.CurrentPresentCount.Set(saved.CurrentPresentCount.Get() - maxPresentCount.Get());
  FlyReward();
  std::string keys;
  for (std::size_t i = 0; i < rewardList.size(); ++i) {
    keys += (i == 0 ? "" : ",") + rewardList[i];
    GrantPresentReward(rewardList[i], rewardCount.at(i));
  }
  // Moved on last, since the subscription replaces maxPresentCount, rewardList and rewardCount,
  // which the lines above still need.
  saved.CurrentPresentIndex.Set(saved.CurrentPresentIndex.Get() + 1);
  AnalyticsController::LogEvent_FRIENDS_GET_REWARD(keys, ++saved.AppEventData.RewardReceiveCount);
  return true;
}

// --- All friends at once

Friends_MyListView::Rows Friends_MyListView::FriendsWho(bool (FriendsDataLocal::*can)(const IFriendData&)
                                                            const,
                                                        bool areScripted) const {
  // Both kinds of friend go through the same question, CanGive or CanReceive. The result is a list
  // of its own, so changes to the saved friends do not disturb a task that is working through it.
  Rows friends;
  if (areScripted) {
    for (const auto& [id, friendly] : Saved().GetFakeFriends(FakeFriendStatus::Friend))
      friends.push_back(*friendly);
  } else {
    for (const auto& [id, friendly] : Saved().MyList) friends.push_back(*friendly);
  }
  std::erase_if(friends, [&](const auto& friendly) { return !(Saved().*can)(*friendly); });
  return friends;
}

void Friends_MyListView::OnSendPresentsToAllFriends() {
  PlayClick();
  const Rows real = FriendsWho(&FriendsDataLocal::CanGive, false);
  const int count = static_cast<int>(real.size());
  if (count > 0) AnalyticsController::LogEvent_FRIENDS_GIFT_EVERYONE(count);
  Saved().AppEventData.SendPresentCountYesterday += count;
  GiveAll(real, FriendsWho(&FriendsDataLocal::CanGive, true)).OwnedBy(this);
}

// Takes the rows by value, because the task goes on after the click handler and its lists are
// gone.
Task<> Friends_MyListView::GiveAll(Rows real, Rows scripted) {
  const auto give = [this](const Ptr<IFriendData>& friendly) {
    friendly->AddInteraction(FriendInteractions::Give, true);
    ChangeData(friendly);
  };
  std::ranges::for_each(scripted, give);
  if (!real.empty()) {
    // The lock ends with this block, before the effects play.
    const auto busy = _indicator->ScopeLock();
    for (const Ptr<IFriendData>& friendly : real) {
      // Friends are asked one after another. One is marked as given to on Success; a refusal is
      // explained and the loop goes on.
      const GiftErrorCode result = co_await TheFriendService().SendGiftToUser(friendly->User);
      if (result == GiftErrorCode::Success) {
        give(friendly);
      } else {
        co_await ExplainRefusedGift(friendly, result);
      }
    }
  }
  co_await PlayRows(real, scripted, &FriendsItemView::SendEffectAsync);
  Saved().TryTutorial(FriendsTutorial::Done);
}

void Friends_MyListView::OnReceivePresentsFromAllFriends() {
  PlayClick();
  const Rows real = FriendsWho(&FriendsDataLocal::CanReceive, false);
  Saved().AppEventData.ReceivePresentCountYesterday += static_cast<int>(real.size());
  ReceiveAll(real, FriendsWho(&FriendsDataLocal::CanReceive, true)).OwnedBy(this);
}

// All are taken in one go, once the server has answered: the list may be left before.
Task<> Friends_MyListView::ReceiveAll(Rows real, Rows scripted) {
  const auto busy = _indicator->ScopeLock();
  const auto taken = co_await _friendsManager->TakePresents(real);
  if (!taken) Social::ShowNetworkFailure();
  // Without an answer the real friends drop out and the scripted ones still go on. With one, just
  // the friends it names are marked: 3 of them and 1 scripted friend make 4 presents below.
  real = taken.value_or(Rows());
  for (const Rows& rows : {real, scripted}) {
    for (const Ptr<IFriendData>& friendly : rows) {
      Saved().TakePresent(*friendly);
      ChangeData(friendly);
    }
  }
  AddPresent(static_cast<int>(real.size() + scripted.size()), Btn_ReceiveAll->Object().Position());
  co_await PlayRows(real, scripted, &FriendsItemView::GetEffectAsync);
  Saved().TryTutorial(FriendsTutorial::SendPresentBtn);
}

// Friends scrolled out of view get no effect, though the callers have already changed their data.
// The effects are started and not awaited, so they may overlap, with a pause of GetAllPresentsSec
// after each. The buttons come last, as the presents just given or taken change what is still
// possible.
Task<> Friends_MyListView::PlayRows(Rows real, Rows scripted, Task<> (FriendsItemView::*effect)()) {
  real.insert(real.end(), scripted.begin(), scripted.end());
  for (const Ref<FriendsItemView>& row : RowsInView()) {
    if (std::ranges::none_of(real, [&](const auto& one) { return one->UniqueID == row->GetData().UniqueID; }))
      continue;
    row->UpdateFamiliarity();
    ((*row).*effect)().OwnedBy(row);
    co_await Seconds(FriendsController::GetAllPresentsSec);
  }
  SetButtons();
}

}  // namespace Vestra
