#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/data/Shared.h"

// A value in a parsed text: a light view, good as long as the text it came from. Asking for another kind than it has
// throws a JsonError that names the line.
class Json {
public:
    enum class Kind : uint8_t { Missing, Null, Bool, Integer, Number, String, Array, Object };

    Json() = default;
    Kind GetKind() const { return node ? node->kind : Kind::Missing; }
    bool IsMissing() const { return GetKind() == Kind::Missing; }
    bool IsNull() const { return GetKind() == Kind::Null; }
    bool IsString() const { return GetKind() == Kind::String; }
    bool IsArray() const { return GetKind() == Kind::Array; }
    bool IsObject() const { return GetKind() == Kind::Object; }

    bool AsBool() const;
    int AsInt() const;
    int64_t AsInt64() const;
    float AsFloat() const { return static_cast<float>(AsDouble()); }
    double AsDouble() const;
    std::string_view AsString() const;

    Json operator[](std::string_view key) const;   // missing when there is none
    size_t Size() const;                           // of an array or object
    Json At(size_t index) const;                   // of an array; throws past its end

    // In the order of the text; anything but an array (object) throws.
    class ItemList;
    class MemberList;
    struct Member;
    ItemList Items() const;
    MemberList Members() const;

    int Line() const;   // from 1
    std::string Where() const;

private:
    friend class JsonText;
    friend class JsonBuilder;
    // Arrays and objects lie flat: their items follow them, each telling how many nodes it spans.
    struct Node {
        Kind kind;
        uint32_t span;      // nodes up to the next sibling
        uint32_t position;  // in the text
        uint32_t count;     // items, or the length of a string
        union {
            bool flag;
            int64_t integer;
            double number;
            const char* string;
        };
    };
    struct Source;
    Json(const Source* source, const Node* node) : source(source), node(node) {}
    const Node& Expect(Kind kind, const char* what) const;

    const Source* source = nullptr;
    const Node* node = nullptr;
};

class JsonError : public std::runtime_error {
public:
    JsonError(const Json& at, const std::string& what);
    explicit JsonError(const std::string& what) : std::runtime_error(what) {}
};

class Json::ItemList {
public:
    class Walker {
    public:
        Json operator*() const { return {source, node}; }
        Walker& operator++() {
            node += node->span;
            return *this;
        }
        bool operator==(const Walker& other) const { return node == other.node; }
        const Source* source;
        const Node* node;
    };
    Walker begin() const { return {source, first}; }
    Walker end() const { return {source, last}; }
    const Source* source;
    const Node *first, *last;
};

struct Json::Member {
    std::string_view name;
    Json value;
};

class Json::MemberList {
public:
    class Walker {
    public:
        Member operator*() const;
        Walker& operator++() {
            node += 1 + node[1].span;
            return *this;
        }
        bool operator==(const Walker& other) const { return node == other.node; }
        const Source* source;
        const Node* node;
    };
    Walker begin() const { return {source, first}; }
    Walker end() const { return {source, last}; }
    const Source* source;
    const Node *first, *last;
};

// Owns a parsed text.
class JsonText {
public:
    enum class Dialect { Strict, Content };   // Content: comments and trailing commas

    // `name` is what errors call the text: the file's path.
    static JsonText Parse(std::string text, std::string name, Dialect dialect = Dialect::Content);
    Json Top() const;

private:
    Shared<Json::Source> source;
};

// Equal values in equal lists; the order of an object's members does not matter. The members called `except` of the
// outermost objects are left out.
bool SameTree(const Json& a, const Json& b, std::string_view except = {});

// Writes JSON text piece by piece. Numbers read back as the same value, those without end and NaN too.
class JsonWriter {
public:
    explicit JsonWriter(bool indented = false) : indented(indented) {}

    void StartObject() { Open('{'); }
    void EndObject() { Close('}'); }
    void StartArray() { Open('['); }
    void EndArray() { Close(']'); }
    void Key(std::string_view key);
    void Null() { Plain("null"); }
    void Value(bool value) { Plain(value ? "true" : "false"); }
    void Value(int value) { Value(static_cast<int64_t>(value)); }
    void Value(int64_t value);
    void Value(uint64_t value);
    void Value(float value);
    void Value(double value);
    void Value(std::string_view value);
    void Value(const char* value) { Value(std::string_view(value)); }

    // The shared records being written just now, for those who write them.
    std::vector<const void*> open;
    bool IsOpen(const void* record) const;

    std::string Text() const;
    std::string Take();

private:
    char* Room(size_t most) {   // at the end of the text
        if (length + most > text.size()) Grow(most);
        return text.data() + length;
    }
    void Add(char c) {
        *Room(1) = c;
        ++length;
    }
    void Grow(size_t more);
    void NewLine();
    void Next();
    void Open(char bracket);
    void Close(char bracket);
    void Plain(std::string_view written);
    void Quote(std::string_view value);
    template <class T>
    void Number(T value);

    std::string text;   // with room to spare
    size_t length = 0;
    bool indented, first = true, afterKey = false;
    int depth = 0;
};
