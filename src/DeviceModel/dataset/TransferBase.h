// The base class of uploads and downloads. It reports the progress to the frame, handles cancellation, and records the
// transfer in the frame's audit trail. `Service` is IUploadService or IDownloadService.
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
    std::u16string_view progressTitleKey; // The language key for the title of the frame's progress display.

    // The texts that are written to the audit trail.
    std::u16string_view started;
    std::u16string_view finished;
    std::u16string_view aborted;
    std::u16string_view failed;
};

template <typename Service>
class CTransferBase : public Service
{
public:
    void AddParameter(std::uint32_t parameter) override { m_parameterIds.push_back(parameter); }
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
    void ReportProgress(std::int32_t percent) const; // A value of 100 closes the frame's progress display.

    using PercentFunction = std::int32_t (*)(double done, double total);
    static std::int32_t CalculateTruncatedPercent(double done, double total)
    {
        return static_cast<std::int32_t>(done / total * 100);
    }

    // Calls `work(step)` for each step from 0 to `count` - 1, and then reports `percent(step, total)` as the progress.
    // `total` is the number of steps in the whole transfer, which may have more steps than this call. Stops early if
    // the transfer is cancelled.
    void RunSteps(std::size_t count, std::size_t total, PercentFunction percent,
                  const std::function<void(std::size_t)>& work);

    // Calls `work`. If it throws an exception, logs the text that `describe` returns, and rethrows the exception.
    void CallAndLogError(const std::function<void()>& work, const std::function<Text()>& describe) const;

    const CUpDownLoadEnvironment m_environment;
    std::vector<std::uint32_t> m_parameterIds;

private:
    // While these functions run, the offline store is the thread's active store, so that ICommunication transfers the
    // values in the data set. TransferParameters may throw an exception to stop the transfer.
    virtual void OnBeforeTransfer() {}
    virtual void TransferParameters() = 0;

    virtual void OnTransferAborted() {} // Called if the transfer was cancelled or has failed.
    virtual void RequestSave(bool aborted) = 0;

    bool TransferAndSave(bool& aborted);
    bool RunTransfer(bool& aborted);

    const TransferTexts m_texts;
    std::atomic<bool> m_isCancelled = false;

    mutable std::mutex m_mutex; // Guards m_invokeId.
    Text m_invokeId;
};
