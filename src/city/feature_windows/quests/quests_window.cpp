/*
 * Runs the quests window, which has two pages: an overview with the main quest above a recycled
 * list, and the details of one quest below a strip of all. The current quest lives in
 * GlobalQuestManager, and strip and panel follow it from there. UpdateMiniLayoutAndQuest refreshes
 * both pages, but each part returns early while its page is off, so EnableMiniPanel has to come
 * before it. Quests seen in the overview are collected in glanced_ and reported as viewed only
 * when the window closes.
 */
#include "city/feature_windows/quests/quests_window.h"

#include <algorithm>
#include <ranges>

#include "city/config/languages/localization_component.h"
#include "city/config/quests/regular_rnd_quests_db.h"
#include "city/economy/level.h"
#include "city/feature_windows/quests/quest_list_elements.h"
#include "city/feature_windows/quests/quest_mini_elements.h"
#include "city/hud/ui_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_buildings.h"
#include "city/quests/quest_manager.h"
#include "city/tutorials/hole.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/windows/paging/page_turner.h"
#include "city/windows/window_manager.h"
#include "city/windows/window_parts.h"
#include "core/collections/sequences.h"
#include "platform/object/described.h"
#include "platform/ui/input/button.h"

namespace Ostrel {

using namespace platform;

namespace {

constexpr float mainQuestHeight = 370, noteHeight = 158;
constexpr float heightPerTask = 223, leastCellHeight = 355;

// The first step of a building or a location, which begins because the player has just started its holder.
bool FollowsItsHolder(const QuestDescription& quest) {
  // Only the first parent is looked at, and a quest without parents follows nobody. A Special
  // quest needs a holder as its parent; an OpenLocation quest needs a parent whose first task is
  // to open a location.
  const Ptr<QuestDescription> parent =
      quest.Parents.empty() ? nullptr : TheGlobalQuests().GetQuestDescription(quest.Parents.front());
  if (!parent) return false;
  if (quest.EventType == QuestEventType::Special) return parent->IsQuestHolder;
  return quest.EventType == QuestEventType::OpenLocation &&
         parent->Exercises.front()->Type == ExerciseType::OpenLocation;
}

}  // namespace

DESCRIBE(QuestsWindow) {
  BASE(BaseWindow);
  FIELDS(overview, QuestMiniPanel, QuestMiniLayout, _questEmptyPanel, moreToCome, _mainQuestElement,
         _scroller, _scrollerRect, _cellView, questPanels);
  OPERATIONS(ShowOverview);
}

// --- Opening

static bool MayQuestsOpen() {
  // During a tutorial the window may open only if it is the one the tutorial expects next.
  const TutorialController& tutorials = TheTutorials();
  return !tutorials.IsActive() || tutorials.IsThisNextWindow(QuestsWindow::PREFAB_PATH);
}

void QuestsWindow::OpenWindow() {
  if (MayQuestsOpen()) TheWindows().AddWindowToQueue(PREFAB_PATH);
}

// Of one that has not begun yet, the list shows what leads there.
void QuestsWindow::OpenWindow(int id) {
  if (!MayQuestsOpen()) return;
  // The lookup is inside the callback, so it uses the list as it stands when the window is set up,
  // not when it was queued. A quest that is not in the list leads to the overview.
  TheWindows().AddWindowToQueue<QuestsWindow>(PREFAB_PATH, [id](QuestsWindow& window) {
    const auto& listed = TheGlobalQuests().Quests();
    std::ranges::find(listed, id, [](const auto& entry) { return entry->Id; }) != listed.end()
        ? window.Init(id)
        : window.Init();
  });
}

// Takes the first fitting id in the given order. A holder fits while it is not active, any other
// quest while it is active or failed. With no match it raises an error, so the caller must pass at
// least one that fits. Unlike OpenWindow, it does not ask the tutorials.
void QuestsWindow::ShowAnyActiveQuest(const std::vector<int>& questIds, bool closeCurrent) {
  const QuestManager& quests = TheQuests();
  const auto found = std::ranges::find_if(questIds, [&](int id) {
    return quests.IsQuestHolder(id) ? !quests.IsQuestActive(id)
                                    : quests.IsQuestActive(id) || quests.IsQuestFailed(id);
  });
  if (found == questIds.end())
    Raise("QuestsWindow: ShowAnyActiveQuest: no active quests {}", Vestra::ToHumanReadableString(questIds));
  TheWindows().OpenWindowOnTop<QuestsWindow>(
      PREFAB_PATH, [id = *found](QuestsWindow& window) { window.Init(id); }, closeCurrent);
}

// True while the main quest is running and its first task is neither finished nor removable.
bool QuestsWindow::HasProductionTutorial() {
  const Ptr<QuestInfo> main = TheGlobalQuests().GetCurrentMainQuest();
  const Ptr<Quest> quest = main ? TheGlobalQuests().GetQuestFromManager(main->Id) : nullptr;
  return quest && !quest->Exercises.front()->IsFinished() && !quest->Exercises.front()->CanRemove();
}

void QuestsWindow::Init() {
  BaseWindow::Init();
  // With something new in the list, its first entry becomes the current quest, whichever one was
  // chosen before.
  if (TheGlobalQuests().UnviewedQuestCount() > 0)
    TheGlobalQuests().UpdateCurrent(TheGlobalQuests().Quests().front());
  EnableMiniPanel(false);
  InitData();
}

void QuestsWindow::Init(int id) {
  // Chosen before InitData subscribes, so UpdatePanel is not called for this change and the panel
  // is filled once.
  TheGlobalQuests().UpdateCurrent(id);
  EnableMiniPanel(true);
  InitData();
}

// The source and the strip's list must exist before the first update, which reloads the one and
// fills the other. The handlers come after it.
void QuestsWindow::InitData() {
  _scroller->SetSource(*this);
  questMiniElements.emplace(*QuestMiniLayout);
  UpdateMiniLayoutAndQuest();

  GlobalQuestManager& list = TheGlobalQuests();
  list.OnRegularRndQuestFailed.Add(this, &QuestsWindow::UpdateMiniLayoutAndQuest);
  list.OnRemoveQuest.Add(this, &QuestsWindow::UpdateMiniLayoutAndQuest);
  list.OnCurrentQuestChanged.Add(this, &QuestsWindow::UpdatePanel);
  list.OnNewQuest.Add(this, &QuestsWindow::OnNewQuest);
  list.OnQuestFinishedEvent.Add(this, [this] { Close(); });
  // These two leave the list as it is, but not their rows.
  QuestManager& quests = TheQuests();
  quests.OnQuestFailed.Add(this, &QuestsWindow::UpdateOverview);
  // A finished quest that is now pending closes the window.
  quests.OnQuestFinished.Add(this, [this](int id) {
    if (TheGlobalQuests().IsQuestPending(id)) Close();
  });
}

// The window and its strip stop listening first, so the viewed marks and the cleared entity below
// no longer redraw them. The strip's list is missing if InitData has not run. The scroller must
// let go of its source, which is this window.
void QuestsWindow::OnClose() {
  Untie();
  if (questMiniElements) {
    for (const auto& element : *questMiniElements) element->OnClose();
  }
  for (const auto& panel : questPanels) panel->Reset();
  MarkGlancedAsViewed();
  TheGlobalQuests().UpdateCurrentEntity({});
  _scroller->SetSource({});
  BaseWindow::OnClose();
}

// From the last to the first, so that they keep their order.
void QuestsWindow::MarkGlancedAsViewed() {
  for (const Ptr<QuestInfo>& entry :
       GlobalQuestManager::Entries(TheGlobalQuests().Quests().rbegin(), TheGlobalQuests().Quests().rend()))
    if (!entry->Viewed && Vestra::Contains(glanced_, entry->Id)) TheGlobalQuests().QuestViewed(entry->Id);
}

std::optional<TrackData> QuestsWindow::GetTrackData() const {
  const Ptr<QuestInfo> current = TheGlobalQuests().CurrentQuest;
  if (!current) return {};
  return TrackData{FirstSessionTrackName::quest_folder,
                   TheGlobalQuests().GetQuestDescription(current->Id)->StatisticId(), 0};
}

// --- The two pages

void QuestsWindow::ShowOverview() {
  EnableMiniPanel(false);
  UpdateMiniLayoutAndQuest();
}

void QuestsWindow::ShowDetails(int id) {
  // The current quest is set first because strip and panel both read it. Coming from the overview,
  // the page is still off at this point, so it is the full update below that fills the panel.
  TheGlobalQuests().UpdateCurrent(id);
  EnableMiniPanel(true);
  UpdateMiniLayoutAndQuest();
}

void QuestsWindow::EnableMiniPanel(bool on) {
  QuestMiniPanel->SetActive(on);
  overview->SetActive(!on);
}

void QuestsWindow::UpdateMiniLayoutAndQuest() {
  const bool isEmpty = TheGlobalQuests().QuestsCount() == 0;
  _questEmptyPanel->SetActive(isEmpty);
  // With no quests there are no details to show, so the overview page is forced. The text differs
  // for a player who has no next level. The updates below still run, which also empties the list.
  if (isEmpty) {
    EnableMiniPanel(false);
    _questEmptyPanel->FindBelow<LocalizationComponent>()->SetAsLangKey(
        TheProfile().Level->ExpToNextLevel() ? "#QUESTS_EMPTY" : "#QUESTS_EMPTY_AT_LAST_LEVEL");
  }
  UpdateOverview();
  UpdateStrip();
  UpdatePanel();
}

// Moves on to a step that follows its holder, without changing the page. Any other new quest is
// passed over here.
void QuestsWindow::OnNewQuest(int id) {
  const Ptr<QuestDescription> quest = TheGlobalQuests().GetQuestDescription(id);
  if (!quest || !FollowsItsHolder(*quest)) return;
  TheGlobalQuests().UpdateCurrent(id);
  UpdateMiniLayoutAndQuest();
}

void QuestsWindow::UpdateOverview() {
  if (!overview->IsSwitchedOn()) return;
  const Ptr<QuestInfo> main = TheGlobalQuests().GetCurrentMainQuest();
  _quests = TheGlobalQuests().Quests();
  std::erase_if(_quests, [&](const auto& entry) { return entry == main || !entry->IsListed(); });
  // The later partition outranks the earlier, and both keep the order within their groups. From
  // plain a, main b, timed c and timed main d, the first makes b d a c and the second d c b a.
  std::ranges::stable_partition(_quests, [](const auto& entry) { return entry->IsMain(); });
  std::ranges::stable_partition(_quests, [](const auto& entry) { return entry->IsWithTimer; });

  // The note is asked only for its place when there is no main quest, and is found even while
  // switched off. It answers whether it has something to say.
  const bool rests = overview->FindBelow<NextChapterNote>(Inactive::Include)->Show(!main);
  // Lowers the top of the list by 370 for the main quest, by 158 for the note, or not at all. This
  // is done before the reload, so the rows are laid out in the right space.
  _scrollerRect->SetOffsets({}, {0, main ? -mainQuestHeight : rests ? -noteHeight : 0});
  _scroller->ReloadData();
  // Promises more only if there are quests, the note is not already speaking, and the player has a
  // next level.
  moreToCome->SetActive(TheGlobalQuests().QuestsCount() > 0 && !rests &&
                        TheProfile().Level->ExpToNextLevel().has_value());
  moreToCome->MoveLast();  // below the rows, which the list makes as it needs them
  _mainQuestElement->Object().SetActive(static_cast<bool>(main));
  if (!main) return;
  _mainQuestElement->SetData(*main);
  Vestra::AddIfNotContained(glanced_, main->Id);
}

// Height grows with the number of tasks but has a floor: one task gives 355 instead of 223, two
// give 446, three give 669.
float QuestsWindow::GetCellViewSize(RecyclingList&, int row) {
  const std::size_t tasks = TheGlobalQuests().GetQuestDescription(_quests.at(row)->Id)->Exercises.size();
  return std::max(heightPerTask * static_cast<float>(tasks), leastCellHeight);
}

ListCell& QuestsWindow::GetCellView(RecyclingList& list, int row) {
  QuestItemCellView& cell = list.TakeCell(_cellView);
  cell.SetData(*_quests.at(row));
  // A row counts as glanced at once the list asks for its cell. It is only noted here, so the
  // quest keeps its unviewed state while the window is open.
  Vestra::AddIfNotContained(glanced_, _quests[row]->Id);
  return cell;
}

void QuestsWindow::UpdateStrip() {
  if (!QuestMiniPanel->IsSwitchedOn()) return;
  questMiniElements->SetData(
      TheGlobalQuests().Quests(), [](QuestMiniElement& element, const Ptr<QuestInfo>& entry) {
        element.Init(entry->Id, entry->Viewed, entry == TheGlobalQuests().CurrentQuest);
      });
  const auto& quests = TheGlobalQuests().Quests();
  const auto current = std::ranges::find(quests, TheGlobalQuests().CurrentQuest);
  // The strip was filled from this same list, so the position here is also that of the entry. If
  // the current quest is missing from the list, the strip stays where it is.
  if (current != quests.end())
    QuestMiniLayout->Find<PageTurner>()->MoveToPage(static_cast<int>(current - quests.begin()), {}, true);
}

// All panels are reset and hidden before one is chosen, so the former one gives up its handlers
// and timers even when the overview is on. Without a current quest the error panel appears, with
// nothing to fill in. A quest counts as viewed once its panel has been filled.
void QuestsWindow::UpdatePanel() {
  for (const auto& panel : questPanels) {
    panel->Reset();
    panel->Object().SetActive(false);
  }
  if (!QuestMiniPanel->IsSwitchedOn()) return;
  const Ptr<QuestInfo> current = TheGlobalQuests().CurrentQuest;
  BaseQuestPanel& panel = *GetQuestPanel(current ? GetQuestPanelType(current->Id) : QuestPanelType::Error);
  panel.Object().SetActive(true);
  if (!current) return;
  panel.Reuse(current->Id, *this);
  TheGlobalQuests().QuestViewed(current->Id);
}

QuestPanelType QuestsWindow::GetQuestPanelType(int id) {
  const QuestDescription& row = *TheGlobalQuests().GetQuestDescription(id);
  // Tested before the pending state, so a timed regular quest gets its own panel in either case. A
  // pending quest needs a building for the cooldown panel; without one it gets the error panel.
  if (row.Time && dynamic_cast<const RegularRNDQuestDescription*>(&row))
    return QuestPanelType::RegularRndTimed;
  if (!TheGlobalQuests().IsQuestPending(id)) return QuestPanelType::Default;
  return BuildingOfQuest(row) ? QuestPanelType::Cooldown : QuestPanelType::Error;
}

// Gives an empty reference if no panel has this type. UpdatePanel uses the result unchecked, so
// questPanels must hold one for each type that GetQuestPanelType can return.
Ref<BaseQuestPanel> QuestsWindow::GetQuestPanel(QuestPanelType type) const {
  return Vestra::FirstOr(questPanels, [&](const auto& panel) { return panel->Type() == type; }, {});
}

// --- Tutorials

void QuestsWindow::SetTutorial(WindowedTutorialStep& step, int id, TutorialStepInfo) {
  const auto wanted = static_cast<MainButton>(id);
  Button& button = wanted == MainButton::Use ? *_mainQuestElement->UseButton : *_mainQuestElement->HelpButton;
  // A button that is not on screen cannot be pointed at, so the step ends instead of waiting for a
  // click.
  if (!button.Object().IsActive()) return step.EndCurrentTutorial();
  // The help is a tutorial itself, and can only begin when this one is over.
  if (wanted != MainButton::Use) button.OnClick.Clear();
  button.OnClick.Add(step, &TutorialStep::Finish);
  // Added after Finish, so that this step is over before the help starts. The use button keeps its
  // usual handlers and merely gets Finish as well.
  if (wanted != MainButton::Use) button.OnClick.Add(_mainQuestElement, &MainQuestElement::TutorialClickHelp);
  if (wanted == MainButton::HelpAgain) return PointGuideHandAt(step, button, {0, 5}, -45);
  PointGuideHandAt(step, button, {wanted == MainButton::Use ? 45.0f : 65.0f, 5});
}

void QuestsWindow::Step::OnStartWindowStep() {
  auto& quests = dynamic_cast<QuestsWindow&>(*window);
  quests.ShowDetails(questId_);
  const Ref<ExerciseView> row =
      quests.GetQuestPanel(QuestPanelType::Default)->Object().FindBelow<ExerciseView>();
  // For ShowQuest, opening the details was all there was to do. Without a task row there is no
  // button to lead the player to, so the step finishes too.
  if (request == Request::ShowQuest || !row) return Finish();
  Button& button = request == Request::Use ? *row->UseButton : *row->HelpButton;
  // Here a click on help only closes the window; its usual handlers are removed so that they do
  // not start the help as well.
  if (request == Request::ClickHelp) {
    button.OnClick.Clear();
    button.OnClick.Add(window, [shown = window] { shown->Close(); });
  }
  // Of the window's controls only this button is unlocked, and the hole is placed around it.
  UnlockChildren({button.Object()});
  CreateHole().SetTo(button, {.side = request == Request::Use ? 180.0f : 0, .canPass = false});
}

}  // namespace Ostrel
