/*
 * Fills the cells that a story's rows are drawn with: a speaker, an option, a need, a reward and a
 * preview of coming needs. The option, need and reward cells remember what they were last given,
 * so that a click or a later effect works on the current data, and filling a cell again replaces
 * it. The preview cell fetches its own data whenever the story's quest ids or the board's items
 * change, and passes the needs on to need cells.
 */
#include "lobby/story_events/dialogue/dialogue_cell_parts.h"

#include "core/reactive/click_streams.h"
#include "core/resources/atlas_config.h"
#include "lobby/story_events/dialogue/event_dialogue_popup.h"
#include "merge/board/board_messages.h"
#include "merge/board_views/info/item_info_popup.h"
#include "merge/economy/get_effect.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/stream/broker.h"
#include "savedata/events/event_data_local.h"
#include "savedata/shop/goods.h"
#include "savedata/tables/items/data_item.h"
#include "savedata/tables/rows/lobby.h"
#include "scene/game_log.h"
#include "scene/localized_text.h"

namespace Vestra {

using namespace platform;
using UniRxAssistant::OnClickSoundAsObservable;

DESCRIBE(ImageProfileEventView) {
  BASE(Component);
  FIELDS(Img_Portrait, Img_Talk, Text_Name, reverseX, characterName, nameAdditional1, nameAdditional2);
}
DESCRIBE(EventDialogueSelectInfoItemView) {
  BASE(Component);
  FIELDS(_textDialogue, _btnSelect, _imgProfile, _selectImage, _goUnselectedHideList);
}
DESCRIBE(EventDialogueQuestInfoItemView) {
  BASE(Component);
  FIELDS(_image, _btnInformation, _textCount, _goCompletes, _goBeforeCompletes);
}
DESCRIBE(EventQuestRewardItemView) {
  BASE(Component);
  FIELDS(_textCoin, _textJewel, _textXP, _goCoin, _goJewel, _goXP, _textItems, _imgItems, _goItems);
}
DESCRIBE(EventNextQuestNeedsItemView) {
  BASE(Component);
  FIELDS(_questInfos, _goList);
}

void SetActiveAll(const SceneObjects& objects, bool isActive) {
  for (const auto& object : objects) object->SetActive(isActive);
}

DialogueExpressionType ExpressionOf(const GDELocalEventDialogueQuestData& row, std::string_view name) {
  auto expression = DialogueExpressionType::IDLE;
  if (!FromName(name, expression))
    AppUtils::Error(Format("{} data expression entered incorrectly : {}, {}", row.Key, name, "no such name"));
  return expression;
}

Ptr<Sprite> PortraitOf(std::string_view stem, int expression) {
  // Expressions count from 0 but pictures from 1: expression 2 of the stem "a" asks for "a_3", and
  // if that is missing "a_1" is used.
  const Ptr<Sprite> own = AtlasConfig::Instance->GetSceneGameIcon(Format("{}_{}", stem, expression + 1));
  return own ? own : AtlasConfig::Instance->GetSceneGameIcon(Format("{}_1", stem));
}

// --- A speaker

void ImageProfileEventView::SetView(const std::string& target, std::string_view nameKey,
                                    DialogueExpressionType type) {
  const auto character = GDEDataManager::Get<GDECharacterData>(target);
  // An unknown character is logged and leaves the face and name of the previous speaker in place.
  if (!character) return AppUtils::Error(target + " not in character table!");
  // The lookup is guarded because operator[] on a map would add an empty entry for each character
  // without a prefix.
  const std::string prefix = characterName.contains(target) ? characterName[target] : "";
  if (Img_Portrait)
    Img_Portrait->SetSprite(PortraitOf(prefix + character->ProfileIcon, static_cast<int>(type)));
  // An empty key falls back to the character's own name.
  if (Text_Name)
    Text_Name->SetText(nameAdditional1 + AppUtils::I2Format(nameKey.empty() ? character->NameKey : nameKey) +
                       nameAdditional2);
}

void ImageProfileEventView::SetColor(bool isMain) {
  // Whoever is not speaking is dimmed to 0.7 of each colour channel and loses the talk mark.
  if (Img_Portrait) Img_Portrait->SetColor(isMain ? Color::White : Color(0.7f, 0.7f, 0.7f, 1));
  if (Img_Talk) Img_Talk->Object().SetActive(isMain);
  // Also undoes any scale given through SetScale earlier.
  SetScale(1);
}

void ImageProfileEventView::SetScale(float value) {
  // A negative x mirrors the picture while its height stays: 1.2 becomes -1.2, 1.2, 1.2 when
  // reverseX is set.
  if (Img_Portrait) Img_Portrait->Object().SetLocalScale({reverseX ? -value : value, value, value});
}

// --- An option

void EventDialogueSelectInfoItemView::OnWake() {
  OnClickSoundAsObservable(*_btnSelect).Subscribe(this, [this] {
    // A click before the first SetData is ignored. The option does not act on its own but hands
    // its row to the dialogue cell above it.
    if (_data) Object().FindAbove<EventDialogueItemView>()->OnSelectButtonClicked(_data);
  });
}

void EventDialogueSelectInfoItemView::SetData(const StoryRow& option) {
  constexpr float fullHeight = 150;
  // An option may have its own text, actor, name and expression for the choice; each one that is
  // empty falls back separately to the row's common value.
  const auto either = [](const std::string& own, const std::string& common) {
    return own.empty() ? common : own;
  };
  _data = option;
  if (_textDialogue)
    _textDialogue->SetText(AppUtils::I2Format(either(option->SelectingDescKey, option->DescriptionKey)));
  // From here on, everything StartUnselectFX changes inside the cell is put back, so a shrunk
  // option can be used again. Switching the object itself on is left to the caller.
  StartSelectFX();
  // Must come before the height is set, or a shrinking still under way would overwrite it in the
  // next frame.
  StopTweens(this);
  RectTransform::Of(Object()).SetLength(Axis::Vertical, fullHeight);
  for (const auto& part : _goUnselectedHideList) {
    StopTweens(part);
    part->SetLocalScale(Vector3::One);
    part->SetActive(true);
  }
  if (!_imgProfile) return;
  _imgProfile->SetView(either(option->SelectingActor, option->Actor),
                       either(option->SelectingActorNameKey, option->ActorNameKey),
                       ExpressionOf(*option, either(option->SelectingExpression, option->Expression)));
}

void EventDialogueSelectInfoItemView::StartSelectFX() {
  if (_selectImage) _selectImage->SetColor(Color::White);
}

Task<> EventDialogueSelectInfoItemView::StartUnselectFX() {
  constexpr float seconds = 0.25f, grey = 0xA6 / 255.0f;
  if (_selectImage) _selectImage->SetColor({grey, grey, grey, 1});
  for (const auto& part : _goUnselectedHideList) {
    StopTweens(part);
    ScaleYTo(*part, 0, seconds);
  }
  StopTweens(this);
  // Starts from the present height and not from the full one, so a cell whose height was already
  // changing does not jump.
  const Tween shrinking =
      Animate(this, RectTransform::Of(Object()).Height(), 0.0f, seconds,
              [this](float height) { RectTransform::Of(Object()).SetLength(Axis::Vertical, height); });
  // The object is switched off only after the shrinking, so that the neighbouring cells can close
  // up gradually.
  co_await shrinking.Ended();
  Object().SetActive(false);
}

// --- A need

void EventDialogueQuestInfoItemView::OnWake() {
  if (_btnInformation)
    OnClickSoundAsObservable(*_btnInformation).Subscribe(this, [this] {
      ItemInfoPopup::CheckAndShow(_itemType);
    });
}

void EventDialogueQuestInfoItemView::SetView(const QuestItem& need) {
  Show(need, need.IsComplete(), Format("{}/{}", need.Cur, need.Goal));
}

// The amount can be empty because Show hides the count of a need that is met.
void EventDialogueQuestInfoItemView::SetCompletedView(const QuestItem& need) { Show(need, true, {}); }

void EventDialogueQuestInfoItemView::SetPreview(const QuestItem& need) {
  Show(need, need.IsComplete(), std::to_string(need.Goal));
}

void EventDialogueQuestInfoItemView::Show(const QuestItem& need, bool isMet, std::string amount) {
  _itemType = need.Type;
  // A need without an item type is one for a currency: its picture is looked up by the currency's
  // name, and there is no item to show information about.
  const bool isItem = need.Type != ItemType::None;
  _image->SetSprite(
      ShopDataUtils::TryGetSprite(isItem ? NameOf(need.Type) : NameOf(need.Currencies), need.Goal));
  if (_btnInformation) _btnInformation->Object().SetActive(isItem);
  if (_textCount) {
    _textCount->SetText(std::move(amount));
    // With 3 of 5 the count is visible; it disappears once the need is met, and a goal of 1 never
    // shows one.
    _textCount->Object().SetActive(need.Goal > 1 && !isMet);
  }
  SetActiveAll(_goCompletes, isMet);
  SetActiveAll(_goBeforeCompletes, !isMet);
}

// --- Rewards

template <class Visit>
void EventQuestRewardItemView::ForEachReward(Visit visit) const {
  // Counts item rewards only, since they fill the item cells without gaps, while i also walks over
  // currencies. For a coin followed by two items, the items use cells 0 and 1 but the counts at 1
  // and 2.
  std::size_t items = 0;
  // Without data the loop does not run, so ShowGetFX before SetData does nothing.
  for (std::size_t i = 0; _data && i < _data->RewardItem.size(); ++i) {
    const std::string& key = _data->RewardItem[i];
    Slot slot;
    // The item table is asked first; a key is tried as a currency only if no item has that name.
    if (Ref<GDEItemData> item; DataItem::GetDataByName(key, item)) {
      slot = {_goItems.at(items), _textItems.at(items), _imgItems.at(items), item->ItemType()};
      ++items;
    } else if (key == "Coin" || key == "Coins") {
      slot = {_goCoin, _textCoin};
    } else if (key == "Diamond" || key == "Diamonds") {
      slot = {_goJewel, _textJewel};
    } else if (key == "XP") {
      slot = {_goXP, _textXP};
    }
    // A key that is neither an item nor a known currency has no place and is left out. Each reward
    // shown needs a count at the same index.
    if (slot.place) visit(slot, key, _data->RewardItemCount.at(i));
  }
}

void EventQuestRewardItemView::SetData(const StoryRow& data) {
  _data = data;
  // Everything is hidden first because the visit below only switches on what this quest pays.
  SetActiveAll(_goItems, false);
  SetActiveAll({_goCoin, _goJewel, _goXP}, false);
  ForEachReward([](const Slot& slot, const std::string&, int count) {
    slot.place->SetActive(true);
    slot.count->SetText(std::to_string(count));
    // Currencies stop here and so show their number even when it is 1; an item shows it only above
    // 1.
    if (!slot.itemIcon) return;
    slot.itemIcon->SetSprite(AtlasConfig::Instance->GetItemIcon(slot.item));
    slot.count->Object().SetActive(count > 1);
  });
}

void EventQuestRewardItemView::ShowGetFX() const {
  ForEachReward([](const Slot& slot, const std::string& key, int count) {
    GetEffectController& flights = *GetEffectController::Instance;
    slot.itemIcon ? flights.Get(slot.item, slot.place->Position())
                  : flights.Get(ShopDataUtils::TryGetSprite(key, count), slot.place->Position());
  });
}

// --- What comes next

void EventNextQuestNeedsItemView::OnInjected() {
  // The signals carry no data. Whichever of them comes, the next quests are fetched again and all
  // cells refilled.
  Merge(story_->Saved().NextDialogueQuestID.Values().Signal(),
        story_->Saved().DialogueQuestID.Changes().Signal(), Receive<ItemSpawn>().Signal(),
        Receive<ItemRemove>().Signal(), Receive<QuestArrowSpawned>().Signal())
      .Subscribe(this, [this] { SetDatas(story_->GetNextQuestDatas()); });
}

void EventNextQuestNeedsItemView::SetDatas(const StoryRows& quests) {
  std::vector<QuestItem> needs;
  for (const StoryRow& quest : quests | std::views::take(3))
    std::ranges::copy(QuestNeeds(*quest, std::nullopt).Items(), std::back_inserter(needs));
  // When nothing is asked for, the surrounding objects disappear as well, so no empty frame is
  // left.
  SetActiveAll(_goList, !needs.empty());
  needs.resize(std::min(needs.size(), quests.size()));
  ShowEach(_questInfos, needs, [](auto& cell, const QuestItem& need) { cell.SetPreview(need); });
}

}  // namespace Vestra
