using Vantor;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>
/// Everything that a screen needs: the engine with an app context, its canvas and texts. Tests run the frames themselves.
/// </summary>
sealed class Stage : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly DiContext context;

    [System.Runtime.CompilerServices.ModuleInitializer]
    internal static void Prepare() => Config.ReadFromContent();

    public Stage(Action<DiVantorContainer>? install = null)
    {
        Engine.Start(platform);
        Shell.GameTemplates.Register();
        Time.Step = 1 / 60.0;
        Texts = new LangConfig
        {
            languages = [Language("en", "en-GB"), Language("de", "de-DE")],
            translations = [Text("ok", "OK", "Gut"), Text("hello", "Hello", "Hallo"), Text("english-only", "Only here", null),
                Text("days", "[time] days", "[time] Tage")],
        };
        TamberLang.Init(Texts, new MemoryPrefsStorage(), () => "en");
        context = DiContext.Create<DiContext>("App", [new DiInstallerCallback(container =>
        {
            container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
            container.Bind<EventBus>();
            container.BindCanvas();
            container.Bind<UIContainer>();
            container.Bind<ScreenManager>();
            container.Bind<Signal<LocalisationChangedEvent>>();
            install?.Invoke(container);
        })]);
    }

    public LangConfig Texts { get; }
    public GameCanvas Canvas => Get<GameCanvas>();
    public InteractionLocker Locker => Get<InteractionLocker>();
    public VantorFactory Factory => Get<VantorFactory>();
    public ScreenManager Screens => Get<ScreenManager>();
    public DiVantorContainer Container => context.Container;

    public T Get<T>() => context.Container.Resolve<T>()!;

    public void Frames(int count = 1) => EngineFrames.Pass(count);

    public bool Until(Func<bool> condition) => Eventually.Comes(condition, Engine.Frame);

    public void Type(string text) => platform.Send(new(PlatformEventKind.Text, 0, Text: text));

    public void Tap(Component on)
    {
        var area = on.Rect.ScreenArea;
        var at = area.Min + area.Size / 2;
        Input.Inject(1, TouchPhase.Began, at);
        Frames(2);
        Input.Inject(1, TouchPhase.Ended, at);
        Frames(2);
    }

    static LanguageConfig Language(string id, string culture) =>
        new() { id = id, transifexId = id, enabled = true, defaultCulture = culture };

    static Translation Text(string id, string english, string? german) => new()
    {
        id = id,
        translations = [new() { key = "en", value = english },
            .. german is null ? (LangStrings[])[] : [new() { key = "de", value = german }]],
    };

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }
}
