#pragma once
#include <string>

// Marks that separate the parts of a chat message on the wire.
namespace ChatMarks {

// Around the sender's message count and the text that players read.
inline const std::string Text = "<>>-", TextEnd = "-<<>";
inline const std::string Count = "<:|:>";    // separates the sender's message count from the text
inline const std::string To = "<~>";         // stands before each name of a private message's receiver
inline const std::string Silent = "<<::>>";  // begins a notice that a player's game reads but doesn't show
inline const std::string News = "-<<->>";    // tells a player's game that the service has news for the player
// Between the fields of a notice, and between the parts of a field.
inline const std::string Field = "<:>", Part = "|<>|";
// Between the fields of a message that the server repeats from its history.
inline const std::string HistoryField = "::!!::";

}  // namespace ChatMarks
