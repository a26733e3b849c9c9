/*
 * Shows the mailbox, its letters and the lobby button with its count. MailBoxPopup copies the
 * controller's mails, drops the expired ones, sorts them and lends them to reusable cells. A plain
 * mail is taken from its cell, while a detailed one opens DetailedMailPopup, which can also show
 * rewards that come from no mail. On both ways a mail is marked as taken before its reward is
 * given, and the list is then drawn again from the shared mail objects.
 */
#include "social/mail/mail_box_views.h"

#include "backend/mail/mail_box_controller.h"
#include "core/helpers/debug.h"
#include "merge/economy/get_effect.h"
#include "merge/guide/guide_controller.h"
#include "merge/presses.h"
#include "merge/shop/countdown.h"
#include "merge/shop/shop_views.h"
#include "platform/draw/text/arabic.h"
#include "platform/object/described.h"
#include "platform/scenes/copy.h"
#include "platform/stream/timing.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/input/button.h"
#include "savedata/document/user_data.h"
#include "savedata/social/mail_data_local.h"
#include "scene/duration_texts.h"
#include "scene/game_time.h"
#include "social/common/notice_popups.h"

namespace Vestra {

using namespace platform;
using ShopViews::Switch;

namespace {

// The welcome joins the list when the mailbox is first opened.
bool IsWelcomeDue() {
  const auto& mails = MailBoxController::MailDatas();
  const auto isWelcome = [](const auto& mail) { return mail->DummyType == DummyType::Firstmail; };
  // Due until it has been taken or is already in the list. While the mails have not loaded, the
  // saved flag alone decides.
  return !TheSave().MailDataLocal->FirstMail && !(mails && std::ranges::any_of(*mails, isWelcome));
}

// A server mail is remembered by its id and expiry, the welcome by a flag, and a Dummy mail by
// nothing but its own IsReceived. Callers run this before GetReward, so the mark is set by the
// time that saves.
void RememberAsTaken(const Ptr<MailBoxData>& mail) {
  MailDataLocal& taken = *TheSave().MailDataLocal;
  if (mail->DummyType == DummyType::Normal) taken.AddMid(mail->UniqueServerID, mail->ExpiredDateTicks);
  if (mail->DummyType == DummyType::Firstmail) taken.FirstMail = true;
  mail->IsReceived = true;
  MailBoxController::SetMail(mail);
}

}  // namespace

// --- A mail in the list

DESCRIBE(MailBoxItemView) {
  BASE(ListCell);
  FIELDS(Img_Mail, Img_ShopMail, Img_DefaultMail, Text_MailTitle, Text_Duration, Text_ItemCount, Btn_TryGet,
         redPip);
}

void MailBoxItemView::OnWake() { Btn_TryGet->OnClick.Add(this, &MailBoxItemView::OnTryGetButtonClicked); }

// Cells are reused for other rows, so whatever depends on the mail is set again here, including
// what has to be switched off.
void MailBoxItemView::SetView(MailBoxPopup& popup, Ptr<MailBoxData> mail) {
  uiViewMailBox = popup;
  data = std::move(mail);
  Switch(redPip, !data->IsReceived);
  AppUtils::I2SetFont(Text_MailTitle, data->Title);
  SetItemInfos();
  SetDurations();
}

void MailBoxItemView::SetItemInfos() {
  const bool hasItem = data->CheckHasItem();
  // A count of 1 is not written out, and 0 stands for a mail without rewards; "x2" is the smallest
  // text to be seen.
  const std::int64_t amount = hasItem ? data->ItemCountList[0] : 0;
  Switch(Text_ItemCount, amount > 1);
  ShopViews::Write(Text_ItemCount, Format("x{}", amount));
  // Detailed mails have a cell of their own, and the three pictures below are left alone for them.
  if (data->MailType == MailType::DetailedItem) return;

  // Coins and diamonds have their own picture slot; a mail without items shows the default one.
  const bool isMoney = hasItem && data->CheckShopIcon(0);
  Switch(Img_DefaultMail, !hasItem);
  Switch(Img_ShopMail, isMoney);
  Switch(Img_Mail, hasItem && !isMoney);
  if (hasItem) (isMoney ? Img_ShopMail : Img_Mail)->SetSprite(data->GetMainIcon());
}

void MailBoxItemView::SetDurations() {
  if (!Text_Duration) return;
  // The countdown of the mail that this cell showed before would otherwise go on writing into the
  // text.
  if (durationTimer) durationTimer->Cut();
  Text_Duration->Object().Parent()->SetActive(data->ExpiredDateTicks != 0);
  // Rounded up past the end: 59.4 seconds left become 60, and exactly 59 become 60 too. The
  // countdown thus ends after the expiry, so the reload at 0 finds the mail expired and drops it.
  // With 0.5 seconds overdue the result is 0, and no countdown starts.
  const double seconds = std::floor((data->ExpiredDate() - AppUtils::GetGameTime()).TotalSeconds()) + 1;
  if (data->ExpiredDateTicks == 0 || seconds < 1) return;

  durationTimer = AppUtils::createCountDownObservable(seconds).Subscribe(this, [this](double left) {
    Text_Duration->SetText(RemainTimeText(TimeSpan::Seconds(left), TimeForm::Starter));
    if (left <= 0) uiViewMailBox->ReloadData();
  });
}

void MailBoxItemView::OnTryGetButtonClicked() {
  PlayClick();
  if (data->MailType == MailType::DetailedItem)
    return UIViewController::GetView<DetailedMailPopup>("DetailedMail", false)->SetView(data);

  if (data->IsReceived) {
    Social::ShowDialog("MailBox_AlreadyReceived_desc", "UINameKey_MailBox");
  } else {
    // Marked first, so a further press on the same mail lands in the branch above and gives
    // nothing twice.
    RememberAsTaken(data);
    data->GetReward();
    if (data->CheckHasItem())
      GetEffectController::Instance->Get(data->GetMainIcon(), Img_Mail->Object().Position());
  }
  // Draws the red dot again from IsReceived, which has just changed.
  uiViewMailBox->ReloadData();
}

// --- The list

DESCRIBE(MailBoxPopup) {
  BASE(BasePopup);
  FIELDS(cellView, cellViewDetailed, _scroller, Btn_Receive, Btn_Tips, Text_MailDescription, Obj_NonMail);
  OPERATIONS(OnClickTip);
}

void MailBoxPopup::Construct() {
  // The welcome has to be added before the first ReloadData, which copies the list.
  if (IsWelcomeDue()) MailBoxController::AddUpdateData();
  _scroller->SetSource(*this);
  if (Btn_Receive) Btn_Receive->OnClick.Add(this, [] { PlayClick(); });
}

void MailBoxPopup::OnStartShow() {
  BasePopup::OnStartShow();
  // Opening the popup again within this time keeps the rows as they were; ReloadData called from
  // elsewhere does not wait.
  if ((AppUtils::GetGameTime() - ReloadCooltime).TotalSeconds() < reloadCooltime_Sec) return;
  ReloadCooltime = AppUtils::GetGameTime();
  ReloadData();
}

void MailBoxPopup::ReloadData() {
  const auto& mails = MailBoxController::MailDatas();
  if (!mails) Debug::LogError("邮件数据加载错误");
  // A copy of the list, so erasing and sorting leave the controller's own order alone. The mails
  // in it are shared pointers, though, and a change to one is seen on both sides. Without data the
  // list is empty.
  _datas = mails.value_or(MailBoxController::Mails());
  std::erase_if(_datas, [](const auto& mail) { return mail->HasExpired(); });
  MailBoxController::Recount();
  // Detailed mails have order 0 and come first. Being stable, the sort keeps the given order
  // within both groups: plain A, detailed B, plain C becomes B, A, C.
  std::ranges::stable_sort(_datas, {}, [](const auto& mail) { return mail->GetOrder(); });

  AppUtils::I2SetFont(Text_MailDescription,
                      InReadingOrder({Format("[{}/{}] ", _datas.size(), maxMailCount),
                                      AppUtils::I2Format("MailBox_PeriodDescription")}));
  // Comes after the sorting, because the scroller asks GetCellView for rows by their index in
  // _datas.
  _scroller->ReloadData();
  Switch(Obj_NonMail, _datas.empty());
}

ListCell& MailBoxPopup::GetCellView(RecyclingList& list, int row) {
  // The same test picks the template and the name, so a row's cell always fits the kind of its
  // mail.
  const bool isDetailed = _datas[row]->MailType == MailType::DetailedItem;
  MailBoxItemView& cell = list.TakeCell(isDetailed ? cellViewDetailed : cellView);
  cell.Object().SetName(Format("{}_{}", isDetailed ? "DetailedMailItemViewBox" : "MailBoxItemView", row));
  cell.SetView(*this, _datas[row]);
  return cell;
}

void MailBoxPopup::OnClickTip() { ShowToast("Text_ComingSoon2"); }

// --- A letter

DESCRIBE(DetailedMailItemView) {
  BASE(Component);
  FIELDS(Img_Item, Text_Count);
}

void DetailedMailItemView::SetView(const Ptr<Sprite>& sprite, std::int64_t count) {
  Img_Item->SetSprite(sprite);
  // For a picture with this in its name the count is a number of minutes and not of pieces. The
  // sprite may be null, hence the test before its name is read.
  const bool isTime = sprite && sprite->Name().contains("huoli_wuqiong");
  Text_Count->SetText(isTime ? AppUtils::I2Format("DurationInfo_Minutes", count) : Format("x{}", count));
}

void DetailedMailItemView::GetEffect() {
  // The effect starts from the picture's place and needs its sprite, so it comes before the
  // picture is switched off.
  if (Img_Item->GetSprite())
    GetEffectController::Instance->Get(Img_Item->GetSprite(), Img_Item->Object().Position());
  Switch(Img_Item, false);
  Switch(Text_Count, false);
}

DESCRIBE(DetailedMailPopup) {
  BASE(BasePopup);
  FIELDS(Btn_Click, Btn_Background, Text_Title, Text_Description, Text_Button, BG, BG_Items, Panel_Items);
  FIELDS(Panel_ItemContainer, itemView);
}

void DetailedMailPopup::Construct() { Btn_Click->OnClick.Add(this, &DetailedMailPopup::OnGetButtonClicked); }

// Title and text of a mail are shown as they came, while the other SetView takes keys and looks
// the texts up.
void DetailedMailPopup::SetView(Ptr<MailBoxData> mail) {
  AppUtils::I2SetFont(Text_Title, mail->Title);
  AppUtils::I2SetFont(Text_Description, mail->Message);
  AppUtils::I2Format(Text_Button, "Popup_btn_thankyou");
  Open(std::move(mail), true);
}

void DetailedMailPopup::SetView(std::string_view titleKey, std::string_view descKey,
                                std::string_view buttonKey, const MailBoxData::Rewards& rewards) {
  AppUtils::I2Format(Text_Title, titleKey);
  AppUtils::I2Format(Text_Description, descKey);
  AppUtils::I2Format(Text_Button, buttonKey);
  // A mail made for this popup alone. It is opened with fromMailBox false, so taking it leaves no
  // trace in the saved mail data.
  const auto mail = New<MailBoxData>();
  mail->SetRewardInfos(rewards);
  Open(mail, false);
}

void DetailedMailPopup::Open(Ptr<MailBoxData> mail, bool fromMailBox) {
  _data = std::move(mail);
  _fromMailBox = fromMailBox;
  // For rewards from outside the mailbox the back button and the background are switched off,
  // which leaves the popup's own button to take them and close it.
  SetBackOption(fromMailBox);
  // The popup is used again, so the views of the previous mail go first; exchange leaves the
  // member empty for the new ones.
  for (const auto& view : std::exchange(_itemViews, {})) view->Object().Destroy();
  for (int i = 0; i < std::ssize(_data->ItemKeyList); ++i) {
    // Copies of the template are placed in the container and switched on, whatever state the
    // template itself is in.
    DetailedMailItemView& view = Instantiate(*itemView, &*Panel_ItemContainer);
    view.Object().SetActive(true);
    view.SetView(_data->GetIcon(i), _data->ItemCountList[i]);
    _itemViews.push_back(view);
  }
  Switch(BG, !_data->CheckHasItem());
  Switch(std::vector{BG_Items, Panel_Items}, _data->CheckHasItem());
  // A mail that has been taken can still be read, but its button is off.
  Btn_Click->SetInteractable(!_data->IsReceived);
  Show();
}

void DetailedMailPopup::SetBackOption(bool onOff) {
  SetBackButton(onOff);
  Switch(Btn_Background, onOff);
}

void DetailedMailPopup::OnGetButtonClicked() {
  PlayClick();
  // Reads the old mark and sets the new one in a single step, so a second press finds it set and
  // merely closes.
  if (!std::exchange(_data->IsReceived, true)) {
    if (_fromMailBox) RememberAsTaken(_data);
    // The open list holds the same mail object, so a reload is enough for it to show the mail as
    // taken.
    if (const auto box = UIViewController::CheckView<MailBoxPopup>("MailBox"); box && _fromMailBox)
      box->ReloadData();
    for (const auto& view : _itemViews) view->GetEffect();
    _data->GetReward();
  }
  Close();
}

// --- In the lobby

DESCRIBE(MailBoxButton) { BASE(Component); }

void MailBoxButton::OnInjected() {
  // The button is visible only while the guide reports that the shop may sell.
  guide_->ObsPossibleShopSale().Subscribe(this, [this](bool isOpen) { Object().SetActive(isOpen); });
  Object().Find<Button>()->OnClick.Add(this, [] {
    CountPress(LobbyPress::ETC);
    PlayClick();
    UIViewController::ShowView("MailBox");
  });
}

DESCRIBE(MailBoxRedBadget) {
  BASE(Component);
  FIELDS(_textCount);
}

void MailBoxRedBadget::OnInjected() {
  // The welcome is counted before it is in the list: 3 mails and a welcome that is due show 4.
  // While the count is unknown the badge gets 0, even if the welcome is due.
  MailBoxController::MailCount().Subscribe(
      this, [this](const std::optional<int>& count) { OnCount(count ? *count + IsWelcomeDue() : 0); });
}

void MailBoxRedBadget::OnCount(int value) {
  ShopViews::Write(_textCount, std::to_string(value));
  // At 0 the badge is hidden as a whole, so its "0" is not seen.
  Object().SetActive(value > 0);
}

}  // namespace Vestra
