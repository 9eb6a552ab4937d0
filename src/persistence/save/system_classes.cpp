/*
 * Models the shapes in which .NET stores boxed primitives, enumerators, lists, sets and
 * dictionaries. The Make functions and Boxed build instances with the expected member names, and
 * ElementsOf, EntriesOf, EnumeratorValue and Unboxed take them apart again. Readers find members
 * by name, not by position, and accept more shapes than the makers build, such as bare arrays and
 * boxes under short names. A required member that is absent raises PayloadError.
 */
#include "persistence/save/system_classes.h"

#include <algorithm>

namespace Quor::Payload {
namespace {

using ObjectGraph::Array;
using ObjectGraph::IntArray;
using ObjectGraph::Library;
using ObjectGraph::PackedDate;

constexpr const char* BooleanClass = "System.Boolean";
constexpr const char* IntClass = "System.Int32";
constexpr const char* FloatClass = "System.Single";
constexpr const char* DateClass = "System.DateTime";
constexpr const char* GenericNamespace = "System.Collections.Generic.";

constexpr const char* FormerMember = "value";
constexpr std::string_view FormerBoxes[] = {"bool", "int", "float", "DateTime"};

const Value& Member(const Instance& instance, std::string_view name) {
    if (const Value* member = FindMember(instance, name)) {
        return *member;
    }
    throw PayloadError("a stored " + instance.ClassName + " has no " + std::string(name));
}

Value SystemInstance(std::string className, std::vector<std::string> names, std::vector<Value> members) {
    return {Instance{std::move(className), std::move(names), std::move(members), Library::System}};
}

std::string TypeArgument(const std::string& className) {
    // Any name but IntClass is placed in the game's library, so an element class from elsewhere
    // needs a case of its own here.
    const Library library = className == IntClass ? Library::System : Library::Game;
    return "[" + className + ", " + std::string(NameOf(library)) + "]";
}

std::string Generic(const char* name, const std::string& elementClass) {
    // The parentheses give each plus a std::string on one side, as two plain character pointers
    // cannot be added. Together with the pair from TypeArgument, the argument ends up in double
    // brackets, which IsIntList counts on.
    return GenericNamespace + (name + ("`1[" + TypeArgument(elementClass) + "]"));
}

std::string KeyedGeneric(const char* name, const std::string& valueClass) {
    return GenericNamespace + (name + ("`2[" + TypeArgument(IntClass) + "," + TypeArgument(valueClass) + "]"));
}

Value IntComparer() {
    return SystemInstance(Generic("GenericEqualityComparer", IntClass), {}, {});
}

template <class Container>
Value CountOf(const Container& container) {
    return {static_cast<int>(container.size())};
}

/// The version of a collection counts its changes: here, one for each element.
Value ListAround(const std::string& elementClass, Value items, const Value& size) {
    return SystemInstance(Generic("List", elementClass), {"_items", "_size", "_version"},
                          {std::move(items), size, size});
}

std::vector<Value> ArrayElements(const Value& array) {
    const auto* numbers = std::get_if<IntArray>(&array.Data);
    if (!numbers) {
        return Expect<Array>(array).Elements;
    }
    std::vector<Value> elements;
    for (const int number : *numbers) {
        elements.push_back({number});
    }
    return elements;
}

/// A list's array may have room to spare.
std::vector<Value> ListElements(const Instance& list) {
    std::vector<Value> elements = ArrayElements(Member(list, "_items"));
    const int size = Expect<int>(Member(list, "_size"));
    // Tested before the resize: a negative size would turn into a huge unsigned one, and one too
    // large would pad the list with made-up elements. An array of four with a _size of 3 loses its
    // last slot.
    if (size < 0 || size > std::ssize(elements)) {
        throw PayloadError("a stored list is longer than its array");
    }
    elements.resize(size);
    return elements;
}

/// A set or dictionary that never held anything may lack its array.
std::vector<Value> HashedElements(const Instance& collection, std::string_view arrayName) {
    // The result is dropped; the call is there to throw when Comparer is missing, so that an
    // instance of some other class is not read as an empty collection.
    Member(collection, "Comparer");
    const Value* array = FindMember(collection, arrayName);
    return array ? ArrayElements(*array) : std::vector<Value>();
}

} // namespace

// The pointer leads into the instance and lasts no longer than its Members. If a name occurs
// twice, the first one counts.
const Value* FindMember(const Instance& instance, std::string_view name) {
    const auto found = std::ranges::find(instance.Names, name);
    return found == instance.Names.end() ? nullptr : &instance.Members.at(found - instance.Names.begin());
}

// Gives a primitive or date root the instance it needs, since the writer has no top-level record
// for a bare one. Values of other types come back unchanged.
Value Boxed(Value value) {
    if (const auto* date = std::get_if<PackedDate>(&value.Data)) {
        return SystemInstance(DateClass, {"ticks", "dateData"}, {{date->Ticks()}, {date->Bits}});
    }
    const char* className = std::holds_alternative<bool>(value.Data)    ? BooleanClass
                            : std::holds_alternative<int>(value.Data)   ? IntClass
                            : std::holds_alternative<float>(value.Data) ? FloatClass
                                                                        : nullptr;
    return className ? SystemInstance(className, {"m_value"}, {std::move(value)}) : value;
}

Value Unboxed(Value root) {
    const auto* box = std::get_if<Instance>(&root.Data);
    if (!box) {
        return root;
    }
    if (box->ClassName == DateClass) {
        // The ticks member is passed over, because dateData holds the kind along with the ticks.
        return {PackedDate{Expect<std::uint64_t>(Member(*box, "dateData"))}};
    }
    if (box->ClassName == BooleanClass || box->ClassName == IntClass || box->ClassName == FloatClass) {
        return Member(*box, "m_value");
    }
    // Boxes under these short names keep their content in a member called value. Any other
    // instance is not a box and is returned whole.
    return std::ranges::count(FormerBoxes, box->ClassName) > 0 ? Member(*box, FormerMember) : root;
}

Value MakeEnumerator(const std::string& className, int value) {
    return {Instance{.ClassName = className, .Names = {"value__"}, .Members = {{value}}, .IsValueType = true}};
}

int EnumeratorValue(const Instance& enumerator) {
    return Expect<int>(Member(enumerator, FindMember(enumerator, FormerMember) ? FormerMember : "value__"));
}

Value MakeList(IntArray numbers) {
    const Value size = CountOf(numbers);
    return ListAround(IntClass, {std::move(numbers)}, size);
}

Value MakeList(const std::string& elementClass, std::vector<Value> elements) {
    const Value size = CountOf(elements);
    return ListAround(elementClass, {Array{elementClass, std::move(elements)}}, size);
}

// The prefix ends with the comma after the class name, so the library behind it is ignored, while
// a longer class name that starts with System.Int32 does not match. A bare integer array counts
// too.
bool IsIntList(const Value& value) {
    // Whichever library the numbers are said to come from.
    static const std::string className = GenericNamespace + ("List`1[[" + std::string(IntClass) + ",");
    const auto* list = std::get_if<Instance>(&value.Data);
    return (list && list->ClassName.starts_with(className)) || std::holds_alternative<IntArray>(value.Data);
}

Value MakeSet(IntArray numbers) {
    const Value size = CountOf(numbers);
    return {Instance{.ClassName = Generic("HashSet", IntClass),
                     .Names = {"Version", "Comparer", "Capacity", "Elements"},
                     .Members = {size, IntComparer(), size, {std::move(numbers)}},
                     .Origin = Library::SystemCore}};
}

std::vector<Value> ElementsOf(const Value& collection) {
    const auto* instance = std::get_if<Instance>(&collection.Data);
    if (!instance) {
        return ArrayElements(collection);
    }
    // A list is known by its _items member, whatever its class name; any other instance is read as
    // a set.
    return FindMember(*instance, "_items") ? ListElements(*instance) : HashedElements(*instance, "Elements");
}

Value MakeDictionary(const std::string& valueClass, std::vector<Entry> entries) {
    Array pairs{.ElementClass = KeyedGeneric("KeyValuePair", valueClass), .Origin = Library::System};
    for (Entry& entry : entries) {
        pairs.Elements.push_back({Instance{.ClassName = pairs.ElementClass,
                                           .Names = {"key", "value"},
                                           .Members = {{entry.Key}, std::move(entry.Held)},
                                           .Origin = Library::System,
                                           .IsValueType = true}});
    }
    // The loop has moved out what each entry held but left the entries themselves in place, so the
    // count still holds.
    const Value size = CountOf(entries);
    return SystemInstance(KeyedGeneric("Dictionary", valueClass), {"Version", "Comparer", "HashSize", "KeyValuePairs"},
                          {size, IntComparer(), size, {std::move(pairs)}});
}

std::vector<Entry> EntriesOf(const Value& dictionary) {
    std::vector<Entry> entries;
    if (const auto* records = std::get_if<Array>(&dictionary.Data)) {
        for (const Value& record : records->Elements) {
            // A bare array carries no keys, so each record's own Id serves as one. Repeated keys
            // are all returned here; MapFromTree then keeps the first of them.
            entries.push_back({Expect<int>(Member(Expect<Instance>(record), "Id")), record});
        }
        return entries;
    }
    for (const Value& element : HashedElements(Expect<Instance>(dictionary), "KeyValuePairs")) {
        const Instance& pair = Expect<Instance>(element);
        entries.push_back({Expect<int>(Member(pair, "key")), Member(pair, "value")});
    }
    return entries;
}

} // namespace Quor::Payload
