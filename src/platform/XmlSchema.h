// What schema files declare, ready for checking. For the platform's own files.
#pragma once

#include "platform/XmlContentModel.h"
#include "platform/XmlDataType.h"
#include "platform/XmlTree.h"

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_map>
#include <unordered_set>

struct XmlNameView
{
    std::string_view uri;
    std::string_view local;
};

struct XmlNameKey
{
    std::string uri;
    std::string local;

    operator XmlNameView() const { return {uri, local}; }
};

struct XmlNameHash
{
    using is_transparent = void;
    std::size_t operator()(XmlNameView name) const
    {
        const std::hash<std::string_view> hash;
        return hash(name.uri) * 31 + hash(name.local);
    }
};

struct XmlNameEqual
{
    using is_transparent = void;
    bool operator()(XmlNameView left, XmlNameView right) const
    {
        return left.local == right.local && left.uri == right.uri;
    }
};

template <typename T>
using XmlNameMap = std::unordered_map<XmlNameKey, T, XmlNameHash, XmlNameEqual>;

struct XmlAttributeType
{
    XmlDataType dataType;
    bool isRequired = false;
    std::optional<std::string> defaultValue; // What a missing attribute means.
};

// An attribute as an element type lists it. Its own demands add to those of its type.
struct XmlAttributeUse
{
    const XmlDeclaration* type;
    std::shared_ptr<const XmlName> name; // That of an attribute which is filled in.
    bool isRequired = false;
    std::optional<std::string> defaultValue;
};

struct XmlElementType
{
    enum class Content
    {
        Empty,
        TextOnly,
        ElementsOnly,
        Mixed
    };

    Content content = Content::Mixed;
    bool isOpen = true; // It may also have attributes and children that it does not list.
    XmlDataType dataType;
    XmlNameMap<XmlAttributeUse> attributes; // Those of its own schema have no prefix, hence no URI.
    XmlContentModel children;
};

// What a name stands for: nothing yet while only other schemas refer to it.
struct XmlDeclaration
{
    std::string name; // Without its namespace.
    std::unique_ptr<const XmlElementType> element;
    std::unique_ptr<const XmlAttributeType> attribute;
};

class XmlDeclarations
{
public:
    // Takes in what a schema file declares. Throws ComError, and takes nothing, if it is not a sound schema.
    void AddSchema(const std::string& uri, const XmlDocument& schema);

    bool HasSchema(std::string_view uri) const { return m_schemas.contains(std::string(uri)); }
    const XmlDeclaration* Find(XmlNameView name) const; // Null for a name that no schema mentions.
    XmlDeclaration& Get(const XmlNameKey& name);

private:
    std::unordered_set<std::string> m_schemas;
    XmlNameMap<XmlDeclaration> m_names;
};
