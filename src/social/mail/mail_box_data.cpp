/*
 * Turns messages of the mail service into the mails that the game shows, and hands out their
 * rewards. The constructors translate a message once, after which rewards live in two parallel
 * lists of keys and counts that the icon and reward methods read by index. GetReward neither
 * checks nor sets IsReceived, so a caller has to do both before calling it.
 */
#include "social/mail/mail_box_data.h"

#include "core/helpers/debug.h"
#include "core/resources/atlas_config.h"
#include "merge/economy/invalidate.h"
#include "merge/shop/shop_controller.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/shop/data_shop.h"
#include "scene/game_time.h"

namespace Vestra {

using namespace platform;

namespace {

// The mail service has numbers for currencies.
std::string KeyOf(const std::string& reward) {
  // The names matter beyond this function: CheckShopIcon compares keys with "Coins" and
  // "Diamonds". Other ids pass through unchanged.
  if (reward == "1000") return "Coins";
  if (reward == "1001") return "Diamonds";
  return reward == "1002" ? "Energy" : reward;
}

}  // namespace

MailBoxData::MailBoxData(const Vestra::Message& message)
    : UniqueID(message.umid),
      UniqueServerID(message.mid),
      SenderID(message.sender),
      Title(message.subject),
      Message(message.message),
      IsReceived(message.isRead == 1),
      MailType(static_cast<Vestra::MailType>(message.message_type)) {
  // The service sends the seconds that are left, not a date: 3600 becomes the time one hour from
  // now. With 0 the ticks stay 0, and HasExpired is then false for good.
  if (message.expire_date != 0) {
    ExpiredDateTicks = (DateTime::Now() + TimeSpan::Seconds(message.expire_date)).ToNumber();
  }
  SetRewardInfos(message.rewardInfo);
}

MailBoxData::MailBoxData(const FakeMessage& message)
    : MailBoxData(static_cast<const Vestra::Message&>(message)) {
  // Set after the delegated constructor has run. It keeps the mail's id out of the list of taken
  // server mails.
  DummyType = Vestra::DummyType::Dummy;
}

bool MailBoxData::HasExpired() const {
  return ExpiredDateTicks != 0 && ExpiredDate() <= AppUtils::GetGameTime();
}

void MailBoxData::SetRewardInfos(const std::vector<MessageReward>& rewards) {
  for (const MessageReward& reward : rewards) {
    // Skipped before either list grows, so that keys and counts stay aligned.
    if (reward.id.empty()) continue;
    ItemKeyList.push_back(KeyOf(reward.id));
    ItemCountList.push_back(reward.cnt);
  }
}

void MailBoxData::SetRewardInfos(const Rewards& rewards) {
  ItemKeyList.clear();
  ItemCountList.clear();
  for (const auto& [key, count] : rewards) {
    ItemKeyList.push_back(key);
    ItemCountList.push_back(count);
  }
  // Several rewards need the letter view, which lists them one by one; a single one leaves the
  // type as it was.
  if (rewards.size() > 1) MailType = MailType::DetailedItem;
}

ItemType MailBoxData::GetItemType(int index) const { return DataItem::GetItemType(ItemKeyList.at(index)); }

Ptr<Sprite> MailBoxData::GetIcon(int index) const {
  // at() throws for an index outside the list, which also guards the plain access to the counts
  // below, as both lists have the same length.
  const std::string& key = ItemKeyList.at(index);
  if (DataShop::GetData(key)) return AtlasConfig::Instance->GetShopIcon("Present");
  return ShopDataUtils::TryGetSprite_Shop(key, static_cast<int>(ItemCountList[index]));
}

Ptr<Sprite> MailBoxData::GetMainIcon() const {
  if (CheckHasItem()) return GetIcon(0);
  // The caller gets null for a mail without rewards, so it should ask CheckHasItem first.
  Debug::LogError("Mail item quantity is 0");
  return nullptr;
}

// A reward that the game does not know costs the player none of the others.
void MailBoxData::GetReward() const {
  for (std::size_t i = 0; i < ItemKeyList.size(); ++i) {
    const bool isGiven = Fence([&] {
      // A key that names a shop pack delivers the whole pack, and its count is not used; other
      // keys are given as items in their count.
      if (DataShop::GetData(ItemKeyList[i]))
        return ShopController::Instance->PurchasedMsg_Force(ItemKeyList[i]);
      ShopDataUtils::TryGetItem(ItemKeyList[i], static_cast<int>(ItemCountList[i]),
                                AnalyticsController::EarnedBy::MailBox);
    });
    // A reward that failed may have been given in part, so everything on display is told to
    // refresh before the loop goes on.
    if (!isGiven) Invalidate::Publish(Invalidate::TargetType::All);
  }
  SaveEverywhere();
}

}  // namespace Vestra
