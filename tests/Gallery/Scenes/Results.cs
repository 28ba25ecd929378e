using Kestrine.Rules.Play;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Friends;
using Kestrine.Screens.Results;

namespace Gallery.Scenes;

/// <summary>The results of a play with a new best score.</summary>
public class Results : GalleryScene
{
    SongResultsScreen screen = null!;

    /// <summary>Taps the panel with the counts, which turns over and shows the scores that medals require.</summary>
    public Results() => At(6.4f, () => screen.Object.Find("Counts/Panel")!.Get<UIButton>()!.OnTapped());

    public override float Duration => 7;
    protected virtual int Chart => 13;
    protected virtual double Score => 0.8746;
    protected virtual double Best => 0.52;
    protected virtual int Coins => 100;
    protected virtual SongResultType Ending => SongResultType.TotallyComplete;
    protected virtual (int, int, int, int) Hits => (143, 51, 12, 3);

    protected virtual void Prepare(PlayScreensFixture play) { }

    public override void Build()
    {
        PlayScreensFixture play = new(Chart, install: container =>
        {
            container.Bind<Kestrine.Game.Widgets.Currencies.FlyingCurrencies>().Lazy();
            container.Bind<KestrinePooling>().Lazy();
            container.Bind<CacheScoreTypeNames>().Lazy();
            container.Bind<Kestrine.Screens.Rewards.RewardElementTexts>().Lazy();
            container.Bind<RhythmGameColours>().Lazy();
            container.Bind<Kestrine.Game.Delivery.BeatmapDataAssetsLoader>().Lazy();
        });
        Prepare(play);
        play.AddStage();
        screen = play.Add<SongResultsScreen>("screens/results/rhythm_game_results_screen");
        screen.OnLoaded();
        var scoring = play.Get<GameScoring>();
        (scoring.ScoreTypeCounts[ScoreType.APLUS], scoring.ScoreTypeCounts[ScoreType.A], scoring.ScoreTypeCounts[ScoreType.B],
            scoring.ScoreTypeCounts[ScoreType.Miss]) = Hits;
        play.Get<UserBasicInfo>().RootTO.name = "Mara";
        var currencies = play.Get<GameConfig>().Currencies;
        var earned = play.Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        foreach (var (currency, amount) in new[] { (0, Coins), (3, Score > 0.2 ? 48 : 0) })
            earned.AddStep(new CurrencyTransactionStep(currencies[currency], amount, 0));
        screen.Setup(new(play.Result(play.Beatmap, (float)Score, Ending))
        {
            Score = ScoreFor(Score),
            DeluxeSongNowAvailableInGachaBox = Score > 0.8,
            PreviousScore = ScoreFor(Best),
            SongCompletedData = new("", new(), null, earned, null!),
            PreviousGrade = Best < 0.2 ? null
                : play.Get<GradingSystem>().GetSortedGradesAscending(Kestrine.Model.Songs.BeatmapVariantType.Regular)[1],
        }, null, null, static () => { });
        screen.Enter();

        BeatmapScore ScoreFor(double part) => new()
        {
            normalizedScore = part,
            absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                part, play.Beatmap.GetDifficulty()!, play.Get<GameConfig>()),
        };
    }
}

/// <summary>
/// The results of a deluxe song. The labels for its difficulty and for deluxe fit between two medals, and between the season points that
/// fly out of these medals.
/// </summary>
public sealed class ResultsOfDeluxeSong : Results
{
    protected override int Chart => 16;
}

/// <summary>The results of a play with more misses than hits. The earlier best score is marked right beside the new one.</summary>
public sealed class ResultsOfBadPlay : Results
{
    protected override double Score => 0.1;
    protected override double Best => 0.11;
    protected override (int, int, int, int) Hits => (12, 20, 16, 95);
}

/// <summary>The results of a song without a single hit, which earns nothing.</summary>
public sealed class ResultsWithoutHit : Results
{
    protected override double Score => 0;
    protected override int Coins => 0;
    protected override (int, int, int, int) Hits => (0, 0, 0, 143);
}

/// <summary>The results after the player has ended a tour's song early, so that its points don't count.</summary>
public sealed class ResultsOfEndedTourSong : Results
{
    protected override double Score => 0.31;
    protected override SongResultType Ending => SongResultType.Fail;

    protected override void Prepare(PlayScreensFixture play) =>
        play.Get<GameSetup>().AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate(play.Get<GameConfig>().Root);
}

/// <summary>
/// The results while all boxes are full: the player must open one before playing again. The new medal flies to its place.
/// </summary>
public sealed class ResultsWithFullBoxes : Results
{
    protected override void Prepare(PlayScreensFixture play)
    {
        Gallery.Play.HardGateConfig.Close(play.Context.Container);
        var config = play.Get<GameConfig>();
        foreach (var grade in config.Grades) grade.flyingCurrenciesToHolder = config.Currencies[0].flyingCurrenciesMediumPile;
    }
}

/// <summary>The dialog in which a player confirms that their score is sent to friends.</summary>
public sealed class ResultsShared : Shop
{
    ShareConfirmDialog? dialog;

    public override float Duration => 3;

    public override void Update(float time)
    {
        if (time < 0.9f || dialog) return;
        var beatmap = Config.SongConfig.Beatmaps.Last(static song => song.BeatmapVariantReference?.Difficulty != null);
        Session<VantorFactory>().InstantiateUIDialog<ShareConfirmDialog>(
            Config.GameConfig.UIConfig.Screens.FriendShareScoreDialog, made => dialog = made);
        Await(() => dialog);
        dialog!.Setup(beatmap, new() { normalizedScore = 0.8746, absoluteScore = 87_460 }, null);
        dialog.Enter();
    }
}
