#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <variant>

struct sqlite3;

namespace engine {

using StoredValue = std::variant<int64_t, double, std::string>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

// The database beneath the store. What was written stays, however suddenly the program ends; a damaged file
// is set aside and built anew from what can still be read.
class StoreFile {
 public:
  explicit StoreFile(std::string path) : path_(std::move(path)) {}
  ~StoreFile() { close(); }
  StoreFile(const StoreFile&) = delete;
  StoreFile& operator=(const StoreFile&) = delete;
  bool read(StoredValues& into);  // false: not all could be read, for example while another program locks the file
  bool write(const std::set<std::string>& changed, const StoredValues& all);  // everything or nothing
  bool wipe();                                                                // leaves no trace of what was erased; waits for the disk

 private:
  bool open();
  void close();
  bool rescue(StoredValues& into);
  bool rebuild(const StoredValues& all);
  bool renewFirstPage();
  int readRows(const std::string& way, StoredValues& into);
  bool writeRows(const std::set<std::string>& keys, const StoredValues& all);
  bool execute(const char* sql);
  bool succeeded(int code);
  bool damaged() const;

  std::string path_;
  sqlite3* db_ = nullptr;
  bool ready_ = false;     // it can be written
  int patience_ = 10'000;  // milliseconds; more at the start, when no frame has to wait
  int failure_ = 0;        // SQLite's code of the last failure, 0 after a successful write; a failure that lasts is reported once
};

}  // namespace engine
