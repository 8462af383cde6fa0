#pragma once

#include <exception>
#include <functional>
#include <string>
#include <typeinfo>

class Entity;

// One line for what a developer should know. A failure is logged once, with what was expected and what was found.
class Log {
public:
    enum class Kind { Message, Warning, Error, Exception };

    // `about`: the object, component or asset it is about; its name is added.
    static void Message(const std::string& text, const Entity* about = nullptr) { Write(Kind::Message, text, about); }
    static void Warning(const std::string& text, const Entity* about = nullptr) { Write(Kind::Warning, text, about); }
    static void Error(const std::string& text, const Entity* about = nullptr) { Write(Kind::Error, text, about); }
    static void Exception(const std::exception& error, const Entity* about = nullptr);

    // Kinds below this one are dropped.
    static inline Kind lowest = Kind::Message;
    static inline Kind shown = Kind::Message;   // kinds below this one reach the handlers only

    // Handlers get every line; what they log themselves reaches the others only.
    using Handler = std::function<void(Kind, const std::string&)>;
    static uint64_t AddHandler(Handler handler);
    static void RemoveHandler(uint64_t token);

private:
    static void Write(Kind kind, const std::string& text, const Entity* about);
};

std::string ReadableName(const std::type_info& type);
