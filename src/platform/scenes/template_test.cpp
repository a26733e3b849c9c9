#include "platform/scenes/template.h"

#include <doctest/doctest.h>

#include <map>

#include "platform/content/settings.h"
#include "platform/loop/world.h"
#include "platform/object/described.h"
#include "platform/object/errors.h"

using namespace platform;

namespace {

std::string wakes;

struct Row : Component {
  static void Describe(Description<Row>);
  int number = 0;
};

struct PriceTag {
  static void Describe(Description<PriceTag>);
  int price = 1;
  Ref<Row> row;
};

class TestPanel : public Component {
 public:
  static void Describe(Description<TestPanel>);
  void OnWake() override { wakes += Format("{} has {} rows; ", Object().Name(), rows.size()); }
  void Count() { ++counted; }

  std::string title = "none";
  Color color;
  Vector2 offset;
  Ref<Row> first;
  Ref<SceneObject> head;
  std::vector<Ref<Row>> rows;
  std::vector<PriceTag> tags;
  std::map<std::string, Ref<SceneObject>> byName;
  int counted = 0;
};

DESCRIBE(Row) {
  BASE(Component);
  FIELDS(number);
}
DESCRIBE(PriceTag) { FIELDS(price, row); }
DESCRIBE(TestPanel) {
  BASE(Component);
  FIELDS(title, color, offset, first, head, rows, tags, byName);
  AFTER_READING(Count);
}

constexpr std::string_view panel = R"({
  "position": [1, 2], "scale": 2, "layer": "GameGround",
  "TestPanel": {"title": "Shop", "color": "#FF0000", "offset": [3, 4], "first": "List/A", "head": "Head",
                "rows": ["List/A", "List/B"], "tags": [{"price": 7, "row": "List/B"}], "byName": {"x": "List"}},
  "/Head": {"active": false, "angle": 90},
  "/List": {
    "/A": {"Row": {"number": 1}},
    "/B": {"Row": {"number": 2}, "Row": {"number": 3, "enabled": false}}
  }
})";

struct Stage : World {
  Stage() { wakes.clear(); }
};

struct TestConfig : Counted {
  static void Describe(Description<TestConfig>);
  int size = 1;
  Ptr<Template> view;
};
DESCRIBE(TestConfig) { FIELDS(size, view); }

}  // namespace

TEST_CASE_FIXTURE(Stage, "template: a copy has all that is written, and points into itself") {
  Problems problems;
  const Ptr<Template> stored = Template::Read(panel, "Prefabs/Panel", problems);
  CHECK(problems == Problems());
  CHECK(wakes == "");
  CHECK(stored->Root().Find<TestPanel>()->title == "Shop");

  SceneObject& parent = SceneObject::Make("parent");
  parent.SetPosition({10, 0, 0});
  SceneObject& copy = Instantiate(*stored, &parent);
  CHECK(wakes == "Panel(Clone) has 2 rows; ");
  CHECK(copy.Position() == Vector3{11, 2, 0});
  CHECK(copy.LocalScale() == Vector3{2, 2, 2});
  CHECK(copy.Layer() == LayerNumber("GameGround"));
  CHECK_FALSE(copy.Child(0).IsActive());
  CHECK(copy.Child(0).LocalAngle() == doctest::Approx(90));

  const TestPanel& made = *copy.Find<TestPanel>();
  CHECK(made.color == Color::Hex(0xFF0000));
  CHECK(made.offset == Vector2{3, 4});
  CHECK(made.first == copy.FindChild("List/A")->Find<Row>());
  CHECK(made.head == copy.Child(0));
  CHECK(made.rows[1]->number == 2);
  CHECK(made.rows[1]->HasObject());
  CHECK(made.tags[0].row == made.rows[1]);
  CHECK(made.byName.at("x") == copy.Child(1));
  CHECK(made.counted == 1);
  const auto rows = copy.FindChild("List/B")->FindAll<Row>();
  CHECK(rows[1]->number == 3);
  CHECK_FALSE(rows[1]->IsActive());
}

TEST_CASE_FIXTURE(Stage, "template: the ways to place a copy") {
  Problems problems;
  const Ptr<Template> stored =
      Template::Read(R"({"position": [1, 0], "Row": {}, "Row": {"number": 5}})", "a", problems);
  SceneObject& parent = SceneObject::Make("parent");
  parent.SetPosition({10, 0, 0});
  CHECK(Instantiate(*stored).Position() == Vector3{1, 0, 0});
  CHECK(Instantiate(*stored, &parent, Keep::World).Position() == Vector3{1, 0, 0});
  CHECK(Instantiate(*stored, Vector3{4, 4, 4}, Quaternion(), &parent).Position() == Vector3{4, 4, 4});
  const Row& second = *stored->Root().FindAll<Row>()[1];
  const Row& copy = Instantiate(second, &parent);
  CHECK(copy.number == 5);
  CHECK(copy.Object().Parent() == &parent);
}

TEST_CASE_FIXTURE(Stage, "template: faults name their place, and the rest stands") {
  Problems problems;
  const Ptr<Template> stored = Template::Read(R"({
  "TestPanell": {"title": "x"},
  "TestPanel": {"titel": "x", "first": "Lost", "offset": [1, 2]},
  "/Row": {"Row": {"number": 4}, "positoin": [1, 2]},
  "PriceTag": {},
  "/Close": {"Button": {"clicked": [".Clsoe 3"]}}
})",
                                              "bad", problems);
  const Problems expected = {
      "bad.json:2:17 there is no class TestPanell; did you mean \"TestPanel\"?",
      "bad.json:4:46 objects have no \"positoin\"; did you mean \"position\"?",
      "bad.json:5:15 PriceTag is no component",
      "bad.json:3:26 TestPanel.titel: TestPanel has no such field; did you mean \"title\"?",
      "bad.json:3:40 TestPanel.first: there is no object \"Lost\"",
      "bad.json:6:37 Button.clicked[0]: there is no operation Clsoe; did you mean \"Close\"?",
  };
  CHECK(problems == expected);
  CHECK(stored->Root().Find<TestPanel>()->offset == Vector2{1, 2});
  CHECK(stored->Root().FindChild("Row")->Find<Row>()->number == 4);
  CHECK_THROWS(Template::Read("{", "broken", problems));
  CHECK_FALSE(Template::Load("NoSuchTemplate"));
}

TEST_CASE_FIXTURE(Stage, "template: one uses another and changes it") {
  const GivenContent row(
      "templates/Common/Row.json",
      R"({"Row": {"number": 1}, "/Inside": {"Row": {"number": 2}, "TestPanel": {"first": ""}}})");
  const GivenContent list("templates/List.json", R"({
    "/First": {"use": "Common/Row", "Row": {"number": 7}, "/Inside": {"angle": 90}},
    "/Second": {"use": "Common/Row", "Row": {}, "Row": {"number": 9}}
  })");
  const Ptr<Template> used = Template::Load("List");
  CHECK(Template::Load("List") == used);
  const SceneObject& first = used->Root().Child(0);
  CHECK(first.Name() == "First");
  CHECK(first.FindAll<Row>().size() == 1);
  CHECK(first.Find<Row>()->number == 7);
  CHECK(first.Child(0).Find<Row>()->number == 2);
  CHECK(first.Child(0).LocalAngle() == doctest::Approx(90));
  CHECK(first.Child(0).Find<TestPanel>()->first == first.Find<Row>());
  CHECK(used->Root().Child(1).FindAll<Row>()[1]->number == 9);

  const GivenContent circle("templates/Circle.json", R"({"/Again": {"use": "Circle"}})");
  CHECK_THROWS(Template::Load("Circle"));
}

TEST_CASE_FIXTURE(Stage, "template: settings are shared") {
  const GivenContent view("templates/View.json", "{}");
  const GivenContent config("settings/Config.json", R"({"size": 5, "view": "View"})");
  const auto settings = LoadSettings<TestConfig>("Config");
  CHECK(settings->size == 5);
  CHECK(settings->view->Name() == "View");
  CHECK(LoadSettings<TestConfig>("Config") == settings);
  CHECK_FALSE(LoadSettings<TestConfig>("None"));
}

TEST_CASE_FIXTURE(Stage, "template: all that ship are sound and can be copied") {
  for (const std::string_view folder : {"templates/", "scenes/"}) {
    for (const std::string& file : ContentNames(folder)) {
      if (!file.ends_with(".json")) continue;
      Problems problems;
      const std::string path = file.substr(folder.size(), file.size() - folder.size() - 5);
      const Ptr<Template> stored = Template::Read(*ReadContent(file), path, problems);
      for (const std::string& problem : problems) FAIL_CHECK(problem);
      CHECK(CopyTree(stored->Root())->ChildCount() == stored->Root().ChildCount());
      Sweep();
    }
  }
}
