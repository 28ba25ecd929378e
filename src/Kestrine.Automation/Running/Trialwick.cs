namespace Kestrine.Automation.Running;

/// <summary>Reads scripts. A file with a mistake in it is not played at all: what stands behind the mistake would be lost unseen.</summary>
public sealed class Trialwick
{
    [Inject] readonly TrialwickVisitor visitor = null!;
    [Inject] readonly TrialwickLogger logger = null!;
    [Inject] readonly TrialwickConstDefines constDefines = null!;

    /// <summary>With the folders "features", "defines" and "configs".</summary>
    public string Directory { get; private set; } = "";

    /// <summary>Everything that one run needs.</summary>
    public static DiContainer CreateTrialwickDiContainer(string directory)
    {
        DiContainer container = new() { Name = "Trialwick" };
        var config = TrialwickConfig.Load();
        container.Bind<TrialwickSession>().Lazy();
        container.Bind<TrialwickDefines>().FromMethodInjected(_ => config.CreateTrialwickGameDefines()).Lazy();
        container.Bind<TrialwickLogger>().FromMethodInjected(_ => config.CreateLogger()).Lazy();
        container.Bind<TrialwickBootstrapper>().FromMethodInjected(_ => config.CreateTrialwickBootstrapper()).Lazy();
        container.Bind<ITrialwickCanvasGetter>().FromMethodInjected(_ => config.CreateTrialwickCanvasGetter()).Lazy();
        container.Bind<TrialwickDialogHelper>().Lazy();
        container.Bind<TrialwickScreenshotTaker>().Lazy();
        container.Bind<Signal<TrialwickTouchEvent>>().Lazy();
        container.Bind<TrialwickResolver>().Lazy();
        container.Bind<TrialwickValueFactory>().Lazy();
        container.Bind<TrialwickScenarioDefines>().Lazy();
        container.Bind<TrialwickConstDefines>().Lazy();
        container.Bind<TrialwickVisitor>().Lazy();
        container.Bind<Trialwick>().Lazy();
        container.Initialize();
        container.Resolve<Trialwick>()!.Directory = directory;
        return container;
    }

    /// <summary>"shop" or "menus/shop", with the scenarios to play. A file that can't be read has one without a name.</summary>
    public static IEnumerable<(string Feature, string Scenario)> ListTests(string directory)
    {
        var features = Path.Combine(directory, "features");
        foreach (var file in System.IO.Directory.GetFiles(features, "*.feature", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
        {
            var source = Path.ChangeExtension(Path.GetRelativePath(features, file), null).Replace('\\', '/');
            FeatureContext? read = null;
            try { read = Parse(file, source, static parser => parser.feature()); }
            catch (ScriptException) { }
            if (read == null || read.scenario().Length == 0) yield return (source, "");
            else
                foreach (var scenario in read.scenario())
                    if (scenario.scenario_header().TEST() != null) yield return (source, ReadId(scenario));
        }
    }

    /// <param name="path">"Buy" in the same file, or "menus/shop.Buy".</param>
    public TrialwickScenarioStep LoadScenario(string path, string sourcePath)
    {
        var (source, id) = path.LastIndexOf('.') is >= 0 and var dot ? (path[..dot], path[(dot + 1)..]) : (sourcePath, path);
        var file = Path.GetFullPath(Path.Combine(Directory, "features", source + ".feature"));
        if (!File.Exists(file)) throw new FileNotFoundException($"Trying to find scenario [{id}] in feature file [{source}.feature] but it isn't there");
        var feature = Parse(file, source, static parser => parser.feature());
        var node = feature.scenario().FirstOrDefault(scenario => ReadId(scenario) == id)
            ?? throw new InvalidOperationException($"No scenario found: {source}.{id}");
        return Build(source, () => visitor.VisitScenario(node));
    }

    /// <summary>Reads the constants of all files.</summary>
    public void LoadDefines()
    {
        var folder = Path.Combine(Directory, "defines");
        if (!System.IO.Directory.Exists(folder)) return;
        constDefines.Setup([.. System.IO.Directory.GetFiles(folder, "*.feature").Order(StringComparer.Ordinal).Select(file =>
        {
            var source = "../defines/" + Path.GetFileNameWithoutExtension(file);
            var node = Parse(file, source, static parser => parser.const_definitions());
            return Build(source, () => (TrialwickConstDefinitionsStep)visitor.CreateStep(node));
        })]);
    }

    /// <summary>What goes wrong while steps are made must not be forgotten when they run.</summary>
    T Build<T>(string source, Func<T> make)
    {
        var (before, errors) = (visitor.SourcePath, logger.Errors.Count());
        visitor.SourcePath = source;
        try
        {
            var made = make();
            return logger.Errors.ElementAtOrDefault(errors) is { } error ? throw new InvalidOperationException(error.ToString()) : made;
        }
        finally { visitor.SourcePath = before; }
    }

    static string ReadId(ScenarioContext scenario) =>
        string.Join(' ', scenario.scenario_header().value().value_def().Select(static piece => piece.GetText().Trim('"')));

    public static string[] ReadTags(TagsContext? tags) => tags == null ? [] : [.. tags.TAG_LITERAL().Select(static tag => tag.GetText()[1..])];

    public static T Parse<T>(string file, string sourcePath, Func<GameGrammarParser, T> read) where T : ParserRuleContext =>
        ParseText(File.ReadAllText(file), sourcePath, read);

    public static T ParseText<T>(string text, string sourcePath, Func<GameGrammarParser, T> read) where T : ParserRuleContext
    {
        Mistakes mistakes = new();
        GameGrammarLexer lexer = new(new AntlrInputStream(text));
        lexer.RemoveErrorListeners();
        lexer.AddErrorListener(mistakes);
        CommonTokenStream tokens = new(lexer);
        GameGrammarParser parser = new(tokens);
        parser.RemoveErrorListeners();
        parser.AddErrorListener(mistakes);
        var tree = read(parser);
        // The first word that doesn't fit ends the file, as far as the grammar is concerned.
        if (tokens.Lt(1) is { Type: not TokenConstants.Eof } rest) mistakes.Add(rest.Line, $"\"{rest.Text}\" isn't understood here");
        if (mistakes.First is not { } first) return tree;
        throw new ScriptException(sourcePath, first.Line, first.Message + NameUnplayed(text));
    }

    static string NameUnplayed(string text)
    {
        string[] names = [.. text.Split('\n').Select(static line => line.Trim())
            .Where(static line => line.StartsWith("test scenario", StringComparison.OrdinalIgnoreCase))
            .Select(static line => line["test scenario".Length..].Trim(':', ' ', '"'))];
        return names.Length == 0 ? "" : "\nNot played: " + string.Join(", ", names);
    }

    sealed class Mistakes : IAntlrErrorListener<int>, IAntlrErrorListener<IToken>
    {
        public (int Line, string Message)? First { get; private set; }

        public void Add(int line, string message)
        {
            if (First is not { } first || line < first.Line) First = (line, message);
        }

        public void SyntaxError(IRecognizer recognizer, int offendingSymbol, int line, int charPositionInLine, string msg, RecognitionException e) =>
            Add(line, msg);

        public void SyntaxError(IRecognizer recognizer, IToken offendingSymbol, int line, int charPositionInLine, string msg, RecognitionException e) =>
            Add(line, msg);
    }
}
