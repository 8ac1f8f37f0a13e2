#pragma once

#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

// Little-endian, whatever the machine. Past the end a reader fails for good and reads 0.
class ByteReader {
 public:
  explicit ByteReader(std::string_view bytes) : bytes_(bytes) {}
  bool ok() const { return ok_; }
  size_t left() const { return bytes_.size(); }
  uint8_t u8() { return number<uint8_t>(); }
  uint16_t u16() { return number<uint16_t>(); }
  uint32_t u32() { return number<uint32_t>(); }
  uint64_t u64() { return number<uint64_t>(); }
  int8_t i8() { return number<int8_t>(); }
  int16_t i16() { return number<int16_t>(); }
  int32_t i32() { return number<int32_t>(); }
  int64_t i64() { return number<int64_t>(); }
  float f32() { return real<float, uint32_t>(); }
  double f64() { return real<double, uint64_t>(); }
  std::string_view bytes(size_t count);
  void fail() {
    ok_ = false;
    bytes_ = {};
  }

 private:
  template <class T>
  T number() {
    auto part = bytes(sizeof(T));
    uint64_t value = 0;
    for (size_t i = 0; i < part.size(); ++i) value |= uint64_t(uint8_t(part[i])) << (8 * i);
    return T(value);
  }
  template <class T, class Bits>
  T real() {
    Bits bits = number<Bits>();
    T value;
    std::memcpy(&value, &bits, sizeof value);
    return value;
  }
  std::string_view bytes_;
  bool ok_ = true;
};

class ByteWriter {
 public:
  ByteWriter& u8(uint8_t v) { return number(v); }
  ByteWriter& u16(uint16_t v) { return number(v); }
  ByteWriter& u32(uint32_t v) { return number(v); }
  ByteWriter& u64(uint64_t v) { return number(v); }
  ByteWriter& i8(int8_t v) { return number(uint8_t(v)); }
  ByteWriter& i16(int16_t v) { return number(uint16_t(v)); }
  ByteWriter& i32(int32_t v) { return number(uint32_t(v)); }
  ByteWriter& i64(int64_t v) { return number(uint64_t(v)); }
  ByteWriter& f32(float v) { return real<uint32_t>(v); }
  ByteWriter& f64(double v) { return real<uint64_t>(v); }
  ByteWriter& bytes(std::string_view v) {
    out_.append(v);
    return *this;
  }
  const std::string& text() const { return out_; }
  std::string take() { return std::move(out_); }
  size_t size() const { return out_.size(); }

 private:
  template <class T>
  ByteWriter& number(T v) {
    for (size_t i = 0; i < sizeof(T); ++i) out_.push_back(char(uint64_t(v) >> (8 * i)));
    return *this;
  }
  template <class Bits, class T>
  ByteWriter& real(T v) {
    Bits bits;
    std::memcpy(&bits, &v, sizeof v);
    return number(bits);
  }
  std::string out_;
};
