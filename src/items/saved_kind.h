#pragma once

#include <concepts>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "engine/base/shared.h"
#include "engine/base/strings.h"
#include "engine/data/json.h"
#include "items/combat_stats.h"
#include "items/equipment.h"
#include "items/item.h"
#include "items/look.h"

/// What saved games hold of an item: one line for each value. It is written and read by that line.
///
///     const SavedKind Pet::Saved{PETSTYPE, TYPEPETS, &SavedKind::New<Pet>,
///                                {{GRIDID, iD[0], &Pet::GridID},
///                                 {GRIDINDEX, iD[1], &Pet::GridCellIndex},
///                                 {VIEWNAME, sD[0], &Pet::Name}}};
///
/// A place in the compact record keeps its meaning for ever; new values come behind the last one. Where an older,
/// shorter record says nothing, the item keeps what it begins with.
namespace tundrel {

enum class SavedForm { Pairs, Record };

/// Where a value stands in the compact record: iD[2], sD[0] or nowhere.
struct RecordPlace {
    enum class List { None, Numbers, Texts } list = List::None;
    std::size_t index = 0;
};
struct RecordList {
    RecordPlace::List list;
    constexpr RecordPlace operator[](std::size_t index) const { return {list, index}; }
};
inline constexpr RecordList iD{RecordPlace::List::Numbers}, sD{RecordPlace::List::Texts};
inline constexpr RecordPlace NoPlace;

// --- Values as texts. A type of a kind's own has such a pair of functions beside it, or ToString() and SetData().

template <class T>
concept SavedNumber = std::integral<T> || std::is_enum_v<T>;
template <class T>
concept SavesItself = requires(T value, std::string text) {
    text = value.ToString();
    value.SetData(text);
};

template <SavedNumber T>
std::string ToSaved(T value, SavedForm form) {
    if constexpr (std::same_as<T, bool>)
        if (form == SavedForm::Pairs) return value ? "True" : "False";
    return std::to_string(int(value));
}
template <SavedNumber T>
void FromSaved(T& value, const std::string& text, SavedForm form) {
    if constexpr (std::same_as<T, bool>)
        value = form == SavedForm::Pairs ? engine::ToBool(text).value_or(false) : text == "1";
    else
        value = T(engine::ToNumber<int>(text).value_or(0));
}

template <SavesItself T>
std::string ToSaved(const T& value, SavedForm) {
    return value.ToString();
}
template <SavesItself T>
void FromSaved(T& value, const std::string& text, SavedForm) {
    value.SetData(text);
}

std::string ToSaved(const std::string& name, SavedForm form);
void FromSaved(std::string& name, const std::string& text, SavedForm form);
std::string ToSaved(const std::vector<int>& cells, SavedForm form);
void FromSaved(std::vector<int>& cells, const std::string& text, SavedForm form);
std::string ToSaved(const std::vector<CombatStat>& stats, SavedForm form);
void FromSaved(std::vector<CombatStat>& stats, const std::string& text, SavedForm form);
std::string ToSaved(const EquippedItems& equipment, SavedForm form);
void FromSaved(EquippedItems& equipment, const std::string& text, SavedForm form);
std::string ToSaved(const Customview& look, SavedForm form);
void FromSaved(Customview& look, const std::string& text, SavedForm form);

// --- The table

/// One value of an item: its key in pairs ("" for none), its place in the record, and where the item has it.
struct SavedField {
    std::string_view key;
    RecordPlace place;
    std::function<std::optional<std::string>(const Item&, SavedForm)> write;  // none is left out
    std::function<void(Item&, const std::string&, SavedForm)> read;

    template <class Kind, class T>
    SavedField(std::string_view key, RecordPlace place, T Kind::* member)
        : key(key),
          place(place),
          write([member](const Item& item, SavedForm form) {
              return Write(Target(static_cast<const Kind&>(item).*member), form);
          }),
          read([member](Item& item, const std::string& text, SavedForm form) {
              Read(Target(static_cast<Kind&>(item).*member), text, form);
          }) {}

    /// A value that needs more than a member. Both forms hold the same text.
    template <class Kind>
    static SavedField Of(std::string_view key, RecordPlace place, std::string (*write)(const Kind&),
                         void (*read)(Kind&, const std::string&)) {
        return {key, place, [write](const Item& item, SavedForm) { return write(static_cast<const Kind&>(item)); },
                [read](Item& item, const std::string& text, SavedForm) { read(static_cast<Kind&>(item), text); }};
    }

    /// What older games wrote, with the names of its fields. It is only read; a newer value below it wins.
    template <class Kind, class T>
    static SavedField Older(std::string_view key, RecordPlace place, T Kind::* member) {
        return {key, place, [](const Item&, SavedForm) { return std::nullopt; },
                [member](Item& item, const std::string& text, SavedForm) {
                    auto& value = Target(static_cast<Kind&>(item).*member);
                    if (auto older = engine::json::Read<std::remove_reference_t<decltype(value)>>(text))
                        value = std::move(*older);
                }};
    }

private:
    SavedField(std::string_view key, RecordPlace place, decltype(write) write, decltype(read) read)
        : key(key), place(place), write(std::move(write)), read(std::move(read)) {}

    template <class T>
    static std::optional<std::string> Write(const T& value, SavedForm form) {
        return ToSaved(value, form);
    }
    template <class T>
    static std::optional<std::string> Write(const std::optional<T>& value, SavedForm form) {
        return value ? std::optional(ToSaved(*value, form)) : std::nullopt;
    }

    template <class T>
    static void Read(T& value, const std::string& text, SavedForm form) {
        FromSaved(value, text, form);
    }
    template <class T>
    static void Read(std::optional<T>& value, const std::string& text, SavedForm form) {
        if (form == SavedForm::Pairs || text != "0") FromSaved(value.emplace(), text, form);
    }

    /// Some values are shared and held by a pointer.
    static auto& Target(auto& value) {
        if constexpr (requires { value.get(); })
            return *value;
        else
            return value;
    }
};

SavedField SavedNewState(RecordPlace place);

/// Of a kind that always has a look: without one it is the first.
template <class Kind>
SavedField SavedLook(RecordPlace place) {
    return SavedField::Of<Kind>(
        Item::LOOKSTATSID, place, [](const Kind& item) { return std::to_string(item.GetStatID()); },
        [](Kind& item, const std::string& text) { item.SetStats({engine::ToNumber<uint>(text).value_or(0)}); });
}

/// A kind of items as saved games know it. To exist is enough to be known.
class SavedKind {
public:
    enum class Holder { Anybody, Nobody };  // who may wear or carry it

    /// The number stands in records (0: never read back), the tag in pairs.
    template <class Make>
    SavedKind(int number, std::string_view tag, Make make, std::vector<SavedField> fields,
              Holder holder = Holder::Anybody)
        : number(number),
          tag(tag),
          type(typeid(typename std::invoke_result_t<Make, uint, std::string, InventoryOwner>::element_type)),
          make(std::move(make)),
          fields(std::move(fields)),
          holder(holder) {
        All().push_back(this);
    }
    SavedKind(const SavedKind&) = delete;

    template <class Kind>
    static engine::Shared<Kind> New(uint level, const std::string& typeName, InventoryOwner owner) {
        return std::make_shared<Kind>(level, typeName, owner);
    }

    static const SavedKind* Of(const Item& item);
    static const SavedKind* Of(const IBM& record);
    static const SavedKind* Of(const ItemInfo& pairs);

    /// An item from what both forms say of every item, and the texts of its values ("" where nothing is saved).
    engine::Shared<Item> Restore(const IBM& head, const std::string& typeName, SavedForm form,
                                 const std::function<std::string(const SavedField&)>& valueOf) const;

    const int number;
    const std::string_view tag;
    const std::type_index type;
    const std::function<engine::Shared<Item>(uint level, const std::string& typeName, InventoryOwner owner)> make;
    const std::vector<SavedField> fields;
    const Holder holder;

private:
    static std::vector<const SavedKind*>& All();
};

}  // namespace tundrel
