/*
 * Fills the upload and download services with parameter ids from two constant tables. ParameterId
 * turns the names into numbers at compile time, so the loops pass plain integers. Upload
 * parameters are registered first and both loops share one try block, so an error in the first
 * loop also keeps every download parameter from being registered.
 */
#include "DtmSpecific/CommunicationServiceInitializer.h"

#include "DeviceModel/dataset/IDownloadService.h"
#include "DeviceModel/dataset/IUploadService.h"
#include "DtmSpecific/ParameterTable.h"
#include "framework/base/BaseException.h"

using MuxTables::ParameterId;

namespace {

// The parameters that an upload reads from the device. If a response also contains other parameters, their values are
// stored, too.
constexpr std::uint32_t c_uploadParameters[] = {
    ParameterId(u"manufacturer_id"),
    ParameterId(u"max_delayed_responses_primary_host"),
    ParameterId(u"gender"),
    ParameterId(u"searchalgorithm"),
    ParameterId(u"scancommand"),
    ParameterId(u"mux_mode"),
    ParameterId(u"scanmode"),
    ParameterId(u"busyretrycount"),
    ParameterId(u"read_loop_status_data"),
    ParameterId(u"read_instrument_list_data"),
    ParameterId(u"stx_self"),
    ParameterId(u"read_inst_counts_response"),
    ParameterId(u"read_inst_cum_resp_response"),
    ParameterId(u"read_inst_static_data_response"),
    ParameterId(u"read_scan_list_from_index_response"),
    ParameterId(u"read_inst_dynamic_data_response"),
    ParameterId(u"read_inst_scan_status_response"),
    ParameterId(u"Multiplexer_Type"),
    ParameterId(u"response_code"),
    ParameterId(u"tag"),
    ParameterId(u"message"),
};

// Differs from the upload list in both directions: the two write_inst requests and
// response_preambles are only here, while the other entries, such as tag and mux_mode, are in both
// tables.
constexpr std::uint32_t c_downloadParameters[] = {
    ParameterId(u"gender"),
    ParameterId(u"searchalgorithm"),
    ParameterId(u"scancommand"),
    ParameterId(u"mux_mode"),
    ParameterId(u"scanmode"),
    ParameterId(u"busyretrycount"),
    ParameterId(u"write_inst_scan_status_request"),
    ParameterId(u"write_inst_static_data_request"),
    ParameterId(u"tag"),
    ParameterId(u"message"),
    ParameterId(u"response_preambles"),
};

} // namespace

void CCommunicationServiceInitializer::Initialize()
{
    try {
        for (const std::uint32_t parameter : c_uploadParameters)
            m_upload.AddParameter(parameter);
        for (const std::uint32_t parameter : c_downloadParameters)
            m_download.AddParameter(parameter);
    } catch (...) {
        // Swallowing the exception here keeps the promise not to throw. AddParameter calls made
        // before the error are not undone.
        LogException({});
    }
}
