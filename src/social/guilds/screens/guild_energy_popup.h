/*
 * Declares the popup in which the player collects the energy sent to him, with its list and the
 * row for one help. Records go down through SetView, and a press goes from the row straight back
 * to the popup's Claim. Each row keeps a copy of its help, whereas the list lends out its own
 * vector through Helps, so a caller that sets off a refresh must copy it first.
 */
#pragma once

#include "social/guilds/guild_controller.h"
#include "social/guilds/screens/guild_parts.h"
#include "ui/popups/base_popup.h"

namespace Vestra {

class FreeGuildEnergyItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<FreeGuildEnergyItemView>);

  void SetView(const GuildEnergyData& help);
  void OnAddEnergy();

 private:
  platform::Ref<platform::Text> txtName;
  platform::Ref<GuildFaceView> face;
  platform::Ref<platform::Button> Btn_AddEnergy;
  platform::Ref<platform::SceneObject> goEnergy;
  // The help last given to SetView; a press claims this one.
  GuildEnergyData data;
};

class Guild_EnergyListView final : public GuildRecordListView<GuildEnergyData> {
 public:
  static void Describe(platform::Description<Guild_EnergyListView>);

  const std::vector<GuildEnergyData>& Helps() const { return datas; }

 private:
  platform::ListCell& GetCellView(platform::RecyclingList&, int row) override;
};

// The energy that members of the guild have sent, and for who has no guild the way to one.
class GuildEnergyPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<GuildEnergyPopup>);
  static constexpr std::string_view ViewName = "GuildEnergy";
  // Used for the total on show as well as for the payment, so the two agree: four helps are 40.
  static constexpr int EnergyOfHelp = 10;

  platform::Task<> Claim(GuildEnergyData help, platform::Vector3 from);
  void OnAddAll();
  void OnGoToGuild();

 private:
  void Construct() override;
  void OnStartShow() override;
  void Refresh();

  platform::Ref<platform::SceneObject> goLocked, goJoin, goEnergy, goEnergyEmpty, goEnergyTotal;
  platform::Ref<platform::Button> BtnAddAll;
  platform::Ref<platform::Text> TxtTotalEnergyAmount, _textGuildOpenLevel;
  platform::Ref<Guild_EnergyListView> uiViewGuildEnergyList;
  bool isLocked_ = false;  // while the energy of one help flies
};

}  // namespace Vestra
