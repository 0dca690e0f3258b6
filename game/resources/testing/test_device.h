// A device with bundles of its own, for tests and benchmarks. A frame takes 20 ms of its clock.
#pragma once

#include "common/archive.h"
#include "common/digest.h"
#include "common/file.h"
#include "game/base/timer_manager.h"
#include "game/index/resource_index.h"
#include "game/resources/bundle_module.h"
#include "game/resources/purchased_check.h"

#include "engine/core/clock.h"
#include "engine/core/device.h"
#include "engine/core/world.h"
#include "engine/web/request.h"

#include <filesystem>
#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

class TestDevice {
public:
    using Entries = std::vector<std::pair<std::string, std::string>>; // an asset's name and bytes

    TestDevice()
    {
        engine::Clock::SetStep(20);
        engine::Folders::Set(m_folder + "/package", m_folder + "/data");
        AssetInfoDataPool::Instance().Clear();
        BundleInfoDataPool::Instance().Clear();
        BundleManifestDataPool::Instance().Clear();
        PurchasedCheck::Instance().Clear();
    }
    ~TestDevice()
    {
        Framework::Instance().Release();
        engine::WebRequest::AbortAll();
        engine::World::End();
        std::filesystem::remove_all(m_folder);
    }
    TestDevice(const TestDevice&) = delete;
    TestDevice& operator=(const TestDevice&) = delete;

    // In the lists and on the device. Answers the file's bytes.
    std::string AddBundle(const std::string& name, const Entries& entries)
    {
        common::ZipWriter zip(0);
        for (const auto& [entry, bytes] : entries) {
            zip.Add(entry, bytes);
            AssetInfoDataPool::Instance().Add(entry, AssetInfo{entry, entry, name});
        }
        const std::string stem = std::filesystem::path(name).stem();
        const std::string bytes = std::string(common::Crc32(stem) & 31, '#') + zip.Finish();
        BundleInfoDataPool::Instance().Add(name, BundleInfo{name, common::Crc32(bytes)});
        if (!common::ReplaceFile(OnDevice(name), bytes))
            throw std::runtime_error(OnDevice(name) + " can't be written");
        return bytes;
    }
    std::string OnDevice(const std::string& name) const { return m_folder + "/data/Resource3D/Android/" + name; }

    // Once all bundles are there.
    BundleModule& Start()
    {
        LocalBundleInfoDataPool::Instance().Clear();
        for (const auto& [name, row] : BundleInfoDataPool::Instance().Data())
            LocalBundleInfoDataPool::Instance().Add(name, row);
        Framework::Instance().OnInitialization();
        engine::World::The().Host().StartRoutine(Modules::Bundle()->Start());
        if (!Reaches([] { return Modules::Bundle()->IsRuning(); }))
            throw std::runtime_error("the bundles don't start");
        return *Modules::Bundle();
    }
    static void Frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            TimerManager::Instance().g_curTime += 20;
            engine::World::The().Frame();
        }
    }
    // Plays on until the condition holds; false when it never does.
    template <class Condition>
    static bool Reaches(Condition condition)
    {
        for (int i = 0; i < 3000 && !condition(); ++i)
            Frames(1);
        return condition();
    }

protected:
    const std::string m_folder =
        std::filesystem::temp_directory_path() / ("halvric-device-" + std::to_string(getpid()));
};
