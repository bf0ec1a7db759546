/*
 * Writes and reads JSON without building a tree. The Writer appends to a buffer; the Reader moves
 * m_at forward through the text and throws BrokenText at the first mistake. Lists and records are
 * read with Enter, then More before each element until it returns false. WriteFields and
 * ReadFields do this for a record described by a table of fields, and Guard turns what a reading
 * throws into a false result.
 */
#include "engine/data/json.h"

#include <cmath>

#include "engine/base/log.h"

namespace engine::json {

namespace {

// Skip calls itself once for each level, so this also bounds how deep a text can drive the stack.
constexpr std::size_t MaxDepth = 64;

// The first byte tells the length, the others carry six bits each: 0x20AC becomes E2 82 AC.
void AppendUtf8(std::string& text, unsigned code) {
    if (code < 0x80) {
        text += char(code);
    } else if (code < 0x800) {
        text += {char(0xC0 | code >> 6), char(0x80 | (code & 63))};
    } else if (code < 0x10000) {
        text += {char(0xE0 | code >> 12), char(0x80 | (code >> 6 & 63)), char(0x80 | (code & 63))};
    } else {
        text += {char(0xF0 | code >> 18), char(0x80 | (code >> 12 & 63)), char(0x80 | (code >> 6 & 63)),
                 char(0x80 | (code & 63))};
    }
}

}  // namespace

void Writer::Text(std::string_view value) {
    // Room for the worst case is taken once, so the loop can write through the pointer without
    // checks; m_size is set at the end from where the pointer stopped.
    char* to = Room(6 * value.size() + 2);  // the longest escape has six letters
    *to++ = '"';
    for (const char letter : value) {
        const auto c = static_cast<unsigned char>(letter);
        if (c >= 0x20 && c != '"' && c != '\\') {
            *to++ = letter;
            continue;
        }
        constexpr std::string_view letters = "\"\"\\\\\bb\ff\nn\rr\tt";
        std::size_t pair = 0;
        while (pair < letters.size() && letters[pair] != letter) pair += 2;
        *to++ = '\\';
        if (pair < letters.size()) {
            *to++ = letters[pair + 1];
        } else {
            constexpr std::string_view hex = "0123456789abcdef";
            for (const char digit : {'u', '0', '0', hex[c >> 4], hex[c & 15]}) *to++ = digit;
        }
    }
    *to++ = '"';
    m_size = std::size_t(to - m_text.data());
}

// JSON has no infinity and no NaN, so both are written as 0.
void Writer::Fraction(float value) { Digits(std::isfinite(value) ? value : 0.0f); }
void Writer::Fraction(double value) { Digits(std::isfinite(value) ? value : 0.0); }

void Writer::Begin(char bracket) {
    Raw({&bracket, 1});
    m_comma = false;
}

void Writer::End(char bracket) {
    m_comma = false;
    Raw({&bracket, 1});
}

void Writer::Key(std::string_view name) {
    Text(name);
    m_comma = false;
    Raw(":");
    m_comma = false;
}

// Copies the name unescaped, unlike Key, so it must hold no quotes, backslashes or control
// characters. The 3 extra bytes are two quotes and the colon.
void Writer::FieldName(std::string_view name) {
    char* to = Room(name.size() + 3);
    *to = '"';
    std::memcpy(to + 1, name.data(), name.size());
    std::memcpy(to + 1 + name.size(), "\":", 2);
    m_size += name.size() + 3;
    m_comma = false;
}

void Reader::Fail(const char* what) const {
    throw BrokenText(std::string(what) + " at character " + std::to_string(m_at));
}

// Skips blanks and returns the next character without consuming it. At the end of the text it
// throws, so after it m_at is a valid index.
char Reader::Peek() {
    while (m_at < m_text.size() &&
           (m_text[m_at] == ' ' || m_text[m_at] == '\n' || m_text[m_at] == '\r' || m_text[m_at] == '\t'))
        ++m_at;
    if (m_at == m_text.size()) Fail("the text ends too early");
    return m_text[m_at];
}

Reader::Kind Reader::Next() {
    switch (Peek()) {
        case 'n':
            return Kind::Null;
        case 't':
        case 'f':
            return Kind::Bool;
        case '"':
            return Kind::Text;
        case '[':
            return Kind::List;
        case '{':
            return Kind::Record;
        // Whatever starts no other kind counts as a number here; Number then refuses it if it is
        // none.
        default:
            return Kind::Number;
    }
}

// Reads the value with the usual methods and drops it, so a mistake inside a skipped value still
// throws.
void Reader::Skip() {
    switch (Next()) {
        case Kind::Null:
            return Word("null");
        case Kind::Bool:
            Bool();
            return;
        case Kind::Number:
            Number();
            return;
        case Kind::Text:
            Text();
            return;
        case Kind::List:
            for (Enter(); More();) Skip();
            return;
        case Kind::Record:
            for (Enter(); More();) {
                Key();
                Skip();
            }
    }
}

void Reader::Word(std::string_view word) {
    Peek();
    if (m_text.substr(m_at, word.size()) != word) Fail("an unknown word");
    m_at += word.size();
}

bool Reader::Bool() {
    // Anything but a 't' is compared with "false", and Word throws if it differs.
    const bool value = Peek() == 't';
    Word(value ? "true" : "false");
    return value;
}

// Checks the form and returns the piece of text itself, such as "-1.5e3", without converting it:
// range and type are left to the caller.
std::string_view Reader::Number() {
    Peek();
    const auto start = m_at;
    const auto is = [&](std::string_view any) { return m_at < m_text.size() && any.find(m_text[m_at]) != any.npos; };
    const auto digits = [&] {
        if (!is("0123456789")) Fail("a digit was expected");
        while (is("0123456789")) ++m_at;
    };
    if (is("-")) ++m_at;
    digits();
    if (is(".")) {
        ++m_at;
        digits();
    }
    if (is("eE")) {
        ++m_at;
        if (is("+-")) ++m_at;
        digits();
    }
    return m_text.substr(start, m_at - start);
}

unsigned Reader::Hex4() {
    unsigned value = 0;
    const auto digits = m_text.substr(m_at, 4);
    const auto end = digits.data() + digits.size();
    // from_chars stops at the first letter that is no hex digit, so "12x4" ends before end and
    // fails.
    if (digits.size() < 4 || std::from_chars(digits.data(), end, value, 16).ptr != end)
        Fail("four hex digits were expected");
    m_at += 4;
    return value;
}

std::string Reader::Text() {
    if (Peek() != '"') Fail("a text was expected");
    ++m_at;
    std::string value;
    for (;;) {
        const auto stop = m_text.find_first_of("\"\\", m_at);
        if (stop == m_text.npos) Fail("a text has no end");
        // Everything up to the next quote or backslash is copied in one go, and only escapes are
        // treated singly.
        value.append(m_text, m_at, stop - m_at);
        m_at = stop + 1;
        if (m_text[stop] == '"') return value;
        if (m_at == m_text.size()) Fail("a text has no end");
        constexpr std::string_view letters = "\"\"\\\\//b\bf\fn\nr\rt\t";
        const char letter = m_text[m_at++];
        if (letter == 'u') {
            unsigned code = Hex4();
            // Letters beyond 0xFFFF come as two escapes, a high and a low half: D83D and DE00 give
            // 0x10000 + 0xF400 + 0x200 = 0x1F600.
            if (code >= 0xD800 && code < 0xDC00 && m_text.substr(m_at, 2) == "\\u") {
                // If the second escape is no low half, m_at returns here and the next round reads
                // it as a letter of its own.
                const auto before = m_at;
                m_at += 2;
                const unsigned low = Hex4();
                if (low >= 0xDC00 && low < 0xE000)
                    code = 0x10000 + ((code - 0xD800) << 10) + (low - 0xDC00);
                else
                    m_at = before;
            }
            AppendUtf8(value, code >= 0xD800 && code < 0xE000 ? 0xFFFD : code);  // half a pair means nothing
            continue;
        }
        // The table runs the other way than in the Writer: first the letter after the backslash,
        // then what it means.
        std::size_t pair = 0;
        while (pair < letters.size() && letters[pair] != letter) pair += 2;
        if (pair >= letters.size()) Fail("an unknown escape");
        value += letters[pair + 1];
    }
}

void Reader::Enter() {
    if (m_open.size() == MaxDepth) Fail("too many levels");
    // The closing bracket is remembered for More, which compares the next character with the
    // innermost one.
    m_open.push_back(Peek() == '[' ? ']' : '}');
    ++m_at;
    m_first = true;
}

// In "[1,2]" the first call returns true at once, the second consumes the comma, and the third
// consumes the ']', leaves the level and returns false. The caller must read exactly one element
// after each true. m_first is cleared before anything else, so an empty inner list leaves the
// outer one expecting a comma.
bool Reader::More() {
    const bool first = std::exchange(m_first, false);
    if (Peek() == m_open.back()) {
        ++m_at;
        m_open.pop_back();
        return false;
    }
    if (first) return true;
    if (Peek() != ',') Fail("a comma was expected");
    ++m_at;
    return true;
}

std::string Reader::Key() {
    auto name = Text();
    if (Peek() != ':') Fail("a colon was expected");
    ++m_at;
    return name;
}

void Reader::ExpectEnd() {
    if (m_text.find_first_not_of(" \n\r\t", m_at) != m_text.npos) Fail("more text than one record");
}

void WriteFields(Writer& writer, const void* record, std::span<const Field> fields) {
    writer.Begin('{');
    // The address of the table stays on writer.open while its fields are written, so nested
    // records stack up there, innermost last.
    writer.open.push_back(fields.data());
    for (const auto& field : fields) {
        writer.FieldName(field.name);
        field.write(writer, record);
    }
    writer.open.pop_back();
    writer.End('}');
}

void ReadFields(Reader& reader, void* record, std::span<const Field> fields) {
    std::size_t expected = 0;  // stored fields mostly come in their own order
    for (reader.Enter(); reader.More();) {
        const auto name = reader.Key();
        std::size_t at = expected;
        // Tries the field after the last one read and searches from the start only if the name
        // differs. With fields a, b, c and a text of a and c, b is tried, the search finds c, and
        // expected becomes 3.
        if (at >= fields.size() || fields[at].name != name)
            for (at = 0; at < fields.size() && fields[at].name != name; ++at) {
            }
        if (at == fields.size()) {
            // An unknown name is no error: its value is passed over. A field that the text lacks
            // keeps what the record already held.
            reader.Skip();
            continue;
        }
        fields[at].read(reader, record);
        expected = at + 1;
    }
}

// An empty text returns false with neither an error nor a warning. Otherwise the problem goes to
// error if there is one, else to the log. What read has stored before it threw is not undone.
bool Guard(std::string_view text, std::string* error, const std::function<void(Reader&)>& read) {
    if (error) error->clear();
    if (text.empty()) return false;
    try {
        Reader reader(text);
        read(reader);
        return true;
    } catch (const std::exception& problem) {
        if (error)
            *error = problem.what();
        else
            log::Warning(std::string("unreadable record: ") + problem.what());
        return false;
    }
}

}  // namespace engine::json
