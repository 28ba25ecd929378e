using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Vantor.Analysers.Tests;

public sealed class FloorTests
{
    sealed class Floors(string text) : AdditionalText
    {
        public override string Path => "/project/floors.txt";
        public override SourceText GetText(CancellationToken cancellationToken = default) => SourceText.From(text);
    }

    /// <summary>Cellar below, Roof above, and what the middle floor says.</summary>
    static async Task<string[]> Check(string middle, string floors = "Cellar\nMiddle  in between\nRoof")
    {
        (string File, string Code)[] files =
        [
            ("Cellar/Stone.cs", "public partial class Stone { public int Weight; }"),
            ("Middle/Room.cs", middle),
            ("Roof/Tile.cs", "public class Tile { public static Stone Stone = new(); public Tile Next => this; } public static class Tiles { public static int Count(this Stone stone) => 1; }"),
            ("Roof/Stone.cs", "public partial class Stone { public int Height; }"),
        ];
        var references = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator).Select(
            p => MetadataReference.CreateFromFile(p));
        var compilation = CSharpCompilation.Create(
            "test", files.Select(f => CSharpSyntaxTree.ParseText(f.Code, path: "/project/" + f.File)), references, new(OutputKind.DynamicallyLinkedLibrary));
        Assert.Empty(compilation.GetDiagnostics().Where(d => d.Severity == DiagnosticSeverity.Error));
        var found = await compilation.WithAnalyzers([new FloorAnalyser()], new AnalyzerOptions([new Floors(floors)])).GetAnalyzerDiagnosticsAsync();
        return [.. found.Select(d => d.GetMessage())];
    }

    [Theory]
    [InlineData("class Room { Stone stone = new(); int Weight => stone.Weight; }", null)]
    [InlineData("class Room { Tile? tile; }", "Tile")]
    [InlineData("class Room { object Any => new Tile[0]; }", "Tile")]
    [InlineData("class Room { int Count(Stone stone) => stone.Count(); }", "Count")]
    [InlineData("class Room { int Height(Stone stone) => stone.Height; }", "Height")]
    public async Task Only_what_lies_below_is_known(string room, string? refused)
    {
        var found = await Check(room);
        if (refused is null) Assert.Empty(found);
        else Assert.StartsWith($"\"{refused}\" lies in Roof, above Middle", Assert.Single(found));
    }

    [Fact]
    public async Task A_look_upwards_may_stay_as_long_as_it_is_needed()
    {
        const string floors = "Cellar\nMiddle\nRoof\n# A room needs something over it.\nMiddle/Room.cs > Roof/Tile.cs";
        Assert.Empty(await Check("class Room { Tile? tile; }", floors));
        Assert.Contains("no longer looks up", Assert.Single(await Check("class Room { }", floors)));
    }

    [Fact]
    public async Task Every_folder_has_its_place() =>
        Assert.Equal("floors.txt: the folder Roof has no line", Assert.Single(await Check("class Room { Tile? tile; }", "Cellar\nMiddle")));
}
