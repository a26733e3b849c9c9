/*
 * Keeps the player supplied with small quests that the server makes up, some with a deadline and
 * some without. CheckForNewRegularRNDQuest() works out the free places and GetQuests() asks for
 * that many, with a character and message chosen by RegularMessages. A reply becomes an active
 * quest, whose events are reported back under its unique id. When a quest ends, the places are
 * counted again, but a timed one first has to rest. Requests under way and running rests count as
 * taken places, so the counters must change before anyone checks again.
 */
#include "city/quests/regular/regular_quest_manager.h"

#include <algorithm>

#include "city/config/database/data_base_controller.h"
#include "city/config/quests/quests_db.h"
#include "city/feature_windows/quests/quest_complete_window.h"
#include "city/hud/audio/city_audio_controller.h"
#include "city/net/network_controller.h"
#include "city/net/requests/quest_requests.h"
#include "city/profile/award_controller.h"
#include "city/profile/profile_controller.h"
#include "city/quests/exercises/exercise_factory.h"
#include "city/quests/global_quest_manager.h"
#include "city/quests/quest_manager.h"
#include "core/behaviours/game_load.h"
#include "platform/object/random.h"
#include "telemetry/city/analytics.h"
#include "telemetry/report.h"

namespace Ostrel {

using namespace platform;
namespace Calls = NetworkRequests::RegularRNDQuest;

namespace {

void Send(Ptr<Request> request) { NetworkController::Instance->SendRequest(std::move(request)); }

// Null if the player's level has no limits set. No new quests are requested then, and no rests are
// started.
const ConfigsLib::QuestLimit* PlayersLimit() {
  return TheDataBase().RegularRNDQuestsDB->GetLimitByLevel(TheProfile().Level->Value.Get());
}

// An unknown name raises, so a quest whose character has left the table cannot be built.
const ConfigsLib::Character& CharacterNamed(std::string_view id) {
  const auto found = TheDataBase().RegularRNDQuestsDB->Characters.find(std::string(id));
  if (found == TheDataBase().RegularRNDQuestsDB->Characters.end())
    Raise("Nobody who brings small quests is named \"{}\"", id);
  return found->second;
}

int MessageCount(std::string_view character) {
  return static_cast<int>(CharacterNamed(character).Messages.size());
}

// DED is left out because he brings the timed quests; NextTimed() uses him alone.
std::vector<std::string> SimpleCharacters() {
  std::vector<std::string> ids;
  for (const auto& [id, character] : TheDataBase().RegularRNDQuestsDB->Characters)
    if (id != RegularRNDQuestsDB::DED) ids.push_back(id);
  return ids;
}

Ptr<RegularRNDQuestDescription> CreateDescription(const JsonObject& json, std::optional<DateTime> end) {
  Exercises rows;
  for (const auto& exercise : ExerciseFactory::ParseExercises(json, false))
    rows.push_back(exercise->Description);
  const ConfigsLib::Character& character = CharacterNamed(json.GetNonEmptyString("character"));
  // Both ids change their sign: 12 from the server is held as -12. The duration is what is left
  // until the end, so a quest restored two hours before its deadline gets two hours, and one
  // without a deadline gets none.
  return New<RegularRNDQuestDescription>(-json.GetNonNullInt("unique_id"), -json.GetNonNullInt("id"), rows,
                                         Resource::DeserializeFromJsonArray(json["awards"].AsArray()),
                                         end ? std::optional(*end - DateTime::Now()) : std::nullopt,
                                         character.QuestIcon, character.Id, json.GetNonNullInt("phrases_id"));
}

// A quest in one of these states is not restored as active; it matters at most for its rest.
bool IsOver(const std::string& state) {
  return state == "Completed" || state == "Finished" || state == "Skipped" || state == "Failed";
}

}  // namespace

RegularRNDQuest::RegularRNDQuest(const JsonObject& json, std::optional<DateTime> end)
    : Quest(CreateDescription(json, end), GetExercises(json), end) {}

// --- RegularMessages

void RegularMessages::Restore(const RegularRNDQuest& running) {
  // Marks what a restored quest already uses, so that new ones differ. Timed quests share one
  // character and are told apart by message, simple ones by character.
  if (running.IsTimed()) return timedMessages.push_back(running.Row().MessageId);
  simpleMessages.insert(running.Row().Personage);
}

RegularMessages::Choice RegularMessages::NextTimed() {
  // Takes the lowest number not in use: with 0 and 2 taken, it is 1. If none is free, the case is
  // reported and a random message is repeated.
  const int count = MessageCount(RegularRNDQuestsDB::DED);
  int message = 0;
  while (message < count && std::ranges::count(timedMessages, message) > 0) ++message;
  if (message == count) {
    Vestra::Report::Error();
    message = RandomInt(0, count);
  }
  timedMessages.push_back(message);
  return {std::string(RegularRNDQuestsDB::DED), message};
}

RegularMessages::Choice RegularMessages::NextSimple() {
  // Has to come before the filter, since it makes room among the characters that were used lately.
  ForgetOldest();
  std::vector<std::string> candidates = SimpleCharacters();
  std::erase_if(candidates, [&](const std::string& id) {
    return simpleMessages.contains(id) || std::ranges::count(simpleOldMessages, id) > 0;
  });
  // Happens when the running quests alone occupy all the characters. The case is reported, and a
  // character appears twice rather than no quest being asked for.
  if (candidates.empty()) {
    Vestra::Report::Error();
    candidates = SimpleCharacters();
  }
  const std::string& chosen = candidates.at(RandomInt(0, static_cast<int>(candidates.size())));
  simpleMessages.insert(chosen);
  return {chosen, RandomInt(0, MessageCount(chosen))};
}

// Until somebody is left to choose.
void RegularMessages::ForgetOldest() {
  // With five characters, two running and three remembered, 2 + 3 reaches 5, so the oldest is
  // forgotten and one becomes free. If the running ones fill the number by themselves, the memory
  // empties and the loop ends.
  const std::size_t all = SimpleCharacters().size();
  while (!simpleOldMessages.empty() && simpleMessages.size() + simpleOldMessages.size() >= all)
    simpleOldMessages.erase(simpleOldMessages.begin());
}

void RegularMessages::ClearMessages(const RegularRNDQuest& ended) {
  if (ended.IsTimed()) {
    // A message stays taken after its quest has ended, until the list is full; then the oldest
    // entry goes, whichever quest ended. With four messages and 0, 1, 2, 3 on the list, 0 becomes
    // free, so the texts take turns.
    if (std::ssize(timedMessages) >= MessageCount(RegularRNDQuestsDB::DED))
      timedMessages.erase(timedMessages.begin());
    return;
  }
  // The character moves from the running to the remembered ones and so does not return at once.
  simpleMessages.erase(ended.Row().Personage);
  simpleOldMessages.push_back(ended.Row().Personage);
  ForgetOldest();
}

// --- What the server has kept

RegularRNDQuestManager::RegularRNDQuestManager(const std::optional<JsonObject>& regularQuests) {
  if (!regularQuests) return;
  const JsonObject daily = (*regularQuests)["daily"].AsObject();
  expiresQuests = daily.GetNonNullInt("expires_quests");
  // A saved state must name the beginning of the next day; without it value() throws.
  beginningNextDay = ReadServerTime(daily, "beginning_next_day").value();
  for (const JsonValue& saved : (*regularQuests)["quests"].AsArray()) Restore(saved.AsObject());
}

void RegularRNDQuestManager::Restore(const JsonObject& saved) {
  const JsonObject state = saved["state"].AsObject();
  const std::optional<DateTime> end = Quest::GetExpiresDateTime(saved);
  if (!IsOver(state.GetText("name"))) {
    const auto quest = New<RegularRNDQuest>(saved, end);
    // The message is noted before any new quest is asked for, so that the choice takes the
    // restored ones into account.
    messages.Restore(*quest);
    return AddActiveQuest(quest);
  }
  // Of the ended quests, just those with a deadline matter here, because they alone have to rest.
  if (!end || !PlayersLimit()) return;
  // The rest is counted from the end of the quest, not from this start. Ended at 10:00 with a rest
  // of three hours, it blocks its place until 13:00; at 14:00 nothing is left to wait for. The
  // timers are made later, in StartTracking().
  const DateTime rested = ReadServerTime(state, "time").value() + PlayersLimit()->TimedQCooldown();
  if (rested > DateTime::Now()) coolDowns[saved.GetNonNullInt("unique_id")] = rested;
}

void RegularRNDQuestManager::StartTracking() {
  if (beginningNextDay > DateTime::Now()) BeginDayAt(beginningNextDay);
  const auto check = [this] { CheckForNewRegularRNDQuest(); };
  const ProfileController& profile = TheProfile();
  // Story quests count against the same limit, so their end can leave room for a small one.
  profile.QuestManager->OnQuestFailed.Add(this, check);
  profile.QuestManager->OnQuestFinished.Add(this, &RegularRNDQuestManager::QuestManagerOnQuestFinished);
  OnQuestFailed.Add(this, check);
  OnQuestFinished.Add(this, check);
  profile.Level->OnLevelChanged.Add(this, check);

  // The rests first: a quest that finishes at once has the free places counted.
  for (const auto& [uniqueId, end] : std::exchange(coolDowns, {})) CreateCoolDownTimer(end, uniqueId);
  // Init() may finish a quest and remove it from ActiveQuests, so the loop uses a separate list.
  for (const Ptr<Quest>& quest : ActiveQuestsNow()) {
    quest->Init();
    quest->StartTracking();
  }
  // Comes last, when the rests and the restored quests are in place to be counted.
  check();
}

void RegularRNDQuestManager::BeginDayAt(DateTime moment) {
  // The timer sets up its successor when it fires, 24 hours on, and the day's count of timed
  // quests starts again from zero.
  Vestra::GameLoad::Instance->TimerManager->MakeTimer(moment)->OnTimer.Add(this, [this] {
    BeginDayAt(DateTime::Now() + TimeSpan::Hours(24));
    expiresQuests = 0;
  });
}

Ptr<RegularRNDQuestDescription> RegularRNDQuestManager::GetQuestDescription(int id) const {
  // Rows are kept after their quest has left ActiveQuests, so they can still be found by id, for
  // instance while its closing window waits in the queue.
  const auto found = questDescriptions.find(id);
  return found == questDescriptions.end() ? nullptr : found->second;
}

// --- New ones

// The last step of a building leaves room in the list.
void RegularRNDQuestManager::QuestManagerOnQuestFinished(int id) {
  const QuestsDB& table = *TheDataBase().QuestsDB;
  const QuestDescription& row = *table.GetQuestDescription(id);
  if (row.EventType != QuestEventType::Special) return;
  const auto isFinished = [](int step) { return TheQuests().IsQuestFinished(step); };
  // The quest that has just ended is already among the finished ones, because QuestManager enters
  // it before raising the event. The last step therefore passes this test.
  if (std::ranges::all_of(table.GetQuestsByEntityId(row.EventId.value()), isFinished))
    CheckForNewRegularRNDQuest();
}

void RegularRNDQuestManager::CheckForNewRegularRNDQuest(std::optional<int> uniqueIdReplace) {
  const ConfigsLib::QuestLimit* limit = PlayersLimit();
  if (!limit) return;
  // Requests without a reply yet are subtracted. Otherwise two checks in quick succession would
  // fill the same place twice.
  const int room = limit->MaxRegularQuests - TheGlobalQuests().QuestsCount() - timedQuestInProgress -
                   simpleQuestInProgress;
  int timedHeld = 0, simpleHeld = 0;
  for (const auto& [id, quest] : ActiveQuests) ++(quest->Description->Time ? timedHeld : simpleHeld);

  // The tightest of three limits counts. With room for 3, one timed quest left for today and two
  // timed places open, the result is 1, and up to 2 places remain for simple quests. A negative
  // limit becomes 0.
  const int timed =
      std::max(0, std::min({room, limit->MaxTimedQPerDay - expiresQuests,
                            limit->MaxRndQTimed - timedHeld - runningCoolDowns - timedQuestInProgress}));
  if (timed > 0) {
    ++expiresQuests;
    // The replaced id goes with one request only, as one ended rest makes way for one quest.
    GetQuests(1, true, uniqueIdReplace);
    GetQuests(timed - 1, true);
  }
  // The count may be negative when the list is overfull; the loop in GetQuests() then does not
  // run.
  GetQuests(std::min(room - timed, limit->MaxRndQSimple - simpleHeld - simpleQuestInProgress), false);
}

void RegularRNDQuestManager::GetQuests(int count, bool timed, std::optional<int> uniqueIdReplace) {
  for (int i = 0; i < count; ++i) {
    // Counted before sending, so that a check made while the reply is pending sees the place as
    // taken. The message is reserved at this point too.
    ++(timed ? timedQuestInProgress : simpleQuestInProgress);
    const auto [character, message] = messages.GetMessage(timed);
    Send(Calls::GiveQuestRequest(timed, character, message, uniqueIdReplace,
                                 {this, [this, timed](const Calls::Given& given) {
                                    // Lowered before the quest starts, because from then on it
                                    // counts as an active one. The other way round, a check during
                                    // the start would count it twice.
                                    --(timed ? timedQuestInProgress : simpleQuestInProgress);
                                    StartNewQuest(New<RegularRNDQuest>(given.Quest, given.Expires));
                                  }}));
  }
}

void RegularRNDQuestManager::StartNewQuest(Ptr<RegularRNDQuest> quest) {
  // The handlers must be there before Init(), which can finish the quest at once. No request
  // announces the beginning, as the server itself gave the quest.
  AddActiveQuest(quest);
  quest->Init();
  UpdateNeeds();
  OnQuestStarted(quest->Id());
  quest->StartTracking();
}

void RegularRNDQuestManager::AddActiveQuest(Ptr<RegularRNDQuest> quest) {
  ActiveQuests[quest->Id()] = quest;
  questDescriptions[quest->Id()] = quest->Row();
  const Ref<RegularRNDQuest> held = quest;
  // Finishing is the one state with steps of its own, but the needed items are gathered again
  // after any change.
  quest->OnChanged.Add(this, [this, held](QuestState state) {
    if (state == QuestState::Finished) QuestFinished(*held);
    UpdateNeeds();
  });
  quest->OnFailed.Add(this, [this, held] { QuestFailed(*held); });
  for (const auto& exercise : quest->Exercises)
    exercise->OnCanRemove.Add(this, &RegularRNDQuestManager::UpdateNeeds);
  ReportOn(*quest);
}

// --- What the server is told

void RegularRNDQuestManager::ReportOn(RegularRNDQuest& quest) {
  // The server knows these quests by UniqueId(), while the maps here use Id(); the two must not be
  // mixed up in requests.
  const Ref<RegularRNDQuest> held = quest;
  quest.OnExerciseFinishedByRemove.Add(this, [held](int index, const Ptr<Resource>& handedIn) {
    const int untold = handedIn->Count() - held->Exercises[index]->PrevActualCount();
    Send(Calls::CollectExerciseRequest(held->UniqueId(), index, untold, handedIn->Count()));
  });
  quest.OnExerciseBought.Add(
      this, [this, held](int index, const OnSkipEventArgs& skip) { ReportSkip(*held, index, skip); });
  quest.OnQuestBought.Add(this,
                          [this, held](const std::vector<int>& indexes, const std::vector<int>& prices) {
                            // A quest bought as a whole is reported as a series of skipped tasks,
                            // unlike a story quest, which has one request for it. Prices and
                            // indexes run in parallel.
                            for (std::size_t i = 0; i < indexes.size(); ++i)
                              ReportSkip(*held, indexes[i], {prices[i], {}});
                          });
  for (int i = 0; i < std::ssize(quest.Exercises); ++i) {
    quest.Exercises[i]->OnItemPriceChanged.Add(this, [id = quest.UniqueId(), i](float price) {
      Send(Calls::UnitCostExerciseRequest(id, i, price));
    });
  }
}

void RegularRNDQuestManager::ReportSkip(const RegularRNDQuest& quest, int index,
                                        const OnSkipEventArgs& skip) const {
  // The 0 stands where story quests pass their promotion.
  Analytics::Instance->TrackBuyExercise(*quest.Exercises[index], skip.SkipCost, QuestType(), quest.UniqueId(),
                                        index, 0, skip.BoosterId);
  Send(Calls::SkipExerciseRequest(quest.UniqueId(), index, skip.SkipCost, skip.BoosterId));
}

// --- Their ends

void RegularRNDQuestManager::QuestFinished(RegularRNDQuest& quest) {
  // The rest begins before the quest leaves the list and before OnQuestFinished is raised. A check
  // called by that event would otherwise take the place for free and fill it without a pause.
  TryCreateCoolDownTimer(quest);
  messages.ClearMessages(quest);
  ActiveQuests.erase(quest.Id());
  Send(Calls::CompleteQuestRequest(quest.UniqueId()));
  // The awards are copied into the handler, because the window may close long after the quest
  // itself is gone. Closing it gives them and checks for new quests once more.
  QuestCompleteWindow::AddWindowToQueue({quest.Id(), {this, [this, awards = quest.Description->Awards] {
                                                        AwardController::Instance->GiveAwards(awards);
                                                        CheckForNewRegularRNDQuest();
                                                      }}});
  OnQuestFinished(quest.Id());
  CityAudioController::Instance->PlaySound(AudioClipType::QuestComplete);
}

void RegularRNDQuestManager::QuestFailed(RegularRNDQuest& quest) {
  // A failed quest rests and gives back its message just as a finished one does, but it brings no
  // window and no awards.
  TryCreateCoolDownTimer(quest);
  messages.ClearMessages(quest);
  Send(Calls::FailQuestRequest(quest.UniqueId()));
  OnQuestFailed(quest.Id());
  ActiveQuests.erase(quest.Id());
  UpdateNeeds();
}

void RegularRNDQuestManager::TryCreateCoolDownTimer(const RegularRNDQuest& ended) {
  // Simple quests need no rest, so their place can be filled again at once.
  if (ended.IsTimed() && PlayersLimit())
    CreateCoolDownTimer(DateTime::Now() + PlayersLimit()->TimedQCooldown(), ended.UniqueId());
}

void RegularRNDQuestManager::CreateCoolDownTimer(DateTime end, int uniqueId) {
  // The place counts as resting from this moment until the timer fires. The counter drops before
  // the check, which then finds the place open and passes on the id of the quest to be replaced.
  ++runningCoolDowns;
  TheProfile().TimerManager->MakeTimer(end)->OnTimer.Add(this, [this, uniqueId] {
    --runningCoolDowns;
    CheckForNewRegularRNDQuest(uniqueId);
  });
}

RegularRNDQuestManager& TheRegularQuests() { return *ProfileController::Instance->RegularRNDQuestManager; }

}  // namespace Ostrel
