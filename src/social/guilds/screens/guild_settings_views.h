/*
 * Declares the controls for choosing a guild's logo, level, type and comment, and the two screens
 * built on them. GuildSettingsView sits in both the founding panel and the edit popup, which deal
 * with the name and send the result. The arrow panels differ in the values and texts that their
 * subclasses supply. In the logo grid the list hands out rows, a row numbers its slots, and the
 * slots report a choice through the list's SelectLog, to which the popup listens.
 */
#pragma once

#include "platform/ui/controls/input_field.h"
#include "social/guilds/screens/guild_entry.h"

namespace Vestra {

struct IIndicator;

// One of some values, between two arrows that go round.
class SelectPanelListViewBase : public platform::Component {
 public:
  static void Describe(platform::Description<SelectPanelListViewBase>);

  void OnPrevValue() { SetView(_selectIndex - 1); }
  void OnNextValue() { SetView(_selectIndex + 1); }
  void SetValue(int value);  // the first one for a value that it does not have
  // Asks for the values anew on each call, so the index is valid only as long as Values keeps its
  // length and order.
  int GetSelectValue() const { return Values()[_selectIndex]; }

 protected:
  // Must not be empty, as SetView takes a remainder by its size, and must give the same list each
  // time.
  virtual std::vector<int> Values() const = 0;
  virtual std::string TextOf(int value) const = 0;

 private:
  // Takes an index that may lie one step outside the list at either end, and wraps it round. It is
  // the one place that changes _selectIndex, which keeps it in range.
  void SetView(int index);

  platform::Ref<platform::Text> Txt_SelectValue;
  int _selectIndex = 0;
};

class GuildLevelSelectPanelListView final : public SelectPanelListViewBase {
 public:
  static void Describe(platform::Description<GuildLevelSelectPanelListView>);

 private:
  // Ascending, because the arrows step through it in this order; from 60 the next arrow leads back
  // to 0.
  std::vector<int> Values() const override { return {0, 10, 15, 20, 25, 30, 35, 40, 45, 50, 55, 60}; }
  std::string TextOf(int value) const override { return GuildLevelText(value); }
};

class GuildTypeSelectPanelListView final : public SelectPanelListViewBase {
 public:
  static void Describe(platform::Description<GuildTypeSelectPanelListView>);

 private:
  std::vector<int> Values() const override;
  std::string TextOf(int value) const override;
};

// What is chosen when a guild is founded, and may be changed later.
class GuildSettingsView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildSettingsView>);

  void SetView(const DataGuild& guild);
  DataGuild Chosen() const;  // without a name
  bool CheckLevel() const;   // false, and the player is told: he would shut himself out
  void ShowLogoEdit();

 private:
  void SetViewLogo(int logo);

  platform::Ref<platform::InputField> inputField_GuildDesc;
  platform::Ref<platform::Image> Image_SelectLogo;
  // Held by their base class, as the form needs no more than SetValue and GetSelectValue. The
  // values of guildType are GuildType numbers, which Chosen casts back.
  platform::Ref<SelectPanelListViewBase> guildType, guildLevel;
  // Counted from 1, like the logos in the grid.
  int LogoIndex = 1;
};

class GuildPanel_GuildCreateView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildPanel_GuildCreateView>);

  void Show();  // empty
  void OnGuildCreate();
  GuideGuild& Guide() const { return *_tutorialGuild; }

 private:
  platform::Task<> CreateGuild();

  platform::Ref<platform::InputField> inputField_GuildName;
  platform::Ref<GuildSettingsView> settings;
  platform::Ref<GuideGuild> _tutorialGuild;
  platform::Need<GuildController> guilds_;
  // Locked while a request is under way.
  platform::Need<IIndicator> _indicator;
};

class GuildEditPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildEditPopup>);

  void Show(bool instantAction = false, const ViewArguments& args = {}) override;
  void OnModify() { ModifyGuild().OwnedBy(this); }

 private:
  platform::Task<> ModifyGuild();

  platform::Ref<platform::Text> Txt_Name;
  platform::Ref<GuildSettingsView> settings;
  platform::Need<GuildController> guilds_;
  platform::Need<IIndicator> _indicator;
};

// --- The logos

class Guilds_LogoListView final : public GuildListView {
 public:
  static void Describe(platform::Description<Guilds_LogoListView>);
  static constexpr int numberOfCellsPerRow = 4;

  // The state shared by the whole grid: slots set it when pressed and compare themselves with it
  // when drawn, and the popup subscribes to it.
  platform::Property<int> SelectLog;  // 0: none

 private:
  int GetNumberOfCells(platform::RecyclingList&) override;
  platform::ListCell& GetCellView(platform::RecyclingList&, int row) override;
};

class GuildLogoItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildLogoItemView>);

  void SetView(Guilds_LogoListView& grid, int number);
  void OnSelect();

 private:
  platform::Ref<platform::Image> Image_Logo;
  platform::Ref<platform::SceneObject> goCheck;
  // Set by SetView, which must therefore have run before OnSelect.
  platform::Ref<Guilds_LogoListView> grid_;
  // The logo that a press selects; 0 in a slot that has none and is hidden.
  int LogoIndex = 0;
};

class GuildLogoCellView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<GuildLogoCellView>);

  void SetView(Guilds_LogoListView& grid, int row);

 private:
  // Should hold numberOfCellsPerRow slots, since each row starts its numbers that many further on:
  // with three, logos 4, 8 and so on would not appear.
  std::vector<platform::Ref<GuildLogoItemView>> guildLogo;
};

class GuildLogoEditPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildLogoEditPopup>);

  void SetView(Callback<int> onChosen);  // and shows it
  void OnSave();

 private:
  void Construct() override;

  platform::Ref<Guilds_LogoListView> uiGuildsLogoList;
  platform::Ref<platform::Button> Btn_Save;
  // Despite its name it is called on saving, with the chosen logo, and not whenever the popup
  // hides.
  Callback<int> _Hide;
};

}  // namespace Vestra
