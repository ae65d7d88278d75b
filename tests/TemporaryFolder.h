#pragma once

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>

// An empty folder of this test alone, gone with it. In memory where there is such a place, as tests wait for no disk.
struct TemporaryFolder {
    TemporaryFolder() { std::filesystem::remove_all(path), std::filesystem::create_directories(path); }
    TemporaryFolder(const TemporaryFolder&) = delete;
    ~TemporaryFolder() { std::filesystem::remove_all(path); }

    const std::string path = (std::filesystem::exists("/dev/shm") ? "/dev/shm/" : testing::TempDir()) + "game-test-" +
                             std::to_string(getpid());
};
