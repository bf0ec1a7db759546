#include "support/bad_line.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>
#include <string>
#include <vector>

namespace {

sockaddr_in Here(int port) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_port = htons(std::uint16_t(port));
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

/// A whole question or answer; empty when the connection ends.
std::string Read(int from) {
    std::string text;
    char bytes[65536];
    while (true) {
        const auto head = text.find("\r\n\r\n"), length = text.find("Content-Length: ");
        if (head != text.npos && (length > head || text.size() >= head + 4 + std::stoul(text.substr(length + 16, 12))))
            return text;
        const auto size = recv(from, bytes, sizeof(bytes), 0);
        if (size <= 0) return {};
        text.append(bytes, std::size_t(size));
    }
}

void Write(int to, const std::string& text) { send(to, text.data(), text.size(), MSG_NOSIGNAL); }

std::string AskServer(int port, const std::string& question) {
    const int server = socket(AF_INET, SOCK_STREAM, 0);
    const auto address = Here(port);
    std::string answer;
    if (connect(server, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) == 0) {
        Write(server, question);
        answer = Read(server);
    }
    close(server);
    return answer;
}

}  // namespace

BadLine::BadLine(int serverPort) : m_serverPort(serverPort), m_listener(socket(AF_INET, SOCK_STREAM, 0)) {
    auto address = Here(0);
    socklen_t size = sizeof(address);
    bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(m_listener, 16);
    getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
    m_port = ntohs(address.sin_port);
    m_thread = std::thread([this] {
        std::vector<std::thread> phones;
        while (!m_isEnding) {
            pollfd news{m_listener, POLLIN, 0};
            if (poll(&news, 1, 20) > 0)
                phones.emplace_back([this, phone = accept(m_listener, nullptr, nullptr)] { Carry(phone); });
        }
        for (auto& phone : phones) phone.join();
    });
}

BadLine::~BadLine() {
    m_isEnding = true;
    m_thread.join();
    close(m_listener);
}

void BadLine::Carry(int phone) {
    while (!m_isEnding) {
        pollfd news{phone, POLLIN, 0};
        if (poll(&news, 1, 20) == 0) continue;
        const std::string question = Read(phone);
        if (question.empty()) break;
        const Trouble trouble = m_trouble.exchange(None);
        if (trouble == Twice) AskServer(m_serverPort, question);
        const std::string answer = AskServer(m_serverPort, question);
        if (trouble == Cut) break;
        if (trouble == Half) {
            Write(phone, answer.substr(0, answer.size() - 1));
            break;
        }
        if (trouble == Late) std::this_thread::sleep_for(std::chrono::milliseconds(700));
        const std::string size = std::to_string(nonsense.size());
        Write(phone,
              trouble == Nonsense ? "HTTP/1.1 200 OK\r\nContent-Length: " + size + "\r\n\r\n" + nonsense : answer);
    }
    close(phone);
}
