using Gallery.Play;
using Kestrine.Rules.Play;
using Quillon.Serialisation;
using Vantor;

namespace Kestrine.Screens.Tests.Play;

/// <summary>A stage with the game's own configuration, one of its songs, and the services that the screens of a play need.</summary>
sealed class PlayScreensStage : IDisposable
{
    readonly PlayFixture play = new();
    readonly Stage stage;

    public PlayScreensStage(Action<DiVantorContainer>? bind = null)
    {
        _ = new LangConfigHandle(play.Root, new()).Data;
        Beatmap = Songs.Beatmaps.First(beatmap => beatmap.idLabel.StartsWith("glass_tides"));
        Setup.BeatMap = Beatmap;
        stage = new(container =>
        {
            play.BindTo(container);
            container.Bind<ConfigHandle<GameConfig>>().FromInstance(play.ConfigHandle);
            container.Bind<SongConfig>().FromInstance(Songs);
            container.Bind<Signal<ShowPopupWithButtonsEvent>>();
            container.Bind<Kestrine.Game.Delivery.IStreamableImageController>().From<Kestrine.Game.Delivery.ShippedImages>();
            container.Bind<AppStateMonitor>().Lazy();
            container.Bind<Kestrine.Screens.Payments.BuyingHelper>().Lazy();
            container.Bind<CacheScoreTypeNames>().Lazy();
            container.Bind<Kestrine.Screens.Rewards.RewardElementTexts>().Lazy();
            container.Bind<RhythmGameColours>().Lazy();
            container.Bind<Kestrine.Game.Delivery.BeatmapDataAssetsLoader>().Lazy();
            container.Bind<MissedFeedbackController>().Lazy();
            play.BindRulesTo(container);
            bind?.Invoke(container);
        });
        stage.Get<BeatmapInstance>().SetupWithBeatmap(Beatmap);
        stage.Get<GameScoring>().Initialise();
    }

    public GameConfig Config => play.Config;
    public SongConfig Songs => play.Songs;
    public GameSetup Setup => play.Setup;
    public BeatmapTemplate Beatmap { get; }

    public T Get<T>() => stage.Get<T>();
    public void Frames(int count = 1) => stage.Frames(count);
    public bool Until(Func<bool> condition) => stage.Until(condition);

    public T Add<T>(string template) where T : Component => Add<T>(Assets.Load<Template>("screens/" + template)!);

    public T Add<T>(Template template) where T : Component
    {
        var added = stage.Factory.InstantiateFromPrefab<T>(template.Original, stage.Canvas.HudLayer.Object)!;
        if (added is UIScreen screen) screen.OnLoaded();
        stage.Frames();
        return added;
    }

    public void Dispose() => stage.Dispose();
}
