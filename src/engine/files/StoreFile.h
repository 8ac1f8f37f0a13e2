#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <variant>

struct sqlite3;

namespace engine {

using StoredValue = std::variant<int64_t, double, std::string>;
using StoredValues = std::map<std::string, StoredValue, std::less<>>;

// The database beneath the store. What was written stays, however suddenly the program ends; a damaged file
// is set aside and built anew from what can still be read.
class StoreFile {
 public:
  explicit StoreFile(std::string path);
  ~StoreFile();
  StoreFile(const StoreFile&) = delete;
  StoreFile& operator=(const StoreFile&) = delete;
  StoredValues read();
  bool write(const std::set<std::string>& changed, const StoredValues& all);  // everything or nothing

 private:
  bool open();
  void close();
  bool rebuild(const StoredValues& all);
  void readRows(StoredValues& into);
  bool writeRows(const std::set<std::string>& keys, const StoredValues& all);
  bool execute(const char* sql);
  bool succeeded(int code);
  bool damaged() const;

  std::string path_;
  sqlite3* db_ = nullptr;
  int failure_ = 0;  // the last one
};

}  // namespace engine
