#pragma once

#include <string>
#include <string_view>

// Pages and letters outside the game, opened by the system. A hidden game (a test, a tour) only logs them.
class Web {
public:
    static bool Reachable() { return true; }   // the internet, as far as we know
    static void OpenPage(const std::string& address);   // http and https only
    static void WriteMail(const std::string& to, std::string_view subject, std::string_view text);

    // Text as a part of an address, and back: everything but letters, digits, - . _ ~ becomes %XX.
    static std::string Escape(std::string_view text);
    static std::string Unescape(std::string_view text);

private:
    static void Open(const std::string& address);
};
