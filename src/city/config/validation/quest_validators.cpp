/*
 * Checks what quests ask for, in the loaded tables and in the XML files of random quests, and
 * corrects two kinds of mistakes in the source files. Findings that can be corrected gather in
 * Fixables during the check, and a fix step afterwards edits quests_mob.xml or items.xml and saves
 * it; the loaded tables stay as they are. RandomQuestsFile reads random quests for two validators:
 * it hands each usable collect_items exercise to a callback and remembers whether the file had
 * faults.
 */
#include "city/config/validation/quest_validators.h"

#include <algorithm>
#include <pugixml.hpp>

#include "city/config/database/content_loader.h"
#include "city/config/database/data_base_controller.h"
#include "city/config/validation/source_xml.h"
#include "core/time/step_timing.h"
#include "platform/files/files.h"

namespace Ostrel {

using namespace platform;
using Vestra::SimpleLogProfiler;

namespace {

std::string BaseXmlPath() { return SourceContentLoader::ConfigPath() + "/"; }

constexpr std::string_view QUEST_MOB_XML = "quests_mob.xml";

}  // namespace

// --- Productions that would be handed in

void MakeProductionRemoveFlagChecker::ValidateInternal() {
  for (const auto& [id, quest] : QuestsDb.Quests) {
    for (const Ptr<ExerciseDescription>& exercise : quest->Exercises) {
      if (exercise->Type == ExerciseType::MakeProduction && exercise->Remove)
        LogFixable(New<MakeProductionWrongFlagFail>(id));
    }
  }
  // Fix opens and saves the source file, so it runs only when something was found.
  if (!Fixables.empty()) Fix();
}

void MakeProductionRemoveFlagChecker::Fix() {
  SourceXml file(BaseXmlPath().append(QUEST_MOB_XML));
  for (const Ptr<Fail>& fail : Fixables) {
    const int quest = static_cast<const FailAbout&>(*fail).Id;
    for (auto exercise : file.Row(quest).child("exercises").children()) {
      // remove_child is test and change in one: it returns false when there was no flag. The type
      // is compared first, so other exercises of the quest keep theirs.
      if (TrimmedText(exercise.child("type")) != "make_production" || !exercise.remove_child("remove"))
        continue;
      LogFixNotice(New<MakeProductionRemoveFlagFix>(std::to_string(quest)));
      Log("automatically removed <remove> flag (which was set to TRUE) from 'MakeProduction' exercise of "
          "quest {}",
          quest);
    }
  }
  file.Save();
}

// --- Files with random quests: "quests" of "complexity" of "exercise"

namespace {

// An exercise that asks for items.
struct RandomExercise {
  Ptr<ItemData> item;
  int maxValue = 0;
  std::string place;
};

// Whatever else is wrong goes to the log, and the file does not count as valid.
class RandomQuestsFile {
 public:
  RandomQuestsFile(std::string path, const ItemsDB& items, bool needsMaxValue)
      : path_(std::move(path)), items_(items), needsMaxValue_(needsMaxValue) {
    std::ranges::replace(path_, '\\', '/');
  }

  bool IsValid() const { return isValid_; }

  // Calls check for each exercise that asks for an existing item. A missing file or outer node
  // ends the reading with a fault; a bad exercise is logged and skipped, and the rest are still
  // read. IsValid has its final answer only after this.
  void ForEachExercise(auto check) {
    if (!FileExists(path_)) {
      return Fault(
          "has disappeared AFTER the validator checks start.\n(the file was moved, removed, renamed or some "
          "other (unknown) issue occured).\nIt is fatal.\nPlease make sure you have all files in place and "
          "restart convertion process.");
    }
    const SourceXml file(path_);
    const auto isNamed = [](std::string_view name) {
      return [name](pugi::xml_node node) { return name == node.name(); };
    };
    const auto root = file.Root();
    // find_node looks only below its node, so the root itself is tried first.
    const auto quests = isNamed("quests")(root) ? root : root.find_node(isNamed("quests"));
    if (!quests) return Fault("unable to find 'quests' xml-node");
    auto complexity = quests.find_node(isNamed("complexity"));
    if (!complexity)
      return Fault("unable to find any 'complexity' xml-node (inside of the 'quests' xml-node)");
    // Starts at the first complexity found at any depth, then takes only its later siblings.
    for (; complexity; complexity = complexity.next_sibling("complexity")) {
      for (const auto exercise : complexity.children("exercise")) {
        if (const auto asked = Read(exercise, file.PlaceOf(exercise))) check(*asked);
      }
    }
    Log("{} :checks complete", path_);
  }

 private:
  void Fault(std::string_view what, std::string_view place = {}) {
    LogError("{}file {}: {}", place, path_, what);
    isValid_ = false;
  }

  std::optional<RandomExercise> Read(pugi::xml_node exercise, const std::string& place) {
    const auto has = [&](const char* field) {
      if (exercise.child(field)) return true;
      Fault(Format("one of the exercises dos not contain '{}' field", field), place);
      return false;
    };
    // An exercise without a type is a fault, while one of another type is just skipped.
    if (!has("type") || TrimmedText(exercise.child("type")) != "collect_items") return {};
    if (!has("itemId") || (needsMaxValue_ && !has("maxValue"))) return {};
    const int id = NumberIn(exercise.child("itemId"));
    const Ptr<ItemData> item = items_.GetItemData(id);
    if (!item) {
      LogError("{}file {} references item {} which doesn't exists", place, path_, id);
      isValid_ = false;
      return {};
    }
    return RandomExercise{item, needsMaxValue_ ? NumberIn(exercise.child("maxValue")) : 0, place};
  }

  std::string path_;
  const ItemsDB& items_;
  const bool needsMaxValue_;
  bool isValid_ = true;
};

// "bingo*.xml" in the folder, sorted.
std::vector<std::string> FilesLike(const std::string& folder, std::string_view mask) {
  // For bingo*.xml the start is "bingo" and the end is ".xml". The mask needs a star: without one
  // both parts would be the whole mask.
  const std::size_t star = mask.find('*');
  const std::string_view start = mask.substr(0, star), end = mask.substr(star + 1);
  std::vector<std::string> files;
  for (const std::string& name : FilesIn(folder)) {
    // The length check keeps start and end from sharing characters: ab*ba must not match aba.
    if (name.size() >= start.size() + end.size() && name.starts_with(start) && name.ends_with(end))
      files.push_back(InFolder(folder, name));
  }
  return files;
}

}  // namespace

void Qvd12849::ValidateInternal() {
  const SimpleLogProfiler timing("QVD-12849");
  // The price check has no use for maxValue, so its absence is no fault here.
  RandomQuestsFile file(BaseXmlPath() + "promotion_quests/Random_quests.xml", itemsDb, false);
  file.ForEachExercise([&](const RandomExercise& exercise) {
    if (exercise.item->CashPrice <= 0) LogError(New<Qvd12849Fail>(exercise.item->Id), exercise.place);
  });
  Valid &= file.IsValid();
}

// --- Items of quests

void QuestsItemReferenceValidator::ValidateInternal() {
  CheckQuestItems();
  CheckRandomQuests();
  // Comes after both checks, so that an item short in several places can be raised once to the
  // highest demand.
  if (!Fixables.empty()) FixLimits();
}

void QuestsItemReferenceValidator::CheckQuestItems() {
  for (const auto& [id, quest] : questsDb.Quests) {
    for (const Ptr<ExerciseDescription>& exercise : quest->Exercises)
      if (exercise->Type == ExerciseType::CollectItems) CheckExercise(id, *exercise);
  }
  Log("{}quests.xml :checks complete", BaseXmlPath());
}

void QuestsItemReferenceValidator::CheckExercise(int quest, const ExerciseDescription& exercise) {
  const std::string source = Format("quests.xml:quest{}", quest);
  const int id = exercise.ItemId;
  const SourceElement asked{QUEST_MOB_XML, quest, "itemId", std::to_string(id)};
  const Ptr<ItemData> item = itemsDb.GetItemData(id);
  if (!item) {
    // Spelled with its namespace because the validator's own LogError, which takes a finding,
    // would hide it. Valid is set by hand here.
    platform::LogError("{}Quest {} references item {} which doesn't exists", asked.Place(), quest, id);
    Valid = false;
    return;
  }
  // An exercise without a Value compares as smaller and passes.
  if (exercise.Value > item->Limit) LogFixable(New<ItemLimit>(id, *exercise.Value, source));
  // Crafted items need a recipe, and dropped, earned or ticket items need a drop. Items from other
  // sources are not checked further.
  switch (item->Source) {
    case ItemSource::Craft:
    case ItemSource::PromotionCraft:
      if (!craftDb.GetCraftByItemId(id)) LogError(New<FindTicketFail>(id, source), asked.Place());
      break;
    case ItemSource::Drop:
    case ItemSource::Earn:
    case ItemSource::Ticket:
    case ItemSource::FriendDrop:
      if (!HasItemDrop(id, TheDataBase().EntitiesDB)) LogError(New<FindItemFail>(id, source), asked.Place());
      break;
    default:
      break;
  }
}

void QuestsItemReferenceValidator::CheckRandomQuests() {
  const SimpleLogProfiler timing("CheckAllRandomQuestsXmlItems");
  std::vector<std::string> files = FilesLike(BaseXmlPath(), "bingo*.xml");
  std::ranges::move(FilesLike(BaseXmlPath() + "promotion_quests", "*.xml"), std::back_inserter(files));
  // Added only if it exists, as RandomQuestsFile treats a missing file as a fault.
  if (const std::string random = BaseXmlPath() + "quests_mob_rnd.xml"; FileExists(random))
    files.push_back(random);
  for (const std::string& path : files) {
    RandomQuestsFile file(path, itemsDb, true);
    file.ForEachExercise([&](const RandomExercise& exercise) {
      if (exercise.item->Limit >= exercise.maxValue) return;
      LogFixable(New<ItemLimit>(exercise.item->Id, exercise.maxValue, path.substr(path.rfind('/') + 1)));
    });
    // An earlier failure stays even when a later file is valid.
    Valid &= file.IsValid();
  }
}

void QuestsItemReferenceValidator::FixLimits() {
  SourceXml file(BaseXmlPath() + "items.xml");
  for (const Ptr<Fail>& fail : Fixables) {
    // The cast holds because both LogFixable calls of this validator pass an ItemLimit.
    const auto& missing = static_cast<const ItemLimit&>(*fail);
    const std::string id = std::to_string(missing.Id), newLimit = std::to_string(missing.Limit);
    Log("Update limit for item #{}; newLimit = {}", id, newLimit);
    auto item = file.Row(missing.Id);
    auto limit = item.child("limit");
    if (!limit) limit = item.append_child("limit");
    // Copied before the new text is set, since child_value points into the document. It is empty
    // when the limit was just added.
    const std::string oldLimit = limit.child_value();
    limit.text().set(newLimit.c_str());
    LogFixNotice(New<LimitFix>(id, oldLimit, newLimit));
  }
  file.Save();
}

}  // namespace Ostrel
