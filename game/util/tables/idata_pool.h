// The base of every configuration table: a pool knows its file and holds the records read from it.
//
// Reading has two halves. `Parse` turns the bytes of a file into a new generation of rows and touches nothing live, so
// it may run on the reader thread. `Publish` puts that generation in place of the live rows, on the main thread. A file
// that can't be read to its end never replaces anything.
//
//     std::unique_ptr<PoolGeneration> rows = pool.Parse(PoolForm::Binary, std::move(bytes)); // reader thread
//     std::string error = pool.Publish(std::move(rows));                                     // main thread
//
// Error texts: empty means success.
#pragma once

#include "common/encoding.h"
#include "game/util/files/path_type.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class BundleFile;
}

namespace pugi {
class xml_node;
}

class RecordType;

// What a file holds once it is deciphered.
enum class PoolForm {
    Xml,       // rows found by `ItemName`
    XmlReader, // rows found by `ItemReadName` and `ItemReadDepth`; those without attributes are skipped
    Binary,    // the binary table
};

// The forms that TryReadXml takes, by their number.
enum class FromXmlType { FromXml = 0, FromXmlReader = 1, FromBinary = 2, FromXmlAESDecrypt = 3, FromXmlVXK1 = 4 };

// The rows of one read, seen by nobody yet.
class PoolGeneration {
public:
    virtual ~PoolGeneration() = default;

    // Every message of the read.
    std::string error;
    // Read to the end; single bad rows may be missing and stand in `error`.
    bool whole = false;
    // A binary table that says it has no rows.
    bool noRows = false;

private:
    friend class IDataPool;
    virtual void Reserve(size_t rows) = 0;
    // A new row with default values. It counts only once it is stored.
    virtual void* NewRow(const RecordType& type) = 0;
    virtual void DropRow() = 0;
    // Stores the new row under its keys. Answers what is wrong with them.
    virtual std::string StoreRow() = 0;
};

class IDataPool {
public:
    IDataPool() = default;
    IDataPool(const IDataPool&) = delete;
    IDataPool& operator=(const IDataPool&) = delete;
    virtual ~IDataPool() = default;

    // ---- What a pool says of itself. Asked from any thread: answer constants.

    // The loader takes only the file name of it.
    virtual std::string Path() const = 0;
    // For people, on the loading screen and in errors.
    virtual std::string DesName() const = 0;
    virtual common::Encoding Encoding() const { return common::Encoding::Utf8; }
    // The elements that are rows, from the document down.
    virtual std::string ItemName() const { return "root/content"; }
    virtual std::string ItemReadName() const { return "content"; }
    virtual int ItemReadDepth() const { return 1; }
    // The attribute that names a row's own type, for pools whose rows have several.
    virtual std::string RealType() const { return {}; }
    // The types that it may name. The first is taken when it names none.
    virtual std::vector<const RecordType*> RealTypes() const { return {&RowType()}; }
    virtual PathType CfgPathType() const { return PathType::UnKnown; }
    // A last change to the text before it is parsed.
    virtual std::string HandleText(std::string text) const { return text; }
    // The class name, for messages.
    std::string ClassName() const;

    virtual int Count() const = 0;
    virtual void Clear() = 0;
    // After a file was read and its rows are live.
    virtual void OnLoadDone() {}

    // ---- The two halves of loading.

    // XML texts that are more than twice as long are read in pieces of so many bytes.
    static inline size_t kPieceSize = 128 << 10;

    // Any thread. XML is taken as UTF-8 (see Decode). Never none.
    std::unique_ptr<PoolGeneration> Parse(PoolForm form, std::string bytes) const;
    // File bytes in the pool's encoding as UTF-8.
    std::string Decode(std::string bytes) const;
    // Main thread. Answers the generation's error text. Unless it is whole, the live rows stay as they are; else
    // it replaces them, or joins them with `append`, and `OnLoadDone` runs.
    std::string Publish(std::unique_ptr<PoolGeneration> rows, bool append = false);

    // ---- Both at once, main thread.

    std::string FromXml(std::string text, bool append = false);
    std::string FromXmlReader(std::string text, bool append = false);
    // A table without rows leaves the pool as it is.
    std::string FromBinary(std::string bytes, bool append = false);
    // A plain XML file, `Path` unless given. A missing file is no error.
    std::string FromFile(const std::string& path = {}, bool append = false);
    // An XML file of the application package.
    std::string FromStreamAsset(const std::string& path = {});
    // The binary table in an entry of a bundle, "assets/runtime/<path>.bytes".
    std::string FromBundle(const engine::BundleFile& bundle, const std::string& path = {}, bool append = false);
    // Reads a file and reports on the loading screen what goes wrong. False when it is missing or failed.
    bool TryReadXml(const std::string& path, FromXmlType type, bool forbiddenEnterWhenError);
    // An XML file that the game writes itself. One that can't be used is reported and kept beside its place, named
    // ".damaged", and the game goes on without it. False for a file without rows, too.
    bool ReadOwnFile(const std::string& path);

    // ---- Writing. False when the file couldn't be written; the old one stands then.

    bool ToXml(const std::string& path = {}) const;
    // `keys` are the columns. Without any nothing is written.
    bool ToBinary(const std::vector<std::string>& keys, const std::string& path = {}) const;
    std::string XmlText() const;
    std::string BinaryTable(const std::vector<std::string>& keys) const;

    // For people: the rows whose first column is that text, a line for each column with its name.
    std::string Describe(std::string_view id) const;

    // Where the pool's file stands: as packaged, or in the run-time folders. Empty when there is none.
    std::string GetRealPath(bool isPackage = false) const;

    // Adds a message, and where it comes from, to an error text.
    void PushError(std::string& errors, std::string_view message) const;

protected:
    virtual const RecordType& RowType() const = 0;
    virtual std::unique_ptr<PoolGeneration> NewGeneration() const = 0;
    // Takes the rows over; `Clear` has run before unless they join the live ones.
    virtual void Adopt(PoolGeneration& rows) = 0;
    // A bad row ends the read instead of being skipped.
    virtual bool BadRowEndsLoad() const { return false; }
    // A repeated key makes a row-wise read fail instead of only being logged.
    virtual bool RepeatedKeyIsError() const { return false; }

    struct Row {
        const RecordType* type;
        const void* record;
    };
    virtual std::vector<Row> Rows() const = 0;

private:
    struct XmlRows;
    void ParseXml(PoolGeneration& rows, std::string text, const XmlRows& where) const;
    bool ParsePieces(PoolGeneration& rows, std::string_view text, const XmlRows& where) const;
    bool ReadRows(PoolGeneration& rows, std::span<const pugi::xml_node> elements, bool isRowWise) const;
    void ParseBinary(PoolGeneration& rows, std::string_view bytes) const;
};
