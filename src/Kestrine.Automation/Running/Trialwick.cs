using System.Text.RegularExpressions;

namespace Kestrine.Automation.Running;

/// <summary>
/// Reads scripts. A file with a syntax error isn't played at all: the tests after the error would be missing without notice.
/// </summary>
public sealed partial class Trialwick
{
    [Inject] readonly TrialwickVisitor visitor = null!;
    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickConstDefines constDefines = null!;

    [Inject] readonly TrialwickDefines trialwickDefines = null!;

    /// <param name="directory">The scripts' folder, which contains "features", "defines" and "configs".</param>
    /// <param name="output">The folder for results, log and screenshots.</param>
    public static DiContainer CreateTrialwickDiContainer(string directory, string output)
    {
        DiContainer container = new() { Name = "Trialwick" };
        TrialwickContextInstaller.InstallBindings(container);
        container.Initialize();
        var defines = container.Resolve<TrialwickDefines>()!;
        defines.TrialwickDirectory = directory;
        defines.OutputDirectory = output;
        return container;
    }

    /// <summary>
    /// Returns all tests, a folder's own files before its subfolders. A file that can't be parsed counts as one test without a name, which
    /// fails.
    /// </summary>
    public static IEnumerable<ScenarioData> ListTests(string directory)
    {
        var features = Path.Combine(directory, "features");
        return Directory.Exists(features) ? ListTestsIn(features) : [];

        IEnumerable<ScenarioData> ListTestsIn(string folder) =>
            Directory.GetFiles(folder, "*.feature").Order(StringComparer.Ordinal)
                .SelectMany(file => ReadTests(file, Path.GetRelativePath(features, file)))
                .Concat(Directory.GetDirectories(folder).Order(StringComparer.Ordinal).SelectMany(ListTestsIn));
    }

    static IEnumerable<ScenarioData> ReadTests(string file, string relative)
    {
        relative = relative.Replace('\\', '/');
        try { return ReadTests(File.ReadAllText(file), file, relative); }
        catch (ScriptException) { return [new(file, relative, "", 1, [], null)]; }
    }

    static IEnumerable<ScenarioData> ReadTests(string text, string file, string relative) =>
        ParseText(text, relative[..^".feature".Length], static parser => parser.feature()).scenario()
            .Where(static scenario => scenario.scenario_header().TEST() != null)
            .Select(scenario => new ScenarioData(
                file, relative, ReadId(scenario), scenario.Start.Line, ReadTags(scenario.tags()), scenario));

    /// <summary>Returns the tests of a script that isn't in a file, for a tool that writes scripts.</summary>
    public static IReadOnlyList<ScenarioData> CreateFeatureCommandFromBytes(byte[] data)
    {
        using StreamReader reader = new(new MemoryStream(data));
        return [.. ReadTests(reader.ReadToEnd(), "Bytes", "Bytes.feature")];
    }

    public static IEnumerable<TrialwickTestrunConfig> ReadConfigs(string file)
    {
        if (!File.Exists(file)) return [];
        var configs = Parse(file, "../configs/config", static parser => parser.configs()).config();
        return configs.Select(static config => new TrialwickTestrunConfig(
            ReadText(config.config_header().value()), ReadTags(config.config_tags().tags()),
            config.config_spec_file() is { } spec ? ReadText(spec.value()) : ""));
    }

    /// <summary>
    /// Loads the scenario that a configuration plays before each test. Null if it has none, or if the scenario doesn't exist.
    /// </summary>
    public TrialwickScenarioStep? LoadSetup(TrialwickTestrunConfig config)
    {
        var wanted = config.SpecScenario;
        if (wanted == "") return null;
        var dot = wanted.LastIndexOf('.');
        var source = dot < 0 ? "" : wanted[..dot];
        var lacksFile = source != "" && !File.Exists(GetFile(source));
        if (source != "" && !lacksFile && FindScenario(ReadFeature(source), wanted[(dot + 1)..]) is { } node)
            return Build(source, () => visitor.VisitScenario(node));
        logger.LogWarning(
            $"Trying to find scenario in feature file for {config.Id} [{(lacksFile ? GetFile(source) : wanted)}] but it doesn't exist");
        return null;
    }

    string GetFile(string source) => Path.GetFullPath(Path.Combine(trialwickDefines.GetFeaturesDirectory(), source + ".feature"));

    /// <summary>
    /// Loads a test's own steps, even if another scenario has the same name. If its file can't be parsed, throws the reason.
    /// </summary>
    public TrialwickScenarioStep LoadTest(ScenarioData test) => test.Context is { } node
        ? Build(test.ScenarioRelativePath, () => visitor.VisitScenario(node)) : LoadScenario(test.ScenarioPath, "", null);

    /// <param name="path">The scenario's name, such as "Buy". For one in another script, its path comes first: "menus/shop.Buy".</param>
    /// <param name="place">The calling step's place in the script.</param>
    public TrialwickScenarioStep LoadScenario(string path, string sourcePath, RuleContext? place)
    {
        var (source, id) = path.LastIndexOf('.') is >= 0 and var dot ? (path[..dot], path[(dot + 1)..]) : (sourcePath, path);
        while (place is not (null or FeatureContext)) place = place.Parent;
        var own = source == sourcePath ? (FeatureContext?)place : null;
        if (own == null && !File.Exists(GetFile(source)))
            throw new FileNotFoundException($"Trying to find scenario [{id}] in feature file [{source}.feature] but it isn't there");
        var node = FindScenario(own ?? ReadFeature(source), id) ?? throw new InvalidOperationException($"No scenario found: {source}.{id}"
            + (own != null ? ". If one begins here, its header needs a colon" : ""));
        return Build(source, () => visitor.VisitScenario(node));
    }

    /// <summary>
    /// Finds a scenario by its name. A test can play a scenario with its own name, so scenarios that aren't tests are preferred.
    /// </summary>
    static ScenarioContext? FindScenario(FeatureContext feature, string id) =>
        feature.scenario().Where(scenario => ReadId(scenario) == id).MinBy(static scenario => scenario.scenario_header().TEST() != null);

    FeatureContext ReadFeature(string source) => Parse(GetFile(source), source, static parser => parser.feature());

    /// <summary>Reads the constants of all files.</summary>
    public void LoadDefines()
    {
        var folder = trialwickDefines.GetConstDefinesPath();
        if (!Directory.Exists(folder)) return;
        var steps = Directory.GetFiles(folder).Order(StringComparer.Ordinal).Select(file =>
        {
            var source = TrialwickDefines.ConstDefinesSource + Path.GetFileName(file);
            var node = Parse(file, source, static parser => parser.const_definitions());
            return Build(source, () => (TrialwickConstDefinitionsStep)visitor.CreateStep(node));
        }).ToArray();
        // Circular references can only be found after all constants were read.
        Build(TrialwickDefines.ConstDefinesSource, () =>
        {
            constDefines.Setup(steps);
            return steps;
        });
    }

    /// <summary>
    /// Creates steps, and throws if that logged an error: otherwise, the error would be forgotten by the time the steps run.
    /// </summary>
    T Build<T>(string source, Func<T> make)
    {
        var before = visitor.SourcePath;
        var errors = logger.Errors.Count();
        visitor.SourcePath = source;
        try
        {
            var made = make();
            return logger.Errors.Count() > errors ? throw new AlreadyLoggedException() : made;
        }
        finally { visitor.SourcePath = before; }
    }

    static string ReadId(ScenarioContext scenario) => ReadText(scenario.scenario_header().value());
    static string ReadText(ValueContext value) => string.Join(' ', value.value_def().Select(static piece => piece.GetText().Trim('"')));

    public static string[] ReadTags(TagsContext? tags) =>
        tags == null ? [] : [.. tags.TAG_LITERAL().Select(static tag => tag.GetText()[1..])];

    public static T Parse<T>(string file, string sourcePath, Func<GameGrammarParser, T> read) where T : ParserRuleContext =>
        ParseText(File.ReadAllText(file), sourcePath, read);

    public static T ParseText<T>(string text, string sourcePath, Func<GameGrammarParser, T> read) where T : ParserRuleContext
    {
        SyntaxErrorListener mistakes = new();
        GameGrammarLexer lexer = new(new AntlrInputStream(text));
        lexer.RemoveErrorListeners();
        lexer.AddErrorListener(mistakes);
        CommonTokenStream tokens = new(lexer);
        GameGrammarParser parser = new(tokens);
        parser.RemoveErrorListeners();
        parser.AddErrorListener(mistakes);
        var tree = read(parser);
        // If a word doesn't fit, the grammar takes it for the end of the file, and reports no error.
        if (tokens.Lt(1) is { Type: not TokenConstants.Eof } rest) mistakes.Add(rest.Line, $"\"{rest.Text}\" isn't understood here");
        if (mistakes.First is not { } first) return tree;
        throw new ScriptException(sourcePath, first.Line, first.Message + NameUnplayed(text));
    }

    [GeneratedRegex("^\\s*(?:@\\S+\\s+)*test\\s+scenario\\s*:?\\s*\"([^\"]*)\"", RegexOptions.IgnoreCase | RegexOptions.Multiline)]
    static partial Regex Headers { get; }

    static string NameUnplayed(string text) => Headers.Matches(text) is { Count: > 0 } headers
        ? "\nNot played: " + string.Join(", ", headers.Select(static header => header.Groups[1].Value)) : "";

    sealed class SyntaxErrorListener : IAntlrErrorListener<int>, IAntlrErrorListener<IToken>
    {
        public (int Line, string Message)? First { get; private set; }

        public void Add(int line, string message)
        {
            if (First is not { } first || line < first.Line) First = (line, message);
        }

        public void SyntaxError(
            IRecognizer recognizer, int offendingSymbol, int line, int charPositionInLine, string msg, RecognitionException e) =>
            Add(line, msg);

        public void SyntaxError(
            IRecognizer recognizer, IToken offendingSymbol, int line, int charPositionInLine, string msg, RecognitionException e) =>
            Add(line, e is NoViableAltException { StartToken: var start } && start != offendingSymbol
                ? $"\"{offendingSymbol.Text}\" isn't understood after \"{start.Text}\"" : msg);
    }
}
