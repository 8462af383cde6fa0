/*
 * Hands web pages and mails to the system through SDL, and turns text into a form fit for
 * addresses and back. Both go through Open, which logs the address and stops there in a hidden
 * game.
 */
#include "engine/services/Web.h"

#include <SDL.h>

#include "engine/Engine.h"
#include "engine/data/Log.h"

void Web::Open(const std::string& address) {
    Log::Message("opens " + address);
    if (Engine::GivenOptions().hidden) return;
    if (SDL_OpenURL(address.c_str()) != 0) Log::Warning(std::string("the system didn't open it: ") + SDL_GetError());
}

void Web::OpenPage(const std::string& address) {
    if (address.starts_with("https://") || address.starts_with("http://")) Open(address);
    else Log::Error("not a web address: " + address);
}

void Web::WriteMail(const std::string& to, std::string_view subject, std::string_view text) {
    // An unescaped & in the text would start another field of the address.
    Open("mailto:" + to + "?subject=" + Escape(subject) + "&body=" + Escape(text));
}

std::string Web::Escape(std::string_view text) {
    static constexpr char digits[] = "0123456789ABCDEF";
    std::string result;
    for (char c : text) {
        // A char may be negative, which isalnum doesn't allow and which would spoil the indexes
        // below. In UTF-8 an é is two bytes and becomes %C3%A9.
        auto byte = static_cast<unsigned char>(c);
        bool plain = byte < 128 && (std::isalnum(byte) || c == '-' || c == '.' || c == '_' || c == '~');
        if (plain) result += c;
        else result += {'%', digits[byte >> 4], digits[byte & 15]};
    }
    return result;
}

std::string Web::Unescape(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        // A % without two hex digits after it stays as it is, so stoi gets only what it can read:
        // %2F becomes a slash, "50%" is left alone.
        bool coded = text[i] == '%' && i + 2 < text.size() && std::isxdigit(static_cast<unsigned char>(text[i + 1])) &&
                     std::isxdigit(static_cast<unsigned char>(text[i + 2]));
        if (!coded) {
            result += text[i];
            continue;
        }
        result += static_cast<char>(std::stoi(std::string(text.substr(i + 1, 2)), nullptr, 16));
        i += 2;
    }
    return result;
}
