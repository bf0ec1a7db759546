#include "data/rules/unread_fields.h"

#include "engine/data/json_codec.h"

namespace tundrel {

namespace {

using engine::json::Reader;

/// A value of a file, of whatever kind.
struct Value {
    Reader::Kind kind{};
    std::string text;               // of texts, numbers and "true"
    std::vector<std::string> keys;  // of a record, beside its values
    std::vector<Value> values;

    explicit Value(Reader& reader) : kind(reader.Next()) {
        switch (kind) {
            case Reader::Kind::Null:
                reader.Skip();
                return;
            case Reader::Kind::Bool:
                text = reader.Bool() ? "true" : "false";
                return;
            case Reader::Kind::Number:
                text = reader.Number();
                return;
            case Reader::Kind::Text:
                text = reader.Text();
                return;
            case Reader::Kind::List:
            case Reader::Kind::Record:
                for (reader.Enter(); reader.More();) {
                    if (kind == Reader::Kind::Record) keys.push_back(reader.Key());
                    values.emplace_back(reader);
                }
        }
    }

    const Value* Find(std::string_view key) const {
        for (std::size_t i = 0; i < keys.size(); ++i)
            if (keys[i] == key) return &values[i];
        return nullptr;
    }
    bool Says(const Value& other) const {
        if (kind != other.kind) return false;
        return kind == Reader::Kind::Number ? std::stof(text) == std::stof(other.text) : text == other.text;
    }
};

class Comparison {
public:
    std::vector<std::string> findings;

    void Compare(const std::string& place, const Value& file, const Value& read) {
        if (file.kind == Reader::Kind::Record && read.kind == file.kind) return Fields(place, file, read);
        if (file.kind == Reader::Kind::List && read.kind == file.kind) return Rows(place, file, read);
        if (!file.Says(read)) findings.push_back(place + ": " + file.text + " is read as \"" + read.text + "\"");
    }

private:
    void Fields(const std::string& place, const Value& file, const Value& read) {
        for (std::size_t i = 0; i < file.keys.size(); ++i) {
            const auto& key = file.keys[i];
            const Value* known = read.Find(key);
            if (!known)
                findings.push_back(place + ", " + key + ": no such field");
            else if (file.Find(key) != &file.values[i])
                findings.push_back(place + ", " + key + ": stands there twice");
            else  // the form of dictionaries says nothing to a reader
                Compare(key == "list" || key == "Value" ? place : place + ", " + key, file.values[i], *known);
        }
    }
    void Rows(const std::string& place, const Value& file, const Value& read) {
        for (std::size_t i = 0; i < file.values.size() && i < read.values.size(); ++i) {
            const Value* key = file.values[i].Find("Key");
            Compare(place + (key ? ", " + key->text : ", row " + std::to_string(i + 1)), file.values[i],
                    read.values[i]);
        }
        if (file.values.size() != read.values.size()) findings.push_back(place + ": not all rows are read");
    }
};

}  // namespace

std::vector<std::string> UnreadFields(const std::string& file, std::string_view text, std::string_view writtenAgain) {
    Comparison comparison;
    std::string problem;
    const bool isWhole = engine::json::Guard(text, &problem, [&](Reader& reader) {
        const Value said(reader);
        Reader again(writtenAgain);
        comparison.Compare(file, said, Value(again));
    });
    if (!isWhole) return {file + ": " + problem};
    return std::move(comparison.findings);
}

}  // namespace tundrel
