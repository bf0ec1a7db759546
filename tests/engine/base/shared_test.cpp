/*
 * Checks that a Shared pointer holding none throws NoneError on use instead of crashing, and that
 * Cast keeps the object shared.
 */
#include "engine/base/shared.h"

#include <gtest/gtest.h>

using namespace engine;

TEST(SharedRecord, UsingNoneThrows) {
    struct Animal {
        virtual ~Animal() = default;
        int legs = 4;
    };
    struct Hen : Animal {};
    Shared<Animal> animal;
    EXPECT_FALSE(animal);
    EXPECT_THROW(animal->legs = 2, NoneError);
    EXPECT_THROW((void)*animal, NoneError);

    animal = std::make_shared<Hen>();
    const Shared<Hen> hen = Cast<Hen>(animal);
    EXPECT_EQ(hen->legs, 4);
    EXPECT_EQ(hen, animal);
    animal = std::make_shared<Animal>();
    // A cast to a type the object doesn't have gives none, so the error comes on use.
    EXPECT_FALSE(Cast<Hen>(animal));
    EXPECT_THROW(Cast<Hen>(animal)->legs = 2, NoneError);
}
