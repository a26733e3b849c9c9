#pragma once

#include <vector>

#include "backend/api/mail_packets.h"
#include "core/constants/items.h"
#include "platform/loop/time.h"
#include "platform/object/counted.h"

namespace platform {
class Sprite;
}

namespace Vestra {

ENUM(MailType, Normal, DetailedItem, Item, RequestFriend, FriendGift);
ENUM(DummyType, Normal, Firstmail, Dummy = 99);  // where a mail comes from: the server, or the game itself

// A mail in the player's mailbox.
class MailBoxData final : public platform::Counted {
 public:
  MailBoxData() = default;
  explicit MailBoxData(const Message& message);
  explicit MailBoxData(const FakeMessage& message);

  int UniqueID = 0;
  int UniqueServerID = 0;  // by which a taken mail is remembered
  int SenderID = 0;
  std::string Title;
  std::string Message;
  std::int64_t ExpiredDateTicks = 0;  // the number of a time; 0: never
  bool IsReceived = false;            // the player has taken what was in it
  std::vector<std::string> ItemKeyList;
  std::vector<std::int64_t> ItemCountList;  // of the keys, one by one
  Vestra::MailType MailType = Vestra::MailType::Item;
  Vestra::DummyType DummyType = Vestra::DummyType::Normal;

  using Rewards = std::vector<std::pair<std::string, std::int64_t>>;
  void SetRewardInfos(const Rewards& rewards);
  platform::DateTime ExpiredDate() const { return platform::DateTime::FromNumber(ExpiredDateTicks); }
  bool HasExpired() const;
  bool CheckHasItem() const { return !ItemKeyList.empty(); }
  int GetOrder() const { return MailType == Vestra::MailType::DetailedItem ? 0 : 1; }
  ItemType GetItemType(int index) const;
  bool CheckShopIcon(int index) const {
    return ItemKeyList.at(index) == "Coins" || ItemKeyList.at(index) == "Diamonds";
  }
  platform::Ptr<platform::Sprite> GetIcon(int index) const;
  platform::Ptr<platform::Sprite> GetMainIcon() const;
  void GetReward() const;  // gives the player all of it

 private:
  void SetRewardInfos(const std::vector<MessageReward>& rewards);
};

}  // namespace Vestra
