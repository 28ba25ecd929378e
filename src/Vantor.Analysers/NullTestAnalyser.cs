using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Operations;

namespace Vantor.Analysers;

/// <summary>
/// Reports null tests that miss destroyed engine objects: <c>is null</c>, <c>?.</c> and <c>??</c>. Only <c>==</c>, <c>!=</c> and conditions
/// treat such an object as null.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class NullTestAnalyser : DiagnosticAnalyzer
{
    public static readonly DiagnosticDescriptor Rule = new(
        "VAN001",
        "Null test that misses destroyed objects",
        "\"{0}\" doesn't notice that a {1} was destroyed; test it with == null, != null or as a condition",
        "Correctness",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => ImmutableArray.Create(Rule);

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterCompilationStartAction(start =>
        {
            if (start.Compilation.GetTypeByMetadataName("Vantor.EngineObject") is not { } engineObject) return;
            start.RegisterOperationAction(
                c => Check(c, ((IConditionalAccessOperation)c.Operation).Operation, "?.", engineObject), OperationKind.ConditionalAccess);
            start.RegisterOperationAction(
                c => Check(c, ((ICoalesceOperation)c.Operation).Value, "??", engineObject), OperationKind.Coalesce);
            start.RegisterOperationAction(
                c => Check(c, ((ICoalesceAssignmentOperation)c.Operation).Target, "??=", engineObject), OperationKind.CoalesceAssignment);
            start.RegisterOperationAction(c => CheckPattern(c, engineObject), OperationKind.IsPattern);
        });
    }

    static void CheckPattern(OperationAnalysisContext context, INamedTypeSymbol engineObject)
    {
        var test = (IIsPatternOperation)context.Operation;
        if (IsNull(test.Pattern)) Check(context, test.Value, "is null", engineObject);
        else if (test.Pattern is INegatedPatternOperation not && IsNull(not.Pattern))
            Check(context, test.Value, "is not null", engineObject);
    }

    static bool IsNull(IPatternOperation pattern) =>
        pattern is IConstantPatternOperation { Value.ConstantValue: { HasValue: true, Value: null } };

    static void Check(OperationAnalysisContext context, IOperation tested, string operation, INamedTypeSymbol engineObject)
    {
        if (tested.Type is { } type && IsEngineObject(type, engineObject))
            context.ReportDiagnostic(Diagnostic.Create(Rule, context.Operation.Syntax.GetLocation(), operation, type.Name));
    }

    static bool IsEngineObject(ITypeSymbol type, INamedTypeSymbol engineObject)
    {
        if (type is ITypeParameterSymbol parameter) return parameter.ConstraintTypes.Any(t => IsEngineObject(t, engineObject));
        for (var t = type; t is not null; t = t.BaseType)
        {
            if (SymbolEqualityComparer.Default.Equals(t, engineObject)) return true;
        }
        return false;
    }
}
