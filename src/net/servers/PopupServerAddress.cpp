#include "PopupServerAddress.h"

#include <arpa/inet.h>

#include <cstdlib>

#include "net/ServerSettings.h"
#include "ui/fields/MyTextField.h"
#include "ui/popups/Dialogs.h"

namespace {

bool isIPv6(const std::string& host) {
  in6_addr address;
  return inet_pton(AF_INET6, host.substr(0, host.find('%')).c_str(), &address) == 1;  // after a "%" comes the network interface
}

}  // namespace

std::optional<std::pair<std::string, int>> PopupServerAddress::read(std::string_view typed) {
  std::string host(typed);
  std::erase(host, ' ');
  long port = defaultServerPort;
  if (const size_t colon = host.rfind(':'); colon != host.npos) {
    char* end = nullptr;
    port = std::strtol(host.c_str() + colon + 1, &end, 10);
    if (*end) return {};
    host.resize(colon);
    if (host.find(':') != host.npos && !isIPv6(host)) return {};
  }
  if (host.empty() || port < 1 || port > 65535) return {};
  return std::pair(host, int(port));
}

void PopupServerAddress::build() {
  auto submit = [this](const std::string& typed) {
    const auto address = read(typed);
    if (!address) {
      field_->flashOnce();
      return false;
    }
    auto connect = connect_;
    close();
    engine::fire(connect, address->first, address->second);
    return false;
  };
  field_ = lineBody(this,
                    {.title = tr("Server Address"),
                     .message = tr("Type the server's address:"),
                     .button = tr("Connect"),
                     .hint = serverSettings().address + ":" + to_string(defaultServerPort),
                     .maxLength = 63},
                    submit);
  field_->asciiFilter = false;
  field_->input->setString(chosenServer());
  field_->updateCursor();
}
