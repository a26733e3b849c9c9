/*
 * Turns the messages of the guild's channel into records, rewards and news of members. Live ones
 * enter through OnMessage, older pages through AddMessage, and heard_ lets each key pass once per
 * connection. Code 0 leads to ParseChatMessage, any other to AddNotice. Helps and shares that
 * arrive before the request or pack they name wait in early_ until a new record sets off another
 * reading. Rewards are checked against saved data, because the same history is read again after
 * each new connection.
 */
#include <algorithm>

#include "backend/social/guild_help_list_controller.h"
#include "core/collections/sequences.h"
#include "core/helpers/main_thread_dispatcher.h"
#include "core/time/time_util.h"
#include "merge/economy/energy_controller.h"
#include "merge/economy/fund_controller.h"
#include "merge/presses.h"
#include "platform/draw/text/tags.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/social/guild_local.h"
#include "savedata/tables/rows/shop.h"
#include "savedata/tables/static_tables.h"
#include "social/guilds/chat/chat_cells.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_popup.h"
#include "telemetry/analytics/events/social_events.h"

// What the lines of the guild's talk bring about.
namespace Vestra {

using namespace platform;

template <class Saved>
static bool HasKey(const std::vector<Saved>& all, const std::string& key) {
  return Contains(all, key, &Saved::key);
}

void ChatController::OnMessage(const BackendMessage& message) {
  MainThreadDispatcher::Dispatch([chat = Ref(*this), socket = Ref<BackendSocket>(_chat), message] {
    // The dispatched call may run after a Disconnect. Comparing sockets keeps a line of the old
    // connection out of the new talk.
    if (!chat || !socket || socket != chat->_chat) return;
    const bool keep = chat->AddMessage(message);
    chat->HearOfMembers(message);
    if (const auto screen = GuildPopup::IfMade()) screen->RefreshChat(keep);
  });
}

bool ChatController::AddMessage(const BackendMessage& message) {
  // The key is entered before the message is read, so one that raises while being read is not
  // tried again on this connection.
  if (!heard_.insert(ChatExtensions::GetKey(message)).second) return true;
  if (message.code == 0) return ParseChatMessage(message);
  AddNotice(message);
  return true;
}

// --- Who comes, goes and leads

void ChatController::AddNotice(const BackendMessage& message) {
  switch (static_cast<ChatMessageType>(message.code)) {
    using enum ChatMessageType;
    case JOIN:
    case ADDED_TO_GROUP:
    case JOIN_REJECT:
      guilds_->RemoveJoinReq(message.secondUserId);
      if (message.secondUserId == PlayerUid() && PlayerGuildId().empty()) GuildPopup::Open();
      break;
    case BAN:
      // The player's own ban leaves no notice, whereas that of another is handled like a
      // departure.
      if (message.secondUserId == PlayerUid()) return TakeOwnBan();
      [[fallthrough]];
    case LEAVE:
    case KICKED_FROM_GROUP:
      DropRequestBefore(message);
      break;
    case GUILD_NOTICE:
      break;
    default:
      // Other codes leave no record, yet OnMessage still passes them to HearOfMembers; an
      // appointment or a dismissal takes effect that way.
      return;
  }
  guilds_->dicGuildChatList.push_back(New<GuildChatNoticeData>(message));
}

// Whether the members were loaded after this notice, or show it all the same.
bool ChatController::KnowsMember(const std::string& uid, int notice) const {
  const bool leads = guilds_->FindMemberType(uid) != GuildMemberType::Member;
  switch (static_cast<ChatMessageType>(notice)) {
    using enum ChatMessageType;
    case JOIN:
    case ADDED_TO_GROUP:
      return guilds_->IsInMember(uid);
    case LEAVE:
    case KICKED_FROM_GROUP:
    case BAN:
      return !guilds_->IsInMember(uid);
    case APPOINTED:
      return leads;
    case DISMISSED:
      return !leads;
    default:
      return true;
  }
}

// Whoever has come, gone or risen since the members were loaded changes their list, their faces and their
// rights. Several lines that arrive together are one piece of news.
void ChatController::HearOfMembers(const BackendMessage& notice) {
  constexpr float pause = 0.2f;
  if (notice.secondUserId.empty()) return;
  // Only the last notice about each member counts. If somebody joins and is kicked within the
  // pause, just the kick is left, and when the loaded list does not hold him nothing is loaded.
  memberNews_[notice.secondUserId] = notice.code;
  if (nextLook_) nextLook_->Cut();
  nextLook_ = InSeconds(pause, this, [this] {
    const auto isNews = [this](const auto& one) { return !KnowsMember(one.first, one.second); };
    // The map is emptied before it is judged, so news that comes during the loading starts a round
    // of its own.
    if (std::ranges::any_of(std::exchange(memberNews_, {}), isNews) && !PlayerGuildId().empty())
      LoadMembersAndApplicants().OwnedBy(this);
  });
}

Task<> ChatController::LoadMembers() {
  if (const auto screen = GuildPopup::IfMade()) {
    co_await screen->LoadMembers();
  } else {
    co_await guilds_->ReqGuildInfo();
  }
}

Task<> ChatController::LoadMembersAndApplicants() {
  co_await LoadMembers();
  // Asked after the loading, since the news may have changed the player's own rights.
  // CheckNotifications would load the members once more for somebody who does not lead.
  if (guilds_->PlayerLeads()) co_await CheckNotifications();
}

// An older page may tell of somebody who has come back since and asks anew.
void ChatController::DropRequestBefore(const BackendMessage& farewell) {
  const auto request = guilds_->FindEnergyRequestOf(farewell.senderId);
  // Only a request up to the time of the farewell goes: with a farewell at 10:00, one of 9:50 is
  // dropped and one of 10:05 stays.
  if (request && request->AskedAt <= ChatExtensions::GetCreateTime(farewell).ToLocal())
    guilds_->RemoveEnergyReq(farewell.senderId);
}

void ChatController::TakeOwnBan() {
  guilds_->ForgetOwnGuild();
  ShowToast("GuildErrorMessage_BanGuild");
  if (UIViewController::Instance->ContainsName(GuildPopup::ViewName)) GuildPopup::Open();
}

// --- What the members write

bool ChatController::ParseChatMessage(const BackendMessage& message) {
  const ChatMessageData envelope = ChatExtensions::GetChatMessageData(message);
  const bool isOwn = message.senderId == PlayerUid();
  auto& records = guilds_->dicGuildChatList;
  switch (envelope.MessageType) {
    using enum ChatMessageType;
    case CHAT_MESSAGE:
      records.push_back(New<GuildChatData>(message, envelope));
      return !isOwn;
    case REQ_ENERGY:
      AddEnergyRequest(message, envelope);
      break;
    case HELP_ENERGY: {
      const auto help = FromJson<SendExtraArgs>(envelope.MessageContent);
      // Paying needs no record of the request, so it comes before CountHelp, which may put the
      // message aside. When the message is read again later, the payment finds nothing left to
      // pay.
      if (isOwn) PayForHelp(help);
      CountHelp(message, help);
      break;
    }
    case BUY_PACKAGE:
      records.push_back(New<GuildChatPackageData>(
          message, envelope, isOwn || HasKey(_userData->Guild->GetPackages, message.id)));
      ReadEarlyOnes();
      break;
    case BENEFIT_PACKAGE:
      if (isOwn) TakeShare(message, FromJson<SendExtraArgs>(envelope.MessageContent));
      break;
    case BINGO_NOTICE:
      records.push_back(New<GuildChatBingoNoticeData>(message));
      break;
    default:
      break;
  }
  return true;
}

// Of each member only the latest is shown. What came of the player's older ones is still his.
void ChatController::AddEnergyRequest(const BackendMessage& message, const ChatMessageData& envelope) {
  const auto request = New<GuildChatEnergyData>(message, envelope);
  if (request->Type == ChatType::Energy) {
    // Kept even if a later request takes its place in the list, so that FindRequest can still
    // match helps to it.
    ownRequests_[request->RequestMessageKey] = request;
    _userData->Guild->TrySetHelpTime(request->AskedAt);
    if (const auto screen = GuildPopup::IfMade()) screen->SettingRequestTimer();
  } else {
    request->AbleHelp = !HasKey(_userData->Guild->SetHelps, message.id);
  }
  const auto other = guilds_->FindEnergyRequestOf(message.senderId);
  // Older pages bring older requests after newer ones. If the one shown is of 12:00, one of 9:00
  // from such a page gets no row.
  if (!other || other->AskedAt <= request->AskedAt) {
    guilds_->RemoveEnergyReq(message.senderId);
    guilds_->dicGuildChatList.push_back(request);
  }
  ReadEarlyOnes();
}

void ChatController::ReadEarlyOnes() {
  // The list is emptied first, because a message that still finds no match puts itself back into
  // early_ during this loop. They go straight to ParseChatMessage, as heard_ would turn them away
  // in AddMessage.
  for (const BackendMessage& message : std::exchange(early_, {})) ParseChatMessage(message);
}

void ChatController::TakeShare(const BackendMessage& message, const SendExtraArgs& share) {
  const auto pack = guilds_->FindPackage(share);
  if (!pack) return early_.push_back(message);
  // A pack gives its share once, however often the line about it is read.
  if (HasKey(_userData->Guild->GetPackages, pack->Key)) return;
  const auto gift = GDEDataManager::Get<GDEShop_GuildData>(pack->DataKey);
  if (!gift) return;  // a newer game sells it, and will give it
  _userData->Guild->GetPackages.push_back({pack->Key});
  // ItemKey and ItemCount run in parallel, and a missing count raises. Items with other keys are
  // passed over.
  for (std::size_t i = 0; i < gift->ItemKey.size(); ++i) {
    if (gift->ItemKey[i] == "huoli_wuqiong")
      EnergyController::Instance->Addhuoli_wuqiongTime(gift->ItemCount.at(i));
  }
  StoreEverywhere();  // he may have taken it on another device: no deed of this one
  pack->Recieve = pack->Reward = true;
  AnalyticsController::LogEvent_GUILD_ENERGY_PRODUCT_BONUS(guilds_->Guild());
}

Ref<GuildChatEnergyData> ChatController::FindRequest(const SendExtraArgs& help) const {
  // The list comes first, then the player's requests that have lost their row. An empty result
  // tells CountHelp to put the message aside.
  if (const auto shown = guilds_->FindEnergyRequestUser(help)) return shown;
  const auto own = ownRequests_.find(help.requestMessageKey);
  return own == ownRequests_.end() ? nullptr : Ref(*own->second);
}

// Here, and not where he helps: the game may have ended before it knew that the help has arrived.
void ChatController::PayForHelp(const SendExtraArgs& help) {
  // Erasing is test and mark in one: the first reading removes the key and pays, a later one
  // erases nothing and returns. Saving at the end keeps the removal and the coins together.
  if (_userData->Guild->UnpaidHelps.erase(help.requestMessageKey) == 0) return;
  FundController::Instance->AddGold(GuildChatEnergyItemView::HELP_REWARD_COIN,
                                    AnalyticsController::CoinEarnedBy::ETC);
  SaveEverywhere();
}

void ChatController::CountHelp(const BackendMessage& message, const SendExtraArgs& help) {
  const auto request = FindRequest(help);
  if (!request) return early_.push_back(message);
  // Helps may arrive out of order. If a live one has brought the count to 3, an older page that
  // says 2 must not lower it.
  request->HelpCnt = std::max(request->HelpCnt, help.receiveCount);
  // A member helps a request once, and a full one takes no more help from anybody.
  if (message.senderId == PlayerUid() || request->HelpCnt >= GuildChatEnergyData::MAX_HELP)
    request->AbleHelp = false;
  // From here on it is about what the player gets for his own request. Helps he has already
  // received are not offered again.
  if (request->Type != ChatType::Energy || _userData->Guild->IsHelpReceived(request->Key, message.senderId))
    return;
  const auto isThisOne = [&](const GetHelpMembers& pending) {
    // Both parts are needed: one request can have several helpers, and one helper can answer
    // several requests.
    return pending.message_id == request->Key && pending.sender_uid == message.senderId;
  };
  if (std::ranges::any_of(GuildHelpListController::GetHelps(), isThisOne)) return;
  GuildHelpListController::AddGetHelpMembers(
      {.message_id = request->Key,
       .request_timestamp = DateTimeAssistant::ToUnixTimeMilliseconds(request->CreateTime),
       .sender_uid = message.senderId,
       .nickname = AsTyped(message.username),
       .user_pic = guilds_->FindMemberPic(message.senderId)});
}

bool ChatController::AddRequestJoinMessage(const GuildNotificationData& notification) {
  if (!guilds_->PlayerLeads()) return false;
  // CheckNotifications passes its whole answer on each time, so a sender for whom
  // AbleJoinRequestUser holds gets no further record.
  if (!guilds_->AbleJoinRequestUser(notification.Sender_Id))
    guilds_->dicGuildChatList.push_back(New<GuildChatJoinRequestData>(notification));
  guilds_->CheckJoinRequestCnt();
  return true;
}

}  // namespace Vestra
