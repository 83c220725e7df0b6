#pragma once
// What something has led to, line by line, so that two ways can be held side by side.
#include <string>
#include <vector>

namespace google::protobuf {
class Message;
}

using Lines = std::vector<std::string>;

// A line for each value and for each element of a list.
void Describe(const google::protobuf::Message& record, const std::string& path, Lines& lines);
// What an open screen says and shows, and which of its buttons are off.
Lines DescribeScreen(const std::string& name);

Lines OnlyIn(Lines some, Lines others);  // however often a line comes
