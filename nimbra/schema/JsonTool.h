#pragma once

#include <google/protobuf/message.h>

#include <nlohmann/json_fwd.hpp>
#include <stdexcept>
#include <string>
#include <string_view>

#include "nimbra/schema/Messages.h"

// The JSON form of the messages.
namespace nimbra::JsonTool {

struct ParseError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

enum class UnknownKeys { Skip, Refuse };

// Fills an empty message from a text, or from a tree that has been read already. A field is found
// by its name or its JSON name. Throws ParseError; nothing is logged.
void Read(std::string_view json, google::protobuf::Message& message,
          UnknownKeys unknown = UnknownKeys::Skip);
void ReadTree(const nlohmann::ordered_json& tree, google::protobuf::Message& message,
              UnknownKeys unknown = UnknownKeys::Skip);

template <class Message>
Message Parser(std::string_view json, UnknownKeys unknown = UnknownKeys::Skip) {
  Message message;
  Read(json, message, unknown);
  return message;
}

// Every field, also at its default, in the order of the field numbers.
std::string ToJson(const google::protobuf::Message& message);

// For the log: without the fields that are at their default.
std::string ToString(const google::protobuf::Message& message);

}  // namespace nimbra::JsonTool
