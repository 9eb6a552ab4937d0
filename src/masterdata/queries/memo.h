#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <type_traits>
#include <unordered_map>
#include <vector>

namespace Quor::MasterUtility {

/// Something that `ClearCache` empties.
class MemoBase {
public:
    MemoBase(const MemoBase&) = delete;
    MemoBase& operator=(const MemoBase&) = delete;

    static void ClearAll() {
        for (MemoBase* memo : All()) {
            memo->Clear();
        }
    }

protected:
    MemoBase() { All().push_back(this); }
    ~MemoBase() { std::erase(All(), this); }

private:
    static std::vector<MemoBase*>& All() {
        static std::vector<MemoBase*> memos;
        return memos;
    }

    virtual void Clear() = 0;
};

/// Finds a text by any view of it.
struct TextHash {
    using is_transparent = void;
    std::size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};

/// Remembers the answers of a query that has to scan or parse. Lookups by id are binary searches and need none.
template <class Key, class Value>
class Memo final : MemoBase {
public:
    Memo() = default;

    /// Nothing is remembered when `compute` throws.
    template <class Lookup, class Compute>
    const Value& Get(const Lookup& key, Compute compute) {
        auto answer = _answers.find(key);
        if (answer == _answers.end()) {
            answer = _answers.emplace(key, compute()).first;
        }
        return answer->second;
    }

private:
    void Clear() override { _answers.clear(); }

    /// Battles ask for constants by name hundreds of times a frame.
    using Answers = std::conditional_t<std::is_same_v<Key, std::string>,
                                       std::unordered_map<Key, Value, TextHash, std::equal_to<>>, std::map<Key, Value>>;

    Answers _answers;
};

} // namespace Quor::MasterUtility
