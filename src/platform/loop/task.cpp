/*
 * Resumes, links, ends and frees the coroutine frames behind tasks. Awaiting tasks form a chain
 * through awaiter and awaited, whose outermost frame, the root, carries the ended mark and the
 * job. Resume runs one step and, when a task is done, goes on with its awaiter as left by OnDone.
 * A frame dropped during its own step is marked by Discard and freed by Resume once the step is
 * over.
 */
#include "platform/loop/task.h"

#include "platform/object/blocks.h"

namespace platform {

namespace internal {

namespace {

// The tasks whose steps are on the stack, the innermost first.
struct RunningStep {
  TaskFrame* current;
  RunningStep* outer;
  TaskFrame* next = nullptr;
};
RunningStep* steps = nullptr;

TaskFrame& RootOf(TaskFrame& task) {
  TaskFrame* root = &task;
  while (root->awaiter) root = root->awaiter;
  return *root;
}

bool IsRunning(const TaskFrame& root) {
  for (const RunningStep* step = steps; step; step = step->outer) {
    if (&RootOf(*step->current) == &root) return true;
  }
  return false;
}

// What it awaits may be somebody's field, and outlive it.
void Free(TaskFrame& task) {
  // Without this, destroying the frame would discard a task held in it, which would find this
  // frame as its awaiter and free it a second time.
  if (task.awaited) task.awaited->awaiter = nullptr;
  task.handle.destroy();
}

void FreeIfDue(TaskFrame& root) {
  if (root.discarded && !IsRunning(root)) Free(root);
}

void LetGo(TaskFrame& task, const Counted* owner) {
  for (TaskFrame* one = &task; one && owner; one = one->awaited) {
    if (one->self == owner) one->kept = nullptr;
  }
}

}  // namespace

void* TaskFrame::operator new(std::size_t size) { return TakeBlock(size); }
void TaskFrame::operator delete(void* frame, std::size_t size) { GiveBackBlock(frame, size); }

// A loop, not a recursion: a million short tasks awaited one after the other need no stack.
void Resume(TaskFrame& task) {
  if (RootOf(task).ended) return;
  RunningStep step{&task, steps};
  steps = &step;
  do {
    step.current->handle.resume();
    if (!step.next) break;
    step.current = std::exchange(step.next, nullptr);
  } while (!RootOf(*step.current).ended);
  // Taken off first, since FreeIfDue spares a root that still has a step on the list.
  steps = step.outer;

  TaskFrame& root = RootOf(*step.current);
  if (root.done && root.job) {
    root.job->Finish();
  } else {
    FreeIfDue(root);
  }
}

void OnDone(TaskFrame& task) noexcept {
  task.done = true;
  if (!task.awaiter) return;
  task.awaiter->awaited = nullptr;
  steps->next = std::exchange(task.awaiter, nullptr);
}

void Await(TaskFrame& awaiter, TaskFrame& awaited) {
  awaited.awaiter = &awaiter;
  awaiter.awaited = &awaited;
  if (awaited.self == awaiter.self) awaited.kept = nullptr;
  if (awaited.ended) EndAll(awaiter);
}

void Discard(TaskFrame& task) noexcept {
  if (TaskFrame* awaiter = std::exchange(task.awaiter, nullptr)) {
    awaiter->awaited = nullptr;  // it waits for good
    // If the awaiter was dropped while this task's step ran, nothing else would free it once the
    // link is gone.
    FreeIfDue(RootOf(*awaiter));
  }
  task.discarded = true;
  FreeIfDue(task);
}

void EndAll(TaskFrame& task) {
  TaskFrame& root = RootOf(task);
  root.ended = true;
  if (root.job) root.job->Stop();
}

Ptr<Job> Own(TaskFrame& task, Counted& owner, Counted* self) {
  auto job = New<Job>();
  job->task_ = &task;
  task.job = job.Get();
  if (task.done) {
    job->Finish();
    return job;
  }
  // A task that kept its own owner alive would put off the very end that is to stop it.
  LetGo(task, &owner);
  LetGo(task, self);
  job->TieTo(owner);
  if (job->task_ && task.ended) job->Stop();  // an owner that had ended has freed it already
  return job;
}

}  // namespace internal

void Job::OnCut() {
  internal::TaskFrame* task = std::exchange(task_, nullptr);
  if (!task) return;
  task->job = nullptr;
  internal::Discard(*task);
}

void Job::Finish() {
  // The job may lose its last holder in Cut. With task_ already empty by then, OnCut has nothing
  // left to discard.
  const Ptr<Job> keep(*this);
  internal::TaskFrame& task = *std::exchange(task_, nullptr);
  if (task.error) LogLostError(task.error);
  task.job = nullptr;
  internal::Discard(task);
  returned_ = true;
  Cut();
  if (return_) return_->Set();
}

}  // namespace platform
