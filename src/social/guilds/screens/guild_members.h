/*
 * Declares the member list with its rows, and the popups that ask before a member's standing
 * changes. Row and popup both show a member through the same card, and that card's record is where
 * they take the uid and the role from. The list alone knows which member is open; the rows ask it
 * whenever they refresh. The popup base holds the whole course of a confirmation, and its
 * subclasses supply just the request.
 */
#pragma once

#include "platform/ui/controls/page_view.h"
#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_parts.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

struct IIndicator;

// What is told of a member, in his row and wherever he is asked about.
class GuildMemberInfoItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildMemberInfoItemView>);

  void SetView(const GuildMemberData& data, int index);

  // A full copy of what was last shown, so it stays valid when the list replaces its records.
  GuildMemberData MemberData;

 private:
  platform::Ref<GuildRankView> rank;
  platform::Ref<GuildFaceView> face;
  platform::Ref<platform::Text> txtName, txtHelp;
  platform::Ref<platform::SceneObject> goBgMy;
};

class Guild_MemberListView final : public GuildRecordListView<GuildMemberData> {
 public:
  static void Describe(platform::Description<Guild_MemberListView>);

  void SetView(std::vector<GuildMemberData> members);
  void Selected(const std::string& uid);  // opens or closes what may be done to him, and closes the others
  // No open row is kept as an empty selected_, so this relies on each member having a uid.
  bool IsSelected(const std::string& uid) const { return uid == selected_; }

 private:
  platform::ListCell& GetCellView(platform::RecyclingList&, int row) override;

  // A uid and not a row number, so the choice stays with its member when ChangeData or RemoveData
  // moves the rows.
  std::string selected_;
};

class GuildMemberItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GuildMemberItemView>);

  void SetView(Guild_MemberListView& list, const GuildMemberData& data, int index);
  // Reads nothing but the card, the list and the player's own role, so it can run again without
  // new data. SetView has to have run once before.
  void RefreshCellView() override;
  bool CheckPermission() const;  // the player stands above him

  void OnSelect();
  void OnSubLeader() { Ask("GuildSubLeader"); }
  void OnSubLeaderCancle() { Ask("GuildSubLeaderCancle"); }
  void OnBan() { Ask("GuildBan"); }

 private:
  // The view name picks the popup. Each name has to lead to a GuildMemberDeedPopup, as that is the
  // type it is fetched as.
  void Ask(std::string_view view);

  platform::Ref<GuildMemberInfoItemView> card;
  platform::Ref<platform::SceneObject> goEdit, Btn_SubLeader, Btn_SubLeaderCancle;
  platform::Ref<Guild_MemberListView> list_;
  // Handed on to the popup, so that its card shows the same rank as the row.
  int _index = 0;
};

// Asks before something is done to a member.
class GuildMemberDeedPopup : public BasePopup {
 public:
  static void Describe(platform::Description<GuildMemberDeedPopup>);

  // Fills the card and then shows the popup. It has to come before OnConfirm, which takes the uid
  // from that card.
  void SetView(const GuildMemberData& data, int index);
  void OnConfirm() { Confirm().OwnedBy(this); }

 protected:
  // Sends the one call in which the subclasses differ. Confirm waits for it while the indicator is
  // locked.
  virtual platform::Task<> Request(std::string guildId, std::string uid) = 0;

  // Protected, since the overrides of Request send through it.
  platform::Need<GuildController> guilds_;

 private:
  platform::Task<> Confirm();

  platform::Ref<GuildMemberInfoItemView> member;
  platform::Need<IIndicator> _indicator;
};

// What each role in the guild may do. It begins with that of the player.
class GuildManagingPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildManagingPopup>);

 private:
  void OnStartShow() override;

  platform::Ref<platform::PageView> ScrollRect;
  platform::Ref<platform::Text> Text_MyName;
};

// Brings its request and nothing more; the card, the lock and the reopening come from the base, as
// in the two classes below.
class GuildSubLeaderPopup final : public GuildMemberDeedPopup {
 public:
  static void Describe(platform::Description<GuildSubLeaderPopup>);

 private:
  platform::Task<> Request(std::string guildId, std::string uid) override {
    return guilds_->ReqSubLeader(guildId, uid);
  }
};

class GuildSubLeaderCanclePopup final : public GuildMemberDeedPopup {
 public:
  static void Describe(platform::Description<GuildSubLeaderCanclePopup>);

 private:
  platform::Task<> Request(std::string guildId, std::string uid) override {
    return guilds_->ReqSubLeaderCancle(guildId, uid);
  }
};

class GuildBanPopup final : public GuildMemberDeedPopup {
 public:
  static void Describe(platform::Description<GuildBanPopup>);

 private:
  platform::Task<> Request(std::string guildId, std::string uid) override {
    return guilds_->ReqBan(guildId, uid);
  }
};

}  // namespace Vestra
