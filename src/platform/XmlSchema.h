// The declarations of all loaded schemas, prepared for checking documents. Internal to the platform library.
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
    std::optional<std::string> defaultValue; // Used if the attribute is missing.
};

// An attribute that an element type declares. The attribute is required if either this declaration or the attribute
// type says so. `defaultValue` overrides the default value of the attribute type.
struct XmlAttributeUse
{
    const XmlDeclaration* type;
    std::shared_ptr<const XmlName> name; // The name that the attribute gets if it is missing and has a default value.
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
    bool allowsUndeclaredContent = true; // The element may also have attributes and children that are not declared.
    XmlDataType dataType;
    // The key contains no URI if the attribute belongs to the same schema as the element, because documents write such
    // attributes without a prefix.
    XmlNameMap<XmlAttributeUse> attributes;
    XmlContentModel contentModel;
};

// Everything that the schemas declare with a given name. Both pointers are null if a schema refers to the name, but the
// schema that declares it has not been loaded yet.
struct XmlDeclaration
{
    std::string name; // The local name.
    std::unique_ptr<const XmlElementType> element;
    std::unique_ptr<const XmlAttributeType> attribute;
};

class XmlDeclarations
{
public:
    // Adds the declarations of a schema file. If the schema is invalid, throws ComError and adds none of them.
    void AddSchema(const std::string& uri, const XmlDocument& schema);

    bool HasSchema(std::string_view uri) const { return m_schemas.contains(std::string(uri)); }

    // Returns null if no schema contains the name.
    const XmlDeclaration* Find(XmlNameView name) const;

    XmlDeclaration& GetOrCreate(const XmlNameKey& name);

private:
    std::unordered_set<std::string> m_schemas;
    XmlNameMap<XmlDeclaration> m_names;
};
