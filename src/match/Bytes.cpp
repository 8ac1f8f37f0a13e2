#include "Bytes.h"

std::string_view ByteReader::bytes(size_t count) {
  if (count > bytes_.size()) {
    fail();
    return {};
  }
  auto part = bytes_.substr(0, count);
  bytes_.remove_prefix(count);
  return part;
}
