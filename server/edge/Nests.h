#pragma once
// The monsters of a hunting field. Whoever hunts there always finds some, as others come out of the nests around for
// those who have fallen. What they carry does not grow as fast.
class Account;
class EdgeRoom;

void KeepNests(EdgeRoom& room);  // from now on

// The share of its reward that a monster of the nests has for this hunter, who has a `part` in its defeat. Who defeats
// more in a minute than the field's tunable says earns as much with less from each, alone or with others.
float ShareOfReward(const EdgeRoom& room, Account& hunter, float part);

// How hard each of them hits, for its strength: there are more of them than anybody could stand.
float ForceOfEach(const EdgeRoom& room);
