/*
 * Fills the console's table of typed commands and its set of cheat buttons. The Register methods
 * hand RegisterCheat a name and an action; ConvertCheat later finds the action by that name and
 * calls it with the text between the parentheses. A button runs its action directly, in some cases
 * on the text of the input line. Command actions read numbers and names through Arguments, whose
 * errors travel up to OnEnterClick and are logged there. Names must differ by more than their
 * case, since a second entry for the same name raises.
 */
#include <ranges>

#include "city/config/bundles/bundle_manager.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/goods/items_db.h"
#include "city/config/languages/localization.h"
#include "city/config/progress/levels_db.h"
#include "city/config/quests/quests_db.h"
#include "city/economy/client_vars.h"
#include "city/economy/currency_manager.h"
#include "city/economy/disaster_controller.h"
#include "city/economy/entities/entity_controller.h"
#include "city/economy/inventory.h"
#include "city/entities/buildings/building_entity.h"
#include "city/entities/placing/entity_isometric_data.h"
#include "city/entities/states/timer_states.h"
#include "city/feature_windows/message_window.h"
#include "city/feature_windows/quests/quest_complete_window.h"
#include "city/hud/notifications/local_notifications_controller.h"
#include "city/hud/panels/hud_behaviour.h"
#include "city/hud/panels/quest_hud.h"
#include "city/hud/ui_controller.h"
#include "city/map/input/camera_behaviour.h"
#include "city/map/map.h"
#include "city/map/placing/entity_place_manager.h"
#include "city/net/network_controller.h"
#include "city/net/requests/network_request.h"
#include "city/offer_windows/bank/bank_window.h"
#include "city/profile/features/daily_roll.h"
#include "city/profile/profile_controller.h"
#include "city/promotions/kinds/offer_list_promotions.h"
#include "city/promotions/kinds/total_pay_gift_promotion.h"
#include "city/promotions/lotteries/lottery_promotions.h"
#include "city/promotions/promotions_controller.h"
#include "city/quests/bingo/bingo_controller.h"
#include "city/quests/quest_manager.h"
#include "city/social/friend.h"
#include "city/social/social_controller.h"
#include "city/tutorials/library/building_tutorials.h"
#include "city/tutorials/library/friend_tutorials.h"
#include "city/tutorials/library/map_tutorials.h"
#include "city/tutorials/tutorial_controller.h"
#include "city/tutorials/tutorial_library_helper.h"
#include "city/windows/window_manager.h"
#include "core/helpers/scene_objects.h"
#include "devtools/console/arguments.h"
#include "devtools/console/console_debug.h"
#include "devtools/debug_controller.h"
#include "platform/draw/world/renderer.h"
#include "platform/scenes/scene.h"
#include "platform/ui/controls/input_field.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "platform/ui/input/button.h"
#include "telemetry/logger.h"

// Most cheats tell the server, and make the same change here without waiting for its answer.
namespace Ostrel {

using namespace platform;
using namespace Arguments;

namespace {

constexpr std::size_t MemoryPressureBytesStep = 10'485'760;

// A command bound to this still counts as known: the help lists it, and ConvertCheat answers it
// with "OK:" and its name.
void Nothing(const std::string&) {}
void ThrowException() { Raise("Test Exception"); }

void AddCurrency(AwardType type, int count) {
  // The type is carried over by its name, so a currency needs a CheatType member of the same name.
  // Without one, Member raises before the server or the local amount is touched.
  CityServer().DoCheat(Member<CheatType>(NameOf(type)), count);
  TheCurrencies().AddValue(type, count);
}

void SetCurrency(AwardType type, int amount) {
  // The cheat adds, so the target is turned into a difference: with 300 held, 1000 is sent as +700
  // and 100 as -200. Zero and negative targets are ignored.
  if (amount > 0) AddCurrency(type, amount - TheProfile().GetCurrencyCount(type));
}

void AddExperience(int count) {
  CityServer().DoCheat(CheatType::experience, count);
  TheProfile().Level->AddExperience(count);
}

// Hands the id back so that the check can stand inside an argument list, where it raises before
// the outer call is made.
int KnownItem(int id) {
  if (!TheDataBase().ItemsDB->GetItemData(id)) Raise("there is no item {}", id);
  return id;
}

// The id is taken by value because it is needed after the wait, when the caller's argument is
// gone.
Task<> DropOnMap(int itemId) {
  co_await Seconds(3);
  AwardController::Instance->GiveAwards({New<ItemResource>(itemId, 2)});
}

void ShowBuildings(std::string_view list) {
  std::vector<int> ids;
  // The whole list is read before the first tutorial starts, so "12,x" raises without starting the
  // one for 12. Spaces around an id do no harm, as Int trims them, but the empty piece in "12,,15"
  // raises.
  for (const auto& id : std::views::split(list, ',')) ids.push_back(Int(std::string_view(id)));
  for (const int id : ids) TheTutorials().StartTutorial(New<ShowBuildingTutorial>(id), true);
}

void StoreAllEntities() {
  for (const Ptr<Entity>& entity : OwnCity().EntitiesOnCurLoc()) {
    // Entities that are stored already, can't go to the warehouse or are in a DisasteringState are
    // passed over. The check below also leaves those whose cell is still locked by an expansion.
    if (entity->Stored() || !entity->CanMoveToWarehouse() || entity->StateAs<DisasteringState>()) continue;
    const Vestra::Vector2i cell = entity->IsometricData->Position();
    if (!TheMap().CheckPositionLockedByExpansion(cell.x, cell.y))
      TheMap().EntityPlaceManager->PutEntityToWarehouse(*entity, true, true);
  }
}

void CompleteTwoQuests() {
  constexpr int ids[] = {1607, 3934};
  // Both ids are checked before either window is queued, so a missing quest raises with no window
  // shown instead of one.
  for (const int id : ids)
    if (!TheDataBase().QuestsDB->GetQuestDescription(id)) Raise("there is no quest {}", id);
  for (const int id : ids) QuestCompleteWindow::AddWindowToQueue({.QuestId = id});
}

void SetPaymentGroup(const std::string& group) {
  // The group is set before the window is looked for, so it holds even when the command then
  // raises because the bank isn't open.
  TheProfile().PaymentGroupId = group;
  const Ref<BankWindow> bank = Scenes::Find<BankWindow>();
  if (!bank) Raise("the bank is not open");
  bank->ShowCashTab();
}

template <class Kind, class Deed>
void WithPromotion(Deed deed) {
  // Acts on the first promotion of the kind and does nothing if there is none. std::invoke lets a
  // deed be a lambda that takes the promotion or a pointer to one of its member functions; both
  // are used below.
  if (const auto all = ThePromotions().GetPromotions<Kind>(); !all.empty()) std::invoke(deed, *all.front());
}

bool IsEmpty(const SpriteRenderer& picture) { return !picture.GetSprite(); }
// An image without a sprite may still name a look, and then it isn't reported as empty.
bool IsEmpty(const Image& picture) { return !picture.GetSprite() && picture.GetLook().empty(); }

// The IsEmpty overloads have to stand above this template: ordinary lookup for the call in it sees
// just what is declared by this point.
template <class Picture>
std::string ListWithoutSprite(const SceneObject& root, std::string_view heading) {
  std::string text = Format("{}:\n", heading);
  // The count goes up for the empty pictures alone, so the list is numbered 1, 2, 3 without gaps.
  // Switched-off objects are searched as well.
  for (int count = 0; const Ref<Picture>& picture : root.FindAllBelow<Picture>(Inactive::Include))
    if (IsEmpty(*picture))
      text += Format("{}. {}\n", ++count, Vestra::TransformExt::GetPath(picture->Object()));
  return text;
}

void LogMissingSprites(const std::string& object) {
  // With no name given, the whole UI is searched; otherwise the object of that name and what is
  // below it.
  const Ref<SceneObject> root = object.empty() ? UIController::Instance->UI() : Scenes::FindObject(object);
  if (!root) Raise("there is no object {}", object);
  Log("{}{}", ListWithoutSprite<SpriteRenderer>(*root, "Sprites"), ListWithoutSprite<Image>(*root, "Images"));
}

void SkipStartTutor() {
  constexpr int firstAward = 673;
  TheTutorials().EndCurrentTutorial(true);
  // The cast gives null when the HUD is of another kind. Then the button is left alone, and the
  // tracking and the award below still go ahead.
  if (auto* hud = dynamic_cast<HudBehaviour*>(UIController::Instance->Hud().Get()))
    hud->QuestButton->Object().SetActive(true);
  TutorialLibraryHelper::Track(TrackCode::first_start_tutor_passed);
  CityServer().GetAward(firstAward, {}, false, ShowAwardType::drop);
}

}  // namespace

void ConsoleDebug::SetCash(int amount) { SetCurrency(AwardType::cash, amount); }

void ConsoleDebug::SetLevel(int level) {
  const Level& now = *TheProfile().Level;
  // Levels can only be raised here: a target at or below the present level is ignored, and so is a
  // level that has no next one.
  if (now.Value.Get() >= level || !now.ExpToNextLevel()) return;
  // Starts below zero because the experience gathered within the present level counts towards the
  // next. At level 3 with 40 points, where levels 3 and 4 need 100 and 150, reaching level 5 takes
  // -40 + 100 + 150 = 210.
  int missing = -now.Exp.Get();
  for (int passed = now.Value.Get(); passed < level; ++passed) {
    const Ptr<LevelData> row = TheDataBase().GetLevelData(passed);
    // The table may end before the target. The sum then stops at the last level that it describes,
    // so asking for too high a level gives what the known rows add up to.
    if (!row || !row->TotalExpToNextLevel) break;
    missing += *row->TotalExpToNextLevel;
  }
  AddExperience(missing);
}

void ConsoleDebug::RegisterEconomy() {
  // Int raises for text that is no number, so a mistyped argument ends the command before anything
  // is sent or changed. The same holds for the other commands that read their argument this way.
  RegisterCheat("setLevel", [](Argument level) { SetLevel(Int(level)); });
  RegisterCheat("setCash", [](Argument amount) { SetCash(Int(amount)); });
  RegisterCheat("setMoney", [](Argument amount) { SetCurrency(AwardType::money, Int(amount)); });
  RegisterCheat("setMaterial", Nothing);
  RegisterCheat("exp", [](Argument amount) { AddExperience(Int(amount)); });
  RegisterCheat("设置道具数量", [](Argument item) {
    constexpr int count = 1000;
    if (Int(item) <= 0) return;
    // KnownItem runs while the arguments are put together, so an unknown id raises before the
    // request goes out and before the inventory changes.
    CityServer().DoCheat(CheatType::item, count, KnownItem(Int(item)));
    TheInventory().Receive(Int(item), count);
  });
  RegisterCheat("获取道具数量", [this](Argument item) {
    // Replaces the "OK:" line, which ConvertCheat has written by now. For an id of zero or less
    // that line stays.
    if (Int(item) > 0) isOKText->SetText(std::to_string(TheInventory().GetItemCount(Int(item))));
  });
  // The id is checked here and not inside the task, so an unknown one raises while the command is
  // still running, not three seconds later.
  RegisterCheat("dropOnMap", [this](Argument item) { DropOnMap(KnownItem(Int(item))).OwnedBy(this); });
}

void ConsoleDebug::RegisterTutorials() {
  RegisterCheat("travelValleyTutor", [](Argument) {
    TheTutorials().StartTutorialAfterWindowsShown(New<TravelTutorial>("valley"));
  });
  RegisterCheat("zoomTutor", [](Argument) { TheTutorials().StartTutorial(New<ZoomTutorial>()); });
  RegisterCheat("endTutor", [](Argument) { TheTutorials().EndCurrentTutorial(true); });
  RegisterCheat("expantion", [](Argument id) {
    // Here -1 is no expansion id but picks the tutorial about many expansions; other numbers are
    // passed on as the id.
    if (Int(id) == -1) return TheTutorials().StartTutorial(New<ShowManyExpansionsTutorial>(1));
    TheTutorials().StartTutorial(New<ShowExpansionTutorial>(Int(id)));
  });
  RegisterCheat("entitiesList", ShowBuildings);
  RegisterCheat("好友引导", [](Argument) { TheTutorials().StartTutorial(New<AddRandomFriendTutorial>()); });
  // Starts no tutorial by itself; it saves the mark as false.
  RegisterCheat("通行证引导",
                [](Argument) { TheClientVars().SaveVar("QuestPassCardTutorialShown_Ver2", false); });
}

void ConsoleDebug::RegisterQuestsAndMap() {
  RegisterCheat("addQuest", [this](Argument id) { AddQuest(Int(id)); });
  RegisterCheat("finishQuest", [](Argument id) {
    // Finishes the exercises one by one and leaves the quest itself alone. If the quest isn't
    // active, nothing happens.
    if (const Ptr<Quest> quest = TheQuests().FindActiveQuest(Int(id)))
      for (const Ptr<Exercise>& exercise : quest->Exercises) exercise->CheatFinish();
  });
  RegisterCheat("resetQuestTimer", [](Argument) { TheQuests().RestartAllTimersCheat(); });
  RegisterCheat("questname", [](Argument id) { Int(id); });
  RegisterCheat("completeBingo", [](Argument) { TheBingo().CheatComplete(); });
  RegisterCheat("doublewindow", [](Argument) { CompleteTwoQuests(); });

  RegisterCheat("clearAll", [](Argument) { StoreAllEntities(); });
  RegisterCheat("zombie", [](Argument count) { TheMap().StartZombieApocalypse(Int(count)); });
  RegisterCheat("disaster", [](Argument) { TheProfile().DisasterController->DoCheatFire(); });
  RegisterCheat("flushDisaster", [](Argument) { TheProfile().DisasterController->ClearTimer(); });
}

void ConsoleDebug::AddQuest(int id) {
  if (id < 1) return;
  const auto quest = TheDataBase().QuestsDB->GetQuestDescription(id);
  if (!quest) return isOKText->SetText(Format("can't find quest {}", id));
  // A Special quest with an EventId is tied to an entity: it is started only if the own city has
  // that entity and it is a BuildingEntity. Otherwise the line names the building that is needed.
  // Other quests skip this check.
  if (quest->EventType == QuestEventType::Special && quest->EventId) {
    const Ptr<Entity> holder = OwnCity().GetEntityByEntityId(*quest->EventId);
    if (!holder || !holder->As<BuildingEntity>())
      return isOKText->SetText("need building  " + Localization::GetEntityName(*quest->EventId));
  }
  TheQuests().SpecialEvent(id);
}

void ConsoleDebug::RegisterShopsAndPromotions() {
  RegisterCheat("blackMarket", [this](Argument source) { OpenItemsShop(Member<ItemSource>(source)); });
  // Flips the toggle, not the option behind it: SetBlackShop, bound to the toggle in BindOptions,
  // copies its state into HiddenShopOnly, so the two stay in step.
  RegisterCheat("blackShop", [this](Argument) { BlackShopToggle->SetOn(!BlackShopToggle->IsOn()); });
  RegisterCheat("getBankInfo", Nothing);
  RegisterCheat("bankSetGroup", SetPaymentGroup);
  // The parentheses matter: this makes 1011 entries of 11, while braces would make a list of the
  // two numbers.
  RegisterCheat("wrongcmd", [](Argument) { CityServer().BuyItem(std::vector<int>(1011, 11)); });

  RegisterCheat("累充加钱", [](Argument amount) {
    // The number is read when the lambda is made, so a bad amount raises even if there is no such
    // promotion to apply it to.
    WithPromotion<TotalPayGiftPromotion>([dollars = static_cast<float>(Int(amount))](auto& gifts) {
      gifts.DebugUpdateTotalPaymentState(dollars);
    });
  });
  RegisterCheat("重置免费抽奖",
                [](Argument) { WithPromotion<LotteryStampsPromotion>(&LotteryStampsPromotion::ResetFree); });
  RegisterCheat("新手特权礼包展示隔天", [](Argument) {
    WithPromotion<NewbieOfferPromotion>(&NewbieOfferPromotion::DebugChangeShownTimestamp);
  });
  RegisterCheat("设置每日登录建筑奖励",
                [this](Argument id) { isOKText->SetText(DailyRoll::DebugSetCurrentDailyEntity(Int(id))); });
  RegisterCheat("领取奖励", [this](Argument id) {
    // The bare "OK" comes from the callback, which tells it apart from the "OK:" with the
    // command's name that was shown when the request went out.
    CityServer().GetAwardList({Int(id)}, {}, false, ShowAwardType::window,
                              {this, [this] { isOKText->SetText("OK"); }});
  });
  RegisterCheat("购买高级通行证", Nothing);
}

void ConsoleDebug::RegisterFriends() {
  RegisterCheat("addFriend", [](Argument) { CityServer().GetFriends({}); });
  // The hash is passed on exactly as it stands between the parentheses, spaces included, since
  // nothing on the way trims it.
  RegisterCheat("getFriendByHash", [](Argument hash) { TheSocial().SendFriendRequest(hash); });
  RegisterCheat("获取好友信息", [](Argument id) { TheSocial().FetchPlayers({Int(id)}); });
  RegisterCheat("添加好友", [this](Argument id) { AddFriend(Int(id)).OwnedBy(this); });
  RegisterCheat("好友请求上限",
                [](Argument count) { TheSocial().DebugSetOutgoingRequestShowCount(Int(count)); });
  RegisterCheat("好友申请上限",
                [](Argument count) { TheSocial().DebugSetIncomingRequestShowCount(Int(count)); });
  RegisterCheat("getGiftTime", Nothing);
}

Task<> ConsoleDebug::AddFriend(int playerId) {
  const auto fetched = TheSocial().FetchPlayers({playerId});
  // The player has to be fetched before GetFriendById is asked. The lambda may hold a reference to
  // the local, because the coroutine's frame keeps it alive during the wait.
  co_await Until([&] { return fetched->Done; });
  const Ptr<Friend> other = TheSocial().GetFriendById(playerId);
  // A player who isn't found after the fetch ends the task here, with no request sent and the
  // message left as it was.
  if (!other) co_return;
  const auto answer = other->SendFriendRequest(false, false);
  co_await Until([&] { return answer->Done; });
  isOKText->SetText(Format("OK: {}", NameOf(answer->Result.state)));
}

void ConsoleDebug::RegisterDiagnostics() {
  RegisterCheat("loadDataLocal", [](Argument word) {
    // A word other than "true" or "false" leaves the option as it is, without a message; testtext
    // below answers such a word with "wrong cheat".
    if (const auto on = BoolIfAny(word)) DebugController::Instance->LoadDataLocal = *on;
  });
  RegisterCheat("设置用户支付类型", [](Argument word) {
    if (const auto pays = BoolIfAny(word)) DebugController::Instance->SetPayerType(*pays);
  });
  RegisterCheat("testtext", [this](Argument word) {
    const auto on = BoolIfAny(word);
    if (!on) return ShowWrongCheat();
    DebugController::Instance->SetTextTestActive(*on);
  });
  RegisterCheat("enableLog", [](Argument name) { Logger::Instance->EnableLog(Member<LogType>(name), true); });
  RegisterCheat("exception", [this](Argument count) {
    // Zero or a negative count throws nothing, and the console is still switched.
    for (int left = Int(count); left > 0; --left) Fence(ThrowException);
    Switch();
  });
  RegisterCheat("help", Nothing);
  RegisterCheat("settings", [](Argument) {
    TheWindows().AddWindowToQueue(std::string_view("Prefabs/UI/Windows/SettingsWindow/SettingsWindow"));
  });
  RegisterCheat("window", [](Argument) { MessageWindow::MakeOkMessage("WTF!"); });
  RegisterCheat("PushNotificationsWindow", [](Argument) {
    MessageWindow::Data message(Localization::Loc("#MOBILE_NOTIF_BOX"), MessageButtons::OK);
    message.PrefabPath = MessageWindow::PREFAB_PATH_PUSH_NOTIFICATIONS;
    TheWindows().OpenWindowOnTop(message);
  });
  RegisterCheat("测试推送 2min", [](Argument) { LocalNotificationsController::ForceScheduleDebugPush(); });
  RegisterCheat("广告中介测试套件", Nothing);
  RegisterCheat("Cc", [](Argument) { BundleManager::Instance->ClearCache(); });
}

// --- The buttons

void ConsoleDebug::AddCheatButtons() {
  // The level is read at the press, so "+1 level" counts from the level held then, not from the
  // one at the time the buttons were made.
  const auto level = [] { return TheProfile().Level->Value.Get(); };
  AddButton("+1 diamond", [] { AddCurrency(AwardType::cash, 1); });
  AddButton("+1000 diamonds", [] { AddCurrency(AwardType::cash, 1000); });
  AddButton("+10000 coins", [] { AddCurrency(AwardType::money, 10000); });
  AddButton("+100 experience", [] { AddExperience(100); });
  AddButton("+1 level", [level] { SetLevel(level() + 1); });
  AddButton("+10 levels", [level] { SetLevel(level() + 10); });
  AddButton("-1 energy", [] { AddCurrency(AwardType::energy, -1); });
  AddButton("-10 energy", [] { AddCurrency(AwardType::energy, -10); });
  // The chunks are kept in a member, so the memory stays taken and grows with the presses: three
  // of them hold 31'457'280 bytes. Filling a chunk with spaces also writes to its memory, which
  // merely reserving it would not do.
  AddButton("Take 10 MB", [this] { memoryPressureChunks.emplace_back(MemoryPressureBytesStep, ' '); });
  AddButton("Skip first tutorial", SkipStartTutor);
  // Unlike the "exception" command, this goes without Fence: the exception leaves the button's own
  // handler.
  AddButton("Throw", ThrowException);
  // These take what stands in the line.
  AddButton("Go to entity (id)", [this] { ActionCheatGoToEntity(enterText->GetText()); });
  // The text is taken bare, without "$name(...)" around it, and doesn't enter the history.
  AddButton("Missing sprites (object)", [this] { LogMissingSprites(enterText->GetText()); });
  AddButton("Local bundles (bool)", [this] {
    if (const auto on = BoolIfAny(enterText->GetText())) DebugController::Instance->LoadBundlesLocal = *on;
  });
}

void ConsoleDebug::AddButton(std::string label, std::function<void()> action) {
  Button& button = Instantiate(*cheatButton, cheatButtons.Get());
  // The copy is switched on explicitly, so the button it is made from can itself stay switched off
  // as a pattern.
  button.Object().SetActive(true);
  button.Object().Find<Text>()->SetText(std::move(label));
  button.OnClick.Add(this, [action = std::move(action)] { action(); });
}

void ConsoleDebug::ActionCheatGoToEntity(Argument entityId) {
  // Text that is no number and an id that isn't in the own city end the same way, with "wrong
  // cheat".
  const std::optional<int> id = IntIfAny(entityId);
  const Ptr<Entity> entity = id ? OwnCity().GetEntityByEntityId(*id) : nullptr;
  if (!entity) return ShowWrongCheat();
  // The camera moves within the current location only; for an entity that stands in another one,
  // nothing happens.
  if (entity->Location == TheMap().CurrentLocation->Id)
    TheCamera().ScrollCameraTo(entity->IsometricData->Position(), 1);
}

}  // namespace Ostrel
