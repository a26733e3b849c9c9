#include "platform/loop/task.h"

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

void LetGo(TaskFrame& task, const Counted* owner) {
  for (TaskFrame* one = &task; one && owner; one = one->awaited) {
    if (one->self == owner) one->kept = nullptr;
  }
}

}  // namespace

// A loop, not a recursion: a million short tasks awaited one after the other need no stack.
void Resume(TaskFrame& task) {
  if (RootOf(task).ended) return;
  RunningStep step{&task, steps};
  steps = &step;
  for (;;) {
    step.next = nullptr;
    step.current->handle.resume();
    if (!step.next || RootOf(*step.next).ended) break;
    step.current = step.next;
  }
  steps = step.outer;

  TaskFrame& last = *step.current;
  TaskFrame& root = RootOf(last);
  if (root.discarded) {
    if (!IsRunning(root)) root.handle.destroy();
  } else if (root.done && root.job) {
    root.job->Finish();
  }
}

void OnDone(TaskFrame& task) noexcept {
  task.done = true;
  if (!task.awaiter) return;
  task.awaiter->awaited = nullptr;
  steps->next = task.awaiter;
}

void Await(TaskFrame& awaiter, TaskFrame& awaited) {
  awaited.awaiter = &awaiter;
  awaiter.awaited = &awaited;
  if (awaited.self == awaiter.self) awaited.kept = nullptr;
  if (awaited.ended) EndAll(awaiter);
}

void Discard(TaskFrame& task) noexcept {
  if (IsRunning(task)) {
    task.discarded = true;
  } else {
    task.handle.destroy();
  }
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
