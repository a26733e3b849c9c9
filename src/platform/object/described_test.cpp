#include "platform/object/described.h"

#include <doctest/doctest.h>

#include <filesystem>

#include "platform/loop/world.h"
#include "platform/object/content.h"
#include "platform/object/template.h"
#include "platform/ui/button.h"

using namespace platform;

namespace {

// Which object a call reaches may depend on where a copy will stand; here it is enough that some class has
// the operation.
std::string FaultOf(const TemplateCall& call) {
  std::string text;
  call.Spell(text);
  const auto name = text.substr(text.find('.') + 1, text.find(' ') - text.find('.') - 1);
  std::vector<std::string_view> known;
  for (const Class* described : AllClasses()) {
    if (described->FindOperation(name)) return {};
    for (const Operation& operation : described->Operations()) known.push_back(operation.name);
  }
  return Format("there is no operation {}{}", name, Suggestion(name, known));
}

void CheckCalls(const SceneObject& object, std::string_view file, Problems& problems) {
  for (const Ptr<Component>& component : object.Components()) {
    const Class& described = *ClassOf(*component);
    for (const Field& field : described.Fields()) {
      if (field.type != &typeOf<TemplateCalls>) continue;
      for (const TemplateCall& call : *static_cast<const TemplateCalls*>(field.In(component.Get()))) {
        const std::string fault = FaultOf(call);
        if (!fault.empty())
          problems.push_back(
              Format("{}.json {} {}.{}: {}", file, object.PathText(), described.Name(), field.text, fault));
      }
    }
  }
  for (const Ptr<SceneObject>& child : object.Children()) CheckCalls(*child, file, problems);
}

void Check(std::string_view json, std::string_view path, Problems& problems) {
  const auto read = Template::Read(json, path, problems);
  CheckCalls(read->Root(), path, problems);
}

}  // namespace

TEST_CASE_FIXTURE(World, "every described class can make its table") {
  for (const Class* described : AllClasses()) {
    CHECK(FindClass(described->FullName()) == described);
    for (const Field& field : described->Fields()) {
      const Type* type = field.type;
      while (type->item) type = type->item;
      if (type->names) CHECK(!type->names().Entries().empty());
    }
  }
}

TEST_CASE_FIXTURE(World, "faults of templates are told with their places") {
  Problems problems;
  Check("{\"Button\": {\"clikced\": []},\n\"/Close\": {\"Button\": {\"clicked\": [\".Clsoe 3\"]}}}", "Panel",
        problems);
  REQUIRE(problems.size() == 2);
  CHECK(problems[0].starts_with("Panel.json:1:"));
  CHECK(problems[0].ends_with("Button.clikced: Button has no such field; did you mean \"clicked\"?"));
  CHECK(problems[1].starts_with("Panel.json Panel/Close Button.clicked: there is no operation Clsoe"));
}

TEST_CASE_FIXTURE(World, "all templates are free of faults") {
  const std::filesystem::path folder = "content/templates";
  if (!std::filesystem::exists(folder)) return;
  Problems problems;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".json") continue;
    const auto path = file.path().lexically_relative(folder).replace_extension().generic_string();
    const auto text = ReadContent("templates/" + path + ".json");
    REQUIRE(text);
    Check(*text, path, problems);
  }
  for (const std::string& problem : problems) FAIL_CHECK(problem);
}
