#pragma once
#include <string>
#include <vector>

#include "engine/base/Fields.h"

enum class eMessageType : int;
enum class eSpeakerType : int;

// Lines of one kind. A scene picks one of them at random.
struct MessageData {
    eMessageType m_messageType{-1};
    std::vector<std::string> m_listofMessageList;  // text keys
    FIELDS(m_messageType, m_listofMessageList)
};

struct CharacterNarrationData {
    eSpeakerType m_speakerType = eSpeakerType(-1);
    std::vector<MessageData> m_messageData;
    FIELDS(m_speakerType, m_messageData)
};
