/*
 * Fills the small widgets that show an item or a currency, and runs the popup that hands out
 * additional rewards. SetItem comes in two forms, one for each kind, and ItemIcon remembers None
 * for a currency, which later decides how it flies and whether a click opens the info.
 * ItemRewardView puts icon, name and count together. The popup fills such views in ShowReward and
 * gives the reward at the click.
 */
#include "merge/board_views/widgets/item_widgets.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/board_views/widgets/rows.h"
#include "merge/economy/get_effect.h"
#include "merge/economy/reward_controller.h"
#include "merge/presses.h"
#include "platform/object/described.h"
#include "savedata/tables/currencies_data.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/quests.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(ItemBase) { BASE(Component); }
DESCRIBE(ItemIcon) {
  BASE(ItemBase);
  FIELDS(IgnoreNativeSize);
}
DESCRIBE(ItemIconButton) { BASE(ItemIcon); }
DESCRIBE(ItemLevelText) { BASE(ItemBase); }
DESCRIBE(ItemName) { BASE(ItemBase); }
DESCRIBE(ItemInfoButton) {
  BASE(Component);
  FIELDS(itemType);
}
DESCRIBE(ItemRewardView) {
  BASE(Component);
  FIELDS(_icon, _name, _count);
}
DESCRIBE(AdditionalItemRewardPopup) {
  BASE(BasePopup);
  FIELDS(_buttonReward, _itemRewards);
}

void ItemIcon::SetItem(ItemType type) {
  _itemType = type;
  SetSprite(AtlasConfig::Instance->GetItemIcon(type));
}

void ItemIcon::SetItem(Currencies type, int count) {
  // Clears the type of an item shown before, so that neither Fly nor a click takes the currency
  // for it.
  _itemType = ItemType::None;
  SetSprite(CurrenciesData::GetCurrencyIcon(type, count));
}

void ItemIcon::SetSprite(Ptr<Sprite> sprite) {
  Image& image = *Object().Find<Image>();
  image.SetSprite(std::move(sprite));
  // Has to follow the new sprite, because the native size is taken from it.
  if (!IgnoreNativeSize) image.SetNativeSize();
}

void ItemIcon::Fly() const {
  // A currency has no item type to fly by, so its sprite is used instead.
  if (_itemType != ItemType::None) return GetEffectController::Instance->Get(_itemType, Object().Position());
  GetEffectController::Instance->Get(Object().Find<Image>()->GetSprite(), Object().Position());
}

void ItemIconButton::OnWake() {
  Object().Find<Button>()->OnClick.Add(this, [this] {
    if (_itemType != ItemType::None) ItemInfoPopup::CheckAndShow(_itemType);
  });
}

static void Write(const Component& widget, std::string words) {
  // A widget without a text is passed over.
  if (const auto text = widget.Object().Find<Text>()) text->SetText(std::move(words));
}

void ItemLevelText::SetItem(ItemType type) {
  Write(*this, AppUtils::I2Format("Tooltip_Level", DataItem::GetLevel(type)));
}
// A currency has no level, and the empty text wipes that of an item shown before.
void ItemLevelText::SetItem(Currencies, int) { Write(*this, ""); }

void ItemName::SetItem(ItemType type) { Write(*this, DataItem::GetNameLoc(type)); }
void ItemName::SetItem(Currencies type, int) { Write(*this, CurrenciesData::GetLocalize(type)); }

void ItemInfoButton::OnWake() {
  OnClickSoundAsObservable(*Object().Find<Button>()).Subscribe(this, [this] {
    if (itemType != ItemType::None) ItemInfoPopup::CheckAndShow(itemType);
  });
}

void ItemRewardView::SetData(ItemType type) {
  _icon->SetItem(type);
  // The count of an earlier reward must not stay. SetCount switches it on again, so it has to be
  // called after SetData.
  if (_count) _count->Object().SetActive(false);
  if (!_name) return;
  _name->SetItem(type);
  _name->Object().SetActive(true);
}

void ItemRewardView::SetData(Currencies currencies, int count) {
  // The amount goes to the choice of the icon; as a number it appears only through SetCount.
  _icon->SetItem(currencies, count);
  if (_count) _count->Object().SetActive(false);
  if (_name) _name->Object().SetActive(false);
}

void ItemRewardView::SetCount(int count) {
  if (!_count) return;
  _count->Object().SetActive(true);
  // A count of 3 reads "x3".
  _count->SetText(Format("x{}", count));
}

void AdditionalItemRewardPopup::Construct() {
  OnClickSoundAsObservable(*_buttonReward, 1).Subscribe(this, &AdditionalItemRewardPopup::OnClickReward);
}

void AdditionalItemRewardPopup::ShowReward(int id) {
  // Kept until the click, which pays out by this id and not by the rows on show.
  _id = id;
  const auto row = GDEDataManager::Get<GDEAdditionalItemRewardData>(id);
  ShowEach(_itemRewards, DataItem::Parser(row->RewardItems, row->RewardCount),
           [](auto& view, const auto& reward) {
             // The order matters, since SetData hides the count that SetCount shows.
             view.SetData(reward.first);
             view.SetCount(reward.second);
           });
  Show();
}

void AdditionalItemRewardPopup::OnClickReward() {
  if (!_id) return;
  // The id is emptied before the reward is given, so a second click while the popup closes finds
  // none and pays nothing. An id of 0 still counts, because the test is for presence and not for
  // value.
  _AdditionalItemRewardController->Reward(*std::exchange(_id, std::nullopt));
  // Rows that this reward doesn't use are switched off and have no effect to play.
  for (const auto& view : _itemRewards) {
    if (view->IsActive()) view->EffectReward();
  }
  PlaySfx(SFX::xu_dengji_xiangshang);
  Hide();
}

}  // namespace Vestra
