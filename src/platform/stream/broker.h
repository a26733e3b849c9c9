#pragma once

#include "platform/stream/stream.h"

namespace platform {

namespace internal {
template <class Message>
Subject<Message>& ChannelOf() {
  static auto& channel = *MakeForGood([] { return new Subject<Message>; });
  return channel;
}
}  // namespace internal

// One broker for the whole process: messages go by their exact type to those who listen now.
template <class Message>
void Publish(const Message& message) {
  internal::ChannelOf<Message>().Send(message);
}

template <class Message>
Stream<Message> Receive() {
  return internal::ChannelOf<Message>();
}

}  // namespace platform
