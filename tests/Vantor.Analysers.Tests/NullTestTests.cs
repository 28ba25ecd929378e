using System.Collections.Immutable;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;

namespace Vantor.Analysers.Tests;

public sealed class NullTestTests
{
    const string Engine = """
        #nullable enable
        #pragma warning disable CS0660, CS0661
        namespace Vantor
        {
            public class AuthoredAttribute : System.Attribute { }
            public class EngineObject
            {
                public int Size;
                public static bool operator ==(EngineObject? a, EngineObject? b) => true;
                public static bool operator !=(EngineObject? a, EngineObject? b) => false;
            }
            public class Part : EngineObject { }
        }

        """;

    static async Task<ImmutableArray<Diagnostic>> Check(string code)
    {
        var references = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator).Select(
            p => MetadataReference.CreateFromFile(p));
        var compilation = CSharpCompilation.Create(
            "test", [CSharpSyntaxTree.ParseText(Engine + code)], references, new(OutputKind.DynamicallyLinkedLibrary));
        Assert.Empty(compilation.GetDiagnostics().Where(d => d.Severity == DiagnosticSeverity.Error));
        var options = new CompilationWithAnalyzersOptions(new([]), null, concurrentAnalysis: true, logAnalyzerExecutionTime: false);
        var all = await compilation.WithAnalyzers(
            [new NullTestAnalyser(), new AuthoredFieldSuppressor()], options).GetAllDiagnosticsAsync();
        return [.. all.Where(d => d.Severity > DiagnosticSeverity.Hidden)];
    }

    [Theory]
    [InlineData("part?.Size", "?.")]
    [InlineData("part ?? other", "??")]
    [InlineData("part ??= other", "??=")]
    [InlineData("part is null", "is null")]
    [InlineData("part is not null", "is not null")]
    [InlineData("some is null", "is null")]
    [InlineData("part == null", null)]
    [InlineData("part is Vantor.Part { Size: 1 }", null)]
    [InlineData("text ?? \"\"", null)]
    [InlineData("text?.Length", null)]
    [InlineData("text is null", null)]
    public async Task Null_tests_that_do_not_notice_destroyed_objects_are_reported(string expression, string? operation)
    {
        var found = await Check(
            $"class C {{ object? M<T>(Vantor.Part? part, Vantor.Part other, string? text, T? some) where T : Vantor.Part => {expression}; }}");
        if (operation is null) Assert.Empty(found);
        else Assert.StartsWith($"\"{operation}\" doesn't notice", Assert.Single(found).GetMessage());
    }

    [Fact]
    public async Task Fields_that_templates_can_set_are_not_reported_as_never_assigned()
    {
        var found = await Check("class C { [Vantor.Authored] int authored; int plain; int Sum => authored + plain; }");
        Assert.Contains("plain", Assert.Single(found).GetMessage());
    }
}
