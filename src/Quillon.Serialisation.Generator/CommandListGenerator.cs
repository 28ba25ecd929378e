/*
 * Writes the RegisterTo method of a class marked with CommandListAttribute at compile time.
 * Initialize finds the marked class and hands its symbol and assembly to Write. Write walks the
 * types through TypesIn, turns them into registration lines with Lines, and returns the source as
 * text.
 */
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Text;

namespace Quillon.Serialisation.Generator;

/// <summary>
/// Generates the other part of the class marked with [CommandList]: a list of the assembly's commands, each with the type of its message.
/// </summary>
[Generator]
public sealed class CommandListGenerator : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var lists = context.SyntaxProvider.ForAttributeWithMetadataName(
            "Kestrine.Rules.Execution.CommandListAttribute",
            static (node, _) => node is ClassDeclarationSyntax,
            static (marked, _) => Write((INamedTypeSymbol)marked.TargetSymbol, marked.SemanticModel.Compilation.Assembly));
        // The file name is fixed, and a generator can't add two sources with the same name, so an
        // assembly can have only one marked class.
        context.RegisterSourceOutput(
            lists, static (output, text) => output.AddSource("CommandList.g.cs", SourceText.From(text, Encoding.UTF8)));
    }

    static string Write(INamedTypeSymbol list, IAssemblySymbol assembly)
    {
        var text = new StringBuilder($"namespace {list.ContainingNamespace.ToDisplayString()}\n{{\n");
        text.Append($"    partial class {list.Name}\n    {{\n");
        text.Append("        public static partial void RegisterTo(global::Kestrine.Rules.Execution.CommandsRegistry registry)\n");
        text.Append("        {\n");
        // The ordinal sort keeps the text the same whatever order the symbols come in.
        foreach (var line in TypesIn(assembly.GlobalNamespace).SelectMany(Lines).OrderBy(line => line, System.StringComparer.Ordinal))
            text.Append(line);
        return text.Append("        }\n    }\n}\n").ToString();
    }

    /// <summary>
    /// A type gives one line for each matching interface, and an abstract type gives none. For
    /// N.Buy, which implements IRpcCommand&lt;N.Ask&gt;, the line is
    /// registry.Register&lt;global::N.Ask, global::N.Buy&gt;();
    /// </summary>
    static IEnumerable<string> Lines(INamedTypeSymbol type) =>
        from contract in type.IsAbstract ? Enumerable.Empty<INamedTypeSymbol>() : type.AllInterfaces
        where contract.Name is "IAuditCommand" or "IRpcCommand"
        let messages = string.Concat(contract.TypeArguments.Select(message => Name(message) + ", "))
        select $"            registry.Register<{messages}{Name(type)}>();\n";

    static string Name(ITypeSymbol type) => type.ToDisplayString(SymbolDisplayFormat.FullyQualifiedFormat);

    /// <summary>
    /// Recurses into inner namespaces. Only types directly in a namespace are found, not those
    /// nested in another type.
    /// </summary>
    static IEnumerable<INamedTypeSymbol> TypesIn(INamespaceSymbol space) =>
        space.GetTypeMembers().Concat(space.GetNamespaceMembers().SelectMany(TypesIn));
}
