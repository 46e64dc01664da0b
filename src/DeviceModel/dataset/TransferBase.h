// The base class of uploads and downloads. Reports the progress to the frame application, the program that hosts the
// DTM.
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
    std::u16string_view progressTitleKey;

    // The messages that are written to the frame application's audit trail.
    std::u16string_view startedEventText;
    std::u16string_view finishedEventText;
    std::u16string_view abortedEventText;
    std::u16string_view failedEventText;
};

// `Service` is IUploadService or IDownloadService.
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

    bool TransferWithAudit(bool& aborted);

    // Updates the frame application's progress display, which closes at 100 percent.
    void ReportProgress(std::int32_t percent) const;

    using PercentFunction = std::int32_t (*)(double finishedSteps, double totalSteps);
    static std::int32_t CalculateTruncatedPercent(double done, double total)
    {
        return static_cast<std::int32_t>(done / total * 100);
    }

    // Calls `work` for each step, until the transfer is cancelled. `totalStepCount` includes the steps of other
    // RunSteps() calls in the same transfer.
    void RunSteps(std::size_t stepCount, std::size_t totalStepCount, PercentFunction percent,
                  const std::function<void(std::size_t)>& work);

    // If `work` throws an exception, logs the message from `describe` and rethrows the exception.
    void CallAndLogError(const std::function<void()>& work, const std::function<Text()>& describe) const;

    const CUpDownLoadEnvironment m_environment;
    std::vector<std::uint32_t> m_parameterIds;

private:
    virtual void OnBeforeTransfer() {}
    virtual void TransferParameters() = 0; // Throws an exception if the transfer fails.
    virtual void OnTransferAborted() {}    // Called if the transfer fails or is cancelled.
    virtual void RequestDataSetSave(bool aborted) = 0;

    bool TransferAndSave(bool& aborted);
    bool TransferDataSet(bool& aborted);

    const TransferTexts m_texts;
    std::atomic<bool> m_isCancelled = false;

    mutable std::mutex m_invokeIdMutex; // Guards m_invokeId.
    Text m_invokeId;
};
