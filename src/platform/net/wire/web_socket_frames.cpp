/*
 * Turns WebSocket messages into bytes and arriving bytes back into messages. WriteFrame builds one
 * complete frame. WebSocketReader keeps what has arrived in unread_, and Take cuts frames off its
 * front until the next one is incomplete. The parts of a split message gather in begun_, while
 * control frames that come between them are handed out at once.
 */
#include "platform/net/wire/web_socket_frames.h"

#include <utility>

#include "platform/data/encoding.h"
#include "platform/files/cipher.h"
#include "platform/object/errors.h"

namespace platform {

namespace {

// Limits a whole message, not just one frame: TakeFrame adds what begun_ already holds.
constexpr std::size_t mostBytes = 16 << 20;
constexpr unsigned char lastFrame = 0x80, masked = 0x80;

void AppendNumber(std::string& text, std::uint64_t number, int bytes) {
  while (bytes-- > 0) text += static_cast<char>(number >> (8 * bytes));
}

std::uint64_t ReadNumber(std::string_view bytes) {
  std::uint64_t number = 0;
  for (const char byte : bytes) number = number << 8 | static_cast<unsigned char>(byte);
  return number;
}

void ApplyMask(char* content, std::size_t size, const char* mask) {
  for (std::size_t i = 0; i < size; ++i) content[i] ^= mask[i % 4];
}

bool IsControl(int kind) { return kind >= 8; }

}  // namespace

std::string WriteFrame(const WebSocketFrame& frame, const std::uint32_t* mask) {
  std::string text;
  text += static_cast<char>(lastFrame | static_cast<int>(frame.kind));
  const std::size_t size = frame.content.size();
  const int maskBit = mask ? masked : 0;
  // Sizes up to 125 fit into the second byte. 126 and 127 there announce a longer size, highest
  // byte first: 300 is written as 126, 1, 44, and 65536 as 127 and eight bytes.
  if (size < 126) {
    text += static_cast<char>(maskBit | static_cast<int>(size));
  } else if (size < 65536) {
    text += static_cast<char>(maskBit | 126);
    AppendNumber(text, size, 2);
  } else {
    text += static_cast<char>(maskBit | 127);
    AppendNumber(text, size, 8);
  }
  if (mask) AppendNumber(text, *mask, 4);
  const std::size_t start = text.size();
  text += frame.content;
  // The four mask bytes stand right before the content, so they are applied in the order in which
  // the receiver reads them.
  if (mask) ApplyMask(text.data() + start, size, text.data() + start - 4);
  return text;
}

std::vector<WebSocketFrame> WebSocketReader::Take(std::string_view bytes) {
  unread_ += bytes;
  std::vector<WebSocketFrame> whole;
  while (TakeFrame(whole)) {
  }
  return whole;
}

bool WebSocketReader::TakeFrame(std::vector<WebSocketFrame>& whole) {
  if (unread_.size() < 2) return false;
  const auto first = static_cast<unsigned char>(unread_[0]);
  const auto second = static_cast<unsigned char>(unread_[1]);
  const int kind = first & 15;
  const bool isLast = first & lastFrame;
  const std::size_t shortSize = second & 127;
  const std::size_t sizeBytes = shortSize == 127 ? 8 : shortSize == 126 ? 2 : 0;
  // With a mask, a frame of 300 bytes has a head of 2 + 2 + 4 = 8 bytes.
  const std::size_t head = 2 + sizeBytes + (expectsMask_ ? 4 : 0);
  if (first & 0x70) Raise("A frame uses an extension that nobody agreed on");
  if (static_cast<bool>(second & masked) != expectsMask_) Raise("A frame is masked wrongly");
  // Control frames must be whole, short and of kind 8 to 10; the others are of kind 0 to 2.
  if (IsControl(kind) ? !isLast || shortSize > 125 || kind > 10 : kind > 2)
    Raise("A frame of an unknown kind");
  // Kind 0 continues a message, so it needs a begun one; a new message must wait until the begun
  // one is complete.
  if (!IsControl(kind) && (kind == 0) != isBegun_) Raise("The frames of a message are out of order");
  if (unread_.size() < head) return false;

  const std::uint64_t size =
      sizeBytes ? ReadNumber(std::string_view(unread_).substr(2, sizeBytes)) : shortSize;
  // Comparing size alone first keeps the sum from overflowing. Raising before the content is there
  // keeps unread_ from growing towards a huge announced size.
  if (size > mostBytes || begun_.content.size() + size > mostBytes) Raise("A message is too long");
  if (unread_.size() < head + size) return false;

  std::string content = unread_.substr(head, size);
  if (expectsMask_) ApplyMask(content.data(), content.size(), unread_.data() + head - 4);
  unread_.erase(0, head + size);
  // Leaves begun_ and isBegun_ alone, so that a ping between two parts does not disturb their
  // message.
  if (IsControl(kind)) {
    whole.push_back({static_cast<WebSocketFrame::Kind>(kind), std::move(content)});
    return true;
  }
  if (kind != 0) begun_.kind = static_cast<WebSocketFrame::Kind>(kind);
  begun_.content += content;
  isBegun_ = !isLast;
  if (isLast) whole.push_back(std::exchange(begun_, {}));
  return true;
}

std::string AcceptOfKey(std::string_view key) {
  return ToBase64(Sha1(std::string(key) + "258EAFA5-E914-47DA-95CA-C5AB0DC85B11"));
}

}  // namespace platform
