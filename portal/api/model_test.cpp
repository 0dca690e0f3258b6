#include "portal/api/model.h"

#include <gtest/gtest.h>

namespace portal {

MODEL(SampleChild, (Int, number), (List<SampleChild>, children))
MODEL(SampleRow, (Num, id), (Text, name), (Real, price), (Must<Num>, score), (IfSet<Text>, note), (Lenient, canRenew),
      (SampleChild, child, "theChild"), (List<Text>, words), (TextLists, lists), (Local<Flag>, open), (Position, at),
      (Text, token))

TEST(Model, ReadsAndWritesWhatItsFieldsSay)
{
    const QByteArray full = R"({"id":1,"name":"月卡","price":2.5,"score":3,"note":"x","canRenew":true,)"
                            R"("theChild":{"number":4,"children":[{"number":5,"children":null}]},)"
                            R"("words":["a","b"],"lists":{"k":["v"]},"token":"secret"})";
    const auto row = fromJsonText<SampleRow>(full);
    EXPECT_EQ(toJsonText(row), full);
    EXPECT_EQ(row.child->children->front().number, 5);
    EXPECT_EQ(row.at, -1);
    EXPECT_EQ(toText(row), "SampleRow{id: 1, name: 月卡, price: 2.5, score: 3, note: x, canRenew: true, theChild: "
                           "{\"number\":4,\"children\":[{\"number\":5,\"children\":null}]}, words: [\"a\",\"b\"], "
                           "lists: {\"k\":[\"v\"]}, token: ***}");
    EXPECT_EQ(toMap(row)["child"].toMap()["number"], 4);

    const auto sparse = fromJsonText<SampleRow>(R"({"id": 7.9, "name": null, "score": 3.2, "canRenew": "1", "at": 9})");
    EXPECT_EQ(sparse.id, 7);
    EXPECT_EQ(sparse.score, 3);
    EXPECT_TRUE(sparse.canRenew);
    EXPECT_FALSE(sparse.name);
    EXPECT_EQ(sparse.at, -1);
    EXPECT_EQ(SampleRow::fields()[1].shown(&sparse), QVariant(QString())); // QML has no use for "undefined"
    EXPECT_TRUE(toJsonText(sparse).startsWith(R"({"id":7,"name":null,"price":null,"score":3,"canRenew":true)"));
}

TEST(Model, NamesWhatDoesNotFit)
{
    const std::pair<const char*, const char*> cases[] = {
        {"[1]", "SampleRow: an object expected, array found"},
        {"{\"id\": 1", "SampleRow: no JSON"},
        {R"({"score": null})", "SampleRow.score: a number expected, null found"},
        {R"({"score": 1, "id": "1"})", "SampleRow.id: a number expected, string found"},
        {R"({"score": 1, "name": 5})", "SampleRow.name: a text expected, number found"},
        {R"({"score": 1, "words": {}})", "SampleRow.words: a list expected, object found"},
        {R"({"score": 1, "theChild": {"number": 1.5}})",
         "SampleRow.theChild: SampleChild.number: an integer expected, number found"},
    };
    for (const auto& [text, message] : cases)
        try {
            fromJsonText<SampleRow>(text);
            ADD_FAILURE() << text;
        } catch (const TypeError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    const QByteArray deep = QByteArray("{\"children\":[").repeated(100000) + QByteArray("]}").repeated(100000);
    EXPECT_THROW(fromJsonText<SampleChild>(deep), TypeError);
}

} // namespace portal
