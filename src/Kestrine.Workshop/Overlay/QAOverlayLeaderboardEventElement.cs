using System.Globalization;
using System.Text;
using Kestrine.Game.Social;
using Kestrine.Rules.Execution;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Play;
using Kestrine.Rules.Tools;
using Kestrine.Screens.Showdown;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel for the showdown: the player's room, skill and score.</summary>
public sealed class QAOverlayLeaderboardEventElement : QAOverlayElement
{
    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly LiveOpsSeasonConfig seasonConfig = null!;
    [Inject] readonly LiveOpsCallingCardsConfig callingCardsConfig = null!;
    [Inject] readonly LiveOpsProfileIconConfig profileIconConfig = null!;
    [Inject] readonly NameGen nameGen = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly LiveOpsLeaderboardEventsClient leaderboardEventsClient = null!;
    [Inject] readonly SkillRatingCalculator skillRatingCalculator = null!;
    [Inject] readonly AnimationCurveWeightsCache animationCurveWeights = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly ICoroutineRunner runner = null!;

    TamberText skills = null!, active = null!, botScores = null!;
    InputField skillField = null!;
    ToolNumberField scoreField = null!;

    LiveOpsLeaderboardEvent? LeaderboardEvent => liveOpsEvents.FindAnyTyped<LiveOpsLeaderboardEvent>();

    IEnumerable<SongDifficulty> Difficulties =>
        new[]
        {
            gameConfig.CommonDefines.NormalDifficulty, gameConfig.CommonDefines.HardDifficulty, gameConfig.CommonDefines.ExtremeDifficulty,
        }.OfType<SongDifficulty>();

    protected override void Setup(ToolList controls)
    {
        active = controls.Status();
        skills = controls.Status();
        skillField = controls.TextField("Skill, 0 to 1");
        var row = controls.Row();
        foreach (var difficulty in Difficulties) row.Button("Set " + difficulty.idLabel, () => SetSkill(difficulty));
        scoreField = controls.NumberField("Score in the room");
        controls.Button("Set the score", SetScore);
        controls.Button("What the bots will reach", ShowBotScores);
        botScores = controls.Status();
        controls.Button("The next spin wins the grand prize", cheatUtils.SetNextSpinAsGrandPrize);
    }

    protected override void Refresh()
    {
        StringBuilder text = new();
        foreach (var difficulty in Difficulties)
        {
            var skill = skillRatingCalculator.CalculateSkillRatingQuartileForSongLeaderboardEvent3dp(null, difficulty);
            text.Append(difficulty.idLabel).Append(" Skill: ").Append(Fraction(skill)).Append('\n');
        }
        skills.SetLocalisedText(text.ToString().TrimEnd());
        if (LeaderboardEvent is { } running) scoreField.Text = running.BestScoreInt.ToString(CultureInfo.CurrentCulture);
    }

    static string Fraction(int thousandths) => (thousandths / 1000f).ToString("0.0##", CultureInfo.CurrentCulture);

    protected override void OnUpdate() =>
        active.SetLocalisedText(LeaderboardEvent is { } running ? Describe(running) : "No showdown is on.");

    string Describe(LiveOpsLeaderboardEvent running)
    {
        var text = $"Segment: {running.GetSegmentIndexNow()} of {running.Template.segments.Length}";
        if (!running.InAnActiveLeaderboard) return text;
        var room = leaderboardEventsClient.GetDataProvider(running).Room;
        var own = room?.players.Find(entry => entry.clide == playerData.Clide);
        return $"{text}\n{running.LeaderboardId}\nBucket: [{room?.bucket?.idLabel ?? "???"}]"
            + (own == null ? " unknown skill." : $" Skill: [{Fraction(own.skillPercent3dp)}]") + "\n" + running.LeaderboardBeatmap?.idLabel;
    }

    /// <summary>Overrides the player's skill. Any other text than a number from 0 to 1 removes the override.</summary>
    void SetSkill(SongDifficulty difficulty)
    {
        if (!float.TryParse(skillField.Text, NumberStyles.Float, CultureInfo.CurrentCulture, out var skill) || skill is not (>= 0 and <= 1))
        {
            skill = -1;
            skillField.Text = "";
        }
        Cheat(CheatType.LeaderboardEvent_SetSkill, (int)difficulty.id, (int)MathF.Round(skill * 1000));
        runner.StartCoroutine(cheatUtils.FlushAuditsAndRpcs());
        Refresh();
    }

    void SetScore()
    {
        if (LeaderboardEvent is not { } running) cheats.Say("No showdown is on.");
        else if (!scoreField.TryRead(out var score) || score <= 0) scoreField.Text = "";
        else
        {
            Cheat(CheatType.LeaderboardEvent_SetScore, score);
            leaderboardEventsClient.GetDataProvider(running).OnUserScoreChanged();
            runner.StartCoroutine(cheatUtils.FlushAuditsAndRpcs());
            Refresh();
        }
    }

    void ShowBotScores()
    {
        if (LeaderboardEvent is not { } running || leaderboardEventsClient.GetDataProvider(running).Room is not { bucket: { } bucket } room)
        {
            cheats.Say("The player is in no room.");
            return;
        }
        ShowdownBotSimulation simulation = new(gameConfig, seasonConfig, animationCurveWeights);
        simulation.Setup(running, bucket, null, null);
        simulation.ProgressTill(TimeSpan.Zero, room);
        BotProfileGen profiles = new(
            nameGen, callingCardsConfig, profileIconConfig, seasonConfig, featureFlags, running.LeaderboardEndTime);
        var bots = simulation.AiPlayerEntries.Select((entry, i) =>
            (Name: profiles.GetBotName(i), Score: ShowdownUtils.GetTotalScore(entry), simulation.GetBotTemplateAtIndex(i)?.idLabel));
        botScores.SetLocalisedText(string.Join('\n',
            bots.OrderByDescending(static bot => bot.Score).Select(static bot => $"{bot.Name}\t{bot.Score}\t{bot.idLabel}")));
    }
}
