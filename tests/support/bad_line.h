#pragma once

#include <atomic>
#include <string>
#include <thread>

/// A line to a server on which things go wrong, one at a time and when a test says so.
class BadLine {
public:
    enum Trouble {
        None,
        Cut,      ///< the question arrives, the answer is lost
        Half,     ///< the answer breaks off
        Late,     ///< the answer comes after a while
        Twice,    ///< the question arrives twice
        Nonsense  ///< the answer is that of somebody else
    };
    std::string nonsense = "}[\"value\"";  ///< what he says

    explicit BadLine(int serverPort);
    ~BadLine();

    int Port() const { return m_port; }
    void Next(Trouble trouble) { m_trouble = trouble; }
    bool HadIt() const { return m_trouble == None; }

private:
    void Carry(int phone);

    int m_serverPort, m_listener, m_port = 0;
    std::atomic<Trouble> m_trouble = None;
    std::atomic<bool> m_isEnding = false;
    std::thread m_thread;
};
