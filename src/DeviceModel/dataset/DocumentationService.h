/*
 * Declares the service that manages printable documents by function id. Callers either register
 * finished XML, or create a document and then fill its sections with parameter ids, and
 * GetDocumentation() later turns the function id into XML. The section functions work on generated
 * documents and have no effect on registered texts. Values are looked up when the document is
 * requested, not when a parameter is added.
 */
#pragma once

#include "DeviceModel/dataset/DMDocumentation.h"
#include "DeviceModel/dataset/IDocumentationService.h"

#include <map>

class CDTMBase;
class CDocumentation;
class ICommonServices;
class ICommunication;
class IParameters;
class IUIService;
class XmlNode;

class CDocumentationService final : public IDocumentationService
{
public:
    // The four objects are held by reference, so they must outlive this service.
    CDocumentationService(ICommonServices& services, IParameters& parameters, CDTMBase& dtm,
                          ICommunication& communication)
        : m_services(services),
          m_parameters(parameters),
          m_dtm(dtm),
          m_communication(communication)
    {
    }

    // Call this before GetDocumentation(). Documents that were added with CreateStoreDocumentation() get their layout
    // from the UI service.
    void SetUIService(IUIService* uiService) { m_uiService = uiService; }

    void RequestPrint(std::int32_t function) override;
    Text GetDocumentation(std::int32_t function, bool uploadAllowed) override;
    Text GetDocumentationForFunctionCall(std::u16string_view functionCall, bool uploadAllowed) override;
    bool RegisterFunctionDocumentation(std::int32_t function, const Text& document) override;
    bool UnregisterFunctionDocumentation(std::int32_t function) override;

    bool CreateDocumentation(std::int32_t function, const Text& title, const Text& rootName) override;
    bool CreateStoreDocumentation(std::int32_t function, std::uint32_t store, const Text& title,
                                  const Text& rootName) override;
    void SetRootSectionName(const Text& name, std::int32_t function) override;
    bool AddSection(std::uint32_t section, const Text& name, std::int32_t function) override;
    bool RemoveSection(std::uint32_t section, std::int32_t function) override;
    // The parameter and section ids have the same type, so the compiler does not notice if they
    // are swapped.
    bool AddSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) override;
    bool RemoveSectionParameter(std::uint32_t parameter, std::int32_t function, std::uint32_t section) override;

private:
    // Defined in the source file, so that this header needs no complete XML types.
    struct LayoutPrintState;

    // Returns null if the function has no generated document; registered texts are not considered.
    CDMDocumentation* FindDocumentation(std::int32_t function);
    CDocumentSection* FindSection(std::int32_t function, std::uint32_t section);
    Text BuildDocumentation(std::int32_t function, const CDMDocumentation& documentation, bool uploadAllowed);
    void BuildFromSections(CDocumentation& document, const std::vector<CDocumentSection>& sections) const;
    void BuildFromLayout(CDocumentation& document, std::int32_t function, std::uint32_t store, bool uploadAllowed);
    void AddNavigationEntry(CDocumentation& document, LayoutPrintState& layout, const XmlNode& entry);
    void UploadParametersForOnlinePrinting(const std::vector<std::uint32_t>& parameters, LayoutPrintState& layout);
    void ReportOutdatedValuesOnce(LayoutPrintState& layout);
    void InsertVariables(CDocumentation& document, std::uint32_t store,
                         const std::vector<std::uint32_t>& parameters) const;

    ICommonServices& m_services;
    IParameters& m_parameters;
    CDTMBase& m_dtm;
    ICommunication& m_communication;
    // Borrowed and not deleted here. It must stay valid while documents with a store are being
    // built.
    IUIService* m_uiService = nullptr;
    // Finished XML, which hides a generated document for the same function until it is
    // unregistered.
    std::map<std::int32_t, Text> m_registeredDocuments;
    // An entry with a store id is printed from the UI layout, one without from its own sections.
    std::map<std::int32_t, CDMDocumentation> m_generatedDocuments;
};
