#include "portal/api/model.h"

#include <gtest/gtest.h>

namespace portal {

MODEL(SampleRow, (Num, id), (Text, name))

TEST(Model, ReadsRowsAndLeavesAbsentFieldsEmpty)
{
    std::vector<SampleRow> rows;
    read(Json::parse(R"([{"id": 1.0, "name": "月卡"}, {"id": null}])"), rows);
    ASSERT_EQ(rows.size(), 2u);
    EXPECT_EQ(rows[0].id, 1);
    EXPECT_EQ(rows[0].name, Text("月卡"));
    EXPECT_FALSE(rows[1].id);
    EXPECT_EQ(SampleRow::fields()[1].shown(&rows[1]), QVariant(QString()));
}

} // namespace portal
