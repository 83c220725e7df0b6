// The open chat of the lobby while 200 lines a second come for two minutes, a fifth of them spoken in the room.
#include <fmt/format.h>
#include <malloc.h>

#include "Bench.h"
#include "core/Clock.h"
#include "engine/frame/Time.h"
#include "engine/stage/DrawList.h"
#include "engine/window/Window.h"
#include "features/social/chat/ChatManager.h"
#include "game/autoplay/FrameWatch.h"
#include "game/autoplay/SocialSteps.h"
#include "game/autoplay/Steps.h"
#include "net/messages/social.pb.h"
#include "server/Accounts.h"
#include "server/Hub.h"

namespace {

struct Flood {
  double longestFrame = 0;  // milliseconds, with the submission of its picture
  double growth = 0;        // kilobytes in use, from one minute to the next: buffers have their size by then
};

network::WriteChat Line(int number, const Chat& chat, int64_t senderID) {
  network::WriteChat push;
  push.set_chat_id(chat.id);
  push.set_chat_type(int(chat.type));
  network::TChatMessage& line = *push.mutable_message();
  line.set_id(1000 + number);
  line.set_sender_id(senderID);
  line.set_sender_name(fmt::format("Player{}", senderID));
  line.set_created_at(uint32_t(worldClock.ServerTime()));
  line.set_text(fmt::format(
      "{} {}", number,
      number % 3 ? "Anyone for the Moon Tower? Two seats left, and tea for all." : "오늘 밤 갈대 둑에 먹물이 많아요."));
  return push;
}

Flood Measure(int linesASecond) {
  constexpr int seconds = 120, warmUp = 60;
  Session game;
  Company mina("Mina");
  StandBesideMe(mina);
  TapOn("Chat/Closed");
  const ChatPtr channel = ChatManager::Get().GetChat(JoinChannel(mina)), room = ChatManager::Get().GetRoomChat();
  Pass(1);
  DrawStage(ActiveRenderer());

  Flood flood;
  double ofServers = 0;
  frameEnded = [&](double spent) { ofServers = spent; };
  size_t inUse = 0;
  const double start = Time().game;
  for (int sent = 0; Time().game < start + seconds;) {
    for (; sent < (Time().game - start) * linesASecond; sent++) {
      MyAccount().client->Send(sent % 5 ? Line(sent, *channel, 9000 + sent % 41) : Line(sent, *room, mina.ID()));
    }
    mina.world.Forget();
    mina.edge.Forget();
    const double before = ThreadMilliseconds();
    game.Frame();
    DrawStage(ActiveRenderer());
    flood.longestFrame = std::max(flood.longestFrame, ThreadMilliseconds() - before - ofServers);
    if (Time().game < start + warmUp) inUse = mallinfo2().uordblks;
  }
  frameEnded = nullptr;
  flood.growth = (double(mallinfo2().uordblks) - double(inUse)) / 1000;
  return flood;
}

}  // namespace

// The same happens each time, so what one of them takes longer is the machine's noise.
BENCH(ChatFloodLongestFrame, "ms", 4) {
  return std::min({Measure(200).longestFrame, Measure(200).longestFrame, Measure(200).longestFrame});
}
BENCH(ChatFloodGrowth, "kB", 1) { return Measure(200).growth; }
