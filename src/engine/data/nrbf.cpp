/*
 * Writes and reads object graphs in the binary format of .NET serialization. Writer puts records
 * in place, keeps lists back until Finish, and then fills in a checksum over the whole file. On
 * the way back, Parser goes through the bytes once and stores texts, records and lists by id;
 * Graph then resolves the references, and ReadFields copies values into structs by member name.
 * Broken input throws, and Guard turns that into false and a message. Parser and Graph both limit
 * their depth, since nesting in the bytes and loops of references are separate dangers for the
 * stack.
 */
#include "engine/data/nrbf.h"

#include <zlib.h>

#include <cstring>

namespace engine::nrbf {

namespace {

constexpr int MaxDepth = 64;
// Parser reads past library ids without storing them, so this number does not collide with the
// object that has id 1.
constexpr int LibraryId = 1;
/// The name under which the classes are stored is free: it also carries a checksum of the file, with zeros in its
/// place.
constexpr std::string_view LibraryName = "Tundrel, Check=", NoCheck = "00000000";

// Computes the CRC-32 as if the eight digits at `place` were zeros. The result is therefore the
// same before the digits are filled in and after, when the file is read. At least eight bytes must
// follow `place`.
std::string Checksum(std::string_view bytes, std::size_t place) {
    const auto add = [](uLong sum, std::string_view part) {
        return crc32_z(sum, reinterpret_cast<const Bytef*>(part.data()), part.size());
    };
    auto sum = add(add(add(0, bytes.substr(0, place)), NoCheck), bytes.substr(place + NoCheck.size()));
    std::string digits(NoCheck);
    // Goes from the last digit to the first, four bits at a time, so leading zeros stay: 0xabcd
    // becomes "0000abcd". Eight digits hold exactly the 32 bits.
    for (auto digit = digits.rbegin(); digit != digits.rend(); ++digit, sum >>= 4)
        *digit = "0123456789abcdef"[sum & 15];
    return digits;
}

/// Libraries of other programs have the long names that the format describes:
/// "Farm, Version=1.0.0.0, Culture=neutral, PublicKeyToken=null".
bool IsForeignName(std::string_view name) {
    // Starting at 1 demands at least one letter before the version. Each search begins behind the
    // previous find, so the parts must come in this order: in the example above, `at` goes from 1
    // to 14, 31 and 55.
    std::size_t at = 1;
    for (const std::string_view part : {", Version=", ", Culture=", ", PublicKeyToken="}) {
        at = name.find(part, at);
        if (at == name.npos) return false;
        at += part.size();
    }
    return true;
}

// Each record in the file starts with one of these bytes, so the numbers and the width of one byte
// belong to the format and must stay.
enum Record : std::uint8_t {
    Header = 0,
    ClassWithId = 1,
    ClassWithMembersAndTypes = 5,
    ObjectText = 6,
    Array = 7,
    TypedNumber = 8,
    MemberReference = 9,
    ObjectNull = 10,
    MessageEnd = 11,
    Library = 12,
    FewNulls = 13,
    ManyNulls = 14,
    NumberArray = 15,
    TextArray = 17
};

// Reads the bytes from front to back without ever returning. It holds a view and two references,
// so all three arguments must outlive it; the results are put straight into `objects`.
class Parser {
public:
    Parser(std::string_view bytes, const ClassNames& known, std::unordered_map<int, Value>& objects)
        : m_bytes(bytes), m_known(known), m_objects(objects) {}

    /// The id of the root
    int Parse() {
        // The header is this byte and four numbers: the root's id, an unused header id, and the
        // major and minor version. Just the root and the major version matter here.
        if (Raw<std::uint8_t>() != Header) Fail("no header");
        const int root = Raw<std::int32_t>();
        Raw<std::int32_t>();
        if (Raw<std::int32_t>() != 1) Fail("another version");
        Raw<std::int32_t>();
        for (;;) {
            const auto record = Raw<std::uint8_t>();
            // The checksum hangs on the library record, so a file without one is refused instead
            // of being accepted unchecked.
            if (record == MessageEnd && !m_hasLibrary) Fail("no library");
            if (record == MessageEnd) return root;
            if (record == Library)
                ReadLibrary();
            else
                ReadObject(record);
        }
    }

private:
    [[noreturn]] void Fail(const char* what) const {
        throw BrokenFile(std::string(what) + " at byte " + std::to_string(m_at));
    }

    // Cannot wrap around, because m_at moves forward only after a check that enough bytes are
    // there.
    std::size_t Left() const { return m_bytes.size() - m_at; }

    template <class T>
    T Raw() {
        if (Left() < sizeof(T)) Fail("the file ends too early");
        T value;
        // Numbers may stand at any address, so they are copied, not cast. The bytes keep their
        // order, which means that the machine must be little-endian like the format.
        std::memcpy(&value, m_bytes.data() + m_at, sizeof(T));
        m_at += sizeof(T);
        return value;
    }

    /// A number of things that take at least one byte each
    std::size_t Count() {
        const auto count = Raw<std::int32_t>();
        // Checked before anything is sized by it: a damaged count of two billion in a small file
        // fails here and not in a huge allocation.
        if (count < 0 || std::size_t(count) > Left()) Fail("an impossible length");
        return std::size_t(count);
    }

    std::string Text() {
        std::uint32_t length = 0;
        for (int shift = 0;; shift += 7) {
            // The length has at most five bytes, with shifts 0 to 28. Without this limit, a row of
            // bytes above 127 would shift beyond the 32 bits.
            if (shift == 35) Fail("an impossible length");
            const auto part = Raw<std::uint8_t>();
            // Seven bits per byte, lowest first; a byte below 128 is the last. 172 and 2 give 44 +
            // 2 * 128 = 300.
            length |= std::uint32_t(part & 127) << shift;
            if (part < 128) break;
        }
        if (length > Left()) Fail("an impossible length");
        m_at += length;
        return std::string(m_bytes.substr(m_at - length, length));
    }

    // Whole numbers and bools all become int64 and fractions become double, so whoever reads a
    // Value has two number types to deal with.
    Value Number(Primitive kind) {
        switch (kind) {
            case Primitive::Bool:
                return std::int64_t(Raw<std::uint8_t>() != 0);
            case Primitive::UInt8:
                return std::int64_t(Raw<std::uint8_t>());
            case Primitive::Int8:
                return std::int64_t(Raw<std::int8_t>());
            case Primitive::Int16:
                return std::int64_t(Raw<std::int16_t>());
            case Primitive::UInt16:
                return std::int64_t(Raw<std::uint16_t>());
            case Primitive::Int32:
                return std::int64_t(Raw<std::int32_t>());
            case Primitive::UInt32:
                return std::int64_t(Raw<std::uint32_t>());
            case Primitive::Int64:
            // The 64 bits are kept as they are, so unsigned numbers from 2^63 on appear negative
            // until they are cast back.
            case Primitive::UInt64:
                return Raw<std::int64_t>();
            case Primitive::Float:
                return double(Raw<float>());
            case Primitive::Double:
                return Raw<double>();
            case Primitive::None:
                break;
        }
        // The kind is cast from a byte of the file, so it can be a number that the enum does not
        // list.
        Fail("an unknown kind of number");
    }

    /// Files of other programs have no checksum in the name. A damaged name of ours must not pass for one of theirs.
    void ReadLibrary() {
        Raw<std::int32_t>();
        const auto name = Text();
        m_hasLibrary = true;
        if (IsForeignName(name)) return;
        if (!name.starts_with(LibraryName) || name.size() != LibraryName.size() + NoCheck.size())
            Fail("an unknown library");
        // Text has just moved past the name, so its last eight bytes are the digits. The check of
        // the length above makes sure that they are there.
        const auto place = m_at - NoCheck.size();
        if (m_bytes.substr(place, NoCheck.size()) != Checksum(m_bytes, place)) Fail("the checksum is wrong");
    }

    MemberType::Kind TypeKind() {
        const auto kind = Raw<std::uint8_t>();
        if (kind != MemberType::Number && kind != MemberType::Text && kind != MemberType::Class &&
            kind != MemberType::Texts && kind != MemberType::Numbers)
            Fail("an unknown kind of member");
        return MemberType::Kind(kind);
    }

    // What follows depends on the kind: one byte for the number type, a name and a library id for
    // a class, nothing for texts. Writer::TypeInfo writes the same layout, so both must change
    // together.
    void TypeDetails(MemberType& type) {
        if (type.kind == MemberType::Number || type.kind == MemberType::Numbers)
            type.number = Primitive(Raw<std::uint8_t>());
        if (type.kind != MemberType::Class) return;
        type.name = Text();
        Raw<std::int32_t>();
    }

    // The object goes into the table once and its holder gets a reference, just as if the file had
    // referred to it by id. Whatever is kept here is a text, record or list, never a reference
    // itself.
    Value Keep(int id, Value value) {
        if (!m_objects.try_emplace(id, std::move(value)).second) Fail("an id is used twice");
        return Reference{id};
    }

    Value ReadItem(const MemberType& type) {
        // A member of a number type is stored bare, without a record byte in front. Reading one
        // here would swallow the number's first byte.
        if (type.kind == MemberType::Number) return Number(type.number);
        auto record = Raw<std::uint8_t>();
        // Library records may stand directly before the object that needs them.
        for (; record == Library; record = Raw<std::uint8_t>()) ReadLibrary();
        return ReadObject(record);
    }

    Value ReadObject(std::uint8_t record) {
        switch (record) {
            case ClassWithId: {
                const auto id = Raw<std::int32_t>();
                const auto type = m_classes.find(Raw<std::int32_t>());
                // Such a record names an earlier object whose description it shares, so that one
                // must have come first.
                if (type == m_classes.end()) Fail("an unknown class");
                return ReadRecord(id, type->second);
            }
            case ClassWithMembersAndTypes:
                return ReadFirstRecord();
            case ObjectText: {
                const auto id = Raw<std::int32_t>();
                return Keep(id, Text());
            }
            case TypedNumber:
                return Number(Primitive(Raw<std::uint8_t>()));
            case MemberReference:
                // The target is not looked up yet, since it may come later in the file, as
                // Writer's lists do. Graph::Follow finds out if it is missing.
                return Reference{Raw<std::int32_t>()};
            case ObjectNull:
                return nullptr;
            case Array: {
                const auto id = Raw<std::int32_t>();
                // Accepts just plain lists: shape 0 with one dimension.
                if (Raw<std::uint8_t>() != 0 || Raw<std::int32_t>() != 1) Fail("an unknown kind of array");
                const auto count = Count();
                MemberType type{TypeKind()};
                TypeDetails(type);
                return ReadArray(id, count, type);
            }
            case NumberArray: {
                const auto id = Raw<std::int32_t>();
                // The count has its own statement because it must be read before the number type,
                // and the order in which arguments are evaluated is not fixed.
                const auto count = Count();
                return ReadArray(id, count, {MemberType::Number, Primitive(Raw<std::uint8_t>())});
            }
            case TextArray: {
                const auto id = Raw<std::int32_t>();
                return ReadArray(id, Count(), {MemberType::Text});
            }
            default:
                Fail("an unknown record");
        }
    }

    Value ReadFirstRecord() {
        const auto id = Raw<std::int32_t>();
        auto type = std::make_shared<ClassInfo>();
        type->name = Text();
        // Checked before the members are read, so a class that the caller does not know ends the
        // reading at once.
        if (!m_known.contains(type->name)) Fail("a class that does not belong here");
        type->members.resize(Count());
        // The file stores all names, then all kinds, then all details. A single loop over the
        // members would read the wrong bytes.
        for (auto& member : type->members) member.name = Text();
        for (auto& member : type->members) member.type.kind = TypeKind();
        for (auto& member : type->members) TypeDetails(member.type);
        Raw<std::int32_t>();
        // Entered before the values are read, because a member may already hold another record of
        // this class. In a tree, the root with id 1 describes the class and its first child refers
        // back to 1 while the root is still unfinished.
        m_classes[id] = type;
        return ReadRecord(id, type);
    }

    Value ReadRecord(int id, const std::shared_ptr<const ClassInfo>& type) {
        if (++m_depth > MaxDepth) Fail("too many levels");
        auto object = std::make_shared<Object>();
        object->type = type;
        // Values are stored in the order of the members; ReadFields pairs the two by index.
        for (const auto& member : type->members) object->values.push_back(ReadItem(member.type));
        --m_depth;
        return Keep(id, std::shared_ptr<const Object>(std::move(object)));
    }

    // The object gets no type, and that is how Items and ReadFields tell a list from a record.
    Value ReadArray(int id, std::size_t count, const MemberType& type) {
        if (++m_depth > MaxDepth) Fail("too many levels");
        auto object = std::make_shared<Object>();
        while (object->values.size() < count) {
            // Numbers have no record byte, so a 13 among them is data and must not be taken for a
            // run of nulls.
            const bool mayBeNulls = type.kind != MemberType::Number && Left() > 0;
            const auto next = mayBeNulls ? std::uint8_t(m_bytes[m_at]) : std::uint8_t(0);
            if (mayBeNulls && (next == FewNulls || next == ManyNulls)) {
                ++m_at;
                // One record stands for several nulls, counted in one byte or in four. The count
                // is read unsigned, so a negative one becomes huge and fails the check below.
                const auto nulls =
                    next == FewNulls ? std::size_t(Raw<std::uint8_t>()) : std::size_t(Raw<std::uint32_t>());
                if (nulls > count - object->values.size()) Fail("an impossible length");
                object->values.resize(object->values.size() + nulls);
            } else {
                object->values.push_back(ReadItem(type));
            }
        }
        --m_depth;
        return Keep(id, std::shared_ptr<const Object>(std::move(object)));
    }

    std::string_view m_bytes;
    const ClassNames& m_known;
    std::unordered_map<int, Value>& m_objects;
    std::unordered_map<int, std::shared_ptr<const ClassInfo>> m_classes;
    std::size_t m_at = 0;
    int m_depth = 0;
    bool m_hasLibrary = false;
};

}  // namespace

// Catches all standard exceptions, so running out of memory is reported like a broken file.
// Whatever `read` had changed before the failure stays changed; callers should go by the result.
bool Guard(std::string* error, const std::function<void()>& read) {
    if (error) error->clear();
    try {
        read();
        return true;
    } catch (const std::exception& problem) {
        if (error) *error = problem.what();
        return false;
    }
}

Writer::Writer() {
    Raw(Header);
    for (const std::int32_t number : {1, -1, 1, 0}) Raw(number);  // root, header, version 1.0
    Raw(Library);
    Raw(std::int32_t(LibraryId));
    Prefixed(std::string(LibraryName).append(NoCheck));
    // Remembers where the zeros begin, so that Finish can replace them once the rest is known.
    m_checksum = m_bytes.size() - NoCheck.size();
}

std::string Writer::Finish() && {
    // A list may hold records with further lists, which are added at the back while this loop
    // runs, so it goes on until none is left. The front is removed after its call, as the function
    // must not be destroyed while it runs.
    for (; !m_later.empty(); m_later.pop_front()) m_later.front()();
    Raw(MessageEnd);
    // Comes last because the checksum covers the end mark too. The digits are as long as the
    // zeros, so nothing moves.
    m_bytes.replace(m_checksum, NoCheck.size(), Checksum(m_bytes, m_checksum));
    return std::move(m_bytes);
}

// The counterpart of Parser::Text: 300 is written as 172 (the low seven bits, 44, plus 128 for
// "more follows") and then 2. An empty text is a single 0.
void Writer::Prefixed(std::string_view text) {
    auto length = std::uint32_t(text.size());
    for (; length > 127; length >>= 7) Raw(std::uint8_t(length | 128));
    Raw(std::uint8_t(length));
    m_bytes += text;
}

void Writer::Null() { Raw(ObjectNull); }

// Takes a new id each time, so equal texts are written again and not shared.
void Writer::Text(const std::string& text) {
    Raw(ObjectText);
    Raw(std::int32_t(++m_lastId));
    Prefixed(text);
}

void Writer::TypeInfo(const MemberType& type) {
    if (type.kind == MemberType::Number || type.kind == MemberType::Numbers) Raw(type.number);
    if (type.kind != MemberType::Class) return;
    Prefixed(type.name);
    Raw(std::int32_t(LibraryId));
}

// Writes just the head of a record; the caller must put the values right behind it, in the order
// of the members. The class is described once and later records point to that first one: if ids 3
// and 4 share a class, 4 is written as ClassWithId, 4, 3. `members` is called only for the first.
void Writer::BeginRecord(const std::string& className, const std::function<std::vector<Member>()>& members) {
    const std::int32_t id = ++m_lastId;
    const auto [first, isFirst] = m_classes.try_emplace(className, id);
    if (!isFirst) {
        Raw(ClassWithId);
        Raw(id);
        Raw(std::int32_t(first->second));
        return;
    }
    const auto list = members();
    Raw(ClassWithMembersAndTypes);
    Raw(id);
    Prefixed(className);
    Raw(std::int32_t(list.size()));
    for (const auto& member : list) Prefixed(member.name);
    for (const auto& member : list) Raw(member.type.kind);
    for (const auto& member : list) TypeInfo(member.type);
    Raw(std::int32_t(LibraryId));
}

// Leaves a reference in place and writes the contents in Finish. Lists thus stand at the top level
// of the file and do not add to the depth of the records that hold them. Whatever `items` uses
// must live until Finish, and it must write exactly `count` items.
void Writer::List(const MemberType& item, std::size_t count, std::function<void()> items) {
    const std::int32_t id = ++m_lastId;
    Raw(MemberReference);
    Raw(id);
    // The id is fixed now, since other objects take ids before this runs. The function keeps the
    // address of the Writer, which therefore must not be moved while lists are waiting.
    m_later.push_back([this, item, id, count = std::int32_t(count), items = std::move(items)] {
        Raw(item.kind == MemberType::Number ? NumberArray : item.kind == MemberType::Text ? TextArray : Array);
        Raw(id);
        if (item.kind == MemberType::Class) {
            Raw(std::uint8_t(0));  // one row
            Raw(std::int32_t(1));
        }
        Raw(count);
        if (item.kind == MemberType::Class) Raw(item.kind);
        if (item.kind != MemberType::Text) TypeInfo(item);
        items();
    });
}

// The budget grows with the file: 1000 bytes allow 64000 units of work. It stops small files that
// multiply by references: ten levels of lists with ten references each to the next would mean ten
// billion visits.
Graph::Graph(std::string_view bytes, const ClassNames& known) : m_budget(64 * std::int64_t(bytes.size())) {
    m_root = Reference{Parser(bytes, known, m_objects).Parse()};
}

// One step is enough, because stored objects are never references themselves. A visit costs 1 plus
// the length of a text, so a text of 20 letters costs 21 each time it is used.
const Value& Graph::Follow(const Value& value) {
    const Value* found = &value;
    if (const auto* reference = std::get_if<Reference>(&value)) {
        const auto object = m_objects.find(reference->id);
        if (object == m_objects.end()) throw BrokenFile("a reference leads nowhere");
        found = &object->second;
    }
    const auto* text = std::get_if<std::string>(found);
    m_budget -= 1 + std::int64_t(text ? text->size() : 0);
    if (m_budget < 0) throw BrokenFile("the same things are used again and again");
    return *found;
}

// Null counts as an empty list. The pointers lead into objects that the Graph owns, so they are
// valid only as long as it lives; the items may still be references that need Follow.
std::vector<const Value*> Graph::Items(const Value& value) {
    const Value& found = Follow(value);
    std::vector<const Value*> items;
    if (std::holds_alternative<std::nullptr_t>(found)) return items;
    const auto* object = std::get_if<std::shared_ptr<const Object>>(&found);
    if (!object || (*object)->type) throw BrokenFile("a list was expected");
    for (const auto& item : (*object)->values) items.push_back(&item);
    return items;
}

// Description and values come from the same table in the same order, which is what lets the reader
// match them.
void WriteFields(Writer& writer, const std::string& className, const void* record, std::span<const Field> fields) {
    writer.BeginRecord(className, [&] {
        std::vector<Member> members;
        for (const auto& field : fields) members.push_back({std::string(field.name), field.type()});
        return members;
    });
    for (const auto& field : fields) field.write(writer, record);
}

// Gives false for null and leaves the record alone. Members are matched by name, so their order
// may differ, unknown ones are passed over, and fields that the file lacks keep their values.
bool ReadFields(Graph& graph, const Value& stored, std::string_view className, void* record,
                std::span<const Field> fields) {
    const Value& found = graph.Follow(stored);
    if (std::holds_alternative<std::nullptr_t>(found)) return false;
    const auto* object = std::get_if<std::shared_ptr<const Object>>(&found);
    if (!object || !(*object)->type || (*object)->type->name != className)
        throw BrokenFile("another record was expected");
    // A record can contain itself by way of references, which Parser does not notice. The 65th
    // level ends such a loop. After a throw the count is not put back, so the Graph is not meant
    // to be used further.
    if (++graph.m_depth > MaxDepth) throw BrokenFile("too many levels");
    const auto& members = (*object)->type->members;
    for (std::size_t at = 0; at < members.size(); ++at)
        for (const auto& field : fields)
            if (field.name == members[at].name) field.read(graph, (*object)->values[at], record);
    --graph.m_depth;
    return true;
}

}  // namespace engine::nrbf
