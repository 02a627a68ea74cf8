/*
 * Turns typed words into a call of a C++ function. A signature string is split once into
 * arguments, each paired with the type of the parameter at its position. Run converts and checks
 * the words against these, then passes pointers to the values to a type-erased call. Usage and
 * completion read the same descriptions, so help can't drift from parsing.
 */
#include "Debug/Console/Command.h"

#include "Engine/Base/LineReader.h"
#include "Engine/Data/Csv.h"
#include "Engine/Data/CsvRecords.h"
#include "Kit/DataManager/Blueprints.h"

#include <deque>

namespace Debug {

namespace {

std::string_view TypeWord(const TypeInfo& type) {
    switch (type.Shape) {
    case Shape::Bool: return "bool";
    case Shape::Int: return "int";
    case Shape::Float: return "float";
    case Shape::List: return "list";
    case Shape::Text: return "text";
    default: return type.Name;
    }
}

// Reads the tables anew on each call. The first row holds headings and is skipped, as are rows
// with an empty first cell. Ids are copied, because the cells point into text that ends with the
// lambda.
std::vector<std::string> IdsOf(std::string_view tables) {
    std::vector<std::string> ids;
    SplitText(tables, ',', [&](std::string_view table) {
        const auto text = ReadBuiltInBlueprint(table);
        if (!text) throw Error("There is no table \"{0}\"", table);
        CsvReader reader(*text);
        std::vector<std::string_view> cells;
        reader.NextRow(cells);
        while (reader.NextRow(cells)) {
            if (!cells[0].empty()) ids.emplace_back(cells[0]);
        }
    });
    return ids;
}

} // namespace

// Names, tables and defaults are views into the signature, which must outlive the command;
// literals do. "eventId:ElitePass=*" is cut at "=" first, giving the default "*", then at ":" into
// "eventId" and "ElitePass".
std::vector<Command::Argument> Command::Describe(std::string_view text, std::initializer_list<const TypeInfo*> types) {
    std::vector<Argument> arguments;
    auto type = types.begin();
    SplitText(text, ' ', [&](std::string_view word) {
        assert(type != types.end() && "the function has fewer parameters");
        Argument argument{.Type = *type++};
        if (size_t sign = word.find('='); sign != word.npos) {
            argument.IsOptional = true;
            argument.Default = word.substr(sign + 1);
            word = word.substr(0, sign);
        }
        argument.Name = word.substr(0, word.find(':'));
        if (argument.Name != word) argument.Tables = word.substr(argument.Name.size() + 1);
        arguments.push_back(argument);
    });
    assert(type == types.end() && "the function has more parameters");
    return arguments;
}

std::string Command::Usage() const {
    std::string usage = Format("ruk.{0}", Name);
    for (const Argument& argument : arguments) {
        usage +=
            Format(" {0}:{1}", argument.Name, argument.Tables.empty() ? TypeWord(*argument.Type) : argument.Tables);
        if (argument.IsOptional) usage += Format("={0}", argument.Default);
    }
    return usage;
}

std::vector<std::string> Command::ChoicesOf(size_t argument) const {
    if (argument >= arguments.size() || arguments[argument].Tables.empty()) return {};
    return IdsOf(arguments[argument].Tables);
}

// Defaults pass through here like typed words. The type is checked before the tables.
void Command::Argument::Read(const std::string& word, void* value) const {
    if (!ReadCell(*Type, value, word)) throw Error("{0} is of type {1}, not \"{2}\"", Name, TypeWord(*Type), word);
    if (Tables.empty()) return;
    const std::vector<std::string> known = IdsOf(Tables);
    if (word == "*") {
        if (!known.empty()) Type->SetText(value, known.front());
        return;
    }
    const auto check = [&](std::string_view id) {
        if (std::ranges::find(known, id) == known.end())
            throw Error("{0}: \"{1}\" is not in the table {2}", Name, id, Tables);
    };
    // A list is checked id by id, so the error names the one that is unknown.
    Type->Shape == Shape::List ? SplitText(word, ',', check) : check(word);
}

Task<> Command::Run(std::span<const std::string> words) const {
    if (words.size() > arguments.size()) throw Error("\"{0}\" is too much: {1}", words[arguments.size()], Usage());
    // A deque keeps its elements in place as it grows; a vector would move them and break the
    // pointers in `places`.
    std::deque<AnyValue> values;
    std::vector<void*> places;
    for (size_t i = 0; i < arguments.size(); ++i) {
        const Argument& argument = arguments[i];
        if (i >= words.size() && !argument.IsOptional) throw Error("{0} is missing: {1}", argument.Name, Usage());
        places.push_back(values.emplace_back(*argument.Type).Get());
        argument.Read(i < words.size() ? words[i] : std::string(argument.Default), places.back());
    }
    // The values end with this function, so a command that returns a task must take by value what
    // it needs after waiting.
    return call(function, places.data());
}

} // namespace Debug
