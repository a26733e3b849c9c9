#pragma once

#include "social/guilds/screens/guild_entry.h"
#include "social/guilds/screens/guild_members.h"

namespace Vestra {

// The loaded guild with its members: the same for one of them and for a visitor.
class GuildSummaryView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildSummaryView>);

  void SetView(const GuildInfoData& info);
  void RefreshMembers() { uiGuildMemberList->Scroller().RefreshActiveCellViews(); }

 private:
  platform::Ref<Guild_MemberListView> uiGuildMemberList;
  platform::Ref<platform::Text> Txt_Name, Txt_Info, Txt_Type, Txt_MinLevel, Txt_GuildMember, Txt_Score;
  platform::Ref<platform::Image> Image_Logo;
};

// The page of the player's own guild.
class GuildPanel_GuildInfoView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildPanel_GuildInfoView>);

  platform::Task<> SetViewAsync();  // who is not among its members has no guild afterwards
  void OnGuildEdit();
  void OnGuildExit();
  void OnManaging();
  void RefreshGuildMember() { summary->RefreshMembers(); }

 private:
  platform::Ref<GuildSummaryView> summary;
  platform::Ref<platform::SceneObject> Btn_GuildEdit;
  platform::Need<GuildController> guilds_;
};

// A guild that the player may want to join.
class GuildInfoPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildInfoPopup>);

  platform::Task<> SetView(DataGuild guild);  // and shows it
  void OnGuildJoin();

 private:
  platform::Task<> AskAgain();

  platform::Ref<GuildSummaryView> summary;
  platform::Ref<GuideGuild> _tutorialGuild;
  platform::Need<GuildController> guilds_;
  platform::Need<IIndicator> _indicator;
  DataGuild data;
};

// Asks about the loaded guild.
class GuildQuestionPopup : public BasePopup {
 public:
  static void Describe(platform::Description<GuildQuestionPopup>);

 protected:
  void OnStartShow() override;

  platform::Need<GuildController> guilds_;
  platform::Need<IIndicator> _indicator;

 private:
  platform::Ref<platform::Text> Txt_Name;
  platform::Ref<platform::Image> Image_SelectLogo;
};

class GuildJoinCheckPopup final : public GuildQuestionPopup {
 public:
  static void Describe(platform::Description<GuildJoinCheckPopup>);

  void OnGuildJoin() { Join().OwnedBy(this); }

 private:
  void OnStartShow() override;
  platform::Task<> Join();
  platform::Task<> ExplainRefusal();

  platform::Ref<platform::SceneObject> goCloseType;
};

class GuildLeavePopup final : public GuildQuestionPopup {
 public:
  static void Describe(platform::Description<GuildLeavePopup>);

  void OnGuildLeave() { Leave().OwnedBy(this); }

 private:
  void OnStartShow() override;
  platform::Task<> Leave();

  platform::Ref<platform::SceneObject> goCloseType, goLastMember;
};

}  // namespace Vestra
