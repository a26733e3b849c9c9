#pragma once

#include "platform/ui/controls/input_field.h"
#include "social/guilds/screens/guild_entry.h"

namespace Vestra {

class GuildItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GuildItemView>);

  void SetView(const DataGuild& guild);
  void OnShowGuildinfo();

 private:
  platform::Ref<platform::Text> Text_Name, Text_MemberCnt;
  platform::Ref<platform::Image> Image_Logo;
  platform::Ref<platform::SceneObject> goRequestWait;
  DataGuild data;
};

// In place of a guild without an id: lists them anew.
class GuildRecommendButtonItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GuildRecommendButtonItemView>);

  void OnSearch();
};

class Guilds_BaseListView final : public GuildRecordListView<DataGuild> {
 public:
  static void Describe(platform::Description<Guilds_BaseListView>);

  bool HasAsked() const;  // one of them, which has not answered yet

 private:
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

  platform::Ref<GuildRecommendButtonItemView> refreshTemplate;
};

// The page with the guilds that are recommended.
class GuildPanel_GuildJoinListView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildPanel_GuildJoinListView>);

  platform::Task<> SetViewAsync();
  void ShowSearch();
  void TryHideTutorial();  // he has read it: the page for founders is next
  GuideGuild& Guide() const { return *_tutorialGuild; }
  bool HasAsked() const { return uiGuildList->HasAsked(); }

 private:
  platform::Ref<Guilds_BaseListView> uiGuildList;
  platform::Ref<platform::SceneObject> goListNone;
  platform::Ref<GuideGuild> _tutorialGuild;
  platform::Need<GuildController> guilds_;
};

class GuildSearchPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildSearchPopup>);

  void SetView();  // empty, and shows it
  void OnSearchGuild() { Search().OwnedBy(this); }

 private:
  platform::Task<> Search();
  platform::Task<> Suggest();

  platform::Ref<platform::InputField> _inputFieldGuildName;
  platform::Ref<Guilds_BaseListView> uiViewGuildSearchList;
  platform::Ref<platform::SceneObject> goSearchNone;
  platform::Need<GuildController> guilds_;
};

}  // namespace Vestra
