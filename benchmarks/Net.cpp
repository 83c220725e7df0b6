// Envelopes, and the main thread's share of a field in which 5,000 units a second change.
#include <unistd.h>

#include <semaphore>
#include <stdexcept>
#include <thread>

#include "../tests/net/TestServer.h"
#include "Bench.h"
#include "engine/frame/Time.h"
#include "game/autoplay/FrameWatch.h"
#include "net/Client.h"
#include "net/messages/field.pb.h"
#include "net/messages/units.pb.h"

namespace {

// A division of whole numbers: 83 a frame, so 4,980 a second.
constexpr int updatesPerFrame = 5000 / 60, buffCount = 3;

// The id is an index as well: UnitUpdates fills 0 to 82, and ApplyUpdates finds the place in its
// list by it, without a check.
void Fill(network::TUnit& unit, int id) {
  unit.set_id(id);
  unit.set_data_id(1000 + id);
  unit.set_hp(id * 1000);
  unit.set_max_hp(100000);
  unit.set_pos_x(float(id));
  unit.set_pos_y(float(id));
  unit.set_move_speed(3);
  for (int i = 0; i < buffCount; i++) unit.mutable_buffs()->add_buffs()->set_data_id(i);
}

void RunFrame(Client& client) {
  SampleClock();
  client.Update();
  client.LateUpdate();
}

// Applies what arrived to units that are looked up by id, as the field does.
int ApplyUpdates(std::vector<network::TUnit>& units) {
  int count = 0;
  for (auto& batch : EdgeClient::Get().TakeUnitPackets().batches) {
    for (auto& update : *batch.mutable_unit_updates()) {
      // Swap exchanges the contents instead of copying them, buffs included; the update is left
      // with what the unit was before.
      units[size_t(update.unit().id())].Swap(update.mutable_unit());
      count++;
    }
  }
  return count;
}

// Milliseconds a frame
double UnitUpdates() {
  // Built, serialised and compressed once. The same bytes go out in each frame, so none of this
  // falls into the measured time.
  network::PackedUnitPackets batch;
  for (int i = 0; i < updatesPerFrame; i++) Fill(*batch.add_unit_updates()->mutable_unit(), i);
  network::CompressedPackedUnitPackets packed;
  packed.set_packet(Utility::Compress(batch.SerializeAsString()));

  TestServer server;
  std::counting_semaphore<> due(0);
  std::jthread serving([&](std::stop_token stopped) {
    // Each permit of the semaphore sends one batch. The stop is looked at between waking and
    // sending, so no batch follows it.
    for (server.Accept();; server.Send(packed)) {
      due.acquire();
      if (stopped.stop_requested()) break;
    }
  });
  EdgeClient& edge = EdgeClient::Get();
  edge.Connect("127.0.0.1", server.port);
  while (!edge.IsConnected()) RunFrame(edge);

  std::vector<network::TUnit> units(updatesPerFrame);
  constexpr int warmUp = 60, frames = 600;
  int applied = 0;
  double spent = 0;
  for (int i = 0; i < warmUp + frames; i++) {
    due.release();
    usleep(1000);  // another thread receives and unpacks them
    // Read after the sleep, so that only taking in and applying the updates counts.
    const double before = ThreadMilliseconds();
    RunFrame(edge);
    applied += ApplyUpdates(units);
    if (i >= warmUp) spent += ThreadMilliseconds() - before;
  }
  // The warm-up adds to the sum too: 660 frames of 83 make 54,780, and 49,800 are asked for. So 60
  // batches may still be on their way at the end.
  if (applied < frames * updatesPerFrame) throw std::runtime_error("unit updates were lost");
  edge.CloseSilently();
  // The stop has to come before the release. The thread sleeps in acquire, and if it woke without
  // seeing the stop, it would send once more and sleep again with nobody to wake it.
  serving.request_stop();
  due.release();
  return spent / frames;
}

// Both ways: a message into an envelope and a frame, and out of them again.
double EnvelopesASecond() {
  constexpr int count = 1000;
  FrameReader reader;
  network::Packet packet;
  Measured measured = MeasureFrames(100, [&] {
    for (int i = 0; i < count; i++) {
      network::UnitMove move;
      move.set_unit_id(i);
      move.set_pos_x(float(i));
      move.set_vel_x(1);
      reader.Add(MakeFrame(Utility::MakePacket(move, i)));
      // What comes out must be the message that has just gone in. An abort ends the child, which
      // RunAlone reports as a failure.
      if (!reader.Next(packet) || Utility::Get<network::UnitMove>(packet).unit_id() != i) abort();
    }
  });
  // The time is that of 1,000 messages, so 2 ms make 500,000 a second.
  return count / measured.milliseconds * 1000;
}

}  // namespace

BENCH(Envelopes, "a second", 500000) { return EnvelopesASecond(); }
BENCH(Field5000UnitUpdates, "ms a frame", 0.1) { return UnitUpdates(); }
