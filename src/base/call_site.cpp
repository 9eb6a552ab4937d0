#include "base/call_site.h"

#include "base/errors.h"
#include "base/text.h"

#include <algorithm>
#include <array>
#include <elf.h>
#include <execinfo.h>
#include <fstream>
#include <link.h>
#include <string_view>
#include <vector>

namespace Quor {
namespace {

bool IsHelper(std::string_view name) {
    // The last is a name that stayed mangled, as that of a template with a constraint does.
    constexpr std::array Helpers{"__interceptor", "CallSite", "ThrowNullError", "::operator->(", "::operator*(",
                                 "std::__invoke", "_Z"};
    return std::ranges::any_of(Helpers, [&](const char* helper) { return Contains(name, helper); });
}

/// "ADialog::OnOpen" of "(anonymous namespace)::ADialog::OnOpen() (.resume)".
std::string WithoutParameters(const std::string& name) {
    const std::string named = Replace(name, "(anonymous namespace)::", "");
    return named.substr(0, named.find('('));
}

template <class T>
std::vector<T> Read(std::istream& file, std::uint64_t offset, std::uint64_t size) {
    std::vector<T> items(size / sizeof(T));
    file.seekg(static_cast<std::streamoff>(offset));
    file.read(reinterpret_cast<char*>(items.data()), static_cast<std::streamsize>(size));
    return items;
}

/// The functions of this program, read from its own file when the first error asks.
struct SymbolTable {
    SymbolTable() {
        std::ifstream file("/proc/self/exe", std::ios::binary);
        const auto header = Read<Elf64_Ehdr>(file, 0, sizeof(Elf64_Ehdr)).front();
        const auto sections = Read<Elf64_Shdr>(file, header.e_shoff, header.e_shnum * sizeof(Elf64_Shdr));
        const auto table = std::ranges::find(sections, Elf64_Word{SHT_SYMTAB}, &Elf64_Shdr::sh_type);
        if (table != sections.end()) {
            Symbols = Read<Elf64_Sym>(file, table->sh_offset, table->sh_size);
            const Elf64_Shdr& names = sections.at(table->sh_link);
            Names = Read<char>(file, names.sh_offset, names.sh_size);
        }
        // The program itself comes first.
        const auto takeBase = [](dl_phdr_info* program, std::size_t, void* base) {
            *static_cast<std::uintptr_t*>(base) = program->dlpi_addr;
            return 1;
        };
        dl_iterate_phdr(takeBase, &Base);
    }

    /// The function that a call returns to: mangled, and empty outside the program. The call itself may be its last
    /// instruction, before which the address must then lie.
    const char* CallerAt(const void* returnAddress) const {
        const std::uintptr_t place = reinterpret_cast<std::uintptr_t>(returnAddress) - Base - 1;
        const auto symbol = std::ranges::find_if(Symbols, [&](const Elf64_Sym& each) {
            return ELF64_ST_TYPE(each.st_info) == STT_FUNC && place - each.st_value < each.st_size;
        });
        return symbol == Symbols.end() ? "" : &Names.at(symbol->st_name);
    }

    std::vector<Elf64_Sym> Symbols;
    std::vector<char> Names;
    std::uintptr_t Base = 0;
};

} // namespace

std::string CallSite() {
    static const SymbolTable symbols;
    constexpr int MostFrames = 16;
    std::array<void*, MostFrames> frames{};
    const int count = backtrace(frames.data(), MostFrames);
    for (int i = 0; i < count; ++i) {
        const std::string name = ReadableTypeName(symbols.CallerAt(frames.at(i)));
        if (!name.empty() && !IsHelper(name)) {
            return WithoutParameters(name);
        }
    }
    return "a function without a name";
}

} // namespace Quor
