using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vantor.Analysers;

/// <summary>
/// Suppresses two warnings about authored fields, which templates set by name: that no code assigns them, and that their names break the
/// naming rules.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class AuthoredFieldSuppressor : DiagnosticSuppressor
{
    static readonly ImmutableArray<SuppressionDescriptor> Suppressions = ImmutableArray.CreateRange(
        new[]
        {
            "CS0649", "CS0169", "CS0414", "IDE0044", "IDE0051", "IDE1006",
        }.Select(id => new SuppressionDescriptor("VAN9" + id, id, "Templates set it by its name.")));

    public override ImmutableArray<SuppressionDescriptor> SupportedSuppressions => Suppressions;

    public override void ReportSuppressions(SuppressionAnalysisContext context)
    {
        foreach (var diagnostic in context.ReportedDiagnostics)
        {
            if (diagnostic.Location.SourceTree is not { } tree) continue;
            var node = tree.GetRoot(context.CancellationToken).FindNode(diagnostic.Location.SourceSpan);
            var field = context.GetSemanticModel(tree).GetDeclaredSymbol(node, context.CancellationToken);
            if (field?.GetAttributes().Any(a => a.AttributeClass?.ToDisplayString() == "Vantor.AuthoredAttribute") == true)
                context.ReportSuppression(
                    Suppression.Create(Suppressions.First(s => s.SuppressedDiagnosticId == diagnostic.Id), diagnostic));
        }
    }
}
