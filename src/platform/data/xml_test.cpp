#include "platform/data/xml.h"

#include <doctest/doctest.h>

#include <optional>
#include <set>

#include "platform/object/errors.h"

using namespace platform;

namespace {

ENUM(ResourceType, money, needItem XML("need_item"), nothing XML(""));

struct DbResource {
  static void Describe(Description<DbResource>);
  ResourceType Type = ResourceType::money;
  int Count = -1;
  std::string Text;
};
struct DbProduction {
  static void Describe(Description<DbProduction>);
  int Id = 0;
  std::vector<DbResource> IncomingResources;
  std::optional<int> Time;
  float Speed = 0;
  bool IsStatic = false;
  std::string LocKey = "none";
  std::vector<int> Levels;
  std::set<std::string> Tags;
  DbResource Price;
  int cache = 5;
};
struct DbProductions {
  static void Describe(Description<DbProductions>);
  std::vector<DbProduction> Productions;
};

DESCRIBE(DbResource) {
  FIELD(Type).Named("type").AsAttribute();
  FIELD(Count).Named("count").AsAttribute();
  FIELD(Text).AsText();
}
DESCRIBE(DbProduction) {
  SMALL_FIRST_LETTERS();
  FIELD(Id).AsAttribute();
  FIELD(IncomingResources).Items("incoming", "resource");
  FIELDS(Time, Speed, LocKey);
  FIELD(IsStatic).Named("static");
  FIELD(Levels).Elements("level");
  FIELDS(Tags, Price);
  FIELD(cache).NotInText();
}
DESCRIBE(DbProductions) { FIELD(Productions).Elements("production"); }

}  // namespace

TEST_CASE("rows are read from XML by their descriptions") {
  const auto table = FromXml<DbProductions>(R"(<?xml version="1.0"?>
<productions xmlns:xsi="http://www.w3.org/2001/XMLSchema-instance">
  <production id="7" name="unknown">
    <incoming>
      <resource type="need_item" count="+3">two &amp; <!-- cut --><![CDATA[<three>]]></resource>
      <other/>
      <resource type=""/>
    </incoming>
    <level>1</level>
    <time> 40 </time>
    <level>2</level>
    <speed>1e-2</speed>
    <static>1</static>
    <locKey/>
    <tags><string>b</string><string>a</string><string>b</string></tags>
    <price count="9"/>
    <cache>6</cache>
  </production>
  <production id="8"><time xsi:nil="true"/><LocKey>case matters</LocKey></production>
</productions>)",
                                            {.root = "productions"});
  REQUIRE(table.Productions.size() == 2);
  const auto& row = table.Productions[0];
  CHECK(row.Id == 7);
  REQUIRE(row.IncomingResources.size() == 2);
  CHECK(row.IncomingResources[0].Type == ResourceType::needItem);
  CHECK(row.IncomingResources[0].Count == 3);
  CHECK(row.IncomingResources[0].Text == "two & <three>");
  CHECK(row.IncomingResources[1].Type == ResourceType::nothing);
  CHECK(row.Time == 40);
  CHECK(row.Speed == 0.01f);
  CHECK(row.IsStatic);
  CHECK(row.LocKey == "");
  CHECK(row.Levels == std::vector{1, 2});
  CHECK(row.Tags == std::set<std::string>{"a", "b"});
  CHECK(row.Price.Count == 9);
  CHECK(row.cache == 5);
  CHECK(!table.Productions[1].Time);
  CHECK(table.Productions[1].LocKey == "none");
}

TEST_CASE("a text in XML may come in pieces") {
  CHECK(FromXml<std::string>("<a>one<!-- and -->two<![CDATA[<3]]><b>not</b>!</a>") == "onetwo<3!");
  CHECK(FromXml<std::string>("<a><![CDATA[one]]>two</a>") == "onetwo");
}

TEST_CASE("faults in XML are told with their places") {
  Problems problems;
  FromXml<DbProductions>(R"(<productions>
  <production id="x"><incoming><resource type="needitem"/></incoming>
    <tiem>3</tiem><static>yes</static></production></productions>)",
                         {.allNamesKnown = true, .problems = &problems, .file = "p.xml"});
  const char* expected[] = {
      "p.xml:2:4 DbProduction.id: \"x\" does not fit here",
      "p.xml:2:33 DbResource.type: there is no value \"needitem\"; did you mean \"need_item\"?",
      "p.xml:3:6 DbProduction.tiem: DbProduction has no such field; did you mean \"time\"?",
      "p.xml:3:20 DbProduction.static: \"yes\" does not fit here",
  };
  REQUIRE(problems.size() == std::size(expected));
  for (std::size_t i = 0; i < problems.size(); ++i) CHECK(problems[i] == expected[i]);

  CHECK_THROWS_WITH(FromXml<DbProductions>("<a>\n<b></a>"), "2:6 Start-end tags mismatch");
  CHECK_THROWS_WITH(FromXml<DbProductions>("<a/>", {.root = "b"}),
                    "1:2 the first element should be \"b\", not \"a\"");
  CHECK_THROWS_AS(FromXml<DbProductions>(""), Error);
}
