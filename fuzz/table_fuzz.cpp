// Tables: XML whole and row by row, and the binary form. The first byte chooses.
#include "game/util/tables/data_pools.h"

#include "engine/core/log.h"

#include <glm/vec3.hpp>

#include <cstdlib>

namespace {

// Reads one small record type by each of the table readers and then writes the table in binary.
// Sample mixes a number, a text, a list, a fraction and a vector, and Table keys its rows by ID.
// For XML the same document is read twice, whole and a byte at a time, and both tables must agree.
struct Sample {
    uint16_t ID = 0;
    std::string Name;
    std::vector<int> Numbers;
    double Weight = 0;
    glm::vec3 Place{};

    RECORD_FIELDS(Sample, {"ID", &Self::ID}, {"+Name", &Self::Name}, {"Numbers", &Self::Numbers},
                  {"Weight", &Self::Weight}, {"Place", &Self::Place})
};

struct Table : MapDataPool<uint16_t, Sample> {
    std::string Path() const override { return "row.xml"; }
    std::string DesName() const override { return "row"; }
    uint16_t GetKey(const Sample& row) const override { return row.ID; }
};

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    engine::Log::SetLevel(engine::LogLevel::None);
    if (!size)
        return 0;
    std::string bytes(reinterpret_cast<const char*>(data + 1), size - 1);
    Table table;
    switch (data[0] % 3) {
    case 0:
    case 1: {
        // However it is cut, a document says the same.
        const std::string text = table.Decode(std::move(bytes));
        // The piece size is shared by all pools, so it is set right before each read. A first byte
        // of 4 gives 4 % 3 = 1 and so FromXmlReader.
        const auto read = [&](Table& to, size_t pieceSize) {
            IDataPool::kPieceSize = pieceSize;
            return data[0] % 3 == 0 ? to.FromXml(text) : to.FromXmlReader(text);
        };
        Table inPieces;
        // Either read may run first, as each sets its own piece size. The texts are compared even
        // if both reads failed.
        if (read(table, text.size()) != read(inPieces, 1) || table.XmlText() != inPieces.XmlText())
            std::abort();
        break;
    }
    case 2:
        table.FromBinary(std::move(bytes));
        break;
    }
    table.BinaryTable({"ID", "Name", "Place"});
    return 0;
}
