/*
 * Turns the bytes of one connection into requests and their answers back into bytes. Read cuts
 * what arrives into frames, TakeTurn opens one frame at a time, and HandleAs picks by the
 * request's type whether Admit or Server::Answer replies. Replies and pushes go through Send into
 * held_, and Write moves them by way of outgoing_ to the socket. player_ is empty until a game
 * login succeeds, and it decides the size limits and which requests are allowed. Passwords are
 * hashed on the side thread, and their results are picked up again in TakeTurn. An exception on
 * the way cuts the connection.
 */
#include "server/session.h"

#include <algorithm>
#include <future>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <unistd.h>

#include "net/proto_helper.h"
#include "net/proto_layer.h"
#include "platform/core/log.h"
#include "server/answers.h"
#include "server/gifts.h"

namespace Tessar::Server {

using namespace Proto;

namespace {

constexpr size_t LongestName = 64, LongestPassword = 128; // bytes
// Separates the pieces when answers are cut up, and is also the wait before another try when the
// socket takes nothing.
constexpr auto PieceGap = std::chrono::milliseconds(1);
constexpr int64_t LongestSilence = 120'000; // milliseconds without a request from somebody who isn't logged in
constexpr int LongestLogin = 4096;          // bytes of a request before the login, packed or not
constexpr size_t MostWaiting = 1024 * 1024; // bytes for a client that doesn't read: more requests have to wait

} // namespace

Session::~Session() { close(socket_); }

// Held and outgoing bytes count together, so a delayed answer weighs as much as one the socket
// refuses. The limit is checked before a request, so one large answer may still go beyond it.
// hashing_ stays valid until FinishHashing, which keeps later requests behind an unfinished login.
bool Session::IsBlocked() const { return hashing_.valid() || outgoing_.size() + heldBytes_ > MostWaiting; }
void Session::FinishHashing() {
    // The first call takes the closure out of the future, which ends the blocking, and the second
    // runs it on this thread. If the hashing threw, get() throws it again here and TakeTurn cuts
    // the connection.
    hashing_.get()();
    lastHeard_ = server_.Now(); // he couldn't say anything meanwhile
}

bool Session::IsSilent() const { return !player_ && !hashing_.valid() && server_.Now() - lastHeard_ > LongestSilence; }
bool Session::WantsToRead() const { return requests_.empty() && !IsBlocked(); }

bool Session::HasWork() const {
    int unread = 0;
    if (cut_ || ending_) return false;
    // FIONREAD also finds bytes that still lie in the socket because WantsToRead held Read back.
    return !requests_.empty() || hashing_.valid() || cutter_.RemainingBytes() > 0 ||
           (ioctl(socket_, FIONREAD, &unread) == 0 && unread > 0);
}

void Session::Read() {
    uint8_t buffer[64 * 1024];
    ssize_t count = recv(socket_, buffer, sizeof buffer, MSG_DONTWAIT);
    if (count < 0 && (errno == EAGAIN || errno == EINTR)) return;
    // Zero bytes mean that the other end has closed; any other error ends the connection too.
    if (count <= 0) return Cut();
    try {
        // One read may bring several frames or only part of one; the cutter keeps the rest for the
        // next read.
        cutter_.Feed(
            {buffer, static_cast<size_t>(count)},
            [this](Network::Bytes frame) { requests_.push_back(std::move(frame)); },
            player_ ? Network::NetConst::RECV_MAX_SIZE : LongestLogin);
    } catch (const std::exception& e) {
        platform::log::Error("server: a connection ends with {}", e.what());
        Cut();
    }
}

void Session::TakeTurn() {
    try {
        // Waiting zero seconds only asks whether the hash is ready. This comes before the check
        // for silence because FinishHashing renews lastHeard_; otherwise a long hashing would
        // count as silence.
        if (hashing_.valid() && hashing_.wait_for(std::chrono::seconds(0)) == std::future_status::ready)
            FinishHashing();
        if (IsSilent()) return Cut();
        if (requests_.empty() || cut_ || ending_ || IsBlocked()) return;
        lastHeard_ = server_.Now();
        auto frame = std::move(requests_.front());
        requests_.pop_front();
        // The limit applies again here, as a small packed frame can open into a large body.
        auto body =
            Network::ProtoLayer::Open(std::move(frame), player_ ? Network::NetConst::REQUEST_MAX_SIZE : LongestLogin);
        if (!body) return;
        Handle(body->table ? Network::ProtoHelper::ToProtoTos(std::move(*body->table), body->protoType)
                           : Network::ProtoWrapper{body->protoType},
               body->seq);
    } catch (const std::exception& e) {
        // Whatever was half done is forgotten, as only finished requests are stored.
        platform::log::Error("server: a connection ends with {}", e.what());
        Cut();
    }
}

void Session::Handle(const Network::ProtoWrapper& message, int seq) {
    // A damaged request is skipped without an answer, but the connection goes on.
    if (message.malformed) {
        platform::log::Error("server: request {} is damaged", static_cast<int>(message.protoType));
        return;
    }
    switch (message.protoType) {
// Each entry of PROTO_MESSAGES becomes one case: an entry named GameLogin calls
// HandleAs<GameLoginTos>. The Tos type must therefore exist for each name in the list.
#define PROTO_CASE(number, Name)                                                                                       \
    case ProtoType::Name: return HandleAs<Name##Tos>(message, seq);
        PROTO_MESSAGES(PROTO_CASE)
#undef PROTO_CASE
    default: platform::log::Error("server: there is no request {}", static_cast<int>(message.protoType));
    }
}

// The overloads that exist for a type choose its branch while compiling, so a new request needs
// only a matching Admit or Server::Answer. Having an Admit is also what opens a request to
// somebody who isn't logged in.
template <class Tos> void Session::HandleAs(const Network::ProtoWrapper& message, int seq) {
    // Type and seq are captured by value, as a login keeps this closure until its hash is done,
    // long after HandleAs has returned. The answer carries both, so that the client can match it
    // to its request.
    auto answer = [this, type = message.protoType, seq](const auto& toc) {
        flatbuffers::FlatBufferBuilder builder;
        builder.Finish(std::decay_t<decltype(toc)>::TableType::Pack(builder, &toc));
        Send(type, seq, builder);
    };
    typename Tos::NativeTableType tos;
    constexpr bool open = (requires { Admit(tos); }) || (requires { Admit(tos, answer); });
    if (!open && !player_) throw std::runtime_error("a request from somebody who isn't logged in");
    // A request without a body keeps the default values of its fields.
    if (message.proto) message.As<Tos>().UnPackTo(&tos);

    if constexpr (requires { Admit(tos); }) {
        answer(Admit(tos));
        if (player_) SaveAndPush(); // what it has announced
    } else if (std::is_same_v<Tos, DebugCommandTos> && !server_.settings_.debug) {
        DebugCommandTocT toc;
        answer(Refuse(toc, DebugCommandResult::DebugNotValid));
    } else if constexpr (requires { Admit(tos, answer); }) {
        // An Admit that refused at once returns an empty future, and then nothing is blocked.
        hashing_ = Admit(tos, answer);
    } else if constexpr (requires { Server::Answer(*player_, tos); }) {
        // The clock is set first, so that pauses and cooling times are judged by the present.
        player_->SetTime(server_.Now());
        auto toc = Server::Answer(*player_, tos);
        // The pushes are laid aside so that the state is saved first, then the answer goes out,
        // and only then what the request has pushed. If saving throws, the client gets no answer
        // that claims success.
        auto pushes = std::exchange(player_->pushes, {});
        SaveAndPush();
        answer(toc);
        player_->pushes = std::move(pushes);
        SaveAndPush();
    }
    // The rest are numbers that only the server sends.
}

// Needs a player_. The packed state is compared with the last one handed over, so a request that
// changed nothing doesn't hand it over again.
void Session::SaveAndPush() {
    flatbuffers::FlatBufferBuilder state;
    state.Finish(State::Pack(state, &player_->state));
    std::vector<uint8_t> bytes(state.GetBufferPointer(), state.GetBufferPointer() + state.GetSize());
    if (bytes != saved_) {
        saved_ = bytes;
        server_.accounts_.Save(account_, std::move(bytes));
    } else {
        server_.accounts_.SaveAll();
    }
    // Each new notice is told once on this connection. An empty one is remembered too, so the same
    // text is told again if it comes back later. Announce runs before the loop below, which sends
    // it at once.
    auto notice = server_.accounts_.Notice();
    if (notice != notice_ && !notice.empty()) Announce(notice);
    notice_ = notice;
    for (auto& [type, write] : std::exchange(player_->pushes, {})) {
        flatbuffers::FlatBufferBuilder builder;
        write(builder);
        // A push answers no request, so its seq is 0.
        Send(type, 0, builder);
        // ending_ stops further requests, but IsOver waits until held_ and outgoing_ are empty, so
        // the client still gets the reason.
        if (type == ProtoType::KickOff) ending_ = true;
    }
}

void Session::Announce(const std::string& text) {
    BroadcastTipTocT push;
    push.tip = text;
    player_->Push(push);
}

void Session::Send(ProtoType type, int seq, const flatbuffers::FlatBufferBuilder& builder) {
    if (server_.withheld_.contains(type)) return;
    auto delay = server_.delays_.find(type);
    auto due = Clock::now() + std::chrono::milliseconds(delay == server_.delays_.end() ? 0 : delay->second);
    // The queue keeps the order of sending, not of due times: behind a frame delayed by 500 ms,
    // one without delay waits as well.
    held_.push_back({due, Network::ProtoLayer::Encode(type, seq, builder)});
    heldBytes_ += held_.back().frame.size();
}

std::optional<Session::Clock::time_point> Session::NextTurn() const {
    if (!requests_.empty() && !ending_ && !IsBlocked()) return Clock::now();
    auto next = NextWriting();
    if (player_ || hashing_.valid()) return next;
    // Only somebody who isn't logged in has this deadline. If he was last heard 10000 ms ago, it
    // lies 110001 ms ahead; the extra one is needed because IsSilent asks for more than the limit.
    auto silence = Clock::now() + std::chrono::milliseconds(LongestSilence - (server_.Now() - lastHeard_) + 1);
    return next ? std::min(*next, silence) : silence;
}

std::optional<Session::Clock::time_point> Session::NextWriting() const {
    if (!outgoing_.empty()) return nextPiece_;
    // Too few frames to be joined give no time at all, as only another frame can change that.
    if (held_.empty() || held_.size() < server_.joined_) return {};
    return held_.front().due;
}

void Session::Write() {
    auto now = Clock::now();
    // With joined_ at 3, two frames stay held until a third arrives; then those that are due go
    // out in one run of bytes.
    if (held_.size() >= server_.joined_)
        while (!held_.empty() && held_.front().due <= now) {
            SendBytes(held_.front().frame);
            // The bytes now count in outgoing_, so they must leave heldBytes_, or IsBlocked would
            // count them twice.
            heldBytes_ -= held_.front().frame.size();
            held_.pop_front();
        }
    if (outgoing_.empty() || now < nextPiece_) return;
    // Zero means no cutting. With pieces of 10 bytes, 25 bytes leave as 10, 10 and 5, if the
    // socket takes them whole.
    size_t size = server_.pieces_ ? std::min(server_.pieces_, outgoing_.size()) : outgoing_.size();
    // Without MSG_NOSIGNAL, writing to a closed connection would raise SIGPIPE, which by default
    // ends the whole process.
    ssize_t sent = send(socket_, outgoing_.data(), size, MSG_NOSIGNAL | MSG_DONTWAIT);
    if (sent < 0 && errno != EAGAIN && errno != EINTR) return Cut();
    // The socket may take less than it was offered, so only what was sent is erased, and nothing
    // after a failed try.
    outgoing_.erase(outgoing_.begin(), outgoing_.begin() + std::max<ssize_t>(sent, 0));
    // After a full socket the next try must lie in the future, or NextWriting would name a time
    // already past and the server would turn without rest.
    if (server_.pieces_ || sent <= 0) nextPiece_ = now + PieceGap;
}

// The client brings this token back as openAccount in its game login, where UseToken turns it into
// the account.
template <class Toc> void Session::LetIn(Toc& toc, int account) {
    toc.openAccount = server_.accounts_.MakeToken(account);
    hasToken_ = true;
    if (server_.gameServer_) toc.gameServer = std::make_unique<GameServerPoT>(*server_.gameServer_);
}

Session::AnswerLater Session::Admit(const AccountRegisterTosT& tos, Answering<AccountRegisterTocT> answer) {
    AccountRegisterTocT toc;
    if (tos.account.empty() || tos.account.size() > LongestName || tos.password.empty() ||
        tos.password.size() > LongestPassword) {
        answer(Refuse(toc, AccountRegisterResultPo::AccountOrPasswordIllegal));
        return {};
    }
    return server_.hashing_->Do(
        [this, name = tos.account, password = tos.password, answer] {
            // The hash is computed while this closure is built, so on the side thread. Its body
            // runs later in FinishHashing, and only there are the accounts and the session
            // touched.
            return [this, name, hash = Accounts::HashPassword(password), answer] {
                AccountRegisterTocT toc;
                // Whether the name is taken shows only here, after the hashing.
                auto account = server_.accounts_.Register(name, hash);
                if (account) LetIn(toc, *account);
                answer(account ? toc : Refuse(toc, AccountRegisterResultPo::AccountExist));
            };
        },
        line_);
}

Session::AnswerLater Session::Admit(const AccountLoginTosT& tos, Answering<AccountLoginTocT> answer) {
    AccountLoginTocT toc;
    auto login = server_.accounts_.Find(tos.account);
    if (!login.id) {
        answer(Refuse(toc, AccountLoginResultPo::AccountNotExist));
        return {};
    }
    return server_.hashing_->Do(
        [this, login, password = tos.password, answer] {
            // The password is compared in the capture, on the side thread; the body only uses the
            // result.
            return [this, id = login.id, right = Accounts::IsPassword(password, login.passwordHash), answer] {
                AccountLoginTocT toc;
                if (right) LetIn(toc, id);
                answer(right ? toc : Refuse(toc, AccountLoginResultPo::PasswordError));
            };
        },
        line_);
}

SDKVerifyTocT Session::Admit(const SDKVerifyTosT&) {
    SDKVerifyTocT toc;
    return Refuse(toc, 1); // no outside provider vouches for anybody here
}

GuestLoginTocT Session::Admit(const GuestLoginTosT& tos) {
    GuestLoginTocT toc;
    if (tos.deviceId.empty()) return Refuse(toc, GuestLoginResultPo::AccountInvalid);
    auto& accounts = server_.accounts_;
    auto guest = isOwner_ ? accounts.CheckOwner(tos.deviceId) : accounts.CheckGuest(tos.deviceId);
    toc.create = guest.isNew;
    LetIn(toc, guest.id);
    return toc;
}

GameLoginTocT Session::Admit(const GameLoginTosT& tos) {
    GameLoginTocT toc;
    int account = server_.accounts_.UseToken(tos.openAccount);
    if (!account) return Refuse(toc, GameLoginResultPo::NoRole);

    auto stored = server_.accounts_.Load(account);
    // Empty bytes aren't damage but an account that has never played. Anything else must pass the
    // verifier before GetRoot may follow its offsets.
    bool isDamaged = !stored || (!stored->empty() &&
                                 !flatbuffers::Verifier(stored->data(), stored->size()).VerifyBuffer<State>(nullptr));
    if (isDamaged) {
        platform::log::Error("server: what is stored of account {} is damaged: it is set aside", account);
        server_.accounts_.SetAside(account);
        // Now it counts as empty, and the account goes on below as a new one.
        stored.emplace();
    }
    toc.isNew = stored->empty();
    if (toc.isNew) {
        player_ = std::make_unique<Player>(server_.tables_, account, server_.settings_.tutorial, server_.Now());
    } else {
        StateT state;
        flatbuffers::GetRoot<State>(stored->data())->UnPackTo(&state);
        player_ = std::make_unique<Player>(server_.tables_, std::move(state));
    }

    for (auto& other : server_.sessions_) // only one of them can play
        if (other.get() != this && other->Account() == account) {
            KickOffTocT push;
            push.result = KickOffResultPo::LoginDuplicate;
            other->player_->Push(push);
            // This sends the push and sets ending_. Only afterwards may player_ go, as SaveAndPush
            // needs it.
            other->SaveAndPush();
            other->player_ = nullptr;
        }
    // Must be set before SaveAndPush, which saves under this number.
    account_ = account;
    player_->SetTime(server_.Now());
    Welcome(*player_);
    SaveAndPush();
    // Comes after SaveAndPush, so it waits in the pushes until HandleAs has sent the login answer.
    if (isDamaged) Announce("存档已损坏，原数据已保留，游戏重新开始");

    toc.serverTime = server_.Now();
    toc.gameData = std::make_unique<GamePoT>(player_->Game());
    // Counted into the copy for the client only; the player's own state stays as it is.
    toc.gameData->UngetMailCount = static_cast<int>(
        std::ranges::count_if(player_->state.mails, [](auto& mail) { return mail->status == MailStatusPo::NotGet; }));
    return toc;
}

} // namespace Tessar::Server
