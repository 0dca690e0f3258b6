/*
 * Loads tables of configuration rows into a pool from XML or binary data and writes the pool back
 * in either form. The From methods decode their input where needed, let Parse build a separate
 * PoolGeneration, and hand it to Publish, which replaces the pool's rows or adds to them. A
 * generation that isn't whole is dropped and only its error returned, so a failed load leaves the
 * earlier rows standing. Large XML is read in pieces, and at once if that doesn't work. Errors
 * travel as strings, empty when there are none; TryReadXml turns them into a bool and reports them
 * to LoadManager.
 */
#include "game/util/tables/idata_pool.h"

#include "common/file.h"
#include "common/type_name.h"
#include "game/util/files/crypto.h"
#include "game/util/files/damaged_file.h"
#include "game/util/files/file_system.h"
#include "game/util/files/path_util.h"
#include "game/util/files/path_utility.h"
#include "game/util/files/vxk.h"
#include "game/util/tables/config_file_manager.h"
#include "game/util/tables/load_manager.h"
#include "game/util/values/record.h"
#include "game/util/values/xml_text.h"

#include "engine/assets/bundle_file.h"
#include "game/base/debug.h"

#include <pugixml.hpp>

#include <cstring>
#include <sstream>

namespace {

// Empty parts are dropped, so "/Root//Item/" gives "Root" and "Item". An empty path gives no
// segments, which callers have to check for.
std::vector<std::string> Segments(const std::string& path)
{
    std::vector<std::string> segments;
    std::istringstream parts(path);
    for (std::string part; std::getline(parts, part, '/');)
        if (!part.empty())
            segments.push_back(part);
    return segments;
}

// The elements that the path leads to, in document order.
void Select(const pugi::xml_node& from, std::span<const std::string> path, std::vector<pugi::xml_node>& found)
{
    // The path needs at least one segment, since path[0] is read unchecked.
    for (pugi::xml_node child = from.child(path[0].c_str()); child; child = child.next_sibling(path[0].c_str())) {
        if (path.size() == 1)
            found.push_back(child);
        else
            Select(child, path.subspan(1), found);
    }
}

// The elements of a name at a depth; the children of `from` have depth 0.
void SelectAt(const pugi::xml_node& from, const std::string& name, int depth, std::vector<pugi::xml_node>& found)
{
    // Only the depth counts: the names of the elements above aren't compared, and nothing below
    // the wanted depth is visited.
    for (pugi::xml_node child : from.children()) {
        if (child.type() != pugi::node_element)
            continue;
        if (depth > 0)
            SelectAt(child, name, depth - 1, found);
        else if (name == child.name())
            found.push_back(child);
    }
}

// pugixml parses inside the buffer: it overwrites the text, and the document points into it. So
// the text has to outlive the use of the document and can't be parsed a second time.
pugi::xml_parse_result ParseInPlace(pugi::xml_document& document, std::string& text)
{
    return document.load_buffer_inplace(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
}

// None for a row that names an unknown type.
const RecordType* TypeOfRow(const std::vector<const RecordType*>& types, std::string_view name)
{
    // A row without a type name gets the first type, so the list of types can't be empty.
    if (name.empty())
        return types.front();
    // "Game.Tables.Weapon" leaves "Weapon". Without a dot, rfind gives npos, npos + 1 wraps to 0
    // and the name stays whole.
    name.remove_prefix(name.rfind('.') + 1); // a namespace, if any
    const auto found = std::ranges::find(types, name, &RecordType::Name);
    return found == types.end() ? nullptr : *found;
}

} // namespace

std::string IDataPool::ClassName() const
{
    return common::ShortTypeName(typeid(*this));
}

// The pool's path follows each message on a line of its own, and a further message starts on a new
// line, so one string can hold the errors of many rows.
void IDataPool::PushError(std::string& errors, std::string_view message) const
{
    if (!errors.empty())
        errors += '\n';
    errors += message;
    errors += '\n';
    errors += Path();
}

// ---- Reading

std::string IDataPool::Decode(std::string bytes) const
{
    if (Encoding() != common::Encoding::Utf8)
        return common::Decode(bytes, Encoding());
    // Files that say nothing of their encoding may still have another.
    if (!common::IsUtf8(bytes))
        return common::DecodeUnknown(bytes);
    // A byte order mark is valid UTF-8, so it passes the check above and has to be cut off here.
    if (bytes.starts_with("\xEF\xBB\xBF"))
        bytes.erase(0, 3);
    return common::CleanUtf8(std::move(bytes));
}

// Where the rows stand in a document.
struct IDataPool::XmlRows {
    // Row-wise reading finds the rows by readName and readDepth, the other way by path.
    // ParsePieces needs the path in both cases, for the end tags.
    bool isRowWise;
    std::vector<std::string> path;
    std::string readName;
    int readDepth;

    std::vector<pugi::xml_node> In(const pugi::xml_document& document) const
    {
        std::vector<pugi::xml_node> elements;
        if (isRowWise)
            SelectAt(document, readName, readDepth, elements);
        else if (!path.empty())
            Select(document, path, elements);
        return elements;
    }
};

std::unique_ptr<PoolGeneration> IDataPool::Parse(PoolForm form, std::string bytes) const
{
    std::unique_ptr<PoolGeneration> rows = NewGeneration();
    if (form == PoolForm::Binary) {
        ParseBinary(*rows, bytes);
        return rows;
    }
    const XmlRows where{form == PoolForm::XmlReader, Segments(ItemName()), ItemReadName(), ItemReadDepth()};
    std::string text = HandleText(std::move(bytes));
    if (text.size() > 2 * kPieceSize) {
        if (ParsePieces(*rows, text, where))
            return rows;
        // ParsePieces may have stored rows before it gave up, and they would meet themselves as
        // repeated keys, so the second try starts empty.
        rows = NewGeneration();
    }
    ParseXml(*rows, std::move(text), where);
    return rows;
}

void IDataPool::ParseXml(PoolGeneration& rows, std::string text, const XmlRows& where) const
{
    if (text.empty()) {
        rows.error = "Xml empty";
        return;
    }
    pugi::xml_document document;
    const pugi::xml_parse_result parsed = ParseInPlace(document, text);
    if (!parsed) {
        rows.error = fmt::format("{}, at byte {}", parsed.description(), parsed.offset);
        return;
    }
    const std::vector<pugi::xml_node> elements = where.In(document);
    rows.Reserve(elements.size());
    rows.whole = ReadRows(rows, elements, where.isRowWise);
}

// A parsed document takes several times the room of its text, and its rows are far apart in it. So a large one is cut
// before rows, and each piece is read as a document of its own, between the beginning of the whole one and the end tags
// that it needs. A cut in the wrong place (in a comment, a value, another row) leaves a piece that doesn't parse. False
// then: the document must be read at once, and what `rows` holds doesn't count.
bool IDataPool::ParsePieces(PoolGeneration& rows, std::string_view text, const XmlRows& where) const
{
    // End tags can be made up only for elements above the row, so a path of one segment won't do.
    // In row-wise reading the depth must fit the path: Root/Items/Item needs a depth of 2.
    if (where.path.size() < 2 || (where.isRowWise && where.readDepth != int(where.path.size()) - 1))
        return false;
    const std::string tag = "<" + (where.isRowWise ? where.readName : where.path.back());
    const auto nextRow = [&](size_t from) {
        // The character after the tag must end the name, or a search for Item would also stop at
        // Items. The search starts one past `from`, so a row's own start isn't found again, and
        // the index is held to the last character in case the tag ends the text. When nothing is
        // found, the result is the size of the text.
        do
            from = text.find(tag, from + 1);
        while (from < text.size() && !std::strchr(" \t\r\n/>", text[std::min(from + tag.size(), text.size() - 1)]));
        return std::min(from, text.size());
    };
    // Runs from the innermost parent outwards and leaves out the row itself: Root/Items/Item
    // closes Items, then Root.
    std::string endTags;
    for (size_t i = where.path.size() - 1; i-- > 0;)
        endTags += "</" + where.path[i] + ">";

    const size_t first = nextRow(0);
    const std::string_view head = text.substr(0, first);
    std::string piece = std::string(head.substr(0, kPieceSize)) + endTags;
    pugi::xml_document document;
    // The head is copied in front of each piece, so it must be short, and it must parse with
    // nothing but the end tags added. A text without rows also ends here, since its head is then
    // the whole text.
    if (head.size() >= kPieceSize || !ParseInPlace(document, piece))
        return false;
    for (size_t from = first; from < text.size();) {
        // The search starts kPieceSize further on, so a piece covers more than that much of the
        // text unless it is the last.
        const size_t end = nextRow(from + kPieceSize);
        piece = head;
        piece += text.substr(from, end - from);
        // The last piece runs to the end of the text and brings the document's own end tags.
        if (end < text.size())
            piece += endTags;
        if (!ParseInPlace(document, piece))
            return false;
        const std::vector<pugi::xml_node> elements = where.In(document);
        // With 300 rows in the first piece and a text ten times as long as its rows, 3300 are
        // reserved. The division rounds down, hence the 1.
        if (from == first) // as many in each
            rows.Reserve(elements.size() * (text.size() / (end - from) + 1));
        // True although `whole` isn't set: a bad row has ended the load, and reading the document
        // at once would only meet it again.
        if (!ReadRows(rows, elements, where.isRowWise))
            return true;
        from = end;
    }
    rows.whole = true;
    return true;
}

// False when a bad row ends the load.
bool IDataPool::ReadRows(PoolGeneration& rows, std::span<const pugi::xml_node> elements, bool isRowWise) const
{
    const std::string typeAttribute = RealType();
    const std::vector<const RecordType*> types = RealTypes();
    for (const pugi::xml_node& element : elements) {
        // In row-wise reading an element without attributes is passed over without an error.
        if (isRowWise && !element.first_attribute())
            continue;
        const char* typeName = typeAttribute.empty() ? "" : element.attribute(typeAttribute.c_str()).value();
        const RecordType* type = TypeOfRow(types, typeName);
        // NewRow opens a row that StoreRow or DropRow has to close. An unknown type opens none,
        // which is why the drop below depends on `type`.
        std::string error =
            type ? type->FromXml(rows.NewRow(*type), element) : fmt::format("type {}  not exist!", typeName);
        if (!error.empty()) {
            if (type)
                rows.DropRow();
            PushError(rows.error, isRowWise ? error : fmt::format("{}\n{}", OuterXml(element), error));
            if (!isRowWise && BadRowEndsLoad())
                return false;
            continue;
        }
        std::string repeated = rows.StoreRow();
        if (repeated.empty())
            continue;
        // A repeated key doesn't end the load. As an error it reaches the caller even though the
        // rows are published; otherwise it is just logged.
        if (isRowWise && RepeatedKeyIsError())
            PushError(rows.error, repeated);
        else
            CDebug::Log("{}", repeated);
    }
    return true;
}

// Reads what BinaryTable writes: the row count, the column names, then the cells row by row.
// `whole` is set after the last row, or at once for a table of none, so a table cut off halfway
// publishes nothing.
void IDataPool::ParseBinary(PoolGeneration& rows, std::string_view bytes) const
{
    BinaryReader reader(bytes);
    const int32_t rowCount = reader.Read<int32_t>();
    // Failed() is asked too, so that a count that couldn't be read isn't taken for an empty table.
    if (rowCount == 0 && !reader.Failed()) {
        rows.noRows = rows.whole = true;
        return;
    }
    std::vector<std::string> names(reader.Count(1));
    for (std::string& name : names)
        name = reader.Text();
    // Each cell takes a byte at least.
    if (reader.Failed() || names.empty() || rowCount < 0 || size_t(rowCount) > reader.Left() / names.size()) {
        // With 100 bytes left and 5 columns, at most 20 rows pass. Dividing avoids the overflow
        // that rows times columns could bring, and the test for no names comes before it to
        // prevent a division by zero. Reserve below relies on this check.
        rows.error = fmt::format("the binary table is damaged: it claims {} rows of {} columns in {} bytes", rowCount,
                                 names.size(), bytes.size());
        return;
    }

    const RecordType& type = RowType();
    const std::vector<const RecordField*> columns = type.Columns(names);
    rows.Reserve(size_t(rowCount));
    for (int32_t i = 0; i < rowCount; ++i) {
        type.FromCells(rows.NewRow(type), reader, columns);
        if (reader.Failed()) {
            rows.DropRow();
            rows.error = fmt::format("the binary table ends in row {} of {}", i + 1, rowCount);
            return;
        }
        if (std::string repeated = rows.StoreRow(); !repeated.empty())
            CDebug::Log("{}", repeated);
    }
    rows.whole = true;
}

std::string IDataPool::Publish(std::unique_ptr<PoolGeneration> rows, bool append)
{
    // The pool stays as it was. Further down an error may still be returned along with published
    // rows, when single bad rows were left out.
    if (!rows->whole)
        return std::move(rows->error);
    if (!append)
        Clear();
    Adopt(*rows);
    OnLoadDone();
    return std::move(rows->error);
}

std::string IDataPool::FromXml(std::string text, bool append)
{
    return Publish(Parse(PoolForm::Xml, std::move(text)), append);
}

std::string IDataPool::FromXmlReader(std::string text, bool append)
{
    return Publish(Parse(PoolForm::XmlReader, std::move(text)), append);
}

std::string IDataPool::FromBinary(std::string bytes, bool append)
{
    std::unique_ptr<PoolGeneration> rows = Parse(PoolForm::Binary, std::move(bytes));
    // A table without rows joins even if `append` is false, so it doesn't clear the pool. This has
    // to be worked out before `rows` is moved.
    const bool joins = append || rows->noRows;
    return Publish(std::move(rows), joins);
}

// A file that can't be read gives an empty string, just like a load without errors, and leaves the
// pool as it was.
std::string IDataPool::FromFile(const std::string& path, bool append)
{
    std::optional<std::string> bytes = common::ReadFile(path.empty() ? Path() : path);
    return bytes ? FromXml(Decode(std::move(*bytes)), append) : std::string{};
}

std::string IDataPool::FromStreamAsset(const std::string& path)
{
    std::string name = path.empty() ? Path() : path;
    // Only the pool's own path loses its steps upward: "../../config/items.xml" becomes
    // "config/items.xml". A path from the caller is used as given.
    if (path.empty())
        for (size_t step; (step = name.find("../")) != name.npos;)
            name.erase(step, 3);
    std::optional<std::string> text = FileSystem::ReadXml(name, Encoding());
    return text ? FromXml(std::move(*text)) : name + " isn't in the application package";
}

// The entry is named after the table: "config/items" becomes "Assets/runtime/config/items.bytes"
// before it is standardized. Its content is read as a binary table.
std::string IDataPool::FromBundle(const engine::BundleFile& bundle, const std::string& path, bool append)
{
    const std::string table = path.empty() ? Path() : path;
    const std::string entry = PathUtil::StandardizePath(fmt::format("Assets/runtime/{}.bytes", table));
    if (!bundle.Has(entry))
        return fmt::format("Load {} error, asset not exist", table);
    std::string error;
    std::optional<std::string> bytes = bundle.Read(entry, error);
    return bytes ? FromBinary(std::move(*bytes), append) : error;
}

// False covers a missing file, a failed load, and a load that published rows but reported errors.
// A missing file is just logged: it sets neither the error text nor ForbiddenEnter.
bool IDataPool::TryReadXml(const std::string& path, FromXmlType type, bool forbiddenEnterWhenError)
{
    CDebug::Log("[TryReadXml] xmlPath:{}, {}", path, int(type));
    std::optional<std::string> bytes = common::ReadFile(path);
    if (!bytes) {
        CDebug::Log("Not exist. xmlPath:{}", path);
        return false;
    }
    std::string error;
    // An exception from decoding or parsing becomes the message. Publish runs after Parse, so the
    // pool still has its old rows then.
    try {
        switch (type) {
        case FromXmlType::FromXml:
            error = FromXml(Decode(std::move(*bytes)));
            break;
        case FromXmlType::FromXmlReader:
            error = FromXmlReader(Decode(std::move(*bytes)));
            break;
        case FromXmlType::FromBinary:
            error = FromBinary(std::move(*bytes));
            break;
        // Decryption works on the raw bytes, so it comes before the text decoding. In the next
        // case the order is reversed: the text is decoded, then opened.
        case FromXmlType::FromXmlAESDecrypt:
            error =
                FromXml(Decode(Crypto::AESDecryptData(*bytes, ConfigFileManager::Key(), ConfigFileManager::IvKey())));
            break;
        case FromXmlType::FromXmlVXK1:
            error = FromXml(OpenConfigurationText(Decode(std::move(*bytes))));
            break;
        }
    } catch (const std::exception& failure) {
        error = failure.what();
    }
    if (error.empty())
        return true;
    LoadManager::Instance().SetErrorText(
        fmt::format("[Read Config Error] DesName: {} \n FilePath: {} \n Message: {}", DesName(), path, error));
    if (forbiddenEnterWhenError)
        LoadManager::Instance().ForbiddenEnter = true;
    return false;
}

// True needs at least one row in the pool after the load. A file that loads without errors but
// leaves the pool empty gives false and isn't set aside.
bool IDataPool::ReadOwnFile(const std::string& path)
{
    if (TryReadXml(path, FromXmlType::FromXml, false))
        return Count() > 0;
    SetAsideDamagedFile(path);
    return false;
}

std::string IDataPool::GetRealPath(bool isPackage) const
{
    const std::string name = PathUtility::GetFileName(PathUtility::FixedPathSeparators(Path()));
    if (isPackage)
        return PathUtility::GetPackagePath(name, CfgPathType());
    std::string path;
    PathUtility::GetRealPath(name, path, CfgPathType());
    return path;
}

// ---- Writing

std::string IDataPool::XmlText() const
{
    std::vector<std::string> path = Segments(ItemName());
    std::vector<Row> rows = Rows();
    // A document has one root element, so a path of one segment has room for a single row. The
    // empty text returned here makes ToXml write nothing.
    if (path.empty() || (path.size() == 1 && rows.size() > 1)) {
        CDebug::LogError("{}: {} rows can't all be the root of a document", ClassName(), rows.size());
        return {};
    }
    pugi::xml_document document;
    pugi::xml_node parent = document;
    // The parents are made once, the last segment once per row: for Root/Items/Item, three rows
    // give three Item elements in one Items.
    for (size_t i = 0; i + 1 < path.size(); ++i)
        parent = parent.append_child(path[i].c_str());
    const std::string typeAttribute = RealType();
    for (const Row& row : rows) {
        pugi::xml_node element = parent.append_child(path.back().c_str());
        // TypeOfRow compares with the same Name() when the text is loaded again.
        if (!typeAttribute.empty())
            element.append_attribute(typeAttribute.c_str()) = row.type->Name().c_str();
        row.type->ToXml(row.record, element);
    }
    std::ostringstream text;
    document.save(text, "  ", pugi::format_default | pugi::format_no_declaration, pugi::encoding_utf8);
    return std::move(text).str();
}

// `id` is compared with the first attribute that ToXml writes, so that column serves as the key.
// The search goes on after a match, and all rows with that value are listed.
std::string IDataPool::Describe(std::string_view id) const
{
    std::string text;
    for (const Row& row : Rows()) {
        pugi::xml_document document;
        pugi::xml_node element = document.append_child(ClassName().c_str());
        row.type->ToXml(row.record, element);
        if (element.first_attribute().value() != id)
            continue;
        for (const pugi::xml_attribute& column : element.attributes())
            text += fmt::format("{:>24}  {}\n", column.name(), column.value());
        for (const pugi::xml_node& column : element.children())
            text += OuterXml(column);
        text += '\n';
    }
    return text;
}

// The names go in front of the cells, and ParseBinary picks its columns by them. Rows are written
// through RowType(), whatever type they carry themselves.
std::string IDataPool::BinaryTable(const std::vector<std::string>& keys) const
{
    std::vector<Row> rows = Rows();
    BinaryWriter writer;
    writer.Write(int32_t(rows.size()));
    writer.Write(int32_t(keys.size()));
    for (const std::string& key : keys)
        writer.Text(key);
    const std::vector<const RecordField*> columns = RowType().Columns(keys);
    for (const Row& row : rows)
        RowType().ToCells(row.record, writer, columns);
    return std::move(writer.bytes);
}

bool IDataPool::ToXml(const std::string& path) const
{
    std::string text = XmlText();
    return !text.empty() && common::ReplaceFile(path.empty() ? Path() : path, text);
}

// Without keys nothing is written, as ParseBinary refuses rows that have no columns.
bool IDataPool::ToBinary(const std::vector<std::string>& keys, const std::string& path) const
{
    return !keys.empty() && common::ReplaceFile(path.empty() ? Path() : path, BinaryTable(keys));
}
