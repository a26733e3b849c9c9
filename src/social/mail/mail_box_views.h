/*
 * Declares the widgets of the mail box: a popup with a recycling list of letters, the rows of that
 * list, a second popup for one letter with its rewards, and two small components beside them.
 * MailBoxPopup is its own list source, so the list calls back into it for the number of rows,
 * their height and their cells. A row is given its letter together with the popup it sits in.
 * DetailedMailPopup accepts either a stored letter or bare text keys with rewards.
 */
#pragma once

#include "platform/loop/time.h"
#include "platform/ui/layout/recycling_list.h"
#include "social/mail/mail_box_data.h"
#include "ui/popups/base_popup.h"

namespace platform {
class Button;
class Image;
class Text;
}  // namespace platform

namespace Vestra {

class GuideController;
class MailBoxPopup;
class UserData;

class MailBoxItemView final : public platform::ListCell {
 public:
  static void Describe(platform::Description<MailBoxItemView>);
  // The list recycles its rows, so one view can be given one letter after another. Whatever
  // belongs to the previous letter, its running timer included, must not outlive this call.
  void SetView(MailBoxPopup& popup, platform::Ptr<MailBoxData> mail);

 private:
  void OnWake() override;
  void SetItemInfos();
  void SetDurations();
  void OnTryGetButtonClicked();

  platform::Ref<platform::Image> Img_Mail, Img_ShopMail, Img_DefaultMail;
  platform::Ref<platform::Text> Text_MailTitle, Text_Duration, Text_ItemCount;
  platform::Ref<platform::Button> Btn_TryGet;
  platform::Ref<platform::SceneObject> redPip;

  platform::Ref<MailBoxPopup> uiViewMailBox;
  platform::Ptr<MailBoxData> data;
  platform::Ptr<platform::Tie> durationTimer;
};

class MailBoxPopup final : public platform::Extends<BasePopup, platform::IListSource> {
 public:
  static void Describe(platform::Description<MailBoxPopup>);

  void ReloadData();
  void ResetCoolTime() { ReloadCooltime = {}; }  // the next show reloads
  void RefreshActiveCellViews() { _scroller->RefreshActiveCellViews(); }
  void OnClickTip();

  // Read straight from _datas, so 12 letters give 12 rows and an empty vector gives none. The cast
  // is there because the list counts in int.
  int GetNumberOfCells(platform::RecyclingList&) override { return static_cast<int>(_datas.size()); }
  // The row number is ignored: both kinds of cell must fit the same height. Ten letters take 10 ×
  // 180 = 1800 before any spacing.
  float GetCellViewSize(platform::RecyclingList&, int) override { return 180; }
  platform::ListCell& GetCellView(platform::RecyclingList& list, int row) override;

 private:
  static constexpr double reloadCooltime_Sec = 10;
  static constexpr int maxMailCount = 50;

  void Construct() override;
  void OnStartShow() override;

  platform::Ref<MailBoxItemView> cellView, cellViewDetailed;
  platform::Ref<platform::RecyclingList> _scroller;
  platform::Ref<platform::Button> Btn_Receive, Btn_Tips;
  platform::Ref<platform::Text> Text_MailDescription;
  platform::Ref<platform::SceneObject> Obj_NonMail;

  std::vector<platform::Ptr<MailBoxData>> _datas;
  // The default value stands for no wait at all, which is how ResetCoolTime brings about a reload.
  platform::DateTime ReloadCooltime;
};

// One reward of a letter.
class DetailedMailItemView final : public platform::Component {
 public:
  static void Describe(platform::Description<DetailedMailItemView>);

  void SetView(const platform::Ptr<platform::Sprite>& sprite, std::int64_t count);
  void GetEffect();  // it flies away

 private:
  platform::Ref<platform::Image> Img_Item;
  platform::Ref<platform::Text> Text_Count;
};

// A letter, and what comes with it.
class DetailedMailPopup final : public BasePopup {
 public:
  static void Describe(platform::Description<DetailedMailPopup>);

  void SetView(platform::Ptr<MailBoxData> mail);
  // One that the game writes itself. It can only be taken.
  void SetView(std::string_view titleKey, std::string_view descKey, std::string_view buttonKey,
               const MailBoxData::Rewards& rewards);

 private:
  void Construct() override;
  void Open(platform::Ptr<MailBoxData> mail, bool fromMailBox);
  void SetBackOption(bool onOff);
  void OnGetButtonClicked();

  platform::Ref<platform::Button> Btn_Click, Btn_Background;
  platform::Ref<platform::Text> Text_Title, Text_Description, Text_Button;
  platform::Ref<platform::SceneObject> BG, BG_Items, Panel_Items, Panel_ItemContainer;
  platform::Ref<DetailedMailItemView> itemView;

  platform::Ptr<MailBoxData> _data;
  // Starts as true, so a popup that has not been told otherwise counts as opened from the mail
  // box.
  bool _fromMailBox = true;
  std::vector<platform::Ref<DetailedMailItemView>> _itemViews;
};

class MailBoxButton final : public platform::Component {
 public:
  static void Describe(platform::Description<MailBoxButton>);

 private:
  void OnInjected() override;
  platform::Need<GuideController> guide_;
};

class MailBoxRedBadget final : public platform::Component {
 public:
  static void Describe(platform::Description<MailBoxRedBadget>);

 private:
  void OnInjected() override;
  void OnCount(int value);
  platform::Ref<platform::Text> _textCount;
};

}  // namespace Vestra
