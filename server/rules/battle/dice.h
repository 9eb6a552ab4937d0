#pragma once

#include <cstdint>
#include <memory>
#include <stdexcept>
#include <vector>

namespace Quor::LocalServer {

/// The chance behind waves, drops and prizes. One seed gives one sequence on every platform.
class Dice {
public:
    explicit Dice(std::uint64_t seed);
    ~Dice();

    /// Both ends are included. A `high` below `low` gives `low`.
    int Between(int low, int high);
    bool Chance(int perMille);

    /// The index of a row drawn by its `Weight()`. When no row has any, all are equally likely.
    template <class Row>
    std::size_t PickIndex(const std::vector<Row>& rows) {
        std::vector<int> weights;
        for (const Row& row : rows) {
            weights.push_back(row.Weight());
        }
        return PickIndex(weights);
    }
    std::size_t PickIndex(const std::vector<int>& weights);

    template <class Row>
    Row Pick(const std::vector<Row>& rows) {
        return rows.at(PickIndex(rows));
    }

private:
    struct Generator;
    std::unique_ptr<Generator> _generator;
};

} // namespace Quor::LocalServer
