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

// Fills an empty message from a text, or from a tree that has been read already. A field is found
// by its name or its JSON name; unknown keys are skipped. A value of a wrong type is left out, with
// a line in the log, and in a list an empty one keeps its place. Throws ParseError, and logs
// nothing, if the text is no such record at all.
//
// `source` is what the log calls the record: the host's message or the service's path. By default
// it is the message's type.
void Read(std::string_view json, google::protobuf::Message& message, std::string_view source = {});
void ReadTree(const nlohmann::ordered_json& tree, google::protobuf::Message& message,
              std::string_view source = {});
// The same for what a host's developer writes: the log names the unknown keys, in one line.
void ReadFromHost(std::string_view json, google::protobuf::Message& message,
                  std::string_view source);
// For a reply of the web service, whose unknown keys are named likewise. Throws also for a value of
// a wrong type, which left out would read as 0 stars or as a success. Only "msg", which nobody
// reads, may be anything.
void ReadReply(std::string_view json, google::protobuf::Message& message,
               std::string_view source = {});
// Throws also for an unknown key and for a value of a wrong type.
void ReadExactly(std::string_view json, google::protobuf::Message& message,
                 std::string_view source = {});

template <class Message>
Message Parser(std::string_view json, std::string_view source = {}) {
  Message message;
  Read(json, message, source);
  return message;
}

// Every field, also at its default, in the order of the field numbers.
std::string ToJson(const google::protobuf::Message& message);

// For the log: without the fields that are at their default.
std::string ToString(const google::protobuf::Message& message);

}  // namespace nimbra::JsonTool
