/*
 * Keeps a doubly linked list of handlers that may change while passes walk it. During a pass,
 * handlers that are cut or removed keep their links, and the end of the outermost pass tidies them
 * away. The counter changes_ stamps arrivals and removals, so a pass can tell which came after it
 * began.
 */
#include "platform/stream/handlers.h"

namespace platform {

HandlerBase::~HandlerBase() {
  if (list_) list_->Unlink(*this);
}

void HandlerBase::OnCut() {
  if (list_) list_->Leave(*this);
}

HandlerList::~HandlerList() {
  // Passes still on the stack outlive the list; without this their destructors would write to it.
  for (Pass* pass = passes_; pass; pass = pass->outer) pass->list = nullptr;
  passes_ = nullptr;
  Clear();
}

void HandlerList::Link(HandlerBase& handler, Counted& owner) {
  if (passes_) {
    // When all others have left during the pass, it ends with them: the newcomer has no part in it.
    const HandlerBase* listening = first_;
    while (listening && listening->IsCut()) listening = listening->next_;
    while (!listening && first_) Unlink(*first_);
  }
  handler.list_ = this;
  // A pass that began at 4 stops at a newcomer stamped 5.
  handler.added_ = ++changes_;
  handler.previous_ = last_;
  (last_ ? last_->next_ : first_) = &handler;
  last_ = &handler;
  handler.TieTo(owner);
}

void HandlerList::RemoveMember(const Counted& receiver, const void* type, const void* member) {
  for (HandlerBase* handler = last_; handler; handler = handler->previous_) {
    if (handler->IsCut() || handler->IsRemoved() || !handler->Calls(receiver, type, member)) continue;
    // The stamp exceeds the start of running passes, which still call the handler; a pass begun
    // later skips it.
    handler->removed_ = ++changes_;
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
    // Unlinking first clears list_, so the cut cannot come back through OnCut to Leave.
    Unlink(handler);
    handler.Cut();
  }
}

bool HandlerList::IsEmpty() const {
  for (HandlerBase* handler = first_; handler; handler = handler->next_) {
    if (!handler->IsCut() && !handler->IsRemoved()) return false;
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
  (handler.previous_ ? handler.previous_->next_ : first_) = handler.next_;
  (handler.next_ ? handler.next_->previous_ : last_) = handler.previous_;
  handler.list_ = nullptr;
  handler.next_ = handler.previous_ = nullptr;
}

void HandlerList::Tidy() {
  untidy_ = false;
  for (HandlerBase* handler = first_; handler;) {
    // Read beforehand, because unlinking clears next_.
    HandlerBase* next = handler->next_;
    if (handler->IsCut()) {
      Unlink(*handler);
    } else if (handler->IsRemoved()) {
      handler->Cut();
    }
    handler = next;
  }
}

}  // namespace platform
