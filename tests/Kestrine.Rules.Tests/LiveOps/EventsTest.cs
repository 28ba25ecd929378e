/*
 * Builds the game that the event tests share and offers the steps they have in common. The
 * constructor fills the configuration and sets the clock to ten o'clock on the season's first day;
 * a derived class adds its events and then calls Begin or BeginInSeason. After that a test moves
 * Now forward and calls UpdateEvents, which ends and starts events through the same commands that
 * tests also issue one by one. Request does the same for calls that need an answer, and StartPlay
 * and Play run songs with or without an event.
 */
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.LiveOps;

/// <summary>
/// The small game of <see cref="BoxesTest"/> with a season of four weeks, and settings for events. Days are counted from a Monday.
/// </summary>
public abstract class EventsTest : BoxesTest
{
    protected static readonly DateTime Monday = new(2026, 12, 21, 0, 0, 0, DateTimeKind.Utc);

    protected readonly CurrencyDefinition SeasonPoints, Tickets, EventPoints, Boosters;
    protected readonly SongDifficulty Easy;
    protected readonly Grade Bronze, Gold;
    protected readonly LiveOpsSeasonTemplate Season;

    protected EventsTest(int songCount = 8) : base(songCount)
    {
        SeasonPoints = new(Root) { id = 11, idLabel = "season" };
        Tickets = new(Root) { id = 12, idLabel = "tickets" };
        EventPoints = new(Root) { id = 13, idLabel = "event" };
        Boosters = new(Root) { id = 14, idLabel = "boosters" };
        Config.Currencies = [Soft, Hard, Stars, SeasonPoints, Tickets, EventPoints, Boosters];
        var flags = Config.FeatureFlags;
        // The four features share one flag object with a single match that sets no conditions.
        // Setting one of these properties to null switches off that feature alone, since the
        // others still hold the object.
        flags.SeasonsEnabled = flags.LiveOpsEventsEnabled = flags.LiveOpsTotaliserEvent = flags.SongLeaderboardLiveOpsEvent =
            new(Root) { matches = [new(Root)] };

        Easy = new(Root) { id = 1, idLabel = "easy" };
        Songs.SongDifficulties = [Easy];
        Songs.BeatmapVariants = [new(Root) { id = 1, Difficulty = Easy }];
        foreach (var beatmap in Beatmaps) beatmap.BeatmapVariantReference = Songs.BeatmapVariants[0];
        Config.TopOfFunnelConfig.DisplayScoresForDifficulty = [new(Root) { Difficulty = Easy, MaxScore = 1000 }];
        // With the maximum of 1000 above, Bronze starts at 100 points and Gold at 900. The default
        // score of 500 in Play is therefore Bronze and worth 10 season points by the mapping
        // below.
        Bronze = new(Root) { id = 1, rank = 1, idLabel = "bronze", requiredScoreFractions = [new(Root) { Difficulty = Easy,
            RequiredScoreFraction = 0.1f }] };
        Gold = new(Root) { id = 3, rank = 3, idLabel = "gold", requiredScoreFractions = [new(Root) { Difficulty = Easy,
            RequiredScoreFraction = 0.9f }] };
        Config.Grades = [Bronze, Gold];

        Config.SeasonSettings.pointsCurrency = SeasonPoints;
        Config.SeasonSettings.skipLevelCost = CurrencyAmounts(Hard, 30);
        Config.SeasonSettings.pointsMapping = [new(Root) { Difficulty = Easy, Grade = Bronze, Value = 10 },
            new(Root) { Difficulty = Easy, Grade = Gold, Value = 50 }];
        Season = CreateSeason(1, Monday, Monday.AddDays(28));
        Root.GetDb<LiveOpsSeasonConfig>()!.Seasons = [Season];
        Now = Monday.AddHours(10);
    }

    protected BaseLiveOpsEventTemplate[] LiveOpsEvents { set => Root.GetDb<LiveOpsEventConfig>()!.LiveOpsEvents = value; }

    protected CurrencyAmountTO CurrencyAmounts(CurrencyDefinition currency, int amount) =>
        new(Root) { currency = currency, amount = amount };
    protected CurrencyRewardTemplate Reward(CurrencyDefinition currency, int amount) => new(Root) { Currency = currency, Amount = amount };

    /// <summary>
    /// Creates a season with levels at 0, 100, 250, 450 and 700 points. Each level gives a gem for free, and ten with the pass.
    /// </summary>
    protected LiveOpsSeasonTemplate CreateSeason(uint id, DateTime start, DateTime end) => new(Root)
    {
        id = id, idLabel = $"season{id}", enabled = true, startTime = start, endTime = end,
        levels = [.. new[] { 0, 100, 250, 450, 700 }.Select(points => new LiveOpsSeasonLevel(Root) { pointsRequired = points,
        freeReward = Reward(Hard, 1), premiumReward = Reward(Hard, 10) })],
    };

    protected void BeginInSeason()
    {
        Begin();
        // Begin alone leaves the player without a season, and the daily event isn't scheduled
        // until there is one.
        if (Get<UserSeasons>().ShouldChangeSeasonNow()) Do(new Season_UpdateSeason_MorvicAudit());
    }

    /// <summary>Does what the events' screens do: ends events that are over, and starts those that may run.</summary>
    protected void UpdateEvents()
    {
        // The game's clock goes on between commands.
        Context.Time.ExecutionTimestamp = Now;
        var events = Get<UserLiveOpsEvents>();
        // Ending comes before starting because each run of a repeating event has the same
        // template: as long as yesterday's run is found, today's isn't started. ToList finishes
        // the query before the first command is executed.
        foreach (var over in events.ActiveEvents.Where(liveOpsEvent => liveOpsEvent.CanEndEventNow()).ToList())
            Do(new LiveOpsEvent_End_MorvicAudit { eventToEnd = over.BaseTemplate });
        // An event is started only if more than its minimum time is left; with exactly the minimum
        // it is passed over.
        foreach (var (template, _, end) in Get<LiveOpsEventSchedules>().CalculateGamesAtTime(Now))
            if (events.Find(template) == null && end - Now > Get<LiveOpsEventTypesMapping>()
                .GetFromTemplate(template)!.GetMinTimeRequiredToStartEvent(template))
                Do(new LiveOpsEvent_Start_MorvicAudit { eventToStart = template });
    }

    protected MorvicResult Request(MorvicRpcRequest request)
    {
        request.timestamp = Now;
        // The answer is handled only if the request itself is accepted. The callback then
        // overwrites result, so the caller gets the error of the step that failed, or the success
        // of the last one.
        var result = Context.CmdsExecuter.ExecuteRpcRequest(Context, request);
        if (result.IsSuccessful)
            Context.CmdsExecuter.GenerateResponse(Context, request, answer => result = Context.CmdsExecuter.ExecuteRpcResponse(Context,
                request, answer.Response!));
        return result;
    }

    protected void StartPlay(BeatmapTemplate song, BaseLiveOpsEventTemplate? template = null) =>
        Do(new RhythmGameStarted_MorvicAudit(Root) { song = song, uniqueId = "play", associatedLiveOpsEvent = template });

    /// <summary>
    /// The score counts out of 1000, so 500 gives a normalized score of 0.5; the divisor is a
    /// double because whole numbers would give 0.
    /// </summary>
    protected void Play(BeatmapTemplate song, BaseLiveOpsEventTemplate? template = null, int score = 500, int eventPoints = 0)
    {
        StartPlay(song, template);
        Do(new RhythmGameEnded_MorvicAudit(Root)
        {
            song = song, resultType = SongResultType.TotallyComplete,
                score = new(Root) { normalizedScore = score / 1000d, absoluteScore = score }, eventPoints = eventPoints,
        });
    }
}
