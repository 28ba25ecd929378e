using Kestrine.Rules.Play;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Results;

namespace Gallery.Scenes;

/// <summary>A better score than ever before.</summary>
public sealed class Results : GalleryScene
{
    SongResultsScreen screen = null!;

    /// <summary>The counts have another side: what the medals take.</summary>
    public Results() => At(6.4f, () => screen.Object.Find("Counts/Panel")!.Get<UIButton>()!.OnTapped());

    public override float Duration => 7;

    public override void Build()
    {
        PlayInterface play = new(chart: 13, install: container =>
        {
            container.Bind<CacheScoreTypeNames>().Lazy();
            container.Bind<Kestrine.Screens.Rewards.RewardElementTexts>().Lazy();
            container.Bind<RhythmGameColours>().Lazy();
        });
        play.AddStage();
        screen = play.Add<SongResultsScreen>("screens/results/rhythm_game_results_screen");
        screen.OnLoaded();
        var scoring = play.Get<GameScoring>();
        scoring.ScoreTypeCounts[ScoreType.APLUS] = 143;
        scoring.ScoreTypeCounts[ScoreType.A] = 51;
        scoring.ScoreTypeCounts[ScoreType.B] = 12;
        scoring.ScoreTypeCounts[ScoreType.Miss] = 3;
        play.Get<UserBasicInfo>().RootTO.name = "Mara";
        var currencies = play.Get<GameConfig>().Currencies;
        var earned = play.Get<IRewardSystem>().CreateTransaction(RewardSource.SongEnd);
        foreach (var (currency, amount) in new[] { (0, 75), (3, 48) })
            earned.AddStep(new CurrencyTransactionStep(currencies[currency], amount, 0));
        screen.Setup(new(play.Result(play.Beatmap, 0.87f))
        {
            Score = new() { normalizedScore = 0.8746, absoluteScore = 131_190 },
            DeluxeSongNowAvailableInGachaBox = true,
            PreviousScore = new() { normalizedScore = 0.52, absoluteScore = 78_060 },
            SongCompletedData = new("", new(), null, earned, null!),
            PreviousGrade = play.Get<GradingSystem>().GetSortedGradesAscending(Kestrine.Model.Songs.BeatmapVariantType.Regular)[1],
        }, null, null, static () => { });
        screen.Enter();
    }
}

/// <summary>The picture that a player can show to others; then it is kept.</summary>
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
