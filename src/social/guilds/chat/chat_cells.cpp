/*
 * Fills the rows of the guild chat, one type for each kind of message, and carries out what their
 * buttons ask for. SetView keeps the record, writes the sender and then calls Fill, which each
 * kind of row supplies. A row can be given another record at any time, so what must last, such as
 * a help already given, is marked in the record and not in the row. Requests run as tasks owned by
 * a controller, and go on when the row has moved on.
 */
#include "social/guilds/chat/chat_cells.h"

#include <algorithm>

#include "core/widgets/bubbleup_notice.h"
#include "merge/economy/get_effect.h"
#include "merge/presses.h"
#include "platform/draw/text/tags.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "savedata/document/user_data.h"
#include "savedata/document/user_profile_save_controller.h"
#include "savedata/shop/goods.h"
#include "savedata/social/guild_local.h"
#include "savedata/tables/shop/data_shop.h"
#include "social/common/social_widgets.h"
#include "social/guilds/bingo/bingo_popup.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/screens/guild_popup.h"
#include "telemetry/analytics/events/social_events.h"
#include "ui/popups/indicator.h"

namespace Vestra {

using namespace platform;

using namespace AnalyticsController;

namespace {

void RedrawChat() {
  if (const auto screen = GuildPopup::IfMade()) screen->RefreshChat(true);
}

// The parameters are taken by value because the coroutine outlives the click, and the row may show
// another record by the time the server answers.
Task<> AnswerApplicant(Ptr<IGuildChatData> request, bool accepts, Ref<IIndicator> indicator) {
  // Held until the coroutine ends, on whichever path it leaves.
  const auto busy = indicator->ScopeLock();
  GuildController& guilds = *GuildController::Instance;
  Task<bool> answer = accepts ? guilds.ReqAcceptJoinUser(request->SenderUID, request->Key)
                              : guilds.ReqRejectJoinUser(request->SenderUID, request->Key);
  if (!co_await answer) {
    // Only a failed acceptance asks for the guild again, so that the members are counted afresh:
    // with 30 of 30 places taken the message says that the guild is full. A failed rejection shows
    // the general error at once.
    const bool isFull = accepts && co_await guilds.ReqGuildInfo() &&
                        std::ssize(guilds.GuildMemberList()) >= guilds.Guild().MaxMember;
    co_return ShowToast(isFull ? "GuildErrorMessage_MaxUser" : "error");
  }
  // The request is removed only after the server has agreed, so after a failure it is still there
  // to be answered.
  guilds.RemoveJoinReq(request->SenderUID);
  if (const auto screen = GuildPopup::IfMade()) screen->RemoveChatData(request);
  (accepts ? LogEvent_GUILD_JOIN_ACCEPT : LogEvent_GUILD_JOIN_REJECT)(guilds.Guild(), request->SenderUID, 0);
  if (accepts) GuildPopup::Open();  // with him among the members
}

Task<> HelpWithEnergy(Ptr<GuildChatEnergyData> request, Vector3 from, Ref<SceneObject> particles) {
  const HelpVerifyor help{PlayerUid(), request->SenderUID, request->RequestMessageKey};
  // The key is noted as unpaid and saved before the message goes out, so the help is on record
  // even if the game ends while the answer is awaited.
  TheSave().Guild->UnpaidHelps.insert(request->RequestMessageKey);
  SaveEverywhere();
  if (!co_await ChatController::Instance->SendCustomMessage(ChatMessageType::HELP_ENERGY, help)) co_return;
  TheSave().Guild->SetHelps.push_back({.key = request->Key});
  PlayEffect(particles);
  GetEffectController::Instance->Get(ItemType::Gold_01, from, true);
  LogEvent_GUILD_ENERGY_GIVE(GuildController::Instance->Guild());
}

}  // namespace

DESCRIBE(GuildChatBaseItemView) {
  BASE(ListCell);
  FIELDS(face, txtName);
}

void GuildChatBaseItemView::SetView(Ptr<IGuildChatData> record) {
  _data = std::move(record);
  Write(txtName, AsTyped(_data->Sender));
  if (face) face->SetMember(_data->SenderUID);
  // Fill comes last, so a kind of row can replace what was set above, as the join request does
  // with the face.
  Fill();
}

DESCRIBE(GuildChatTextItemView) {
  BASE(GuildChatBaseItemView);
  FIELDS(txtChat, txtTime);
}

void GuildChatTextItemView::Fill() {
  Write(txtChat, Data<GuildChatData>().Chat);
  Write(txtTime, Data<GuildChatData>().GetChatTime());
}

// Each line that arrives has the list ask for all of them again.
float GuildChatTextItemView::HeightFor(const std::string& line) {
  const RectTransform& room = RectTransform::Of(txtChat->Object());
  // The heights hold for one width only. exchange stores the new width and returns the old one, so
  // a change clears them all.
  if (std::exchange(measuredWidth_, room.Width()) != room.Width()) heights_.clear();
  const auto [height, isNew] = heights_.try_emplace(line);
  if (isNew) {
    txtChat->SetText(line);
    // The row grows by what the text lacks and never shrinks. In a row of 120 with a text field of
    // 40, a text that wishes for 100 gives 120 + 60 = 180, and one that wishes for 30 leaves 120.
    // The text has to be set first, since Wish measures what the field holds.
    const float missing = txtChat->Wish(Axis::Vertical).preferred - room.Height();
    height->second = RectTransform::Of(Object()).Height() + std::max(0.0f, missing);
  }
  return height->second;
}

DESCRIBE(GuildChatEmoticonItemView) {
  BASE(GuildChatBaseItemView);
  FIELDS(holder, txtTime);
}

void GuildChatEmoticonItemView::Fill() {
  // The number is the last character of the message, so a text ending in "3" gives 3. Only one
  // digit is read, and the text must not be empty.
  const int number = Data<GuildChatData>().Chat.back() - '0';
  // The box is built again only when the number differs from the one shown; the trigger below is
  // set each time, also on a box that was kept.
  if (std::exchange(number_, number) != number) {
    if (shown_) shown_->Object().Destroy();
    shown_ = Instantiate(*Template::Load(Format("Emoticon/EmojiBox_{}", number)), holder.Get())
                 .Find<EmoticonItemView>();
  }
  shown_->SetTrigger(number);
  Write(txtTime, Data<GuildChatData>().GetChatTime());
}

DESCRIBE(GuildChatNoticeItemView) {
  BASE(GuildChatBaseItemView);
  FIELDS(goJoin, goLeave, goBan, goReject);
}

void GuildChatNoticeItemView::Fill() {
  using enum ChatMessageType;
  const ChatMessageType notice = Data<GuildChatNoticeData>().NoticeType;
  // Joining and leaving each come under two types. A notice of any type not named here leaves all
  // four off.
  Switch(goJoin, notice == JOIN || notice == ADDED_TO_GROUP);
  Switch(goLeave, notice == LEAVE || notice == KICKED_FROM_GROUP);
  Switch(goBan, notice == BAN);
  Switch(goReject, notice == JOIN_REJECT);
}

DESCRIBE(GuildChatJoinItemView) {
  BASE(GuildChatBaseItemView);
  OPERATIONS(OnYes, OnNo);
}

void GuildChatJoinItemView::Fill() {
  // The base has already set a face by the sender's uid; this puts the picture that came with the
  // request in its place.
  face->SetView(Data<GuildChatJoinRequestData>().ProfileImage, 0, GuildMemberType::Member);
}

void GuildChatJoinItemView::Answer(bool accepts) {
  // The controller owns the task, not the row, so the answer is carried through even if the chat
  // is closed meanwhile.
  AnswerApplicant(Data<IGuildChatData>(), accepts, *_indicator).OwnedBy(GuildController::Instance);
}

DESCRIBE(GuildChatEnergyItemView) {
  BASE(GuildChatBaseItemView);
  FIELDS(txtCount, slider, BtnHelp, BtnHelpDisalbe, helpParticle);
  OPERATIONS(OnHelp);
}

void GuildChatEnergyItemView::Fill() {
  constexpr int most = GuildChatEnergyData::MAX_HELP;
  auto& request = Data<GuildChatEnergyData>();
  Write(txtCount, Format("{}/{}", request.HelpCnt, most));
  // Without the cast this would be a division of whole numbers and stay at 0 until the last help.
  // With a limit of 5, 2 helps give 0.4.
  slider->SetNormalizedValue(static_cast<float>(request.HelpCnt) / most);
  Switch(BtnHelp, request.AbleHelp);
  Switch(BtnHelpDisalbe, !request.AbleHelp);
  if (request.HelpCnt < most) return;
  // A full request stays visible for a second before it goes. The timer holds the request and not
  // the row, which may show something else by then.
  InSeconds(1, GuildController::Instance, [full = Ref(request)] {
    // Fill can run several times for one full request and start a timer each time. The first to
    // fire removes it, and the others stop here, as they do when the sender has a newer request.
    if (!full || GuildController::Instance->FindEnergyRequestOf(full->SenderUID) != full) return;
    GuildController::Instance->RemoveEnergyReq(full->SenderUID);
    RedrawChat();
  });
}

void GuildChatEnergyItemView::OnHelp() {
  auto& request = Data<GuildChatEnergyData>();
  // The mark is cleared in the record before anything is sent, so a second click does nothing, and
  // Fill shows the disabled button at once.
  if (!std::exchange(request.AbleHelp, false)) return;
  Fill();
  HelpWithEnergy(request, BtnHelp->Position(), helpParticle).OwnedBy(GuildController::Instance);
}

DESCRIBE(GuildChatPackageItemView) {
  BASE(GuildChatBaseItemView);
  FIELDS(txtPackName, txtInfinityTime, imgJewel, goRecieve, goEnergy, goRibbon);
  OPERATIONS(OnRecieve);
}

void GuildChatPackageItemView::Fill() {
  auto& pack = Data<GuildChatPackageData>();
  const auto entry = DataShop::GetData(pack.DataKey);
  const auto gift = GDEDataManager::Get<GDEShop_GuildData>(pack.DataKey);
  const bool isKnown = entry && gift && !gift->ItemCount.empty();  // a newer game may sell others
  Switch(goRecieve, isKnown && !pack.Recieve);
  Switch(txtInfinityTime, isKnown);
  // The digit is raised before it is compared, so the first ribbon belongs to keys ending in 1,
  // the second to those ending in 2, and so on.
  for (char digit = '0'; const Ref<SceneObject>& ribbon : goRibbon)
    Switch(ribbon, pack.DataKey.ends_with(++digit));
  Write(txtPackName, isKnown ? AppUtils::I2Format(entry->NameKey) : "");
  if (!isKnown) return;
  for (std::size_t i = 0; i < entry->ItemKey.size(); ++i) {
    // Only the diamonds of the pack are pictured; its other items are passed over.
    if (entry->ItemKey[i] == "Diamond")
      imgJewel->SetSprite(ShopDataUtils::TryGetSprite_Shop("Diamond", entry->ItemCount.at(i)));
  }
  const std::string share = AppUtils::I2Format("Guild_FreeEnergy", gift->ItemCount.front());
  Write(txtInfinityTime, share);
  // The mark is cleared as it is read, so the notice and the effect come once, however often the
  // row is filled again.
  if (!std::exchange(pack.Reward, false)) return;
  BubbleupNoticeView::Toast(share);
  // The list has not put the row into its place yet.
  InSeconds(0, this,
            [this] { GetEffectController::Instance->Get(ItemType::huoli_01, goEnergy->Position(), true); });
}

// The share itself is given when the backend has passed the message on.
void GuildChatPackageItemView::OnRecieve() {
  auto& pack = Data<GuildChatPackageData>();
  // The record is marked before the message is sent. A second click ends here, and the button
  // stays hidden when the row is filled again.
  if (std::exchange(pack.Recieve, true)) return;
  Switch(goRecieve, false);
  const PackageGetVerifyor share{pack.DataKey, pack.SenderUID, pack.RequestMessageKey};
  ChatController::Instance->SendCustomMessage(ChatMessageType::BENEFIT_PACKAGE, share)
      .OwnedBy(ChatController::Instance);
}

DESCRIBE(GuildChatBingoNoticeItemView) {
  BASE(GuildChatBaseItemView);
  FIELDS(_goType0, _goType1, _btnGo, _goComplete, prize);
  OPERATIONS(Go);
}

void GuildChatBingoNoticeItemView::OnWake() {
  // The stream speaks only when the answer changes, so a row that gets another notice in between
  // has to ask for itself, as Fill does.
  GuildBingo::IsEventEnabled().Subscribe(this, [this] { ShowWhetherItRuns(); });
}

void GuildChatBingoNoticeItemView::Fill() {
  const auto& notice = Data<GuildChatBingoNoticeData>();
  bid_ = notice.Bid;
  Switch(_goType0, notice.RewardType == 0);
  Switch(_goType1, notice.RewardType != 0);
  prize->SetView({notice.RewardItemType, notice.RewardItemCount});
  ShowWhetherItRuns();
}

void GuildChatBingoNoticeItemView::ShowWhetherItRuns() {
  // IsBingoEnabled is true only when there is a card, so it has to come first for BingoData to be
  // read. A notice of an earlier round has another bid and shows as complete even while a new
  // bingo runs.
  const bool runs = GuildBingo::Instance->IsBingoEnabled() && GuildBingo::Instance->BingoData->bid == bid_;
  Switch(_btnGo, runs);
  Switch(_goComplete, !runs);
}

void GuildChatBingoNoticeItemView::Go() {
  // Asked again on the click, because the bingo may have ended since the button was last switched.
  if (GuildBingo::Instance->IsBingoEnabled()) GuildBingoPopup::Open();
}

}  // namespace Vestra
