/*
 * Compares a view over a property, which stays current by itself, with one over a stream, which
 * needs a listener.
 */
#include "core/reactive/read_only_property.h"

#include "platform/loop/world.h"

using namespace platform;
using Vestra::ReadOnlyRxProperty;

TEST_CASE_FIXTURE(World, "a view shows a value and its changes") {
  Property<bool> owned(true);
  const ReadOnlyRxProperty<bool> view(owned);
  std::string told, later;
  view.Subscribe(Process(), [&](bool now) { told += now ? 'y' : 'n'; });
  view.SkipCurrent().Subscribe(Process(), [&](bool now) { later += now ? 'y' : 'n'; });
  owned.Set(false);
  CHECK(told == "yn");
  CHECK(later == "n");
  CHECK_FALSE(view);

  // Over a stream it follows only while somebody listens.
  Subject<int> source;
  const ReadOnlyRxProperty<int> last(3, source);
  source.Send(4);
  // Nobody listened when 4 was sent, so the initial 3 stands.
  CHECK(last == 3);
  std::vector<int> heard;
  const Ptr<Tie> listening = last.Subscribe(Process(), [&](int now) { heard.push_back(now); });
  source.Send(5);
  CHECK(last == 5);
  listening->Cut();
  source.Send(6);
  last.Subscribe(Process(), [&](int now) { heard.push_back(now); });
  // The first subscriber hears 3 and 5. The 6 goes by unheard, so the second starts from the kept
  // 5.
  CHECK(heard == std::vector{3, 5, 5});
}
