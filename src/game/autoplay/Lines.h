#pragma once
// What something has led to, line by line, so that two ways can be held side by side.
#include <map>
#include <string>
#include <vector>

namespace google::protobuf {
class Message;
}
class Node;

using Lines = std::vector<std::string>;

// A line for each value and for each element of a list.
void Describe(const google::protobuf::Message& record, const std::string& path, Lines& lines);
// What is said and shown below a node, and which of its buttons are off.
Lines DescribeParts(const Node& above);
Lines DescribeScreen(const std::string& name);  // that of an open screen, or of the lobby

Lines OnlyIn(Lines some, Lines others);  // however often a line comes

// By what they are about, what each way says of it: "Window/Price says 300" is about "Window/Price says".
using Differences = std::map<std::string, std::pair<std::string, std::string>>;
Differences Compare(const Lines& one, const Lines& other);
