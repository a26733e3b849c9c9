/*
 * Reads and writes zip archives through libzip. Bytes, a path or an open stream each become a
 * libzip source, which Open turns into an archive; the constructor then collects the names, and
 * Read unpacks one entry on request. Zip goes the other way and fetches the finished bytes from a
 * buffer that outlives the archive. Failures of the library are raised with its own text where it
 * has one.
 */
#include "platform/files/zip.h"

#include <zip.h>

#include <memory>

#include "platform/object/errors.h"

namespace platform {

namespace {

// The text of an error can be allocated by the library and belongs to it, so Text copies it before
// the destructor frees both.
struct Fault {
  Fault() { zip_error_init(&error); }
  ~Fault() { zip_error_fini(&error); }
  std::string Text() { return zip_error_strerror(&error); }
  zip_error_t error;
};

// Takes over the source: an opened archive owns it, and after a failure it is freed here, since
// libzip leaves it to the caller then. For a null source the fault already holds the reason, from
// the call that should have created it.
zip* Open(zip_source_t* source, int flags, Fault& fault) {
  if (!source) return nullptr;
  // Nothing at all would count as an archive without entries.
  zip_stat_t facts;
  // Only for reading, as the buffer that Zip writes into starts with no bytes too.
  if (flags == ZIP_RDONLY && zip_source_stat(source, &facts) == 0 && facts.size == 0) {
    zip_error_set(&fault.error, ZIP_ER_NOZIP, 0);
    zip_source_free(source);
    return nullptr;
  }
  zip* archive = zip_open_from_source(source, flags, &fault.error);
  if (!archive) zip_source_free(source);
  return archive;
}

// The 0 after the size tells libzip not to free the bytes. It doesn't copy them either, so they
// must outlive the archive.
zip* OpenBytes(std::string_view bytes) {
  Fault fault;
  zip* archive =
      Open(zip_source_buffer_create(bytes.data(), bytes.size(), 0, &fault.error), ZIP_RDONLY, fault);
  if (!archive) Raise("{} bytes are no zip archive: {}", bytes.size(), fault.Text());
  return archive;
}

zip* OpenFile(const std::string& path) {
  Fault fault;
  zip* archive = Open(zip_source_file_create(path.c_str(), 0, -1, &fault.error), ZIP_RDONLY, fault);
  if (!archive) Raise("cannot read the zip archive {}: {}", path, fault.Text());
  return archive;
}

// What the library asks of a source: here answered by an open file.
zip_int64_t AskFile(void* stream, void* data, zip_uint64_t length, zip_source_cmd_t question) {
  auto& file = *static_cast<FileStream*>(stream);
  try {
    switch (question) {
      case ZIP_SOURCE_SUPPORTS:
        // The -1 ends the list. SEEK and TELL must be in it, because the directory of a zip is at
        // its end.
        return zip_source_make_command_bitmap(ZIP_SOURCE_OPEN, ZIP_SOURCE_READ, ZIP_SOURCE_CLOSE,
                                              ZIP_SOURCE_STAT, ZIP_SOURCE_ERROR, ZIP_SOURCE_FREE,
                                              ZIP_SOURCE_SEEK, ZIP_SOURCE_TELL, ZIP_SOURCE_SUPPORTS, -1);
      case ZIP_SOURCE_OPEN:
        file.MoveTo(0);
        return 0;
      case ZIP_SOURCE_READ:
        return static_cast<zip_int64_t>(file.Read(static_cast<char*>(data), length));
      case ZIP_SOURCE_SEEK: {
        // The data holds an offset and what it counts from; the result is the place from the
        // start, or -1 when that is outside the file.
        const zip_int64_t place =
            zip_source_seek_compute_offset(file.Position(), file.Length(), data, length, nullptr);
        if (place < 0) return -1;
        file.MoveTo(static_cast<std::size_t>(place));
        return 0;
      }
      case ZIP_SOURCE_TELL:
        return static_cast<zip_int64_t>(file.Position());
      case ZIP_SOURCE_STAT: {
        auto& facts = *static_cast<zip_stat_t*>(data);
        zip_stat_init(&facts);
        facts.size = file.Length();
        facts.valid = ZIP_STAT_SIZE;
        return sizeof facts;
      }
      case ZIP_SOURCE_ERROR: {
        Fault fault;
        zip_error_set(&fault.error, ZIP_ER_READ, 0);
        return zip_error_to_data(&fault.error, data, length);
      }
      // CLOSE and FREE end here and leave the stream alone: it belongs to the ZipArchive.
      default:
        return 0;
    }
  } catch (const Error&) {
    return -1;
  }
}

zip* OpenFile(FileStream& file) {
  Fault fault;
  zip* archive = Open(zip_source_function_create(AskFile, &file, &fault.error), ZIP_RDONLY, fault);
  if (!archive) Raise("the file is no zip archive: {}", fault.Text());
  return archive;
}

}  // namespace

// A moved short text would lie elsewhere, so the archive is opened over the bytes where they stay.
ZipArchive::ZipArchive(std::string bytes) : ZipArchive(nullptr, std::move(bytes)) {}

ZipArchive ZipArchive::FromFile(const std::string& path) { return ZipArchive(OpenFile(path), {}); }
// OpenFile takes a bare reference, so the pointer is handed on as well and keeps the stream alive
// as long as the archive.
ZipArchive ZipArchive::FromFile(Ptr<FileStream> file) { return ZipArchive(OpenFile(*file), {}, file); }

ZipArchive::ZipArchive(zip* archive, std::string bytes, Ptr<FileStream> file)
    : archive_(archive), bytes_(std::move(bytes)), file_(std::move(file)) {
  if (!archive_) archive_ = OpenBytes(bytes_);
  const zip_int64_t count = zip_get_num_entries(archive_, 0);
  for (zip_int64_t i = 0; i < count; ++i) {
    // Names are taken as raw bytes, here and in Find, so what Names gives can be looked up
    // unchanged.
    const char* name = zip_get_name(archive_, static_cast<zip_uint64_t>(i), ZIP_FL_ENC_RAW);
    if (name && !std::string_view(name).ends_with('/')) names_.emplace_back(name);
  }
}

// Closes without writing. The members go after this body, so the bytes or the stream are still
// there for it.
ZipArchive::~ZipArchive() { zip_discard(archive_); }

std::int64_t ZipArchive::Find(std::string_view name) const {
  return zip_name_locate(archive_, std::string(name).c_str(), ZIP_FL_ENC_RAW);
}

bool ZipArchive::Has(std::string_view name) const { return Find(name) >= 0; }

std::string ZipArchive::Read(std::string_view name, std::size_t most) const {
  const std::int64_t index = Find(name);
  if (index < 0) Raise("the zip archive has no entry {}", name);
  const std::unique_ptr<zip_file_t, int (*)(zip_file_t*)> file(
      zip_fopen_index(archive_, static_cast<zip_uint64_t>(index), 0), zip_fclose);
  if (!file) Raise("cannot read {} in the zip archive: {}", name, zip_strerror(archive_));

  zip_stat_t facts;
  if (zip_stat_index(archive_, static_cast<zip_uint64_t>(index), 0, &facts) != 0)
    Raise("cannot read {} in the zip archive: {}", name, zip_strerror(archive_));
  // This is the size the archive declares, compared before any room is taken for it.
  if (facts.size > most) Raise("{} in the zip archive unpacks to more than {} bytes", name, most);

  // Clearing the room first would take as long as the rest.
  std::string content;
  // One zip_fread may give less than was asked for, hence the loop. The count returned becomes the
  // length of the string, so a read that stops early shows below as a wrong size.
  content.resize_and_overwrite(facts.size, [&](char* room, std::size_t size) {
    std::size_t read = 0;
    for (zip_int64_t count; read < size; read += static_cast<std::size_t>(count)) {
      count = zip_fread(file.get(), room + read, size - read);
      if (count <= 0) break;
    }
    return read;
  });
  // Its check comes after its end.
  char rest;
  // Reading one byte more makes libzip reach the end and compare the CRC: 0 is a proper end, a
  // negative count an error, and 1 would mean more data than declared.
  if (content.size() != facts.size || zip_fread(file.get(), &rest, 1) != 0)
    Raise("{} in the zip archive is damaged: {}", name, zip_file_strerror(file.get()));
  return content;
}

// With no entries the result is the bare end record, 4 bytes of signature and 18 zeros. Otherwise
// the contents are not copied on adding: zip_close reads them, so the entries must stay unchanged
// until then.
std::string Zip(const std::vector<ZipEntry>& entries) {
  // The library would write nothing at all.
  if (entries.empty()) return "PK\5\6" + std::string(18, '\0');
  Fault fault;
  zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, &fault.error);
  zip* archive = Open(target, ZIP_TRUNCATE, fault);
  if (!archive) Raise("cannot make a zip archive: {}", fault.Text());
  // The archive gives up its reference to the target when it is closed or discarded. This second
  // one, released by kept, lets the bytes be read afterwards.
  zip_source_keep(target);
  const std::unique_ptr<zip_source_t, void (*)(zip_source_t*)> kept(target, zip_source_free);

  for (const ZipEntry& entry : entries) {
    zip_source_t* source = zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
    const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), source, ZIP_FL_ENC_UTF_8);
    if (index < 0) {
      // The text belongs to the archive, so it is copied before the discard. A source that could
      // not be added is still ours to free.
      const std::string why = zip_strerror(archive);
      zip_source_free(source);
      zip_discard(archive);
      Raise("cannot put {} into a zip archive: {}", entry.name, why);
    }
    // A DOS date has the day in its low five bits, the month above them and then the years since
    // 1980: 1 << 5 | 1 is 33, the first of January 1980.
    constexpr zip_uint16_t firstDay = 1 << 5 | 1;
    zip_file_set_dostime(archive, static_cast<zip_uint64_t>(index), 0, firstDay, 0);
  }
  // A failed close leaves the archive open, so it has to be discarded.
  if (zip_close(archive) < 0) {
    const std::string why = zip_strerror(archive);
    zip_discard(archive);
    Raise("cannot write a zip archive: {}", why);
  }

  if (zip_source_open(target) < 0) Raise("cannot read back a zip archive");
  // The place at the end is the length of the archive; then back to the start to read it all.
  zip_source_seek(target, 0, SEEK_END);
  std::string bytes(static_cast<std::size_t>(zip_source_tell(target)), '\0');
  zip_source_seek(target, 0, SEEK_SET);
  zip_source_read(target, bytes.data(), bytes.size());
  zip_source_close(target);
  return bytes;
}

}  // namespace platform
