#pragma once

#include "platform/stream/property.h"
#include "social/guilds/chat/chat_cells.h"

namespace Vestra {

// The guild's talk, the oldest on top. At its top it asks for what was said before.
class Guild_ChatListView final : public GuildRecordListView<platform::Ptr<IGuildChatData>> {
 public:
  static void Describe(platform::Description<Guild_ChatListView>);

  platform::Property<bool> IsScrollEnd;

  void Show() { Switch(Btn_ChatUp, false); }
  void SetViewAsync();  // takes the records anew
  void AddChatHistory();
  bool IsShowLastMessage() const;
  void ScrollMoveToLast();  // now, or when it comes on the screen
  void OnBtnChatUp();

 private:
  void OnWake() override;
  void OnReloaded() override;
  float GetCellViewSize(platform::RecyclingList&, int row) override;
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;
  platform::Ref<GuildChatBaseItemView> TemplateOf(const IGuildChatData& record) const;
  void ScrollerScrollingChanged(bool scrolling);
  void RequestOlderLines();

  platform::Ref<GuildChatBaseItemView> left, right, leftEmoticon, rightEmoticon, notice, join, energy, help,
      package, bingo;
  platform::Ref<platform::SceneObject> Btn_ChatUp, nobody;
  bool goesToLast_ = false;
};

}  // namespace Vestra
