using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Collections.Immutable;
using System.IO;
using System.Threading;
using Microsoft.CodeAnalysis;
using Microsoft.CodeAnalysis.CSharp.Syntax;
using Microsoft.CodeAnalysis.Diagnostics;
using Microsoft.CodeAnalysis.Text;

namespace Vantor.Analysers;

/// <summary>
/// Reports code that uses a folder of a higher layer than its own. The project's <c>floors.txt</c> lists the folders, the lowest layer
/// first.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class FloorAnalyser : DiagnosticAnalyzer
{
    public static readonly DiagnosticDescriptor LooksUp = new(
        "VAN002",
        "A folder knows one that isn't written above it",
        "\"{0}\" lies in {1}, which floors.txt has below {2}: let {2} offer an interface or an event for it, or move one of them "
        + "(the line that would allow it: \"{3}\")",
        "Design",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true);

    public static readonly DiagnosticDescriptor Unlisted = new(
        "VAN003",
        "floors.txt doesn't describe the project",
        "floors.txt: {0}",
        "Design",
        DiagnosticSeverity.Error,
        isEnabledByDefault: true,
        customTags: WellKnownDiagnosticTags.CompilationEnd);

    public override ImmutableArray<DiagnosticDescriptor> SupportedDiagnostics => ImmutableArray.Create(LooksUp, Unlisted);

    public override void Initialize(AnalysisContext context)
    {
        context.EnableConcurrentExecution();
        context.ConfigureGeneratedCodeAnalysis(GeneratedCodeAnalysisFlags.None);
        context.RegisterCompilationStartAction(start =>
        {
            var list = start.Options.AdditionalFiles.FirstOrDefault(f => Path.GetFileName(f.Path) == "floors.txt");
            if (list?.GetText(start.CancellationToken) is not { } text) return;
            Floors floors = new(list.Path, text);
            start.RegisterSemanticModelAction(c => Check(c, floors));
            start.RegisterCompilationEndAction(floors.ReportFaults);
        });
    }

    static void Check(SemanticModelAnalysisContext context, Floors floors)
    {
        var model = context.SemanticModel;
        if (floors.FolderOf(model.SyntaxTree) is not { } from) return;

        var told = new HashSet<string>();
        foreach (var node in model.SyntaxTree.GetRoot(context.CancellationToken).DescendantNodes())
        {
            if (node is not (SimpleNameSyntax or BaseObjectCreationExpressionSyntax or ElementAccessExpressionSyntax)) continue;
            if (GetUsed(model, node, context.CancellationToken) is not { } used) continue;

            // If a partial type is in several folders, it counts as part of the lowest of them.
            var to = used.DeclaringSyntaxReferences.Select(r => floors.FolderOf(r.SyntaxTree)).Where(f => f is not null)
                .OrderBy(f => floors.Height(f!)).FirstOrDefault();
            if (to is null || !(floors.Height(to) > floors.Height(from))) continue;

            var use = $"{Floors.Name(from, GetUser(model, node))} > {Floors.Name(to, GetOutermost(used).Name)}";
            if (floors.Allows(use) || !told.Add(use)) continue;
            context.ReportDiagnostic(Diagnostic.Create(LooksUp, node.GetLocation(), used.Name, to, from, use));
        }
    }

    /// <summary>
    /// Returns the name of the type that contains a piece of code. For code outside types, such as an assembly's attributes, returns the
    /// file's name.
    /// </summary>
    static string GetUser(SemanticModel model, SyntaxNode node) =>
        node.Ancestors().LastOrDefault(n => n is BaseTypeDeclarationSyntax or DelegateDeclarationSyntax) is { } type
            ? model.GetDeclaredSymbol(type)!.Name
            : Path.GetFileName(model.SyntaxTree.FilePath).Split('.')[0];

    static ISymbol GetOutermost(ISymbol symbol) => symbol.ContainingType is { } type ? GetOutermost(type) : symbol;

    /// <summary>Returns the type or member to which a name refers, if it belongs to the analysed project. Otherwise null.</summary>
    static ISymbol? GetUsed(SemanticModel model, SyntaxNode node, CancellationToken cancellation)
    {
        var symbol = model.GetSymbolInfo(node, cancellation).Symbol;
        if (symbol is IMethodSymbol { ReducedFrom: { } extension }) symbol = extension;
        if (symbol is not (ITypeSymbol or IMethodSymbol or IPropertySymbol or IFieldSymbol or IEventSymbol)) return null;
        if (symbol is ITypeParameterSymbol) return null;
        symbol = symbol.OriginalDefinition;
        if (!SymbolEqualityComparer.Default.Equals(symbol.ContainingAssembly, model.Compilation.Assembly)) return null;
        // Members that the compiler adds, such as constructors, count as part of their type.
        return symbol.DeclaringSyntaxReferences.IsEmpty ? symbol.ContainingType : symbol;
    }

    /// <summary>
    /// The content of floors.txt. Each line names a folder and its purpose, the lowest folder first. "." stands for files outside the
    /// folders. A line "Low/A > High/B" is an exception, which lets the type A use the type B of a higher folder.
    /// </summary>
    sealed class Floors
    {
        readonly string root;
        readonly string path;
        readonly SourceText text;
        readonly Dictionary<string, int> heights = new();
        readonly Dictionary<string, TextLine> exceptions = new();
        readonly ConcurrentDictionary<string, bool> needed = new();
        readonly ConcurrentDictionary<string, bool> unknown = new();

        public Floors(string path, SourceText text)
        {
            this.path = path;
            this.text = text;
            root = Path.GetDirectoryName(path) + Path.DirectorySeparatorChar;
            foreach (var line in text.Lines)
            {
                var words = line.ToString().Trim();
                if (words.Length == 0 || words[0] == '#') continue;
                if (words.Contains(" > ")) exceptions[words] = line;
                else heights[words.Split(' ')[0]] = heights.Count;
            }
        }

        /// <summary>Returns the project's folder that contains a file. Null for generated files, and for files of other projects.</summary>
        public string? FolderOf(SyntaxTree tree)
        {
            if (!tree.FilePath.StartsWith(root, System.StringComparison.Ordinal)) return null;
            var names = tree.FilePath.Substring(root.Length).Split('/', '\\');
            if (names.Length == 1) return ".";
            return names[0] is "obj" or ".." ? null : names[0];
        }

        public static string Name(string folder, string type) => folder == "." ? type : $"{folder}/{type}";

        /// <summary>
        /// Returns a folder's position in floors.txt, or null if the folder isn't listed. Unlisted folders are reported once, and their
        /// dependencies aren't checked.
        /// </summary>
        public int? Height(string folder)
        {
            if (heights.TryGetValue(folder, out var height)) return height;
            unknown[folder] = true;
            return null;
        }

        /// <summary>
        /// Returns whether an exception in floors.txt allows this use of a higher folder. Remembers that the exception is still needed.
        /// </summary>
        public bool Allows(string use)
        {
            needed[use] = true;
            return exceptions.ContainsKey(use);
        }

        public void ReportFaults(CompilationAnalysisContext context)
        {
            foreach (var folder in unknown.Keys.OrderBy(f => f, System.StringComparer.Ordinal))
                context.ReportDiagnostic(Diagnostic.Create(Unlisted, Location.None, $"the folder {folder} has no line"));
            // Exceptions in floors.txt that aren't needed can only be found if all folders are listed.
            if (!unknown.IsEmpty) return;
            foreach (var exception in exceptions.Where(e => !needed.ContainsKey(e.Key)))
                context.ReportDiagnostic(
                    Diagnostic.Create(
                        Unlisted, Location.Create(path, exception.Value.Span, text.Lines.GetLinePositionSpan(exception.Value.Span)),
                        $"\"{exception.Key}\" no longer looks up, so its line can go"));
        }
    }
}
