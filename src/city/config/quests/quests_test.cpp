/*
 * Loads small XML tables through QuestWorld and checks what becomes of them: which quests remain,
 * which icons and holders they get, what is refused and which texts are shown. Failures that a
 * case expects are collected with TakeErrors or TakeReasons and compared there. Ids that a case
 * does not define itself, such as building 21 or item 101, come from the tables that TablesWorld
 * provides.
 */
#include "city/config/quests/quests_db.h"

#include "city/config/database/testing.h"
#include "city/config/languages/localization.h"

using namespace platform;
using namespace Ostrel;

namespace {

struct QuestWorld : TablesWorld {
  // The upgrades are loaded empty together with the quests, so no upgrade row refers to a quest
  // that the case leaves out.
  void LoadQuests(std::string_view quests) {
    Load({{"quests_mob.xml", Format("<Quests>{}</Quests>", quests)},
          {"quest_upgrade.xml", "<questUpgrade/>"}});
  }
  // A quest with one exercise, and with more of its own.
  static std::string Quest(int id, std::string_view exercise, std::string_view more = {}) {
    // Personage and icon are filled in because a quest with a visible window raises without them.
    // The second argument lands inside the exercise, the third beside the list of exercises.
    return Format(
        "<quest "
        "id=\"{}\"><personage>mayor</personage><icon>i</icon><awards/><exercises><exercise>{}</exercise>"
        "</exercises>{}</quest>",
        id, exercise, more);
  }
};

// Makes a task directly, without a quest around it, so texts can be tried for types and ids that
// no table contains.
Ptr<ExerciseDescription> Task(ExerciseType type, std::optional<int> value, int itemId = 0,
                              std::string locKey = {}) {
  return New<ExerciseDescription>(type, value, itemId, std::nullopt, false, std::move(locKey), "", true, "",
                                  false);
}

}  // namespace

TEST_CASE_FIXTURE(QuestWorld, "a quest that is out of use takes along those that follow from it") {
  // Quest 1 is deprecated and takes 2 and 3 along. Quest 4 also names 1, but as its second parent,
  // which does not count; its first parent is 5, which leads back to 4. So 4 and 5 remain.
  LoadQuests(Quest(1, "", "<deprecated>1</deprecated>") + Quest(2, "", "<parent>1</parent>") +
             Quest(3, "", "<parent>2</parent>") + Quest(4, "", "<parent>5</parent><parent>1</parent>") +
             Quest(5, "", "<parent>4</parent>"));
  CHECK(tables.QuestsDB->Quests.size() == 2);
  CHECK((tables.QuestsDB->GetQuestDescription(4) && tables.QuestsDB->GetQuestDescription(5)));
}

TEST_CASE_FIXTURE(QuestWorld, "quests show what they ask for, and stand where they are held") {
  LoadQuests(Quest(1, "<type>make_production</type><itemId>2101</itemId>", "<eventId>5</eventId>") +
             Quest(2, "<type>make_production</type><itemId>9801</itemId><icon>own</icon>",
                   "<event>special</event><eventId>5</eventId>") +
             Quest(3, "<type>collect_items</type><itemId>101</itemId>") +
             Quest(4, "<type>have_building</type><itemId>21</itemId>", "<questholder>1</questholder>") +
             Quest(5, "<type>open_location</type><itemId>1</itemId>", "<questholder>1</questholder>"));
  const QuestsDB& quests = *tables.QuestsDB;
  const auto icon = [&](int quest) { return quests.Quests.Get(quest).Exercises.front()->Icon; };
  CHECK(icon(1) == "rolls");
  // Building 98 does not exist, so no icon is found for production 9801 and the configured one
  // stays.
  CHECK(icon(2) == "own");
  CHECK(icon(3) == "plank");
  // Quest 1 has the same event id but no special event, so it is left out.
  CHECK(quests.GetQuestsByEntityId(5) == std::vector{2});
  CHECK(quests.GetQuestHolderIdByEntityId(21) == 4);
  // The exercise says location 1, and the holder is found under the name of that location.
  CHECK(quests.GetQuestHolderDescriptionByLocation("valley")->Id == 5);
  CHECK(quests.GetQuestTargetIdByQuestHolder(5) == 1);
  // Quest 3 is not a quest holder, so it has no target although its exercise has an item id.
  CHECK(!quests.GetQuestTargetIdByQuestHolder(3));

  // Quest 2 loads without trouble and fails only here, because of its missing building. The other
  // quests add nothing to the log.
  CHECK_THROWS_AS(quests.Validate(), ValidateException);
  CHECK(TakeErrors() == std::vector<std::string>{"Quest 2. Exercise 0. Described entity 98, doesn't exist."});
}

TEST_CASE_FIXTURE(QuestWorld, "a quest whose window would be empty cannot be used") {
  const auto award = "<awards><resource/></awards>";
  const auto check = [&](std::string_view content) {
    LoadQuests(Format("<quest id=\"7\"><exercises/>{}</quest>", content));
  };
  constexpr std::string_view hidden =
      "<customCompleteWindow>full_screen_award</customCompleteWindow><questWindowHidden>1</"
      "questWindowHidden>";
  // With the quest window hidden and a full screen award, neither personage nor icon is needed,
  // and a single award is accepted.
  check(std::string(hidden) + award);
  CHECK_THROWS(check("<awards/><icon>i</icon>"));
  CHECK_THROWS(check("<awards/><personage>mayor</personage>"));
  // Here the awards element is absent altogether; the two checks before had an empty one, which is
  // allowed.
  CHECK_THROWS(check("<icon>i</icon><personage>mayor</personage>"));
  CHECK_THROWS(check(std::string(hidden) + "<awards><resource/><resource/></awards>"));
  // One reason for each refused load, in the order of the checks above.
  const auto errors = TakeReasons();
  REQUIRE(errors.size() == 4);
  CHECK(errors[0].contains("No personage for quest 7"));
  CHECK(errors[1].contains("No icon for quest 7"));
  CHECK(errors[2].contains("awards is missing"));
  CHECK(errors[3].contains("Multiple awards not supported in FullScreenAward window for quest 7"));
}

TEST_CASE_FIXTURE(QuestWorld, "tasks say what is to be done, and how") {
  Load();
  using enum ExerciseType;
  // The texts are compared by a part of them, so the wording around the name or number may change
  // without breaking the case.
  const struct {
    Ptr<ExerciseDescription> task;
    std::string_view text;
  } tasks[] = {
      {Task(BuildBuilding, 1, 11), "cottage"},
      {Task(MakeProduction, 2, 2101), "rolls"},
      {Task(CollectItems, 3, 101), "planks"},
      {Task(CollectMoney, 100), "100"},
      {Task(CompleteQuest, 1, 101), "first guests"},
      {Task(CraftStart, 1, 0, "#OK"), "OK"},
      {Task(CollectItems, 3, 9999), ""},
  };
  for (const auto& [task, text] : tasks) {
    INFO(ToText(task->Type));
    CHECK(task->GetDescriptionText().contains(text));
  }
  // The same type had its own key in the table above. Without one it falls back to the name of the
  // type and logs a single error.
  CHECK(Task(CraftStart, 1)->GetDescriptionText() == "CraftStart");
  CHECK(TakeErrors().size() == 1);

  // The task is a temporary, but the returned hint holds a pointer to it, so it can still be
  // called afterwards.
  const auto hint = [](ExerciseType type, int itemId) { return Task(type, 1, itemId)->GetActionHintText(); };
  CHECK(hint(BuildBuilding, 11)().contains("Cottage"));
  CHECK(hint(CollectItems, 101)().contains("Sawmill"));
  // No hint for two reasons: the first type has none, and the item of the second task is unknown.
  CHECK_FALSE(hint(CompleteOrder, 0));
  CHECK_FALSE(hint(CollectItems, 9999));
}

TEST_CASE_FIXTURE(QuestWorld, "things have names by their ids") {
  // Item 5 stands for entity 11, so its tag is expected to be that of the building and not one of
  // its own.
  Load({{"items.xml",
         R"(<items><item id="5"><type>exterior_item</type><entityId>11</entityId></item></items>)"},
        {"productions.xml", "<items/>"}});
  // Ids on both sides of the borders between kinds: 1001 is still a road and 1002 already a decor,
  // while 41999 belongs to no kind and gives the bare number, unlike 42000.
  const std::pair<int, std::string_view> names[] = {
      {999, "#BUILDING_999"}, {1001, "#ROAD_1001"},    {1002, "#DECOR_1002"}, {3000, "#MAPOBJECT_3000"},
      {4000, "4000"},         {30000, "#DECOR_30000"}, {41999, "41999"},      {42000, "#BUILDING_42000"}};
  for (const auto& [id, name] : names) CHECK(Localization::GetEntityNameTag(id) == name);
  CHECK(Localization::GetResourceTag(AwardType::item, 5) == "#BUILDING_11");
  // Asked by resource type, the same item gives the translated name instead of the tag.
  CHECK(Localization::GetResourceTag(ItemResourceType(5)) == "Cottage");
  CHECK(Localization::GetResourceTag(AwardType::chest).empty());
  CHECK(Localization::GetCharacterNameTag("mayor") == "#CHARACTER_MAYOR_FIRST_NAME");
  CHECK(Localization::GetTillDate(DateTime(2024, 3, 5)) == "until March 5");
}
