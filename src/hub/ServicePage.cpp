#include "hub/ServicePage.h"

#include "engine/render/Window.h"
#include "online/backend/Ask.h"
#include "online/records/PageCalls.h"

void ServicePage::Open(const std::string& page, Callback<bool> opened) {
    static struct Reader : engine::Tracked {
    } reader;
    AskService(OpenServicePage{page},
               {&reader, [opened](auto& address) { opened(address && engine::Window::OpenAddress(*address)); }});
}
