/*
 * Packs and unpacks gzip in memory with zlib. Both directions run the same loop: Give hands over
 * input when zlib has used up the last piece, zlib fills a buffer of 32 KiB, and the filled part
 * is added to the result. Inflater and Deflater hold zlib's state and free it also when an error
 * is raised on the way.
 */
#include "platform/files/gzip.h"

#include <zlib.h>

#include <algorithm>

#include "platform/object/errors.h"

namespace platform {

namespace {

// 15 + 16 = 31: the largest window, and the 16 asks zlib for the header and checksum of gzip.
constexpr int gzipWindow = MAX_WBITS + 16;

// zlib counts in unsigned int, so both sides are handed over in pieces.
constexpr std::size_t mostAtOnce = 1u << 30;

struct Inflater {
  Inflater() {
    if (inflateInit2(&stream, gzipWindow) != Z_OK) Raise("there is no memory to unpack gzip");
  }
  ~Inflater() { inflateEnd(&stream); }
  z_stream stream{};
};

struct Deflater {
  Deflater() {
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, gzipWindow, 8, Z_DEFAULT_STRATEGY) != Z_OK) {
      Raise("there is no memory to pack gzip");
    }
  }
  ~Deflater() { deflateEnd(&stream); }
  z_stream stream{};
};

// Does nothing while zlib still has input, since that would be lost. An empty rest means that all
// has been handed over, not that all has been used.
void Give(z_stream& stream, std::string_view& rest) {
  if (stream.avail_in > 0) return;
  const std::size_t count = std::min(rest.size(), mostAtOnce);
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(rest.data()));
  stream.avail_in = static_cast<uInt>(count);
  rest.remove_prefix(count);
}

}  // namespace

std::string Gzip(std::string_view bytes) {
  Deflater deflater;
  z_stream& stream = deflater.stream;
  std::string packed;
  char piece[1 << 15];
  int state = Z_OK;
  while (state != Z_STREAM_END) {
    Give(stream, bytes);
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    // Z_FINISH may be given only with the last input, and is repeated until all output has come
    // out. Empty input starts with it and gives a valid, empty gzip.
    state = deflate(&stream, bytes.empty() ? Z_FINISH : Z_NO_FLUSH);
    packed.append(piece, sizeof piece - stream.avail_out);
  }
  return packed;
}

std::string Gunzip(std::string_view bytes, std::size_t most) {
  Inflater inflater;
  z_stream& stream = inflater.stream;
  std::string plain;
  char piece[1 << 15];
  while (true) {
    Give(stream, bytes);
    stream.next_out = reinterpret_cast<Bytef*>(piece);
    stream.avail_out = sizeof piece;
    const int state = inflate(&stream, Z_NO_FLUSH);
    plain.append(piece, sizeof piece - stream.avail_out);
    // Checked after each piece, so the content passes the limit by at most 32768 bytes before this
    // raises.
    if (plain.size() > most) Raise("the gzip data unpacks to more than {} bytes", most);
    if (state == Z_STREAM_END) {
      // Several packed pieces may follow each other; together they are one content.
      if (stream.avail_in == 0 && bytes.empty()) return plain;
      // Keeps the input that is left, so the next packed piece is read from where this one ended.
      inflateReset(&stream);
    } else if (state == Z_BUF_ERROR) {
      // The output buffer is empty at each call, so zlib can only be stuck for want of input.
      Raise("the gzip data ends too early, after {} bytes of content", plain.size());
    } else if (state != Z_OK) {
      Raise("this is no gzip data, or it is damaged: {}", stream.msg ? stream.msg : "unreadable");
    }
  }
}

}  // namespace platform
