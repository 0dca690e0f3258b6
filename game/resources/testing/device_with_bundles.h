// A device with bundles of a test's own. A frame takes 20 ms of the test's clock.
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

#include <gtest/gtest.h>

#include <filesystem>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class DeviceWithBundles : public testing::Test {
protected:
    using Entries = std::vector<std::pair<std::string, std::string>>; // an asset's name and bytes

    DeviceWithBundles()
    {
        engine::Clock::SetStep(20);
        engine::Folders::Set(m_folder + "/package", m_folder + "/data");
        AssetInfoDataPool::Instance().Clear();
        BundleInfoDataPool::Instance().Clear();
        BundleManifestDataPool::Instance().Clear();
        PurchasedCheck::Instance().Clear();
    }
    ~DeviceWithBundles() override
    {
        Framework::Instance().Release();
        engine::WebRequest::AbortAll();
        engine::World::End();
        std::filesystem::remove_all(m_folder);
    }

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
        EXPECT_TRUE(common::ReplaceFile(OnDevice(name), bytes));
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
        RunUntil([] { return Modules::Bundle()->IsRuning(); });
        return *Modules::Bundle();
    }
    static void Frames(int count)
    {
        for (int i = 0; i < count; ++i) {
            TimerManager::Instance().g_curTime += 20;
            engine::World::The().Frame();
        }
    }
    template <class Condition>
    static void RunUntil(Condition isOver)
    {
        for (int i = 0; i < 3000 && !isOver(); ++i)
            Frames(1);
        EXPECT_TRUE(isOver());
    }

    const std::string m_folder = testing::TempDir() + "halvric-bundles-" + std::to_string(getpid());
};
