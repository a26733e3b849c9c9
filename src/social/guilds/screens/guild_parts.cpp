/*
 * Holds the pieces that the guild screens share: logos, faces, ranks, short effects, text cutting
 * and the reloading of lists. The text functions walk over whole letters and remember the last
 * border that still fits, so a cut does not split a letter. A list whose object is inactive just
 * notes that a reload is due, and its late update makes up for it.
 */
#include "social/guilds/screens/guild_parts.h"

#include <algorithm>

#include "core/resources/atlas_config.h"
#include "platform/data/text_encoding.h"
#include "platform/object/described.h"
#include "scene/localized_text.h"
#include "social/guilds/guild_controller.h"

namespace Vestra {

using namespace platform;

void PlayEffect(const Ref<SceneObject>& effect) {
  constexpr float longest = 2;
  if (!effect) return;
  // Switching it off first makes an effect that is still active start again from the beginning.
  effect->SetActive(false);
  effect->SetActive(true);
  // The lambda keeps its own copy of the Ref, because the parameter is a reference that may be
  // gone by then.
  InSeconds(longest, *effect, [effect] { effect->SetActive(false); });
}

void ShowGuildLogo(const Ref<Image>& image, int logo) {
  Switch(image, logo != 0);
  if (logo == 0) return;
  // Pads the number to three digits: 7 becomes 007 and 42 becomes 042. This holds for logos from 1
  // to 99.
  const std::string name = Format("img_guild_logo_{}{}", logo < 10 ? "00" : "0", logo);
  image->SetSprite(AtlasConfig::Instance->GetSprite(AtlasType::AtlasGuildUI, name));
}

// A guild without a minimum still reads as level 1, so 0 gives "1".
std::string GuildLevelText(int minimumLevel) { return std::to_string(std::max(1, minimumLevel)); }

std::string GuildTypeConvertToString::ToName(GuildType type) {
  return AppUtils::I2Format(type == GuildType::Type_Public ? "UIGuild_Open" : "UIGuild_Close");
}

// UTF-16 writes a letter above 0xFFFF as a pair of units.
static int Utf16UnitsOf(char32_t letter) { return letter > 0xFFFF ? 2 : 1; }

int Utf16UnitsIn(std::string_view text) {
  int units = 0;
  // NextLetter moves the position forward itself, so the loop has no step of its own.
  for (std::size_t at = 0; at < text.size();) units += Utf16UnitsOf(NextLetter(text, at));
  return units;
}

std::string CutToUtf16Units(std::string_view text, int units) {
  std::size_t end = 0;
  // With 2 units and an "a" before a letter that takes two, 1 is left after the "a" and -1 after
  // the next, so just the "a" is kept.
  for (std::size_t at = 0; at < text.size() && (units -= Utf16UnitsOf(NextLetter(text, at))) >= 0;) end = at;
  return std::string(text.substr(0, end));
}

std::string CutToBytes(std::string_view text, std::size_t bytes) {
  std::size_t end = 0;
  for (std::size_t at = 0; at < text.size();) {
    NextLetter(text, at);
    // With 4 bytes and two letters of 3 bytes each, the borders are 3 and 6, so the first letter
    // stays. If not even the first fits, the result is empty.
    if (at <= bytes) end = at;
  }
  return std::string(text.substr(0, end));
}

DESCRIBE(GuildListView) {
  BASE(Component);
  FIELDS(cellTemplate);
}

void GuildListView::ReloadData() {
  isDue_ = !Object().IsActive();
  RecyclingList& list = Scroller();
  if (isDue_) {
    if (list.HasSource()) list.ClearAll();  // its rows may be gone
    return;
  }
  // Read before the reload and clamped after it, since there may be fewer rows: 900 with a new
  // scroll size of 600 becomes 600.
  const float position = list.HasSource() ? list.ScrollPosition() : 0;
  list.SetSource(*this);
  list.ReloadData();
  list.SetScrollPosition(std::clamp(position, 0.0f, list.ScrollSize()));
  OnReloaded();
}

void GuildListView::OnLateUpdate() {
  if (isDue_) ReloadData();
}

DESCRIBE(GuildFaceView) {
  BASE(Component);
  FIELDS(profileImage, goLevel, goLeader, goSubLeader, txtLevel);
}

void GuildFaceView::SetView(int picture, int level, GuildMemberType role) {
  if (profileImage) profileImage->SetSprite(AtlasConfig::Instance->GetProfileIcon(picture));
  // Level 0 hides the level.
  Switch(goLevel, level > 0);
  Write(txtLevel, std::to_string(level));
  Switch(goLeader, role == GuildMemberType::Leader);
  Switch(goSubLeader, role == GuildMemberType::SubLeader);
}

void GuildFaceView::SetMember(std::string_view uid) {
  const GuildController& guilds = *GuildController::Instance;
  SetView(guilds.FindMemberPic(uid), guilds.FindMemberLevel(uid), guilds.FindMemberType(uid));
}

DESCRIBE(GuildRankView) {
  BASE(Component);
  FIELDS(goRanks, txtRankNormal);
}

void GuildRankView::SetViewRank(int index) {
  // With three medals, index 0 lights the first and hides the number; index 3 lights none and
  // shows "4".
  for (int place = 0; const Ref<SceneObject>& medal : goRanks) Switch(medal, place++ == index);
  Switch(txtRankNormal, index >= std::ssize(goRanks));
  Write(txtRankNormal, std::to_string(index + 1));
}

}  // namespace Vestra
