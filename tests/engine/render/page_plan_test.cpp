/*
 * Holds a page planner against a plain grid kept beside it. Random rectangles are taken until one
 * no longer fits, then ten are given back, over and over, and the grid is checked at each change.
 * At the end all are returned and one picture must fill the whole page.
 */
#include "engine/render/page_plan.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <vector>

using engine::PagePlan;

TEST(PagePlan, PicturesComeAndGoWithoutEverLyingOnOneAnother) {
    PagePlan plan;
    std::mt19937 random(1);
    std::vector<PagePlan::Cells> there;
    std::vector<bool> taken(PagePlan::Size);
    const auto mark = [&](const PagePlan::Cells& cells, bool on) {
        for (int x = cells.x; x < cells.x + cells.width; ++x)
            for (int y = cells.y; y < cells.y + cells.height; ++y) {
                // A cell must change state each time: one found taken already means two pictures
                // overlap, and at() throws for a cell beyond the grid.
                ASSERT_NE(taken.at(x * PagePlan::Rows + y), on) << x << ", " << y;
                taken[x * PagePlan::Rows + y] = on;
            }
    };
    for (int i = 0; i < 3000; ++i) {
        if (const auto cells = plan.Take(1 + int(random() % 20), 1 + int(random() % 20))) {
            mark(*cells, true);
            there.push_back(*cells);
            continue;
        }
        EXPECT_GT(plan.Taken(), PagePlan::Size / 2);
        std::ranges::shuffle(there, random);
        for (int gone = 0; gone < 10; ++gone, there.pop_back()) {
            mark(there.back(), false);
            plan.Give(there.back());
        }
    }
    for (const auto& cells : there) plan.Give(cells);
    EXPECT_EQ(plan.Taken(), 0);
    EXPECT_TRUE(plan.Take(PagePlan::Columns, PagePlan::Rows));
    EXPECT_FALSE(plan.Take(1, 1));
}
