#pragma once

namespace tundrel {

class Alpaca;

/// Power berries make an alpaca cooler at markets. Each time it wants more of them.
struct Berries {
    static constexpr int Most = 150;  ///< times that an alpaca has some
    static int CostFor(int eaten);    ///< by how often it has had some
    static int CostFor(const Alpaca& alpaca);
    static void Feed(Alpaca& alpaca);  ///< as many as there are, if it is less
};

}  // namespace tundrel
