#pragma once
#include <string>

// The marks by which the chat's texts are told apart on the wire.
namespace ChatMarks {

inline const std::string Text = "<>>-", TextEnd = "-<<>";  // around what players read
inline const std::string Count = "<:|:>";                  // behind the sender's count
inline const std::string To = "<~>";                       // before each name of whom a text is for
inline const std::string Silent = "<<::>>";                // begins a notice between devices
inline const std::string News = "-<<->>";                  // its code when the service has something for him
inline const std::string Field = "<:>", Part = "|<>|";     // between a notice's fields, and the parts of one
inline const std::string HistoryField = "::!!::";          // between what the server tells of a text that was said

}  // namespace ChatMarks
