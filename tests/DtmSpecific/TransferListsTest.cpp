/*
 * Records the parameter ids that the initializer adds to the upload and download services and
 * compares them with the expected lists.
 */
#include "DeviceModel/dataset/IDownloadService.h"
#include "DeviceModel/dataset/IUploadService.h"
#include "DtmSpecific/CommunicationServiceInitializer.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

// Stands in for either service and keeps the ids in the order of the calls. The derived types add
// the one transfer method in which the services differ.
template <typename Service>
struct List : Service
{
    void AddParameter(std::uint32_t parameter) override { ids.push_back(parameter); }
    void Cancel(const Text&) override {}
    void ClearCancellation() override {}
    void SetInvokeId(const Text&) override {}
    Text GetInvokeId() const override { return {}; }
    bool CheckUnappliedData() override { return true; }

    std::vector<std::uint32_t> ids;
};

struct UploadList final : List<IUploadService>
{
    bool PerformUploadFromDevice(bool&) override { return true; }
};
struct DownloadList final : List<IDownloadService>
{
    bool PerformDownloadToDevice(bool&) override { return true; }
};

} // namespace

TEST(CommunicationServiceInitializer, ListsParametersInTransferOrder)
{
    UploadList upload;
    DownloadList download;
    CCommunicationServiceInitializer(upload, download).Initialize();
    using Ids = std::vector<std::uint32_t>;
    // Comparing vectors also checks order and duplicates: 2 must come after 76, not first.
    EXPECT_EQ(upload.ids, (Ids{78, 5, 14, 15, 16, 17, 18, 19, 22, 24, 29, 37, 41, 45, 53, 54, 56, 58, 76, 2, 88}));
    EXPECT_EQ(download.ids, (Ids{14, 15, 16, 17, 18, 19, 44, 50, 2, 88, 93}));
}
