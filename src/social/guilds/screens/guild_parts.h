#pragma once

#include <algorithm>

#include "merge/shop/shop_views.h"
#include "platform/object/implements.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "platform/ui/layout/recycling_list.h"
#include "social/common/social_widgets.h"
#include "social/guilds/guild_data.h"

namespace Vestra {

using ShopViews::Say;
using ShopViews::Switch;
using ShopViews::Write;

// Particles, until they have flown out.
void PlayEffect(const platform::Ref<platform::SceneObject>& effect);
void ShowGuildLogo(const platform::Ref<platform::Image>& image, int logo);  // 0 hides it
std::string GuildLevelText(int minimumLevel);
namespace GuildTypeConvertToString {
std::string ToName(GuildType type);
}

// The beginning of a text, cut between letters.
int Utf16UnitsIn(std::string_view text);
std::string CutToUtf16Units(std::string_view text, int units);
std::string CutToBytes(std::string_view text, std::size_t bytes);

// The source of the recycling list on its object.
class GuildListView : public platform::Extends<platform::Component, platform::IListSource> {
 public:
  static void Describe(platform::Description<GuildListView>);

  void ReloadData();  // it stays where it is; one that is not on the screen does this when it comes
  platform::RecyclingList& Scroller() const { return *Object().Find<platform::RecyclingList>(); }

 protected:
  float GetCellViewSize(platform::RecyclingList&, int) override { return HeightOf(*cellTemplate); }
  template <class Cell>
  Cell& TakeRow() const {
    return static_cast<Cell&>(Scroller().TakeCell(*cellTemplate));
  }
  virtual void OnReloaded() {}

  platform::Ref<platform::ListCell> cellTemplate;

 private:
  void OnLateUpdate() override;

  bool isDue_ = false;
};

// Shows records, which IdOf tells apart. A change of one that it does not have changes nothing.
template <class Record>
class GuildRecordListView : public GuildListView {
 public:
  void SetView(std::vector<Record> records) {
    datas = std::move(records);
    ReloadData();
  }
  void RemoveData(const Record& record) {
    if (std::erase_if(datas, [&](const Record& one) { return IdOf(one) == IdOf(record); }) > 0) ReloadData();
  }
  void ChangeData(const Record& record) {
    const auto found = std::ranges::find(datas, IdOf(record), [](const Record& one) { return IdOf(one); });
    if (found == datas.end()) return;
    *found = record;
    ReloadData();
  }
  void RemoveAllData() { SetView({}); }
  bool IsEmpty() const { return datas.empty(); }

 protected:
  std::vector<Record> datas;

 private:
  int GetNumberOfCells(platform::RecyclingList&) final { return static_cast<int>(datas.size()); }
};

// Somebody's picture, with his level and his role. A template may leave out any part.
class GuildFaceView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildFaceView>);

  void SetView(int picture, int level, GuildMemberType role);
  void SetMember(std::string_view uid);  // as the loaded guild knows him

 private:
  platform::Ref<platform::Image> profileImage;
  platform::Ref<platform::SceneObject> goLevel, goLeader, goSubLeader;
  platform::Ref<platform::Text> txtLevel;
};

// A place in a list: a medal for the first three, and then a number.
class GuildRankView final : public platform::Component {
 public:
  static void Describe(platform::Description<GuildRankView>);

  void SetViewRank(int index);

 private:
  std::vector<platform::Ref<platform::SceneObject>> goRanks;
  platform::Ref<platform::Text> txtRankNormal;
};

}  // namespace Vestra
