#include <gtest/gtest.h>

#include "Logged.h"
#include "data/EffectTypes.h"
#include "data/StringManager.h"
#include "engine/ObjectReader.h"

// Every template, room, panel and scene: unknown or missing fields, wrong values, missing objects, pictures, sounds, texts
// and operations, each with its file and line.
TEST(ContentFiles, HaveNoMistakes) {
    Object::Make("Texts").Add<StringManager>();
    EXPECT_EQ(Logged(), "");
    for (const std::string& problem : ObjectReader::CheckAll()) ADD_FAILURE() << problem;
}

TEST(ContentFiles, HaveEveryEffect) {
    for (Particles kind : Kinds<Particles>())
        EXPECT_TRUE(ObjectReader::Exists("Particles/" + std::string(Name(kind)))) << Name(kind);
}
