/*
 * Turns a marked field or property into the facts that RecordWriter needs to generate code for it.
 * Read takes the number and flags from the attribute, separates an array or list from its element
 * type, and then calls Classify and ReadInitialiser, which fill in the rest. A property is treated
 * as a reference or a time whose stored value lives in a generated field, while a field is stored
 * as it is. A type that can't be handled doesn't throw: it sets Error, which RecordWriter turns
 * into a compile error.
 */
using System;
using System.Linq;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.CSharp.Syntax;

namespace Quillon.Serialisation.Generator;

/// <summary>
/// A byte array counts as Single, because its bytes are stored as one value.
/// </summary>
enum Shape { Single, Array, List }

enum Kind { Number, Enum, Text, Bytes, Guid, Record, Reference, TextReference, Time, Duration }

/// <summary>Describes a numbered field of a record, as it is declared.</summary>
sealed class FieldInfo
{
    /// <summary>
    /// Keeps the question mark of nullable types, so that the generated half of a partial property
    /// has the same type as the declared half.
    /// </summary>
    static readonly SymbolDisplayFormat Qualified = SymbolDisplayFormat.FullyQualifiedFormat
        .AddMiscellaneousOptions(SymbolDisplayMiscellaneousOptions.IncludeNullableReferenceTypeModifier);

    public int Number { get; private set; }
    public Wire How { get; private set; }
    public string Name { get; private set; } = "";
    public string StoredName { get; private set; } = "";
    public string Type { get; private set; } = "";
    /// <summary>
    /// The type of one element, or of the member itself when Shape is Single, without an outer
    /// question mark, so that it can follow "new" or be a type argument.
    /// </summary>
    public string Element { get; private set; } = "";
    public Kind Kind { get; private set; }
    public Shape Shape { get; private set; }
    /// <summary>
    /// The initial value as C# source, or null if there is none or it isn't a constant.
    /// RecordWriter compares with it to leave out unchanged values.
    /// </summary>
    public string? Default { get; private set; }
    public bool HasInitialiser { get; private set; }
    public bool IsTable { get; private set; }
    public bool Serves { get; private set; } = true;
    public bool IsRooted { get; private set; }
    public bool IsDatabase { get; private set; }
    public string? RowId { get; private set; }
    public string? Error { get; private set; }

    /// <summary>
    /// Classify gives these kinds only to properties, and a property gets no other kind.
    /// </summary>
    public bool Resolved => Kind is Kind.Reference or Kind.TextReference or Kind.Time or Kind.Duration;
    /// <summary>
    /// For a flag made of several bits, all of them must be set.
    /// </summary>
    public bool Has(Wire flag) => (How & flag) == flag;

    public static FieldInfo? Read(ISymbol member, Compilation compilation)
    {
        var mark = member.GetAttributes().FirstOrDefault(a => a.AttributeClass?.Name is "FAttribute" or "TableAttribute");
        // A member without the attribute, or with fewer than two arguments, isn't part of the
        // stored record.
        if (mark is null || mark.ConstructorArguments.Length < 2) return null;

        var type = member is IFieldSymbol f ? f.Type : ((IPropertySymbol)member).Type;
        var info = new FieldInfo
        {
            Number = (int)mark.ConstructorArguments[0].Value!,
            How = (Wire)(int)mark.ConstructorArguments[1].Value!,
            IsTable = mark.AttributeClass!.Name == "TableAttribute",
            Serves = !mark.NamedArguments.Any(a => a.Key == "Serves" && a.Value.Value is false),
            StoredName = member.Name,
            Name = SyntaxFacts.GetKeywordKind(member.Name) == SyntaxKind.None ? member.Name : "@" + member.Name,
            Type = type.ToDisplayString(Qualified),
        };

        var element = type;
        // byte[] is left out here, so it stays Single and becomes Kind.Bytes. An int[] becomes
        // Shape.Array with the element int.
        if (type is IArrayTypeSymbol array && array.ElementType.SpecialType != SpecialType.System_Byte)
        {
            info.Shape = Shape.Array;
            element = array.ElementType;
        }
        else if (type is INamedTypeSymbol { Name: "List", TypeArguments.Length: 1 } list)
        {
            info.Shape = Shape.List;
            element = list.TypeArguments[0];
        }

        info.Element = element.WithNullableAnnotation(NullableAnnotation.NotAnnotated).ToDisplayString(Qualified);
        info.Classify(element, member is IPropertySymbol);
        // Must come after Classify, since an enum's default is written with a cast that depends on
        // Kind.
        info.ReadInitialiser(member, compilation);
        return info;
    }

    void Classify(ITypeSymbol type, bool resolved)
    {
        if (resolved)
        {
            if (type.SpecialType == SpecialType.System_DateTime)
                Kind = Kind.Time;
            else if (type.Name == "TimeSpan")
                Kind = Kind.Duration;
            else
            {
                // Members starts at the type itself and goes up through its bases, so an id in the
                // nearest class is found first.
                var id = Members(type).FirstOrDefault(m => m.Name == "id") as IFieldSymbol;
                Kind = id?.Type.SpecialType == SpecialType.System_String ? Kind.TextReference : Kind.Reference;
                if (id is null)
                    Error = $"{Element} has no field id, so nothing can refer to it";
            }
            return;
        }

        // An enum is tested first because it has no special type of its own and would otherwise
        // end in the error branch.
        if (type.TypeKind == TypeKind.Enum)
            Kind = Kind.Enum;
        else if (type.SpecialType == SpecialType.System_String)
            Kind = Kind.Text;
        else if (type is IArrayTypeSymbol)
            Kind = Kind.Bytes;
        else if (type.Name == "TesselGuid")
            Kind = Kind.Guid;
        else if (DerivesFrom(type, "ProtoItem"))
        {
            Kind = Kind.Record;
            IsRooted = DerivesFrom(type, "TesselItem");
            IsDatabase = DerivesFrom(type, "TesselDatabase");
            RowId = (Members(type).FirstOrDefault(m => m.Name == "id") as IFieldSymbol)?.Type.ToDisplayString();
        }
        else if (Form(type.SpecialType) is null)
            Error = $"{StoredName} has the type {Element}, which can't be stored";
        else
            NumberName = Form(type.SpecialType)!;
    }

    /// <summary>For a numeric field, the name of its type within ProtoInput's method names, such as Int in ReadInt.</summary>
    string NumberName { get; set; } = "";

    /// <summary>The struct that encodes and decodes an element of a list.</summary>
    public string ElementForm => "global::Quillon.Serialisation." + (Kind switch
    {
        Kind.Enum => $"EnumForm<{Element}>, {Element}",
        Kind.Text or Kind.TextReference => "StringForm, string",
        Kind.Guid => $"GuidForm, {Element}",
        Kind.Reference => "UintForm, uint",
        _ => $"{NumberName}{(Has(Wire.ZigZag) ? "Z" : "")}Form, {Element}",
    });

    /// <summary>
    /// The expression that reads one value. An int with the ZigZag flag gives input.ReadIntZ(),
    /// without it input.ReadInt().
    /// </summary>
    public string Reader => Kind switch
    {
        Kind.Enum => $"({Element})input.ReadUint()",
        Kind.Text or Kind.TextReference => "input.ReadString()",
        Kind.Bytes => "input.ReadBytes()",
        Kind.Guid => "input.ReadGuid()",
        Kind.Reference => "input.ReadUint()",
        Kind.Time or Kind.Duration => Has(Wire.ZigZag) ? "input.ReadLongZ()" : "input.ReadLong()",
        _ => $"input.Read{NumberName}{(Has(Wire.ZigZag) ? "Z" : "")}()",
    };

    static string? Form(SpecialType type) => type switch
    {
        SpecialType.System_Int32 => "Int",
        SpecialType.System_UInt32 => "Uint",
        SpecialType.System_Int64 => "Long",
        SpecialType.System_UInt64 => "Ulong",
        SpecialType.System_Single => "Float",
        SpecialType.System_Double => "Double",
        SpecialType.System_Boolean => "Bool",
        _ => null,
    };

    void ReadInitialiser(ISymbol member, Compilation compilation)
    {
        // Only a field has this kind of syntax node, so a property leaves both HasInitialiser and
        // Default unset.
        if (member.DeclaringSyntaxReferences.FirstOrDefault()?.GetSyntax() is not VariableDeclaratorSyntax { Initializer.Value: { } value })
            return;
        HasInitialiser = true;
        var constant = compilation.GetSemanticModel(value.SyntaxTree).GetConstantValue(value);
        // A value such as new() isn't constant: HasInitialiser is already true, so the constructor
        // leaves the field alone, but Default stays null.
        if (!constant.HasValue || constant.Value is null) return;
        var literal = SymbolDisplay.FormatPrimitive(constant.Value, true, false);
        // The constant of an enum is its number, so 2 becomes (global::N.Color)(2); the brackets
        // also allow a negative number. FormatPrimitive gives a float no suffix, so 1.5 becomes
        // 1.5f.
        Default = Kind == Kind.Enum ? $"({Element})({literal})"
            : constant.Value is float ? literal + "f"
            : literal;
    }

    static System.Collections.Generic.IEnumerable<ISymbol> Members(ITypeSymbol? type)
    {
        for (; type is not null; type = type.BaseType)
            foreach (var member in type.GetMembers())
                yield return member;
    }

    /// <summary>
    /// The type itself counts too. The namespace is compared as well, so a class of the same name
    /// elsewhere doesn't match.
    /// </summary>
    public static bool DerivesFrom(ITypeSymbol? type, string name)
    {
        for (; type is not null; type = type.BaseType)
            if (type.Name == name && type.ContainingNamespace?.ToDisplayString() == "Quillon.Serialisation")
                return true;
        return false;
    }
}
