/*
 * Feeds one frame reader piece by piece and reads each frame's content as a Socket.IO packet.
 */
#include <algorithm>

#include "fuzz.h"
#include "platform/net/socket_io.h"
#include "platform/net/wire/web_socket_frames.h"

using namespace platform;

// Frames in pieces, and the packets in their texts.
FUZZ(bytes) {
  if (bytes.empty()) return;
  const auto first = static_cast<unsigned char>(bytes.front());
  // Pieces of 1 to 32 bytes: a first byte of 5 sets the flag and gives 3.
  const std::size_t length = first / 2 % 32 + 1;
  WebSocketReader reader(first & 1);
  for (bytes.remove_prefix(1); !bytes.empty(); bytes.remove_prefix(std::min(length, bytes.size()))) {
    for (const WebSocketFrame& frame : reader.Take(bytes.substr(0, length))) ReadSocketIo(frame.content);
  }
}
