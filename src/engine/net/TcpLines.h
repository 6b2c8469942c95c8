#pragma once
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/Event.h"

namespace engine {

// Exchanges lines of text with a server in the background. Events come on the main thread at the start of a frame.
class TcpLines : public Tracked {
public:
    static constexpr std::size_t LongestLine = 4096;  // bytes; a longer line can end the connection

    TcpLines(const std::string& host, int port);
    ~TcpLines();
    TcpLines(const TcpLines&) = delete;

    void Send(std::string_view line);  // drops the line while there is no connection
    // Called at the end of a frame. Waits up to 0.1 seconds for servers that haven't answered yet.
    static void WaitInFrame();

    Event<> OnOpened;
    Event<const std::string&> OnLine;
    Event<const std::string& /*why*/> OnClosed;  // also raised if no connection could be made

private:
    struct Link;
    std::shared_ptr<Link> link_;
};

}  // namespace engine

using engine::TcpLines;
