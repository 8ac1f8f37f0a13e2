#include "FakeServer.h"

#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>

#include "Garble.h"
#include "Lockstep.h"
#include "Matches.h"
#include "Secret.h"
#include "answers/Home.h"
#include "core/Words.h"
#include "engine/Clock.h"
#include "engine/Testing.h"
#include "engine/loop/TestRig.h"
#include "match/Bytes.h"
#include "net/Frame.h"
#include "net/ServerSettings.h"

namespace {

namespace session {
enum { accept = 0, greeting = 1, device = 5, heartbeat = 6, resume = 10, echo = 5700 };
constexpr double keptFor = 120;  // seconds without a line
}  // namespace session

namespace probe {
enum { hello = 0, welcome = 2, lobbyLatency = 4, matchLatency = 5 };
}

constexpr std::string_view browserMark = "\xff\xff\xff\xff";

std::string frameOf(int command, const standin::Answer& honest, bool secret = false) {
  const standin::Answer message = standin::Garbler::pass(command, honest);
  std::string frame;
  if (message.kind == standin::Answer::Bytes)
    writeFrame(frame, command, RawPayload, message.payload);
  else if (secret)
    writeFrame(frame, command, SecretPayload, *encrypted(message.payload, serverSettings().key));
  else
    writeFrame(frame, command, JsonPayload, message.payload);
  return frame;
}

}  // namespace

// A session. The player and his pushes stay with it while its line is broken.
struct FakeServer::Visit : standin::Peer {
  void push(int command, standin::Answer message) override { pushes += frameOf(command, message); }
  bool sendsInputs() const override { return true; }
  void datagram(int command, std::string_view payload) override {
    if (socket < 0 || !connected || deaf) return;
    ByteWriter out;
    out.i32(id).i32(++sent).i32(command).u8(RawPayload).i32(int32_t(payload.size())).bytes(payload);
    server->air_.carry(server->weather, [server = server, fd = socket, to = home, bytes = std::string(out.text())] {
      ::sendto(fd, bytes.data(), bytes.size(), 0, reinterpret_cast<const sockaddr*>(&to), sizeof to);
      server->awaitGame();
    });
  }

  FakeServer* server = nullptr;
  int32_t id = 0;
  std::string pushes;
  double lastSeen = 0;
  bool deaf = false;
  int socket = -1;     // the server's, on which its datagrams arrive
  sockaddr_in home{};  // the game's address, from which they come
  int32_t received = 0, sent = 0;
};

struct FakeServer::Connection {
  ~Connection() { hangUp(); }
  void hangUp() {
    if (fd < 0) return;
    ::close(std::exchange(fd, -1));
    visit->connected = false;
  }

  int fd = -1;
  std::shared_ptr<Visit> visit;
  bool accepted = false;
  StreamReader in;
  std::string out;
  std::multimap<double, std::string> late;
};

FakeServer::FakeServer(std::string chosen, Time time) : lockstep(time == Time::Test), lobby_(chosen) {
  if (time == Time::Test) engine::TestApp::setClock();
  if (chosen.empty()) serverSettings().address = address();
  if (serverSettings().key.empty()) serverSettings().key = standin::secretWord(16);
  servers = {address() + ":" + std::to_string(port)};
  world.lobbyAddress = lobby_.address;
  world.matchAddress = match_.address;
  engine::every(alive_, 0, [this] { step(); });
  engine::beforeTestFrame().connect(alive_, [this] { awaitGame(); });
}

FakeServer::~FakeServer() = default;

// ---- The world

standin::Player& FakeServer::addPlayer(const std::string& name, std::string password) {
  player(name).password = std::move(password);
  return player(name);
}

standin::Person& FakeServer::as(const std::string& name, standin::Line line) {
  const int id = player(name).id;
  for (const auto& person : persons_)
    if (person->player == id && person->line == line) return *person;
  auto person = persons_.emplace_back(std::make_shared<standin::Person>(world));
  person->player = id;
  person->line = line;
  world.admit(person);
  return *person;
}

standin::Matches& FakeServer::matches() { return world.subject<standin::Matches>(); }

// ---- Answers that tests set

void FakeServer::answer(int command, Answer reply) { answers_[command] = {std::move(reply), standin::Answer::Text}; }

void FakeServer::answerBytes(int command, Answer reply) { answers_[command] = {std::move(reply), standin::Answer::Bytes}; }

void FakeServer::refuse(int command, std::string why) {
  answer(command, [text = standin::refusal(std::move(why)).payload](const Json&) { return text; });
}

void FakeServer::push(int command, std::string json, const Aim& aim) {
  for (Connection* line : linesOf(aim))
    if (line->accepted) line->out += frameOf(command, {standin::Answer::Text, json});
}

void FakeServer::pushBytes(int command, std::string bytes, const Aim& aim) {
  for (Connection* line : linesOf(aim))
    if (line->accepted) line->out += frameOf(command, standin::raw(bytes));
}

void FakeServer::sendDatagram(int id, std::string_view payload, const Aim& aim) {
  for (Connection* line : linesOf(aim)) line->visit->datagram(id, payload);
}

int FakeServer::times(int command) const { return int(std::ranges::count(heard, command)); }

Json FakeServer::latest(int command) const { return latest_.contains(command) ? latest_.at(command) : Json(); }

// ---- Faults

bool FakeServer::hits(const Aim& aim, const Visit& visit) {
  if (aim.line && *aim.line != visit.line) return false;
  const standin::Player* owner = world.find(visit.player);
  return aim.player.empty() || (owner && owner->name == aim.player);
}

std::vector<FakeServer::Connection*> FakeServer::linesOf(const Aim& aim) {
  std::vector<Connection*> found;
  for (const auto& line : lines_)
    if (line->fd >= 0 && hits(aim, *line->visit)) found.push_back(line.get());
  return found;
}

FakeServer::Fault& FakeServer::fault(int command, const Aim& aim) {
  for (Fault& known : faults_)
    if (known.command == command && known.aim == aim) return known;
  return faults_.emplace_back(Fault{command, aim});
}

FakeServer::Fault FakeServer::faultOf(int command, const Visit& visit) {
  Fault all{command, {}};
  for (const Fault& one : faults_) {
    if (one.command != command || !hits(one.aim, visit)) continue;
    all.muted |= one.muted;
    all.repeats *= one.repeats;
    all.delay += one.delay;
  }
  return all;
}

void FakeServer::mute(int command, bool on, const Aim& aim) { fault(command, aim).muted = on; }

void FakeServer::repeat(int command, int times, const Aim& aim) { fault(command, aim).repeats = times; }

void FakeServer::delay(int command, float seconds, const Aim& aim) { fault(command, aim).delay = seconds; }

void FakeServer::deafen(const Aim& aim, bool on) {
  std::erase(deafTo_, aim);
  if (on) deafTo_.push_back(aim);
}

bool FakeServer::isDeaf(const Connection& line) {
  return std::ranges::any_of(deafTo_, [&](const Aim& aim) { return hits(aim, *line.visit); });
}

void FakeServer::drop(const Aim& aim) {
  for (Connection* line : linesOf(aim)) {
    line->hangUp();
    awaitGame();
  }
}

void FakeServer::forgetSessions(const Aim& aim) {
  std::erase_if(sessions_, [&](const auto& entry) { return hits(aim, *entry.second); });
}

void FakeServer::sendRaw(std::string bytes, const Aim& aim) {
  for (Connection* line : linesOf(aim)) line->out += bytes;
}

int FakeServer::lines() const {
  return int(std::ranges::count_if(lines_, [](const auto& line) { return line->fd >= 0; }));
}

// ---- A frame

void FakeServer::step() {
  if (deaf) return;
  awaitGame();
  greet(lobby_);
  greet(match_);
  for (const auto& line : lines_) {
    line->visit->deaf = isDeaf(*line);
    if (!line->visit->deaf) read(*line);
  }
  for (int fd : {lobby_.datagrams, lobby_.master, match_.datagrams}) readDatagrams(fd);
  air_.step();
  world.step();
  for (const auto& line : lines_)
    if (line->fd >= 0 && !line->visit->deaf) write(*line);
  tidy();
}

void FakeServer::awaitGame() const {
  if (lockstep) standin::awaitOtherThreads();
}

void FakeServer::greet(const standin::Ports& ports) {
  for (int fd; (fd = ::accept4(ports.listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
    ++connects;
    if (refusing) {
      ::close(fd);
      continue;
    }
    const int on = 1;
    setsockopt(fd, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    engine::TestApp::note("a line comes in");
    Connection& line = *lines_.emplace_back(std::make_unique<Connection>());
    line.fd = fd;
    line.visit = std::make_shared<Visit>();
    line.visit->id = ++lastSession_;
    line.visit->line = &ports == &match_ ? standin::Line::Match : standin::Line::Lobby;
    writeFrame(line.out, session::greeting, RawPayload, ByteWriter().i32(line.visit->id).text());
  }
}

void FakeServer::read(Connection& line) {
  if (line.fd < 0) return;
  char chunk[65536];
  ssize_t count;
  while ((count = ::recv(line.fd, chunk, sizeof chunk, 0)) > 0) {
    const std::string_view bytes(chunk, size_t(count));
    engine::fire(wiretap, bytes);
    line.in.append(bytes);
  }
  const bool over = count == 0 || errno != EAGAIN;
  int command;
  short type;
  std::vector<char> payload;
  while (line.fd >= 0 && line.in.next(command, type, payload)) hear(line, command, type, {payload.begin(), payload.end()});
  if (!over) return;
  engine::TestApp::note("a line ends");
  line.hangUp();
}

void FakeServer::hear(Connection& line, int command, short type, std::string payload) {
  if (type == SecretPayload) {
    const auto text = decrypted(payload, serverSettings().key);
    const bool noise = !text || (!text->empty() && !Json::parse(*text).exists());  // with a wrong key, one in 256 still has a valid padding
    if (noise) {
      std::fputs("A game came with another key, and was sent away.\n", stderr);
      return line.hangUp();
    }
    payload = *text;
  }
  if (command == session::heartbeat) {
    ++heartbeats;
  } else {
    heard.push_back(command);
    latest_[command] = Json::parse(payload);
    engine::TestApp::note("the server hears " + std::to_string(command));
  }
  if (faultOf(command, *line.visit).muted) return;
  switch (command) {
    case session::accept:
      line.accepted = true;
      sessions_[line.visit->id] = line.visit;
      world.admit(line.visit);
      return writeFrame(line.out, command, RawPayload, "");
    case session::resume:
      return resume(line, ByteReader(payload).i32());
    case session::heartbeat:
      return writeFrame(line.out, command, RawPayload, "");
    case session::device:
      line.visit->language = toLower(latest_[command].text("language"));
      return;
    case session::echo:
      return;
    default:
      if (line.accepted) reply(line, command, payload, type == SecretPayload);
  }
}

void FakeServer::resume(Connection& line, int id) {
  const auto known = sessions_.find(id);
  line.accepted = known != sessions_.end();
  writeFrame(line.out, session::resume, RawPayload, line.accepted ? "\2" : "\1");
  if (!line.accepted) return;
  for (const auto& other : lines_)
    if (other->visit == known->second && other.get() != &line) other->hangUp();
  line.visit = known->second;
  line.visit->connected = true;
  ++line.visit->resumes;
}

// A secret request gets a secret reply, which may hold a password.
void FakeServer::reply(Connection& line, int command, const std::string& payload, bool secret) {
  auto honest = [&]() -> standin::Answer {
    const auto said = answers_.find(command);
    if (said == answers_.end() || !said->second.first) return world.hear(line.visit, command, payload);
    const standin::Answer::Kind kind = said->second.second;
    std::string text = said->second.first(Json::parse(payload));
    return {text.empty() ? standin::Answer::Nothing : kind, std::move(text)};
  };
  const standin::Answer answer = meddler ? meddler(command, honest) : honest();
  if (answer.kind == standin::Answer::Nothing) return;
  const Fault faults = faultOf(command, *line.visit);
  const float wait = faults.delay + answer.delay;
  for (int i = 0; i < faults.repeats; ++i) {
    if (wait > 0)
      line.late.emplace(engine::seconds() + wait, frameOf(command, answer, secret));
    else
      line.out += frameOf(command, answer, secret);
  }
}

void FakeServer::write(Connection& line) {
  while (!line.late.empty() && line.late.begin()->first <= engine::seconds()) line.out += line.late.extract(line.late.begin()).mapped();
  line.out += std::exchange(line.visit->pushes, {});
  if (line.out.empty()) return;
  engine::fire(wiretap, line.out);
  const ssize_t count = ::send(line.fd, line.out.data(), line.out.size(), MSG_NOSIGNAL);
  if (count > 0) line.out.erase(0, size_t(count));
  awaitGame();
}

void FakeServer::tidy() {
  for (const auto& line : lines_) line->visit->lastSeen = engine::seconds();
  std::erase_if(lines_, [](const auto& line) { return line->fd < 0; });
  std::erase_if(sessions_, [](const auto& entry) { return entry.second->lastSeen < engine::seconds() - session::keptFor; });
}

// ---- Datagrams

void FakeServer::readDatagrams(int fd) {
  char datagram[2048];
  sockaddr_in from{};
  socklen_t size = sizeof from;
  for (ssize_t count; (count = ::recvfrom(fd, datagram, sizeof datagram, 0, reinterpret_cast<sockaddr*>(&from), &size)) > 0;) {
    const std::string_view bytes(datagram, size_t(count));
    engine::fire(wiretap, bytes);
    if (bytes.starts_with(browserMark))
      answerBrowser(fd, bytes.substr(browserMark.size()), from);
    else
      air_.carry(weather.towardsServer ? weather : standin::Weather{},
                 [=, this, copy = std::string(bytes)] { answerDatagram(fd, copy, from); });
  }
}

void FakeServer::answerBrowser(int fd, std::string_view question, const sockaddr_in& from) {
  std::string answer(browserMark);
  if (question.starts_with("getservers\n")) {
    answer += "servers\n" + Body{{"servers", servers}}.text();
  } else if (question.starts_with("info\n")) {
    const int players = world.subject<standin::Home>().online();
    answer += "info\n" + Body{{"t", Json::parse(question.substr(5)).number("t")}, {"name", name}, {"players", players}}.text();
  }
  ::sendto(fd, answer.data(), answer.size(), 0, reinterpret_cast<const sockaddr*>(&from), sizeof from);
  awaitGame();
}

void FakeServer::answerDatagram(int fd, std::string_view datagram, const sockaddr_in& from) {
  ByteReader in(datagram);
  const int32_t id = in.i32(), sequence = in.i32(), command = in.i32();
  in.u8();   // the payload's type
  in.i32();  // and its length
  const auto known = sessions_.find(id);
  if (!in.ok() || known == sessions_.end()) return;
  const std::shared_ptr<Visit> visit = known->second;
  if (!visit->connected || visit->deaf || sequence <= visit->received || faultOf(command, *visit).muted) return;
  visit->received = sequence;
  visit->server = this;
  visit->socket = fd;
  visit->home = from;
  const std::string_view payload = in.bytes(in.left());
  if (command == probe::hello)
    visit->datagram(probe::welcome, "");
  else if (command == probe::lobbyLatency || command == probe::matchLatency)
    visit->datagram(command, payload);
  else
    world.hear(visit, command, payload);
}
