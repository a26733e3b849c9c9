/*
 * Shows the guild's records as rows whose look and height depend on the record's type.
 * SetViewAsync takes a sorted copy and reloads; the list then asks for the height and the cell of
 * a row, and both answers rest on TemplateOf. Coming to the top asks ChatController for older
 * lines, and AddChatHistory reloads without moving what is in view.
 */
#include "social/guilds/chat/chat_list_view.h"

#include <algorithm>

#include "platform/object/described.h"
#include "social/guilds/chat/chat_controller.h"
#include "social/guilds/guild_controller.h"

namespace Vestra {

using namespace platform;

DESCRIBE(Guild_ChatListView) {
  BASE(GuildListView);
  FIELDS(left, right, leftEmoticon, rightEmoticon, notice, join, energy, help, package, bingo, Btn_ChatUp,
         nobody);
  OPERATIONS(OnBtnChatUp);
}

void Guild_ChatListView::OnWake() {
  Scroller().OnScrolling.Add(this, &Guild_ChatListView::ScrollerScrollingChanged);
}

void Guild_ChatListView::SetViewAsync() {
  datas = GuildController::Instance->dicGuildChatList;
  // Stable, so records of the same time keep the order in which the guild controller holds them.
  std::ranges::stable_sort(datas, {}, [](const Ptr<IGuildChatData>& record) { return record->SentAt; });
  Switch(nobody, datas.empty());
  ReloadData();
}

// What the player has been looking at stays where it is.
void Guild_ChatListView::AddChatHistory() {
  const float before = Scroller().ScrollSize();
  SetViewAsync();
  Scroller().Scroller().StopMovement();
  // The added height becomes the new position: if 1000 grows to 1600, the line that was at the top
  // is now at 600. This counts on the player having been at the top.
  Scroller().SetScrollPosition(Scroller().ScrollSize() - before);
  Switch(Btn_ChatUp, true);
}

bool Guild_ChatListView::IsShowLastMessage() const {
  return !Scroller().HasSource() || Scroller().ScrollSize() - Scroller().ScrollPosition() < 1;
}

void Guild_ChatListView::ScrollMoveToLast() {
  goesToLast_ = true;
  if (Object().IsActive()) OnReloaded();
}

void Guild_ChatListView::OnReloaded() {
  // The wish is used up here, so later reloads leave the position alone.
  if (std::exchange(goesToLast_, false)) Scroller().SetScrollPosition(Scroller().ScrollSize());
}

// At the top nothing is left to scroll, so older lines are asked for here, too.
void Guild_ChatListView::OnBtnChatUp() {
  Scroller().SetScrollPosition(0);
  Switch(Btn_ChatUp, false);
  RequestOlderLines();
}

void Guild_ChatListView::RequestOlderLines() {
  constexpr int page = 30;
  ChatController::Instance->RequestHistory(page).OwnedBy(ChatController::Instance);
}

void Guild_ChatListView::ScrollerScrollingChanged(bool scrolling) {
  if (scrolling) {
    IsScrollEnd.Set(false);
    return Switch(Btn_ChatUp, false);
  }
  IsScrollEnd.Set(IsShowLastMessage());
  // Stopping at the top repeatedly does no harm, as RequestHistory returns at once while a page is
  // under way or when the oldest has been read.
  if (Scroller().ScrollPosition() < 1) RequestOlderLines();
}

Ref<GuildChatBaseItemView> Guild_ChatListView::TemplateOf(const IGuildChatData& record) const {
  switch (record.Type) {
    case ChatType::Notice:
      return notice;
    case ChatType::Energy:
      return energy;
    case ChatType::EnergyRequest:
      return help;
    case ChatType::JoinRequest:
      return join;
    case ChatType::Package:
      return package;
    case ChatType::BingoNotice:
      return bingo;
    default:
      break;
  }
  // What is left counts as a written line, and the cast below is unchecked. A type whose record is
  // no GuildChatData needs its own case above.
  const bool isOwn = record.Type == ChatType::Right;
  if (GuildController::IsEmoticon(static_cast<const GuildChatData&>(record).Chat))
    return isOwn ? rightEmoticon : leftEmoticon;
  return isOwn ? right : left;
}

float Guild_ChatListView::GetCellViewSize(RecyclingList&, int row) {
  GuildChatBaseItemView& original = *TemplateOf(*datas[row]);
  const auto line = dynamic_cast<GuildChatTextItemView*>(&original);
  RectTransform& rect = RectTransform::Of(original.Object());
  rect.SetSizeDelta({Scroller().Content().Width(), rect.Height()});  // as wide as its rows will be
  // Only text rows grow with their content, and their height depends on the width set just before.
  // The others keep the height of their template.
  return line ? line->HeightFor(static_cast<const GuildChatData&>(*datas[row]).Chat) : HeightOf(original);
}

ListCell& Guild_ChatListView::GetCellView(RecyclingList& list, int row) {
  GuildChatBaseItemView& cell = list.TakeCell(TemplateOf(*datas[row]));
  cell.Object().SetName(Format("GuildItemView_Chat_{}", row));
  cell.SetView(datas[row]);
  return cell;
}

}  // namespace Vestra
