#pragma once

#include "city/config/resource.h"
#include "city/windows/tooltips/tooltip_panel.h"

namespace platform {
class Image;
class RectTransform;
}  // namespace platform

// Small things that lie over the bingo's window.
namespace Ostrel {

class BingoQuest;

// One thing that a line may bring. A tap tells what it is.
class BingoAwardElement final : public platform::Component {
 public:
  static void Describe(platform::Description<BingoAwardElement>);
  static constexpr std::string_view PATH = "Prefabs/UI/Windows/Bingo/BingoAwardElement";
  using Clicked = Vestra::Callback<BingoAwardElement&>;
  static BingoAwardElement& Create(platform::SceneObject& layout, platform::SceneObject& infoLayout,
                                   const ResourceRate& resourceRate, Clicked callbackClick);

  void Init(const ResourceRate& resourceRate, platform::SceneObject& infoPlace, Clicked onClick);
  void OnClick();
  void AnotherElementCick();

 private:
  void OnUpdate() override;

  platform::Ref<platform::Image> Icon;
  platform::Ref<platform::SceneObject> InfoObject, infoLayout;
  platform::Ref<platform::Text> Info;
  bool showed = false;
  Clicked callbackClick;
};

class BingoRewardHelpPanel final : public TooltipPanel {
 public:
  static void Describe(platform::Description<BingoRewardHelpPanel>);
  static constexpr std::string_view PATH = "Prefabs/UI/Windows/Bingo/BingoRewardHelpPanel";

  using TooltipPanel::Init;
  void Init(const OpenButtons& openButtons) override;
  void OnClickClose() { Object().Destroy(); }

 private:
  void InitBack() override;
  void OnClickElement(BingoAwardElement& element);

  platform::Ref<platform::SceneObject> Layout, LayoutHelp;
  std::vector<platform::Ref<BingoAwardElement>> listAwards;
};

// Asks whether a quest is really to go, and says how long the next one will take then.
class BingoRemoveQuestTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<BingoRemoveQuestTooltip>);

  using TooltipPanel::Init;
  void Init(platform::Button& openButton, BingoQuest& quest, int slot);

 private:
  void OnClickRemove();

  platform::Ref<platform::Button> removeButton, cancelButton;
  platform::Ref<platform::Text> timerTextField;
  platform::Ref<platform::RectTransform> contentRect;
  std::vector<platform::Ref<platform::RectTransform>> rects;  // where that stands, by slot
  platform::Ref<BingoQuest> bingoQuest;
};

// How much of one thing a quest brings, and how much a line.
class HelpPanelWithBonus final : public platform::Component {
 public:
  static void Describe(platform::Description<HelpPanelWithBonus>);

 private:
  void OnWake() override;

  platform::Ref<platform::Text> questAwardField, tableAwardField;
};

// Pages that one button turns, and then closes.
class PagedTooltip final : public TooltipPanel {
 public:
  static void Describe(platform::Description<PagedTooltip>);

  using TooltipPanel::Init;
  void Init(platform::Button& openButton);
  void OnNextClick();
  bool IsLastPage() const { return currentPage + 1 == std::ssize(Pages); }

 private:
  void ShowPage(int page);

  std::vector<platform::Ref<platform::SceneObject>> Pages;
  platform::Ref<platform::Text> ButtonMsg;
  int currentPage = 0;
};

}  // namespace Ostrel
