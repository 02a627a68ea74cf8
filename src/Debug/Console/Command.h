#pragma once
// Console command: its signature string defines parsing, completion, help and error messages:
//
//     {"ResourceAdd", "resourceId:Resource value=1000",
//      [](const std::string& id, int value) { Get<WalletManager>().Add(id, value); }},
//
// The function's parameters define the types. An argument with a default is optional. "resourceId:Resource" must be an
// id of that table ("Weapon,Equipment": of either), "eventId:ElitePass=*" defaults to the table's first id, and
// "amount:1..200" is a number within these limits.

#include "Engine/Async/Task.h"
#include "Engine/Base/Reflect.h"

namespace Debug {

class Command {
public:
    template<class F> Command(std::string_view name, std::string_view arguments, F run)
        : Command(name, arguments, +run) {}
    template<class Result, class... A> Command(std::string_view name, std::string_view arguments, Result (*run)(A...))
        : Name(name), arguments(Describe(arguments, {&TypeOf<std::decay_t<A>>()...})),
          function(reinterpret_cast<Function>(run)), call(&Call<Result, A...>) {}

    std::string_view Name;
    std::string Usage() const; // "ruk.SpawnEnemy id:Enemy amount:int direction:text=Right distance:float=10"
    // An invalid argument throws before anything is done.
    Task<> Run(std::span<const std::string> words) const;

    // Valid values of an argument that names a table; otherwise empty.
    std::vector<std::string> ChoicesOf(size_t argument) const;

private:
    struct Argument {
        std::string_view Name, Tables, Range, Default;
        bool IsOptional = false;
        const TypeInfo* Type = nullptr;

        void Read(const std::string& word, void* value) const;
    };
    using Function = void (*)();

    static std::vector<Argument> Describe(std::string_view text, std::initializer_list<const TypeInfo*> types);
    template<class Result, class... A> static Task<> Call(Function function, [[maybe_unused]] void* const* values) {
        auto run = [&]<size_t... I>(std::index_sequence<I...>) {
            return reinterpret_cast<Result (*)(A...)>(function)(*static_cast<std::decay_t<A>*>(values[I])...);
        };
        if constexpr (std::is_void_v<Result>) {
            run(std::index_sequence_for<A...>());
            return {};
        } else {
            return run(std::index_sequence_for<A...>());
        }
    }

    std::vector<Argument> arguments;
    Function function;
    Task<> (*call)(Function, void* const*);
};

} // namespace Debug
