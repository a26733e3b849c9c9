/*
 * Counts what three subscriptions hear, two added by hand and one that names the container as its
 * owner, while they are removed, cleared and disposed of.
 */
#include "core/reactive/disposables.h"

#include "platform/loop/world.h"
#include "platform/stream/stream.h"

using namespace platform;
using namespace Vestra;

TEST_CASE_FIXTURE(World, "subscriptions end together, once or for good") {
  const auto all = New<SceneDisposable>();
  Subject<int> source;
  int heard = 0;
  const auto listen = [&] { return source.Subscribe(Process(), [&] { ++heard; }); };

  const Ptr<Tie> one = listen();
  all->Add(one);
  all->Add(listen());
  source.Subscribe(all, [&] { ++heard; });
  source.Send(1);
  CHECK(heard == 3);
  CHECK(all->Remove(one));
  CHECK_FALSE(all->Remove(one));
  // One of the two added was removed, and the owned subscription is not counted, though it still
  // hears: 3 + 2 = 5 below.
  CHECK(all->Count() == 1);
  source.Send(1);
  CHECK(heard == 5);
  all->Clear();
  source.Send(1);
  CHECK(heard == 5);

  source.Subscribe(all, [&] { ++heard; });
  source.Send(1);
  CHECK(heard == 6);
  all->Dispose();
  const Ptr<Tie> late = listen();
  all->Add(late);
  CHECK(late->IsCut());
  CHECK(all->Count() == 0);
  source.Send(1);
  CHECK(heard == 6);
}
