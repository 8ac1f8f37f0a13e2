#include "StoreFile.h"

#include <sqlite3.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <memory>
#include <string_view>
#include <utility>

namespace engine {

namespace {

constexpr const char* createTable = "CREATE TABLE IF NOT EXISTS store (key BLOB PRIMARY KEY, value)";
constexpr const char* createCopy = "CREATE INDEX IF NOT EXISTS copy ON store (key, value)";  // for `rescue`, if the table is damaged
constexpr const char* meanwhile = ".meanwhile";

struct Finalize {
  void operator()(sqlite3_stmt* s) const { sqlite3_finalize(s); }
};
using Statement = std::unique_ptr<sqlite3_stmt, Finalize>;

Statement prepare(sqlite3* db, const char* sql) {
  sqlite3_stmt* made = nullptr;
  sqlite3_prepare_v2(db, sql, -1, &made, nullptr);
  return Statement(made);
}

std::string bytes(sqlite3_stmt* row, int column) {
  const auto* data = static_cast<const char*>(sqlite3_column_blob(row, column));
  return data ? std::string(data, size_t(sqlite3_column_bytes(row, column))) : "";
}

StoredValue value(sqlite3_stmt* row, int column) {
  switch (sqlite3_column_type(row, column)) {
    case SQLITE_INTEGER:
      return int64_t(sqlite3_column_int64(row, column));
    case SQLITE_BLOB:
      return bytes(row, column);
    default:
      return sqlite3_column_double(row, column);
  }
}

// The address of a read-only file without a log. Keeps SQLite from opening a log, because it couldn't create one.
std::string withoutLog(const std::string& path) {
  std::string address = "file:";
  for (const char c : path) address += c == '%' ? "%25" : c == '?' ? "%3f" : c == '#' ? "%23" : std::string(1, c);
  return address + "?immutable=1";
}

void removeAll(const std::string& path) {
  std::error_code failed;
  for (const char* part : {"", "-wal", ".damaged"}) std::filesystem::remove(path + part, failed);
}

struct Bind {
  sqlite3_stmt* row;
  int column;
  void operator()(int64_t v) const { sqlite3_bind_int64(row, column, v); }
  void operator()(double v) const { sqlite3_bind_double(row, column, v); }
  void operator()(const std::string& v) const { sqlite3_bind_blob64(row, column, v.data(), v.size(), SQLITE_STATIC); }
};

}  // namespace

bool StoreFile::read(StoredValues& into) {
  if (!ready_) open();  // what can't be written may still be read
  if (!db_ && !(damaged() && renewFirstPage())) return false;
  const int code = readRows("NOT INDEXED", into);
  bool all = code == SQLITE_ERROR || succeeded(code);  // there is no table before the first flush
  if (damaged()) all = rescue(into);
  if (all) removeAll(path_ + meanwhile);
  return all;
}

bool StoreFile::write(const std::set<std::string>& changed, const StoredValues& all) {
  return (ready_ || open()) && (writeRows(changed, all) || (damaged() && rebuild(all)));
}

bool StoreFile::wipe() {
  std::error_code failed;
  std::filesystem::remove(path_ + ".damaged", failed);
  return execute("PRAGMA wal_checkpoint(TRUNCATE)");
}

bool StoreFile::open() {
  close();
  const bool readOnly = access(path_.c_str(), W_OK) != 0 && errno != ENOENT;  // such a file can't be locked
  const std::string name = readOnly && access((path_ + "-wal").c_str(), F_OK) != 0 ? withoutLog(path_) : path_;
  constexpr int mode = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_URI;
  if (!succeeded(sqlite3_open_v2(name.c_str(), &db_, mode, readOnly ? "unix-none" : nullptr))) {
    close();
    return false;
  }
  sqlite3_busy_timeout(db_, std::exchange(patience_, 1000));
  // With a write-ahead log, a flush is safe without waiting for the disk. Only one program uses the folder, so it can lock the file for
  // itself. Then SQLite needs no third file, for which a full disk has no room.
  ready_ = execute("PRAGMA locking_mode = EXCLUSIVE") && execute("PRAGMA journal_mode = WAL") && execute("PRAGMA synchronous = NORMAL") &&
           succeeded(readOnly ? SQLITE_READONLY : SQLITE_OK);
  sqlite3_busy_timeout(db_, patience_);
  return ready_;
}

void StoreFile::close() {
  sqlite3_close(std::exchange(db_, nullptr));
  ready_ = false;
}

bool StoreFile::rescue(StoredValues& into) {
  const bool leftBefore = access((path_ + meanwhile).c_str(), F_OK) == 0;
  errno = 0;
  // The index `copy` holds every row a second time. Reading both from either end reaches the rows behind a bad page.
  for (const char* way : {"INDEXED BY copy ORDER BY key", "INDEXED BY copy ORDER BY key DESC", "NOT INDEXED ORDER BY rowid DESC"})
    if (readRows(way, into) == SQLITE_DONE) break;
  if (into.empty() && errno == EIO && !leftBefore) {
    // The disk failed. Leave the file alone this once, since the next start may be able to read it. If not, what is stored meanwhile
    // replaces it.
    path_ += meanwhile;
    return open();
  }
  if (into.empty() && renewFirstPage()) readRows("NOT INDEXED", into);
  if (into.empty() && leftBefore) StoreFile(path_ + meanwhile).read(into);
  return damaged() && rebuild(into);  // not if only a full disk keeps the rest from being read
}

// Keeps the old file until the new one is complete, because the program may be killed meanwhile.
bool StoreFile::rebuild(const StoredValues& all) {
  close();
  const std::string fresh = path_ + ".new";
  removeAll(fresh);
  std::set<std::string> keys;
  for (const auto& [key, value] : all) keys.insert(key);
  if (StoreFile file(fresh); !file.open() || !file.writeRows(keys, all) || !file.wipe()) return false;
  std::error_code failed;
  std::filesystem::copy_file(path_, path_ + ".damaged", std::filesystem::copy_options::overwrite_existing, failed);
  std::filesystem::remove(path_ + "-wal", failed);  // else SQLite would take this log for the new file's
  std::filesystem::rename(fresh, path_, failed);
  return !failed && open();
}

// The first page holds only SQLite's header and the schema. Both are the same in every store, so a new database can supply them.
bool StoreFile::renewFirstPage() {
  close();
  StoreFile other(":memory:");
  if (!other.open() || !other.execute(createTable)) return false;
  const std::unique_ptr<unsigned char, decltype(&sqlite3_free)> page(sqlite3_serialize(other.db_, "main", nullptr, 0), sqlite3_free);
  if (!page) return false;
  constexpr int size = 4096, pageCount = 28;
  std::fill_n(page.get() + pageCount, 4, 0);  // 0 = as many as the file has
  std::fstream(path_, std::ios::in | std::ios::out | std::ios::binary).write(reinterpret_cast<const char*>(page.get()), size);
  return open();
}

int StoreFile::readRows(const std::string& way, StoredValues& into) {
  const auto rows = prepare(db_, ("SELECT key, value FROM store " + way).c_str());
  int code = rows ? SQLITE_ROW : sqlite3_errcode(db_);
  while (code == SQLITE_ROW && (code = sqlite3_step(rows.get())) == SQLITE_ROW) into.emplace(bytes(rows.get(), 0), value(rows.get(), 1));
  return code;
}

bool StoreFile::writeRows(const std::set<std::string>& keys, const StoredValues& all) {
  if (!execute("BEGIN IMMEDIATE")) return false;
  bool done = execute(createTable) && execute(createCopy);
  const auto put = prepare(db_, "REPLACE INTO store VALUES (?, ?)"), erase = prepare(db_, "DELETE FROM store WHERE key = ?");
  done = done && put && erase;
  for (auto key = keys.begin(); done && key != keys.end(); ++key) {
    const auto found = all.find(*key);
    auto* row = (found == all.end() ? erase : put).get();
    Bind{row, 1}(*key);
    if (found != all.end()) std::visit(Bind{row, 2}, found->second);
    done = succeeded(sqlite3_step(row));
    sqlite3_reset(row);
  }
  if (done && execute("COMMIT")) {
    failure_ = SQLITE_OK;
    return true;
  }
  succeeded(sqlite3_errcode(db_));
  sqlite3_exec(db_, "ROLLBACK", nullptr, nullptr, nullptr);
  return false;
}

bool StoreFile::execute(const char* sql) { return succeeded(sqlite3_exec(db_, sql, nullptr, nullptr, nullptr)); }

bool StoreFile::succeeded(int code) {
  if (code == SQLITE_OK || code == SQLITE_ROW || code == SQLITE_DONE) return true;
  if (sqlite3_extended_errcode(db_) == SQLITE_IOERR_CORRUPTFS) code = SQLITE_CORRUPT;  // reported for damage to any page but the first
  if (failure_ != code) std::fprintf(stderr, "%s: %s\n", path_.c_str(), sqlite3_errstr(code));
  failure_ = code;
  return false;
}

bool StoreFile::damaged() const { return failure_ == SQLITE_CORRUPT || failure_ == SQLITE_NOTADB; }

}  // namespace engine
