/*
 * Shows one reward at a time. SetIcon first hides all images and the text, then picks image,
 * sprite and amount by the kind of reward, and Show switches on just those. The image shown last
 * is remembered for GetSprite.
 */
#include "ui/behaviours/reward_image.h"

#include "core/resources/atlas_config.h"
#include "core/time/time_util.h"
#include "platform/object/described.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/reward_data.h"
#include "scene/fades.h"
#include "scene/text_binding.h"

namespace Vestra {

using namespace platform;

DESCRIBE(RewardImage) {
  BASE(Component);
  // Templates fill these fields by name, so renaming one breaks the templates that use it.
  FIELDS(_imgMissiongameItem, _imgEnergy, _imghuoli_wuqiong, _imgLobbyObject, _imgShopItem, _text);
}

Ptr<Sprite> RewardImage::GetSprite() const { return _currentImage ? _currentImage->GetSprite() : nullptr; }

void RewardImage::SetOff() {
  for (const auto& image :
       {_imgMissiongameItem, _imgEnergy, _imghuoli_wuqiong, _imgLobbyObject, _imgShopItem}) {
    if (image) image->Object().SetActive(false);
  }
  if (_text) _text->Object().SetActive(false);
}

void RewardImage::SetIcon(const RewardData& rewardData) {
  // Cleared before the switch, so after an unknown kind GetSprite returns null and not the
  // previous picture.
  _currentImage = nullptr;
  SetOff();
  const std::string count = std::to_string(rewardData.Count);
  // A single piece gets an empty amount, for which Show leaves the text hidden. Currencies do not
  // use this, so one coin still reads "x1".
  const std::string ifSeveral = rewardData.Count > 1 ? "x" + count : "";
  switch (rewardData.RewardType) {
    case RewardType::Currency:
      // No sprite is passed: the energy image keeps the one it has.
      if (rewardData.Currency == Currencies::Energy) return Show(_imgEnergy, nullptr, "+" + count);
      return Show(_imgShopItem, CurrenciesData::GetCurrencyIcon(rewardData.Currency, rewardData.Count),
                  "x" + count);
    case RewardType::MissionGameItem:
      Show(_imgMissiongameItem, AtlasConfig::Instance->GetItemIcon(rewardData.Item), ifSeveral);
      return AppCommonUtils::SetPivot(_imgMissiongameItem, false);
    case RewardType::LobbyItem:
      return Show(_imgLobbyObject, AtlasConfig::Instance->GetLobbyItemIcon(rewardData.LobbyItem), ifSeveral);
    case RewardType::huoli_wuqiong:
      return Show(_imghuoli_wuqiong, AtlasConfig::Instance->GetShopIcon("huoli_wuqiong"),
                  TimeUtil::ToDayTimeString(TimeSpan::Minutes(rewardData.Count)));
  }
  Raise("there is no kind of reward {}", static_cast<int>(rewardData.RewardType));
}

void RewardImage::Show(const Ref<Image>& image, Ptr<Sprite> icon, const std::string& amount) {
  _currentImage = image;
  // The image may be missing from the template; the amount is shown all the same.
  if (image) {
    image->Object().SetActive(true);
    if (icon) image->SetSprite(std::move(icon));
  }
  if (!_text || amount.empty()) return;
  _text->Object().SetActive(true);
  AppUtils::I2SetFont(_text, amount);
}

}  // namespace Vestra
