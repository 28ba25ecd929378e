using System.Collections.Generic;
using System.Collections.Immutable;
using System.Linq;
using System.Text;
using System.Threading;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Text;

namespace Quillon.Serialisation.Generator;

/// <summary>
/// Writes the other half of every record class. Each class is rendered by itself, to text that compares by value, so that an
/// edit renders one class again; what spans classes (subtypes of a family, rows of a table) travels as facts to a last step.
/// </summary>
[Generator]
public sealed class RecordGenerator : IIncrementalGenerator
{
    public void Initialize(IncrementalGeneratorInitializationContext context)
    {
        var facts = new List<IncrementalValueProvider<ImmutableArray<string>>>();
        foreach (var mark in new[] { "Record", "Family", "Kind", "Database" })
        {
            var rendered = context.SyntaxProvider.ForAttributeWithMetadataName(
                $"Quillon.Serialisation.{mark}Attribute",
                static (node, _) => node is ClassDeclarationSyntax,
                (syntax, cancel) => Render(syntax, mark, cancel));

            context.RegisterSourceOutput(rendered, static (output, result) =>
            {
                if (result.Source.Length > 0)
                    output.AddSource(result.Name + ".g.cs", SourceText.From(result.Source, Encoding.UTF8));
            });
            facts.Add(rendered.SelectMany(static (result, _) => result.Facts.Split(['\n'], System.StringSplitOptions.RemoveEmptyEntries))
                .Collect());
        }

        var all = facts[0].Combine(facts[1]).Combine(facts[2].Combine(facts[3]))
            .Select(static (sets, _) => string.Join("\n",
                sets.Left.Left.Concat(sets.Left.Right).Concat(sets.Right.Left).Concat(sets.Right.Right)
                    .OrderBy(fact => fact, System.StringComparer.Ordinal)));
        context.RegisterSourceOutput(all, static (output, facts) =>
            output.AddSource("Relations.g.cs", SourceText.From(Relations.Write(facts.Split('\n')), Encoding.UTF8)));
    }

    static (string Name, string Source, string Facts) Render(GeneratorAttributeSyntaxContext context, string mark, CancellationToken cancel)
    {
        var type = (INamedTypeSymbol)context.TargetSymbol;
        // The base of a family may be marked as a record too; it is written once.
        if (mark == "Record" && type.GetAttributes().Any(a => a.AttributeClass?.Name == "FamilyAttribute"))
            return ("", "", "");
        var writer = new RecordWriter(type, mark, context.SemanticModel.Compilation);
        return (type.ToDisplayString(), writer.Write(), writer.Facts);
    }
}
