/*
 * Puts two saves side by side as cards and hands back the one that the player confirms. SetData
 * fills a card with numbers, a date and a small picture of the save's main board. The card's
 * toggle is the one place that holds its selection: the look follows it, and changes_ passes each
 * change on to the popup, which switches its button. The awaited Show fills both cards, opens the
 * view, waits for a click that finds a card selected, and returns the same pointer that it was
 * given for that card.
 */
#include "ui/title/save_choice.h"

#include <array>
#include <ctime>

#include "core/helpers/scene_objects.h"
#include "platform/content/terms.h"
#include "platform/motion/tweens/look_tweens.h"
#include "platform/motion/tweens/object_tweens.h"
#include "platform/object/described.h"
#include "platform/scenes/template.h"
#include "platform/ui/layout/rect_transform.h"
#include "platform/ui/ui_view.h"
#include "savedata/board/merge_board_local.h"
#include "savedata/document/user_data.h"
#include "savedata/document/visits_local.h"
#include "savedata/events/quest_local.h"

namespace Vestra {

using namespace platform;

DESCRIBE(UserProfileView) {
  BASE(Component);
  FIELDS(_textQuest, _textGold, _textJewel, _textXp, _textDate, _toggle, _imgDisable, _goInitData, board);
  FIELDS(_textBag, _textWaiting);
}
DESCRIBE(UserProfileSelectPopup) {
  BASE(Component);
  FIELDS(_userServer, _userLocal, _buttonSelect);
}

namespace {

// "1/31/2024 4:05 PM", as the language writes it
std::string ShortDateAndTime(const DateTime& time) {
  // std::tm counts months from 0 and years from 1900: 31 January 2024 goes in with tm_mon 0 and
  // tm_year 124. The weekday is not filled in, so a pattern that names it would be wrong.
  const std::tm parts = {.tm_min = time.Minute(),
                         .tm_hour = time.Hour(),
                         .tm_mday = time.Day(),
                         .tm_mon = time.Month() - 1,
                         .tm_year = time.Year() - 1900};
  // strftime returns the length that it wrote, which becomes the string's length. A text that does
  // not fit into 64 bytes gives 0, and so an empty string.
  std::array<char, 64> text;
  return {text.data(),
          std::strftime(text.data(), text.size(), Terms::Find("UIUserData_Date")->c_str(), &parts)};
}

}  // namespace

// --- One save

void UserProfileView::OnWake() { _goInitData->SetActive(false); }

void UserProfileView::OnStart() {
  // Where the card is itself a button, a click only flips the toggle; look and event then follow
  // from OnValueChanged.
  if (const auto card = Object().Find<Button>()) {
    card->OnClick.Add(this, [this] { _toggle->SetOn(!_toggle->IsOn()); });
  }
  _toggle->OnValueChanged.Add(this, [this](bool on) {
    Select(on, 0.15f);
    changes_.Send(on);
  });
  Select(false, 0);
}

// Changes only the look, not the toggle. Tweens still running are stopped first, or two of them
// would pull at the same scale and colour after a quick change.
void UserProfileView::Select(bool select, float duration) {
  constexpr float dimmed = 25 / 255.0f;
  StopTweens(Object());
  StopTweens(*_imgDisable);
  ScaleTo(Object(), select ? 1 : 0.97f, duration);
  FadeTo(*_imgDisable, select ? 0 : dimmed, duration);
}

void UserProfileView::EnableInitData() { _goInitData->SetActive(true); }

// Needs a save that has a Main board, since both are used unchecked.
void UserProfileView::SetData(Ptr<UserData> data) {
  Data = std::move(data);
  _toggle->SetOn(false);  // he may be asked again
  // A game that lies open goes on writing its save.
  const DateTime played = Data->Visits->LastDeed();
  // A default DateTime means that no deed is recorded; then the time of saving is shown.
  _textDate->SetText(ShortDateAndTime(played != DateTime() ? played : Data->DateTimeSave));
  _textQuest->SetText(Format("{}", Data->Quest->Completed.Size()));
  if (_textGold) _textGold->SetText(Format("{}", Data->GetGold()));
  if (_textJewel) _textJewel->SetText(Format("{}", Data->GetJewel()));
  if (_textXp) _textXp->SetText(Format("{}", Data->Exp.Get()));
  const MergeBoardLocal& items = **Data->DictBoardLocals.Find(MergeBoardIdent::Main);
  _textBag->SetText(Format("{}", Data->Inventory.Size()));
  _textWaiting->SetText(Format("{}", items.Stack.Size()));
  ShowItems(items);
}

// A card can be filled again, so the pictures of the earlier save go first.
void UserProfileView::ShowItems(const MergeBoardLocal& items) {
  Ostrel::Utils::DestroyAllChildren(board->Object());
  const Ptr<Template> original = Template::Load("Title/SaveItem");
  const Vector2 grid(Define::BoardCol, Define::BoardRowMax);
  for (int x = 0; const auto& column : items.BoardItems) {
    for (int y = 0; const Ptr<MergeItemLocal>& item : column) {
      // Row 0 belongs at the top, where the anchors are highest: with 9 rows it spans 8/9 to 1. y
      // advances here, before the test below, so that skipped cells keep their place.
      const Vector2 corner(x, grid.y - 1 - y++);
      if (!MergeItemLocalAssistant::IsNormal(item, ItemType::None)) continue;
      SceneObject& object = Instantiate(*original, &board->Object());
      RectTransform::Of(object).SetAnchors(corner / grid, (corner + Vector2::One) / grid);
      object.Find<Image>()->SetSprite(Sprite::Load(NameOf(item->ItemType)));
    }
    ++x;
  }
}

// --- The choice

void UserProfileSelectPopup::OnWake() {
  _buttonSelect->SetInteractable(false);
  for (const auto& card : {_userServer, _userLocal}) {
    // Asks both cards instead of using the value sent: when the selection moves from one to the
    // other, an "off" that arrives last must not lock the button.
    card->OnToggleValueChanged().Subscribe(
        this, [this] { _buttonSelect->SetInteractable(_userServer->IsSelect() || _userLocal->IsSelect()); });
  }
}

void UserProfileSelectPopup::Show() {
  Object().Find<UIView>()->Show();
  Object().MoveLast();
}

void UserProfileSelectPopup::Hide() { Object().Find<UIView>()->Hide(); }

// The cloud's card is asked first; with neither selected the result is null.
Ptr<UserData> UserProfileSelectPopup::Chosen() const {
  if (_userServer->IsSelect()) return _userServer->Data;
  return _userLocal->IsSelect() ? _userLocal->Data : nullptr;
}

Task<Ptr<UserData>> UserProfileSelectPopup::Show(Ptr<UserData> localData, Ptr<UserData> serverData) {
  const auto tied = co_await EndWith(Ptr<Counted>(*this));
  _userServer->SetData(serverData);
  _userLocal->SetData(localData);
  Show();
  Ptr<UserData> chosen;
  // A click without a selected card yields null, and the wait begins again.
  while (!chosen) {
    co_await NextOf(ValuesOf(_buttonSelect->OnClick, *_buttonSelect));
    chosen = Chosen();
  }
  // The choice is already fixed here; the pauses add about 0.7 seconds before the caller gets it.
  co_await Seconds(0.2f);
  Hide();
  co_await Seconds(0.5f);
  co_return chosen;
}

// The card's OnWake switches the mark off, so the card must be awake before this.
Task<Ptr<UserData>> UserProfileSelectPopup::ShowFirst(Ptr<UserData> localData, Ptr<UserData> serverData) {
  _userLocal->EnableInitData();
  co_return co_await Show(localData, serverData);
}

}  // namespace Vestra
