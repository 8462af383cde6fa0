/*
 * Parses JSON into one flat row of nodes, hands out views on it, compares such trees, and writes
 * JSON text. JsonText::Parse keeps the text twice: the original for counting lines, and a copy
 * that is unescaped in place and that string nodes point into. JsonBuilder takes the parser's
 * events and appends a node for each key and value, parents before their contents. Json walks this
 * row by the nodes' spans, and its As methods throw a JsonError when the kind is wrong. In
 * JsonWriter, keys and values first pass through Next, which decides on commas and line breaks.
 */
#include "engine/data/Json.h"

// Whole blocks are read beyond the end of the text, which is harmless but for the address sanitizer.
#if defined(__SSE2__) && !__has_feature(address_sanitizer)
#define RAPIDJSON_SSE2
#endif
#include <rapidjson/error/en.h>
#include <rapidjson/reader.h>
#include <rapidjson/stream.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <unordered_map>

struct Json::Source {
    std::string text, name;
    std::string unescaped;   // what the nodes' strings point into
    std::vector<Node> nodes;

    int LineOf(size_t position) const {
        auto end = text.begin() + static_cast<std::ptrdiff_t>(std::min(position, text.size()));
        return 1 + static_cast<int>(std::count(text.begin(), end, '\n'));
    }
};

// Takes the parser's events and lays the values out one behind the other.
class JsonBuilder {
public:
    JsonBuilder(Json::Source& source, rapidjson::InsituStringStream& stream) : source(source), stream(stream) {}

    bool Null() { return Add(Json::Kind::Null), true; }
    bool Bool(bool value) { return Add(Json::Kind::Bool).flag = value, true; }
    bool Int(int value) { return Int64(value); }
    bool Uint(unsigned value) { return Int64(value); }
    bool Int64(int64_t value) { return Add(Json::Kind::Integer).integer = value, true; }
    bool Uint64(uint64_t value) {
        if (value > INT64_MAX) return Double(static_cast<double>(value));
        return Int64(static_cast<int64_t>(value));
    }
    bool Double(double value) { return Add(Json::Kind::Number).number = value, true; }
    // The parser's own numbers go wrong for long exponents.
    bool RawNumber(const char* text, unsigned length, bool) {
        const char* end = text + length;
        // 12 is a whole number. In 1.5 the reading stops at the point, and a number too long for
        // 64 bits reports an error; both are then read as double.
        int64_t whole = 0;
        auto [past, error] = std::from_chars(text, end, whole);
        if (error == std::errc() && past == end) return Int64(whole);
        double number = 0;
        if (std::from_chars(text, end, number).ec != std::errc()) number = std::strtod(std::string(text, length).c_str(), nullptr);   // 0 or infinite
        return Double(number);
    }
    bool String(const char* value, unsigned length, bool) {
        Json::Node& node = Add(Json::Kind::String);
        node.string = value;
        node.count = length;
        return true;
    }
    bool Key(const char* value, unsigned length, bool copy) {
        String(value, length, copy);
        // String has just counted the key as a value of the object, and the value that follows
        // counts again; so {"a":1} ends with a count of 1.
        --source.nodes[open.back()].count;   // a member counts once
        return true;
    }
    bool StartObject() { return Open(Json::Kind::Object); }
    bool StartArray() { return Open(Json::Kind::Array); }
    bool EndObject(unsigned) { return Close(); }
    bool EndArray(unsigned) { return Close(); }

private:
    Json::Node& Add(Json::Kind kind) {
        if (!open.empty()) ++source.nodes[open.back()].count;
        Json::Node& node = source.nodes.emplace_back();
        node.kind = kind;
        node.span = 1;
        node.count = 0;
        node.position = static_cast<uint32_t>(stream.Tell());
        return node;
    }
    bool Open(Json::Kind kind) {
        constexpr size_t Deepest = 500;   // the parser calls itself
        // Returning false makes the parser stop with an error: 500 open levels are accepted, the
        // next one is not.
        if (open.size() == Deepest) return false;
        Add(kind);
        open.push_back(source.nodes.size() - 1);
        return true;
    }
    bool Close() {
        Json::Node& node = source.nodes[open.back()];
        // The node itself and all it holds. For [1,[2,3],4] the inner list has a span of 3 and the
        // outer one 6.
        node.span = static_cast<uint32_t>(source.nodes.size() - open.back());
        open.pop_back();
        return true;
    }

    Json::Source& source;
    rapidjson::InsituStringStream& stream;
    // Indices of the lists and objects not yet closed, the innermost last. Pointers would not
    // survive the growth of the node row.
    std::vector<size_t> open;
};

JsonText JsonText::Parse(std::string text, std::string name, Dialect dialect) {
    auto source = Shared<Json::Source>::New();
    source->name = std::move(name);
    source->nodes.reserve(text.size() / 12 + 8);
    // Strings are unescaped in place, in a copy, so that line numbers can still be counted in the text.
    source->text = std::move(text);
    // The parser looks at 16 bytes at a time.
    source->unescaped = source->text + std::string(16, '\0');
    // From here on the unescaped copy must keep its place and content, since string nodes hold
    // pointers into it.
    rapidjson::InsituStringStream stream(source->unescaped.data());
    rapidjson::Reader reader;
    JsonBuilder builder(*source, stream);
    constexpr unsigned Strict = rapidjson::kParseInsituFlag | rapidjson::kParseNumbersAsStringsFlag;
    constexpr unsigned Relaxed = Strict | rapidjson::kParseCommentsFlag | rapidjson::kParseTrailingCommasFlag;
    rapidjson::ParseResult result = dialect == Dialect::Content ? reader.Parse<Relaxed>(stream, builder) : reader.Parse<Strict>(stream, builder);
    if (result.IsError()) {
        throw JsonError(source->name + ":" + std::to_string(source->LineOf(result.Offset())) + ": " + rapidjson::GetParseError_En(result.Code()));
    }
    JsonText parsed;
    parsed.source = source;
    return parsed;
}

Json JsonText::Top() const { return {source.get(), source->nodes.data()}; }

JsonError::JsonError(const Json& at, const std::string& what) : std::runtime_error(at.Where() + what) {}

std::string Json::Where() const { return node ? source->name + ":" + std::to_string(Line()) + ": " : ""; }
int Json::Line() const { return node ? source->LineOf(node->position) : 0; }

const Json::Node& Json::Expect(Kind kind, const char* what) const {
    // A missing value has no node and thus no place to name; the message says that it is missing
    // instead.
    if (GetKind() != kind) throw JsonError(*this, std::string(what) + " is expected" + (node ? "" : ", but missing"));
    return *node;
}

bool Json::AsBool() const { return Expect(Kind::Bool, "true or false").flag; }

int64_t Json::AsInt64() const {
    // 1e3 and 5.0 are stored as Number but pass as whole. The bound of 9e18 keeps the cast within
    // int64_t.
    if (GetKind() == Kind::Number && node->number == std::floor(node->number) && std::fabs(node->number) < 9e18) {
        return static_cast<int64_t>(node->number);
    }
    return Expect(Kind::Integer, "a whole number").integer;
}

int Json::AsInt() const {
    int64_t value = AsInt64();
    // 3000000000 comes back from the cast as -1294967296, so the comparison finds it.
    if (value != static_cast<int>(value)) throw JsonError(*this, "the number is too large");
    return static_cast<int>(value);
}

double Json::AsDouble() const {
    if (GetKind() == Kind::Integer) return static_cast<double>(node->integer);
    // These are the three texts that JsonWriter writes for numbers JSON lacks. Any other text
    // falls through to the error below.
    if (IsString()) {
        if (AsString() == "NaN") return std::numeric_limits<double>::quiet_NaN();
        if (AsString() == "Infinity") return std::numeric_limits<double>::infinity();
        if (AsString() == "-Infinity") return -std::numeric_limits<double>::infinity();
    }
    return Expect(Kind::Number, "a number").number;
}

std::string_view Json::AsString() const {
    const Node& text = Expect(Kind::String, "a text");
    return {text.string, text.count};
}

Json Json::operator[](std::string_view key) const {
    if (!IsObject()) return {};
    // Goes through the members in order, so the first of two equal keys wins and later keys take
    // longer to find. A missing key gives an empty Json and no exception.
    for (auto [name, value] : Members()) {
        if (name == key) return value;
    }
    return {};
}

size_t Json::Size() const { return IsArray() || IsObject() ? node->count : Expect(Kind::Array, "a list").count; }

Json Json::At(size_t index) const {
    if (index >= Expect(Kind::Array, "a list").count) throw JsonError(*this, "the list is too short");
    // The first item lies right behind the list, and each span leads over a whole item: in
    // [1,[2,3],4] item 2 is reached by steps of 1 and 3.
    const Node* item = node + 1;
    while (index-- > 0) item += item->span;
    return {source, item};
}

Json::ItemList Json::Items() const {
    Expect(Kind::Array, "a list");
    return {source, node + 1, node + node->span};
}

Json::MemberList Json::Members() const {
    Expect(Kind::Object, "an object");
    return {source, node + 1, node + node->span};
}

// A member is two nodes in a row, the key and then its value.
Json::Member Json::MemberList::Walker::operator*() const { return {{node->string, node->count}, {source, node + 1}}; }

bool SameTree(const Json& a, const Json& b, std::string_view except) {
    using Kind = Json::Kind;
    auto isNumber = [](Kind kind) { return kind == Kind::Integer || kind == Kind::Number; };
    if (isNumber(a.GetKind()) && isNumber(b.GetKind())) return a.AsDouble() == b.AsDouble();
    if (a.GetKind() != b.GetKind()) return false;
    switch (a.GetKind()) {
        case Kind::Bool: return a.AsBool() == b.AsBool();
        case Kind::String: return a.AsString() == b.AsString();
        case Kind::Array:
            // The sizes are compared first, because std::equal looks for no end in the second
            // list.
            return a.Size() == b.Size() && std::equal(a.Items().begin(), a.Items().end(), b.Items().begin(),
                                                      [](const Json& one, const Json& other) { return SameTree(one, other); });
        case Kind::Object: {
            // The map makes the order of members irrelevant. The excepted key is not passed on to
            // the inner comparisons, so it is skipped only in the outermost object.
            std::unordered_map<std::string_view, Json> others;
            for (auto [key, value] : b.Members()) others[key] = value;
            if (!except.empty()) others.erase(except);
            size_t met = 0;
            for (auto [key, value] : a.Members()) {
                if (!except.empty() && key == except) continue;
                auto other = others.find(key);
                if (other == others.end() || !SameTree(value, other->second)) return false;
                ++met;
            }
            // Each compared member of a has its partner by now; a larger map means that b holds
            // more, as with {"x":1} against {"x":1,"y":2}, where 1 is met and 2 are there.
            return met == others.size();
        }
        default: return true;
    }
}

// --- Writing

std::string JsonWriter::Text() const { return text.substr(0, length); }

std::string JsonWriter::Take() {
    text.resize(length);
    length = 0;
    return std::move(text);
}

// Doubling keeps the number of moves small for long texts; the second term covers a single large
// piece.
void JsonWriter::Grow(size_t more) { text.resize(std::max(text.size() * 2, length + more + 256)); }

void JsonWriter::NewLine() {
    size_t blanks = static_cast<size_t>(depth) * 2;
    char* to = Room(blanks + 1);
    *to = '\n';
    std::memset(to + 1, ' ', blanks);
    length += blanks + 1;
}

void JsonWriter::Next() {
    // A value behind its key belongs to the same member: no comma, no new line.
    if (afterKey) {
        afterKey = false;
        return;
    }
    if (!first) Add(',');
    if (indented && depth > 0) NewLine();
    first = false;
}

void JsonWriter::Open(char bracket) {
    Next();
    Add(bracket);
    ++depth;
    first = true;
}

void JsonWriter::Close(char bracket) {
    --depth;
    // The flag is still set when nothing was written inside, so an empty list stays [] even when
    // indented.
    if (indented && !first) NewLine();
    Add(bracket);
    // The closed list or object is itself a value of the one around it, so a comma must come
    // before the next.
    first = false;
}

void JsonWriter::Plain(std::string_view written) {
    Next();
    std::memcpy(Room(written.size()), written.data(), written.size());
    length += written.size();
}

bool JsonWriter::IsOpen(const void* record) const { return record && std::ranges::find(open, record) != open.end(); }

void JsonWriter::Key(std::string_view key) {
    Next();
    Quote(key);
    Add(':');
    if (indented) Add(' ');
    afterKey = true;
}

template <class T>
void JsonWriter::Number(T value) {
    constexpr size_t Most = 32;
    Next();
    char* to = Room(Most);
    length += static_cast<size_t>(std::to_chars(to, to + Most, value).ptr - to);
}

void JsonWriter::Value(int64_t value) { Number(value); }
void JsonWriter::Value(uint64_t value) { Number(value); }

void JsonWriter::Value(float value) {
    // Written as a float, 0.1f stays 0.1; as a double it would become 0.10000000149011612.
    if (std::isfinite(value)) Number(value);
    else Value(static_cast<double>(value));
}

void JsonWriter::Value(double value) {
    // JSON knows no numbers without end; as texts they come back.
    if (std::isfinite(value)) Number(value);
    else Plain(std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"");
}

void JsonWriter::Value(std::string_view value) {
    Next();
    Quote(value);
}

namespace {

// Unsigned matters: bytes of UTF-8 from 0x80 on would be negative as signed characters and seem to
// need an escape.
bool NeedsEscape(unsigned char c) { return c < 0x20 || c == '"' || c == '\\'; }

// The same for eight at once.
bool AnyNeedsEscape(const char* eight) {
    constexpr uint64_t Ones = 0x0101010101010101, Tops = Ones * 0x80;
    uint64_t word;
    std::memcpy(&word, eight, sizeof word);
    uint64_t quotes = word ^ Ones * '"', slashes = word ^ Ones * '\\';
    // Each term sets the top bit of a byte that is below 0x20, or that became 0 because it was the
    // quote or the backslash. A borrow can spill into the next byte, but only from one that
    // already matches, so the answer for all eight together stays right.
    return ((word - Ones * 0x20) & ~word & Tops) | ((quotes - Ones) & ~quotes & Tops) | ((slashes - Ones) & ~slashes & Tops);
}

}

void JsonWriter::Quote(std::string_view value) {
    constexpr size_t LongestEscape = 6;
    char* const start = Room(value.size() + 2);
    char* to = start;
    *to++ = '"';
    size_t i = 0;
    while (i + 8 <= value.size() && !AnyNeedsEscape(value.data() + i)) {
        std::memcpy(to, value.data() + i, 8);
        to += 8;
        i += 8;
    }
    while (i < value.size() && !NeedsEscape(static_cast<unsigned char>(value[i]))) *to++ = value[i++];
    // The length must be up to date before Room is called again, since the new piece starts behind
    // it. Room may also move the buffer, so the old pointers are not used after that.
    length += static_cast<size_t>(to - start);
    if (i < value.size()) {   // now each character may grow
        to = Room((value.size() - i) * LongestEscape + 1);
        char* const from = to;
        for (; i < value.size(); ++i) {
            auto c = static_cast<unsigned char>(value[i]);
            if (!NeedsEscape(c)) {
                *to++ = value[i];
                continue;
            }
            *to++ = '\\';
            switch (c) {
                case '"': *to++ = '"'; break;
                case '\\': *to++ = '\\'; break;
                case '\n': *to++ = 'n'; break;
                case '\r': *to++ = 'r'; break;
                case '\t': *to++ = 't'; break;
                default: {
                    constexpr char Digits[] = "0123456789abcdef";
                    for (char digit : {'u', '0', '0', Digits[c >> 4], Digits[c & 15]}) *to++ = digit;
                }
            }
        }
        length += static_cast<size_t>(to - from);
    }
    Add('"');
}
