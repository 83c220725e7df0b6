#pragma once

namespace google::protobuf {
class Message;
}

// Makes every float and double of a message that came from outside, at any depth, finite and no larger than what it
// stands for can be: so nobody who reads it has to check. A NaN counts as not sent, or as 0 within a list. On any
// thread. Whole numbers stay as they are: for what is worked out from those there is Saturate.
void MakeNumbersSound(google::protobuf::Message& message);
