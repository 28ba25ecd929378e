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
/// A project's folders lie above each other as its <c>floors.txt</c> says, and code knows only its own folder and those below:
/// what is at the bottom can be read, tested and changed without the rest.
/// </summary>
[DiagnosticAnalyzer(LanguageNames.CSharp)]
public sealed class FloorAnalyser : DiagnosticAnalyzer
{
    public static readonly DiagnosticDescriptor LooksUp = new(
        "VAN002",
        "A folder knows one that lies above it",
        "\"{0}\" lies in {1}, above {2}: let {2} offer an interface or an event for it, or move one of them (floors.txt, \"{3} > {4}\")",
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
        if (floors.Relative(model.SyntaxTree.FilePath) is not { } from) return;
        var known = new HashSet<string>();
        foreach (var node in model.SyntaxTree.GetRoot(context.CancellationToken).DescendantNodes())
        {
            if (node is not (SimpleNameSyntax or BaseObjectCreationExpressionSyntax or ElementAccessExpressionSyntax)) continue;
            if (GetUsed(model, node, context.CancellationToken) is not { } used) continue;
            // What is written in several places is known from the lowest of them.
            var to = used.DeclaringSyntaxReferences.Select(r => floors.Relative(r.SyntaxTree.FilePath)).Where(f => f is not null)
                .OrderBy(f => floors.Height(f!)).FirstOrDefault();
            if (to is null || !floors.LooksUp(from, to) || !known.Add(to)) continue;
            context.ReportDiagnostic(
                Diagnostic.Create(LooksUp, node.GetLocation(), used.Name, Floors.FolderOf(to), Floors.FolderOf(from), from, to));
        }
    }

    /// <summary>The type or member of this project that a name stands for.</summary>
    static ISymbol? GetUsed(SemanticModel model, SyntaxNode node, CancellationToken cancellation)
    {
        var symbol = model.GetSymbolInfo(node, cancellation).Symbol;
        if (symbol is IMethodSymbol { ReducedFrom: { } extension }) symbol = extension;
        if (symbol is not (ITypeSymbol or IMethodSymbol or IPropertySymbol or IFieldSymbol or IEventSymbol) || symbol is ITypeParameterSymbol) return null;
        symbol = symbol.OriginalDefinition;
        if (!SymbolEqualityComparer.Default.Equals(symbol.ContainingAssembly, model.Compilation.Assembly)) return null;
        // What the compiler adds, such as a constructor, stands where its type does.
        return symbol.DeclaringSyntaxReferences.IsEmpty ? symbol.ContainingType : symbol;
    }

    /// <summary>
    /// A line is a folder with what it is for, from the ground up; "." are the files beside them. "Low/A.cs > High/B.cs" is a look
    /// upwards that stays. Its reason stands above it, as a comment.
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

        /// <summary>Null for what a generator wrote, or another project shares.</summary>
        public string? Relative(string file)
        {
            if (!file.StartsWith(root, System.StringComparison.Ordinal)) return null;
            var relative = file.Substring(root.Length).Replace('\\', '/');
            return FolderOf(relative) is "obj" or ".." ? null : relative;
        }

        public static string FolderOf(string file) => file.IndexOf('/') is > 0 and var end ? file.Substring(0, end) : ".";

        public int Height(string file)
        {
            if (heights.TryGetValue(FolderOf(file), out var height)) return height;
            unknown[FolderOf(file)] = true;
            return 0;
        }

        public bool LooksUp(string from, string to)
        {
            if (Height(to) <= Height(from)) return false;
            var pair = from + " > " + to;
            if (!exceptions.ContainsKey(pair)) return true;
            needed[pair] = true;
            return false;
        }

        public void ReportFaults(CompilationAnalysisContext context)
        {
            foreach (var folder in unknown.Keys.OrderBy(f => f, System.StringComparer.Ordinal))
                context.ReportDiagnostic(Diagnostic.Create(Unlisted, Location.None, $"the folder {folder} has no line"));
            foreach (var exception in exceptions.Where(e => !needed.ContainsKey(e.Key)))
                context.ReportDiagnostic(
                    Diagnostic.Create(
                        Unlisted, Location.Create(path, exception.Value.Span, text.Lines.GetLinePositionSpan(exception.Value.Span)),
                        $"\"{exception.Key}\" no longer looks up, so its line can go"));
        }
    }
}
