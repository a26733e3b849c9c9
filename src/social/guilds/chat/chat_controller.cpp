/*
 * Keeps one socket open to the channel of the player's guild and hands what arrives to the reading
 * code. ReConnect drops the old socket, joins the channel anew, then tells of packs and asks for
 * join requests; a closed socket or a failed attempt can lead back to it after a pause. The
 * records lie in the guild controller's dicGuildChatList, which paging, notifications and reading
 * change alike. After a co_await the list or the socket may therefore be another one.
 */
#include "social/guilds/chat/chat_controller.h"

#include <algorithm>

#include "backend/social/nakama_guild_api.h"
#include "core/helpers/debug.h"
#include "platform/data/json_object.h"
#include "savedata/document/user_data.h"
#include "savedata/player/profile_data_local.h"
#include "savedata/social/guild_local.h"
#include "scene/strings.h"
#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_popup.h"

namespace Vestra {

using namespace platform;

namespace {

constexpr float pause = 5;  // before he tries to connect again

struct Listening final : Counted {};

}  // namespace

// --- The connection

Task<bool> ChatController::Connect() {
  if (IsUnderWay()) {
    Debug::LogError("ChatController chat is already connected");
    co_return false;
  }
  // A player without a guild gets the same false as a failed attempt, so ReConnect goes on trying
  // as long as the guild screen is up.
  if (PlayerGuildId().empty()) co_return false;
  co_return co_await JoinChannel(PlayerGuildId());
}

Task<bool> ChatController::JoinChannel(std::string guildID) {
  constexpr int joinRequestCode = -5;
  Disconnect();
  if (_userData->ProfileData->NickName.Get().empty()) co_return false;
  Ptr<BackendSocket> socket;
  try {
    const auto connection = co_await NakamaSessionApi::Instance->Connected();
    // Set before the connection stands, so that IsUnderWay counts the attempt and OnMessage, which
    // compares sockets, accepts what arrives early.
    _chat = socket = connection.client->MakeSocket();
    listening_ = New<Listening>();
    const Ref<ChatController> chat(*this);
    socket->Connected.Add(listening_, [chat] { chat->JoinGuildChat.Set(true); });
    socket->Closed.Add(listening_, [chat] { chat->OnClose(); });
    socket->MessageReceived.Add(listening_,
                                [chat](const BackendMessage& message) { chat->OnMessage(message); });
    socket->NotificationReceived.Add(listening_, [chat](const BackendNotification& notification) {
      if (notification.code == joinRequestCode) chat->CheckNotifications().OwnedBy(chat);
    });
    socket->ErrorReceived.Add(listening_, [](const std::string& error) { Debug::LogError(error); });
    co_await socket->Connect(connection.session);
    const std::string channel = co_await socket->JoinGroup(guildID);
    // Disconnect or another attempt may have run during the waits, and then the channel of this
    // socket must not overwrite the present one.
    if (_chat != socket) co_return false;
    _channel = channel;
    co_return true;
  } catch (const Error&) {
    if (_chat == socket) Debug::LogException();  // else the game itself has closed it meanwhile
  }
  co_return false;
}

Task<> ChatController::ReConnect(bool forced) {
  if (forced || !IsUnderWay()) {
    Disconnect();
    if (!co_await Connect()) {
      TryAgain();
      co_return;
    }
    TellOfPacks().OwnedBy(this);
  }
  CheckNotifications().OwnedBy(this);
}

void ChatController::Disconnect() {
  // The ties go first: otherwise closing the socket on purpose would reach OnClose and set off a
  // new connection.
  listening_ = nullptr;
  if (const auto socket = std::exchange(_chat, nullptr)) socket->Close();
  _channel.clear();
  ForgetTalk();
}

// All of this belongs to one connection and has to go together. If heard_ stayed, the history
// loaded next would be taken for known and leave no records.
void ChatController::ForgetTalk() {
  guilds_->dicGuildChatList.clear();
  heard_.clear();
  early_.clear();
  ownRequests_.clear();
  memberNews_.clear();
  _firstRequestHistory = true;
  _historyNextCursor.clear();
}

void ChatController::OnClose() {
  JoinGuildChat.Set(false);
  // If another connection has been made within the pause, this only asks for the join requests.
  InSeconds(pause, this, [this] { ReConnect(false).OwnedBy(this); });
}

// As long as somebody waits for it.
void ChatController::TryAgain() {
  if (nextTry_) nextTry_->Cut();
  nextTry_ = InSeconds(pause, this, [this] {
    const auto screen = GuildPopup::IfMade();
    if (screen && UIViewController::Instance->Contains(screen->GetView())) ReConnect(false).OwnedBy(this);
  });
}

Task<> ChatController::LeaveGuild() {
  co_await guilds_->ReqGuildLeave();
  GuildPopup::Open();
}

Task<> ChatController::CheckNotifications() {
  const auto answer = co_await NakamaGuildApi::Instance->GetGuildNotifications();
  // An empty answer still matters while requests are counted, for the last ones have to be taken
  // off the list.
  if (!answer || (answer->Data.empty() && guilds_->JoinRequestCnt.Get() == 0)) co_return;
  if (!guilds_->PlayerLeads()) co_await LoadMembers();  // only leaders are told of applicants: he is one now
  std::erase_if(guilds_->dicGuildChatList, [&](const auto& record) {
    const auto isHis = [&](const GuildNotificationData& one) { return one.Sender_Id == record->SenderUID; };
    return record->Type == ChatType::JoinRequest && std::ranges::none_of(answer->Data, isHis);
  });
  guilds_->CheckJoinRequestCnt();
  for (const GuildNotificationData& notification : answer->Data) AddRequestJoinMessage(notification);
  if (const auto screen = GuildPopup::IfMade()) screen->RefreshChat(true);
}

Task<> ChatController::RequestHistory(int limit) {
  // An empty cursor means two things: before the first page nothing was asked yet, after it the
  // oldest page has been reached.
  if (_channel.empty() || isPaging_ || (_historyNextCursor.empty() && !_firstRequestHistory)) co_return;
  isPaging_ = true;
  const Finally done([chat = Ref(*this)] {
    if (chat) chat->isPaging_ = false;
  });
  const Ptr<BackendSocket> asker = _chat;
  const auto connection = co_await NakamaSessionApi::Instance->Connected();
  const std::size_t known = guilds_->dicGuildChatList.size();
  do {  // the latest messages have come with the connection
    const BackendMessages page = co_await connection.client->ListMessages(connection.session, _channel, limit,
                                                                          true, _historyNextCursor);
    if (_chat != asker) co_return;
    auto& records = guilds_->dicGuildChatList;
    const auto newer = std::ssize(records);
    for (const BackendMessage& message : page.messages) Fence([&] { AddMessage(message); });
    // The page was appended behind the newer records and is now turned to the front: D E C B with
    // two newer ones becomes C B D E. Reading can also remove records, so the middle is kept
    // within the list.
    std::ranges::rotate(records, records.begin() + std::min(newer, std::ssize(records)));  // they came first
    _historyNextCursor = page.cursor;
    // Not before the page is here: if the request raises, the first page can still be asked for.
    _firstRequestHistory = false;
  } while (!_historyNextCursor.empty() && guilds_->dicGuildChatList.size() == known);
  const auto screen = GuildPopup::IfMade();
  if (screen && guilds_->dicGuildChatList.size() != known) screen->AddHisstoryChat();
}

// --- Writing

Task<bool> ChatController::Send(std::string message) {
  if (message.empty()) co_return false;
  if (message.size() > mostBytes) message = AppUtils::ByteSubstring(message, 0, mostBytes);
  co_return co_await Write(ChatMessageType::CHAT_MESSAGE, message);
}

Task<bool> ChatController::Write(ChatMessageType kind, std::string content) {
  if (!IsUnderWay()) co_await Connect();
  // The socket is connected before JoinGroup has answered, and until then there is no channel to
  // write to.
  if (!IsConnected() || _channel.empty()) co_return false;
  // The payload of SendCustomMessage is JSON already and travels as a string inside this JSON, so
  // the reader parses twice.
  const JsonObject envelope{{"MessageType", NameOf(kind)},
                            {"MessageContent", content},
                            {"ProfileImage", _userData->ProfileData->Profile.Get()}};
  const Ptr<BackendSocket> socket = _chat;
  co_await socket->Write(_channel, envelope.ToJson());
  co_return true;
}

// The guild hears of each pack that was bought, also when the game was closed in between. The backend passes
// one that it has told already over.
Task<> ChatController::TellOfPacks() {
  // Goes through a copy, since the loop erases from the saved list. A pack that cannot be sent
  // ends the loop and stays there with the rest for the next connection.
  for (const PackageReqVerifyor& pack : std::vector(_userData->Guild->UntoldPacks)) {
    if (!co_await SendCustomMessage(ChatMessageType::BUY_PACKAGE, pack)) co_return;
    std::erase_if(_userData->Guild->UntoldPacks, [&](const PackageReqVerifyor& one) {
      return one.requestMessageKey == pack.requestMessageKey;
    });
  }
}

}  // namespace Vestra
