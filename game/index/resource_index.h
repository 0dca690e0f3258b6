// The index files that the resource build makes: which bundle holds an asset, what a bundle needs, checksums, picture
// sizes. The framework reads them first of all. A user-resource set (a server's own skins and pictures) brings copies
// of most of them, whose rows replace or join the official ones.
#pragma once

#include "game/util/tables/data_pools.h"

#include <map>
#include <string>
#include <string_view>
#include <vector>

struct AssetInfo {
    std::string Name;      // as the game asks for it
    std::string RealName;  // inside its bundle
    std::string BundlName; // a relative file name
    RECORD_FIELDS(AssetInfo, {"Name", &Self::Name}, {"RealName", &Self::RealName}, {"BundlName", &Self::BundlName})
};

struct BundleInfo {
    std::string BundlName;
    uint32_t CRC = 0; // of the whole file

    // Kept by the bundle module, in no file: the last address built, for which retry, and the local path.
    std::string DownLoadUrl;
    int32_t DirtyCount = 0;
    std::string Path;
    RECORD_FIELDS(BundleInfo, {"BundlName", &Self::BundlName}, {"CRC", &Self::CRC})
};

struct BundleManifest {
    std::string Key;
    std::vector<std::string> Dependencies;
    RECORD_FIELDS(BundleManifest, {"Key", &Self::Key}, {"Dependencies", &Self::Dependencies, Elements})
};

struct GUIAtlas {
    int64_t Name = 0; // picture id
    uint32_t CRC = 0;
    int32_t Width = 0;
    int32_t Height = 0;
    RECORD_FIELDS(GUIAtlas, {"Name", &Self::Name}, {"CRC", &Self::CRC}, {"Width", &Self::Width},
                  {"Height", &Self::Height})
};

struct PackageInfo {
    std::string PackageName;
    uint32_t CRC = 0;
    RECORD_FIELDS(PackageInfo, {"PackageName", &Self::PackageName}, {"CRC", &Self::CRC})
};

struct DivInfo {
    std::string ID; // the first five characters of a picture id
    int32_t Div = 0;
    RECORD_FIELDS(DivInfo, {"ID", &Self::ID}, {"Div", &Self::Div})
};

struct PreloadInfo {
    std::string ID; // an asset, a motion pack (".pz") or a map (".map")
    RECORD_FIELDS(PreloadInfo, {"ID", &Self::ID})
};

// Where an index file lies, and what people call it.
struct IndexFile {
    enum Place { Platform, Common, Local };
    Place place;
    const char* name; // "AssetInfo.xml"
    const char* desName;
    const char* userDesName;
    const char* rows = "root/content";

    std::string Path(bool isUserCopy) const;
    PathType Type() const;
    // The row element's own name.
    std::string RowName() const;
    // Reads the user copy as XML or, without one, as binary table.
    void LoadUserCopy(IDataPool& pool) const;
};

template <class Key, class Record>
class IndexPool : public MapDataPool<Key, Record> {
public:
    std::string Path() const override { return m_file.Path(m_isUserCopy); }
    std::string DesName() const override { return m_isUserCopy ? m_file.userDesName : m_file.desName; }
    std::string ItemName() const override { return m_file.rows; }
    std::string ItemReadName() const override { return m_file.RowName(); }
    PathType CfgPathType() const override { return m_file.Type(); }

protected:
    IndexPool(const IndexFile& file, bool isUserCopy) : m_file(file), m_isUserCopy(isUserCopy) {}

    const IndexFile& m_file;
    const bool m_isUserCopy;
};

// ---- Assets

class AssetInfoDataPool : public IndexPool<std::string, AssetInfo> {
public:
    static AssetInfoDataPool& Instance();
    AssetInfoDataPool();
    std::string GetKey(const AssetInfo& row) const override { return row.Name; }
    std::string Refuse(const AssetInfo& row) const override;
    void OnItemLoadDone(AssetInfo& row) override;
    void OnLoadDone() override;
    void Clear() override;

    // Ids of ten characters by their first eight.
    const std::map<std::string, std::vector<std::string>, std::less<>>& GetMotionListDic() const
    {
        return m_MotionListDic;
    }
    // A motion asset, any of several unless `otherStr` (one or two characters) says which; empty when there is none.
    std::string GetMotionId(int actionType, int gender, int action, int job, std::string_view otherStr = {}) const;
    // Empty when there is none.
    std::string GetLightMapId(std::string_view mapName, int lightIndex, std::string_view type) const;
    // What the resource viewer lists. Made once.
    const std::vector<std::string>& GetResViewDict();

private:
    std::map<std::string, std::vector<std::string>, std::less<>> m_MotionListDic;
    std::vector<std::string> m_ResViewDict;
};

class AssetInfoUserDataPool : public IndexPool<std::string, AssetInfo> {
public:
    static AssetInfoUserDataPool& Instance();
    AssetInfoUserDataPool();
    std::string GetKey(const AssetInfo& row) const override { return row.Name; }
    std::string Refuse(const AssetInfo& row) const override { return AssetInfoDataPool::Instance().Refuse(row); }
    void OnItemLoadDone(AssetInfo& row) override;
    void Load() { m_file.LoadUserCopy(*this); }
};

// ---- Bundles. The bundle module asks the user's list first, so the two lists stay apart.

class BundleInfoDataPool : public IndexPool<std::string, BundleInfo> {
public:
    static BundleInfoDataPool& Instance();
    explicit BundleInfoDataPool(bool isUserCopy = false);
    std::string GetKey(const BundleInfo& row) const override { return row.BundlName; }
    std::string Refuse(const BundleInfo& row) const override;
    void OnLoadDone() override;
};

class BundleInfoUserDataPool : public BundleInfoDataPool {
public:
    static BundleInfoUserDataPool& Instance();
    BundleInfoUserDataPool();
    void OnLoadDone() override {}
    void Load() { m_file.LoadUserCopy(*this); }
};

// The bundles that are on the device.
class LocalBundleInfoDataPool : public IndexPool<std::string, BundleInfo> {
public:
    static LocalBundleInfoDataPool& Instance();
    explicit LocalBundleInfoDataPool(bool isUserCopy = false);
    std::string GetKey(const BundleInfo& row) const override { return row.BundlName; }
    std::string Refuse(const BundleInfo& row) const override;
    void OnLoadDone() override;
    // Takes over the bundle list and writes it. False when the file couldn't be written.
    bool SaveBundleInfo();

protected:
    // With ".xml" at its end.
    std::string LocalFile() const;
    bool Save(const Map& rows);
};

class LocalBundleInfoUserDataPool : public LocalBundleInfoDataPool {
public:
    static LocalBundleInfoUserDataPool& Instance();
    LocalBundleInfoUserDataPool();
    void OnLoadDone() override {}
    bool SaveBundleInfo() { return Save(BundleInfoUserDataPool::Instance().Data()); }
    void Load();
};

class BundleManifestDataPool : public IndexPool<std::string, BundleManifest> {
public:
    static BundleManifestDataPool& Instance();
    explicit BundleManifestDataPool(bool isUserCopy = false);
    std::string GetKey(const BundleManifest& row) const override { return row.Key; }
    std::string Refuse(const BundleManifest& row) const override;
    void OnLoadDone() override;
    const std::vector<std::string>& GetAllDependencies(std::string_view bundle) const;
    std::vector<std::string> GetAllAssetBundlesWithVariant() const { return {}; }
};

class BundleManifestUserDataPool : public BundleManifestDataPool {
public:
    static BundleManifestUserDataPool& Instance();
    BundleManifestUserDataPool();
    void OnItemLoadDone(BundleManifest& row) override { BundleManifestDataPool::Instance().Add(row.Key, &row); }
    void OnLoadDone() override {}
    void Load() { m_file.LoadUserCopy(*this); }
};

class PackageInfoDataPool : public IndexPool<std::string, PackageInfo> {
public:
    static PackageInfoDataPool& Instance();
    PackageInfoDataPool();
    std::string GetKey(const PackageInfo& row) const override { return row.PackageName; }
    std::string Refuse(const PackageInfo& row) const override;
};

// ---- Pictures

class GUIAtlasDataPool : public IndexPool<int64_t, GUIAtlas> {
public:
    static GUIAtlasDataPool& Instance();
    explicit GUIAtlasDataPool(bool isUserCopy = false);
    int64_t GetKey(const GUIAtlas& row) const override { return row.Name; }
    void OnLoadDone() override;
    // All ids. Made once.
    const std::vector<int64_t>& GetResViewDict();

private:
    std::vector<int64_t> m_ResViewDict;
};

class GUIAtlasUserDataPool : public GUIAtlasDataPool {
public:
    static GUIAtlasUserDataPool& Instance();
    GUIAtlasUserDataPool();
    void OnItemLoadDone(GUIAtlas& row) override { GUIAtlasDataPool::Instance().Add(row.Name, &row); }
    void OnLoadDone() override {}
    void Load() { m_file.LoadUserCopy(*this); }
};

class DivInfoDataPool : public IndexPool<std::string, DivInfo> {
public:
    static DivInfoDataPool& Instance();
    explicit DivInfoDataPool(bool isUserCopy = false);
    std::string GetKey(const DivInfo& row) const override { return row.ID; }
    void OnLoadDone() override;
};

class DivInfoUserDataPool : public DivInfoDataPool {
public:
    static DivInfoUserDataPool& Instance();
    DivInfoUserDataPool();
    void OnItemLoadDone(DivInfo& row) override { DivInfoDataPool::Instance().Add(row.ID, &row); }
    void OnLoadDone() override {}
    void Load() { m_file.LoadUserCopy(*this); }
};

class BundleUtility {
public:
    // How many characters of a picture's id name its atlas; `atlasName` is the first five.
    static int DivIndex(std::string_view atlasName);
};

// ---- What the loading state fetches before the game starts

class PreloadInfoDataPool : public ListDataPool<PreloadInfo> {
public:
    static PreloadInfoDataPool& Instance();
    std::string Path() const override { return "../Setting/CheckMPKId.xml"; }
    std::string DesName() const override { return "预加载配置"; }
    std::string ItemName() const override { return "CheckMPKID/CheckMPK"; }
    PathType CfgPathType() const override { return PathType::GameSetting; }
    std::string Refuse(const PreloadInfo& row) const override;
};
