// The common part of uploads and downloads: progress reports, cancellation, and audit trail events. `Service` is the
// interface that the derived class implements.
#pragma once

#include "DeviceModel/dataset/IDownloadService.h"
#include "DeviceModel/dataset/IUploadService.h"
#include "DeviceModel/dataset/UpDownLoadEnvironment.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <vector>

struct TransferTexts
{
    std::u16string_view progressKey;

    // The texts of the audit trail events.
    std::u16string_view started;
    std::u16string_view finished;
    std::u16string_view aborted;
    std::u16string_view failed;
};

template <typename Service>
class CTransferBase : public Service
{
public:
    void AddParameter(std::uint32_t parameter) override { m_list.push_back(parameter); }
    void Cancel(const Text& invokeId) override;
    void ClearCancellation() override { m_isCancelled = false; }
    void SetInvokeId(const Text& invokeId) override;
    Text GetInvokeId() const override;

protected:
    CTransferBase(const CUpDownLoadEnvironment& environment, const TransferTexts& texts)
        : m_environment(environment),
          m_texts(texts)
    {
    }

    bool PerformTransfer(bool& aborted);
    void ReportProgress(std::int32_t percent) const; // 100 closes the frame's progress display.

    using Percent = std::int32_t (*)(double done, double total);
    static std::int32_t TruncatedPercent(double done, double total)
    {
        return static_cast<std::int32_t>(done / total * 100);
    }

    // Calls `work` with each index from 0 to `count` - 1, and reports the progress after each call. Stops if the
    // transfer is cancelled.
    void RunSteps(std::size_t count, std::size_t total, Percent percent, const std::function<void(std::size_t)>& work);

    // Calls `work`. If `work` throws an exception, logs the text that `describe` returns and rethrows the exception.
    void CallAndLogError(const std::function<void()>& work, const std::function<Text()>& describe) const;

    const CUpDownLoadEnvironment m_environment;
    std::vector<std::uint32_t> m_list;

private:
    // OnBeforeTransfer and TransferParameters are called while the offline store is the active store of the thread.
    virtual void OnBeforeTransfer() {}
    virtual void TransferParameters() = 0; // May throw an exception to stop the transfer.
    virtual void OnTransferAborted() {}    // Called if the transfer was cancelled or has failed.
    virtual void RequestSave(bool aborted) = 0;

    bool Transfer(bool& aborted);
    bool TransferAll(bool& aborted);

    const TransferTexts m_texts;
    std::atomic<bool> m_isCancelled = false;

    mutable std::mutex m_mutex; // Guards m_invokeId.
    Text m_invokeId;
};
