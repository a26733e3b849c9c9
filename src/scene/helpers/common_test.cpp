/*
 * Checks the helpers for amounts, fades, enumerations, lists and maps by what an observer would
 * notice. Subscriptions record the values or removals that are told, and Run or Frame moves time
 * on, so that jobs can be looked at halfway as well as at their end. The jobs belong to the
 * fixture's process. Errors that a helper logs are taken and compared as whole lists, so an
 * unexpected extra one fails too.
 */
#include <map>

#include "core/constants/merge_game.h"
#include "platform/loop/world.h"
#include "platform/ui/graphics/image.h"
#include "platform/ui/graphics/text.h"
#include "scene/fades.h"
#include "scene/helpers/collections.h"
#include "scene/helpers/counting.h"
#include "scene/helpers/visibility.h"

using namespace platform;
using namespace Vestra;

TEST_CASE("short texts for amounts cut off what is too little to show") {
  // Amounts are cut, not rounded: 999999 is 999.999 thousands and stays at 999.9k instead of
  // reaching 1m. A negative amount fits none of the units and is written out with separators.
  for (const auto& [amount, text] : std::vector<std::pair<int, std::string>>{{999, "999"},
                                                                             {1000, "1k"},
                                                                             {1234, "1.2k"},
                                                                             {1550, "1.5k"},
                                                                             {1999, "1.9k"},
                                                                             {999999, "999.9k"},
                                                                             {1000000, "1m"},
                                                                             {1234567, "1.2m"},
                                                                             {2147483647, "2.1b"},
                                                                             {-5000, "-5,000"}}) {
    CHECK(AppCommonUtils::ToCostString(amount) == text);
  }
}

TEST_CASE_FIXTURE(World, "an amount counts up or down to its end") {
  const auto counted = [this](int from, int to, float duration, float seconds) {
    ObscuredIntReactiveProperty coins(from);
    std::string told;
    coins.Subscribe(Process(), [&](int now) { told += Format("{} ", now); });
    AppCommonUtils::Anim(coins, to, duration, Process());
    Run(seconds);
    // Closed while `told` still exists, since the subscription refers to it. In the call that goes
    // to 100 the counting is only at 50 by now.
    coins.Close();
    return told;
  };
  // The pause is 1 / 5 = 0.2 seconds and the step 1. The final Set to 5 changes nothing and is not
  // told again.
  CHECK(counted(0, 5, 1, 1.1f) == "0 1 2 3 4 5 ");
  // A pause of 0.4 seconds makes steps of 2. Two of them reach 4 after 0.8 seconds, and the rest
  // follows at once, so 5 is there before 0.9.
  CHECK(counted(0, 5, 2, 0.9f) == "0 2 4 5 ");
  // The way is -30, and 9 / -30 is less than the shortest pause, so 0.1 seconds and steps of -3
  // apply: ten steps, one second.
  CHECK(counted(30, 0, 9, 1.1f) == "30 27 24 21 18 15 12 9 6 3 0 ");
  CHECK(counted(0, 100, 0, 0.55f) == "0 10 20 30 40 50 ");
  CHECK(counted(7, 7, 1, 0.2f) == "7 ");

  const Property<bool> shown(true);
  CHECK_FALSE(AppCommonUtils::WaitUntil(shown, true).OwnedBy(Process())->Running());
  const Ptr<Job> wait = AppCommonUtils::WaitUntil(shown, false).OwnedBy(Process());
  CHECK(wait->Running());
  // Share gives a second handle on the same value, which can be set although `shown` is const. The
  // wait ends within Set, without a frame in between.
  Property<bool>(shown.Share()).Set(false);
  CHECK_FALSE(wait->Running());
}

TEST_CASE_FIXTURE(World, "what fades away is switched off, unless it comes back meanwhile") {
  SceneObject& object = SceneObject::Make();
  object.Add<RectTransform>();
  const Ref<Image> image = object.Add<Image>();
  AppCommonUtils::Fade(image, false, 0.2f).OwnedBy(Process());
  Run(0.1f);
  CHECK(image->GetColor().a < 0.9f);
  // Starts while the fade to nothing is half done. The 0.3 seconds that follow outlast both, so
  // the older fade would have had time to switch the object off.
  AppCommonUtils::Fade(image, true, 0.2f).OwnedBy(Process());
  Run(0.3f);
  CHECK(object.IsActive());
  CHECK(image->GetColor().a == 1);
  AppCommonUtils::Fade(image, 0.5f, false, 0.1f).OwnedBy(Process());
  Run(0.2f);
  CHECK_FALSE(object.IsActive());
  AppCommonUtils::FadeForce(image, true, 0.5f).OwnedBy(Process());
  Frame();
  // One frame into a fade of 0.5 seconds the object is on again but still nearly transparent: the
  // forced fade begins from nothing, whatever the colour was before.
  CHECK(object.IsActive());
  CHECK(image->GetColor().a < 0.2f);

  // A null target is reported and the call comes back, so the test can go on.
  AppCommonUtils::Fade(Ref<Text>(), true, 1).OwnedBy(Process());
  CHECK(TakeErrors() == std::vector<std::string>{"Text is null! "});
  const Ptr<Job> scaling = AppCommonUtils::DOScaleAsync(object, 2, 0.1f).OwnedBy(Process());
  Run(0.2f);
  CHECK_FALSE(scaling->Running());
  CHECK(object.LocalScale() == Vector3::One * 2);

  const Ref<Text> text = object.Add<Text>();
  const auto& shadow = object.Add<ShadowEffect>();
  const auto& outline = object.Add<OutlineEffect>();
  // The first colour goes to the outline, the second to the shadow.
  AppCommonUtils::SetSubColor(*text, Color::White, Color::Black);
  CHECK(outline.GetColor() == Color::White);
  CHECK(shadow.GetColor() == Color::Black);
}

TEST_CASE_FIXTURE(World, "enumerations by name and number; lists and maps") {
  CHECK(AppCommonUtils::ToEnumString<Currencies>("Coin") == Currencies::Coin);
  // Upper and lower case count.
  CHECK_THROWS_AS(AppCommonUtils::ToEnumString<Currencies>("coin"), Error);
  CHECK(AppCommonUtils::ToEnumList<LocalEvent>() ==
        std::vector{LocalEvent::Lemon, LocalEvent::CityMan, LocalEvent::Fortress});
  // Both ends belong to the range, so 2 to 2 leaves one candidate and the random choice is
  // certain. No currency lies in 50 to 60, which gives the value 0.
  CHECK(AppCommonUtils::RandomRange<LocalEvent>(2, 2) == LocalEvent::CityMan);
  CHECK(AppCommonUtils::RandomRange<Currencies>(50, 60) == Currencies::None);

  ReactiveList<int> list({4, 7, 4});
  int removed = 0;
  list.Changes(Notice::Removed).Subscribe(Process(), [&] { ++removed; });
  CHECK(*AppCommonUtils::Find(list, [](int i) { return i > 4; }) == 7);
  CHECK(AppCommonUtils::FindIndex(list, [](int i) { return i > 7; }) == -1);
  AppCommonUtils::RemoveAll(list, [](int i) { return i == 4; });
  // Each of the equal items is removed and told on its own.
  CHECK(removed == 2);
  CHECK(list.Get() == std::vector{7});

  ReactiveMap<std::string, int> counts;
  AppCommonUtils::TryAdd(counts, "a", 2);
  AppCommonUtils::TryAdd(counts, "a", 3);
  // For int values the second call adds to the first, 2 + 3, where other value types would be
  // replaced.
  CHECK(*counts.Find("a") == 5);
  std::map<int, std::pair<int, int>> pairs;
  AppCommonUtils::TryAddInt(pairs, 1, {1, 2});
  AppCommonUtils::TryAddInt(pairs, 1, {1, 2});
  CHECK(pairs[1] == std::pair(2, 4));

  std::map<int, int> all{{1, 1}};
  CHECK_FALSE(AppCommonUtils::Merge(all, {{{2, 2}}, {{1, 5}, {3, 3}}}));
  // Entries merged before the clash stay: 2 is in, 1 keeps its old value, and 3 is not reached.
  CHECK(all == std::map<int, int>{{1, 1}, {2, 2}});
  CHECK(TakeErrors() == std::vector<std::string>{"Dictionary Merge failed, 1 already exists"});
}
