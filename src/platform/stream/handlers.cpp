#include "platform/stream/handlers.h"

namespace platform {

namespace {
// Tells who was there when a pass began. Wrapping round would take years of constant subscribing.
unsigned now = 0;
}  // namespace

HandlerBase::~HandlerBase() {
  if (list_) list_->Unlink(*this);
}

void HandlerBase::OnCut() {
  if (list_) list_->Leave(*this);
}

HandlerList::~HandlerList() {
  for (Pass* pass = passes_; pass; pass = pass->outer_) pass->list_ = nullptr;
  passes_ = nullptr;
  Clear();
}

void HandlerList::Link(HandlerBase& handler, Counted& owner) {
  handler.list_ = this;
  handler.added_ = ++now;
  handler.previous_ = last_;
  (last_ ? last_->next_ : first_) = &handler;
  last_ = &handler;
  handler.TieTo(owner);
}

void HandlerList::RemoveMember(const Counted& receiver, const void* type, const void* member) {
  for (HandlerBase* handler = last_; handler; handler = handler->previous_) {
    if (handler->IsCut() || handler->removed_ || !handler->Calls(receiver, type, member)) continue;
    handler->removed_ = ++now;
    if (passes_) {
      untidy_ = true;  // it goes with the end of the pass
    } else {
      handler->Cut();
    }
    return;
  }
}

void HandlerList::Clear() {
  while (first_) {
    HandlerBase& handler = *first_;
    Unlink(handler);
    handler.Cut();
  }
}

bool HandlerList::IsEmpty() const {
  for (HandlerBase* handler = first_; handler; handler = handler->next_) {
    if (!handler->IsCut() && !handler->removed_) return false;
  }
  return true;
}

void HandlerList::Leave(HandlerBase& handler) {
  if (passes_) {
    untidy_ = true;  // a pass may stand on it
  } else {
    Unlink(handler);
  }
}

void HandlerList::Unlink(HandlerBase& handler) {
  for (Pass* pass = passes_; pass; pass = pass->outer_) {
    if (pass->current_ == &handler) pass->current_ = handler.previous_;
  }
  (handler.previous_ ? handler.previous_->next_ : first_) = handler.next_;
  (handler.next_ ? handler.next_->previous_ : last_) = handler.previous_;
  handler.list_ = nullptr;
  handler.next_ = handler.previous_ = nullptr;
}

void HandlerList::Tidy() {
  untidy_ = false;
  for (HandlerBase* handler = first_; handler;) {
    HandlerBase* next = handler->next_;
    if (handler->IsCut()) {
      Unlink(*handler);
    } else if (handler->removed_) {
      handler->Cut();
    }
    handler = next;
  }
}

HandlerList::Pass::Pass(HandlerList& list, Newcomers newcomers)
    : list_(&list), outer_(list.passes_), begun_(++now), newcomers_(newcomers) {
  list.passes_ = this;
}

HandlerList::Pass::~Pass() {
  if (!list_) return;
  list_->passes_ = outer_;
  if (!outer_ && list_->untidy_) list_->Tidy();
}

HandlerBase* HandlerList::Pass::Next() {
  while (list_) {
    current_ = current_ ? current_->next_ : list_->first_;
    if (!current_) return nullptr;
    if (current_->IsCut()) continue;
    if (current_->removed_ && current_->removed_ < begun_) continue;
    if (newcomers_ == Newcomers::Wait && current_->added_ > begun_) return nullptr;
    return current_;
  }
  return nullptr;
}

}  // namespace platform
