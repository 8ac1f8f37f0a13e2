#include "Frame.h"

#include <cryptopp/aes.h>
#include <cryptopp/filters.h>
#include <cryptopp/modes.h>
#include <cryptopp/osrng.h>

#include "match/Bytes.h"

namespace {
constexpr size_t headerSize = 9, vectorSize = CryptoPP::AES::BLOCKSIZE;

template <class Mode>
std::string transformed(std::string_view bytes, std::string_view key, std::string_view iv) {
  Mode mode(reinterpret_cast<const CryptoPP::byte*>(key.data()), key.size(), reinterpret_cast<const CryptoPP::byte*>(iv.data()));
  std::string out;
  CryptoPP::StringSource(reinterpret_cast<const CryptoPP::byte*>(bytes.data()), bytes.size(), true,
                         new CryptoPP::StreamTransformationFilter(mode, new CryptoPP::StringSink(out)));
  return out;
}
}  // namespace

void writeFrame(std::string& out, int id, short type, std::string_view payload) {
  ByteWriter header;
  header.i32(id).u8(uint8_t(type)).i32(int32_t(payload.size()));
  out.append(header.text()).append(payload);
}

bool StreamReader::next(int& id, short& type, std::vector<char>& payload) {
  std::string_view rest = std::string_view(buffer).substr(taken_);
  ByteReader header(rest.substr(0, headerSize));
  int nextId = header.i32();
  short nextType = header.u8();
  int64_t length = header.i32();
  if (header.ok()) broken_ = length < 0 || length > longest;
  if (!header.ok() || broken_ || int64_t(rest.size()) < int64_t(headerSize) + length) {
    buffer.erase(0, std::exchange(taken_, 0));
    return false;
  }
  id = nextId;
  type = nextType;
  auto body = rest.substr(headerSize, size_t(length));
  payload.assign(body.begin(), body.end());
  taken_ += headerSize + body.size();
  return true;
}

std::optional<std::string> encrypted(std::string_view text, std::string_view key) try {
  std::string iv(vectorSize, '\0');
  CryptoPP::OS_GenerateRandomBlock(false, reinterpret_cast<CryptoPP::byte*>(iv.data()), iv.size());
  if (key.size() != CryptoPP::AES::DEFAULT_KEYLENGTH) return {};
  return iv + transformed<CryptoPP::CBC_Mode<CryptoPP::AES>::Encryption>(text, key, iv);
} catch (const CryptoPP::Exception&) { return {}; }

std::optional<std::string> decrypted(std::string_view payload, std::string_view key) try {
  if (payload.size() < vectorSize || key.size() != CryptoPP::AES::DEFAULT_KEYLENGTH) return {};
  return transformed<CryptoPP::CBC_Mode<CryptoPP::AES>::Decryption>(payload.substr(vectorSize), key, payload.substr(0, vectorSize));
} catch (const CryptoPP::Exception&) { return {}; }
