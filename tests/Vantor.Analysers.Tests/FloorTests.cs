using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Vantor.Analysers.Tests;

public sealed class FloorTests
{
    /// <summary>A path as this operating system writes it.</summary>
    static readonly string project = Path.GetFullPath("/project");

    sealed class Floors(string text) : AdditionalText
    {
        public override string Path => System.IO.Path.Combine(project, "floors.txt");
        public override SourceText GetText(CancellationToken cancellationToken = default) => SourceText.From(text);
    }

    /// <summary>
    /// Returns what the analyser reports for a project whose middle floor, between Cellar and Roof, contains the given code.
    /// </summary>
    static async Task<string[]> Check(string middle, string floors = "Cellar\nMiddle  in between\nRoof")
    {
        (string File, string Code)[] files =
        [
            ("Cellar/Stone.cs", "public partial class Stone { public int Weight; }"),
            ("Middle/Room.Doors.cs", middle),
            ("Roof/Tile.cs", "public class Tile { public static Stone Stone = new(); public Tile Next => this; } public static class Tiles { public static int Count(this Stone stone) => 1; }"),
            ("Roof/Stone.cs", "public partial class Stone { public int Height; }"),
        ];
        var references = ((string)AppContext.GetData("TRUSTED_PLATFORM_ASSEMBLIES")!).Split(Path.PathSeparator).Select(
            p => MetadataReference.CreateFromFile(p));
        var compilation = CSharpCompilation.Create(
            "test", files.Select(f => CSharpSyntaxTree.ParseText(f.Code, path: Path.Combine(project, f.File))),
            references, new(OutputKind.DynamicallyLinkedLibrary));
        Assert.Empty(compilation.GetDiagnostics().Where(d => d.Severity == DiagnosticSeverity.Error));
        var found = await compilation.WithAnalyzers([new FloorAnalyser()], new AnalyzerOptions([new Floors(floors)]))
            .GetAnalyzerDiagnosticsAsync();
        return [.. found.Select(d => d.GetMessage())];
    }

    [Theory]
    [InlineData("class Room { Tile? tile; }", "Tile", "Middle/Room > Roof/Tile")]
    [InlineData("class Room { object Any => new Tile[0]; }", "Tile", "Middle/Room > Roof/Tile")]
    [InlineData("class Room { class Shelf<T> { Tile? tile; } }", "Tile", "Middle/Room > Roof/Tile")]
    [InlineData("class Room { int Count(Stone stone) => stone.Count(); }", "Count", "Middle/Room > Roof/Tiles")]
    [InlineData("class Room { int Height(Stone stone) => stone.Height; }", "Height", "Middle/Room > Roof/Stone")]
    [InlineData("delegate Tile Door();", "Tile", "Middle/Door > Roof/Tile")]
    [InlineData("[assembly: System.Reflection.AssemblyMetadata(nameof(Tile), null)]", "Tile", "Middle/Room > Roof/Tile")]
    public async Task The_use_of_a_higher_layer_is_reported_with_the_line_that_would_allow_it(string middle, string refused, string line)
    {
        var message = Assert.Single(await Check(middle));
        Assert.StartsWith($"\"{refused}\" lies in Roof, ", message);
        Assert.Contains($"\"{line}\"", message);
        Assert.Empty(await Check(middle, $"Cellar\nMiddle\nRoof\n{line}"));
    }

    [Fact]
    public async Task The_use_of_a_lower_layer_is_allowed() =>
        Assert.Empty(await Check("class Room { Stone stone = new(); int Weight => stone.Weight; }"));

    [Fact]
    public async Task A_permission_to_use_a_higher_layer_is_reported_if_it_is_no_longer_needed()
    {
        const string floors = "Cellar\nMiddle\nRoof\n# A room needs something over it.\nMiddle/Room > Roof/Tile";
        Assert.Empty(await Check("class Room { Tile? tile; }", floors));
        Assert.Contains("no longer looks up", Assert.Single(await Check("class Room { }", floors)));
    }

    [Theory]
    [InlineData("Middle\nRoof", "Cellar")]
    [InlineData("Cellar\nRoof", "Middle")]
    [InlineData("Cellar\nMiddle", "Roof")]
    public async Task Only_the_missing_folder_is_reported_if_the_list_of_layers_is_incomplete(string folders, string missing) =>
        Assert.Equal(
            $"floors.txt: the folder {missing} has no line",
            Assert.Single(await Check("class Room { Stone? stone; Tile? tile; }", folders + "\nMiddle/Room > Roof/Tile")));
}
