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
/// Generates the other part of every partial record class. Each class gets a file of its own, so that an edit changes only one file.
/// Code that depends on several classes (the subtypes of a family, the rows of a table) is generated in a last step.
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
        // The base of a family may also be marked as a record. Its code must be generated only once.
        if (mark == "Record" && type.GetAttributes().Any(a => a.AttributeClass?.Name == "FamilyAttribute"))
            return ("", "", "");
        var writer = new RecordWriter(type, mark, context.SemanticModel.Compilation);
        return (type.ToDisplayString(), writer.Write(), writer.Facts);
    }
}
