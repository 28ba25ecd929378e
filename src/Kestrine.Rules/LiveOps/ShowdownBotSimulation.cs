namespace Kestrine.Rules.LiveOps;

/// <summary>
/// Fills a room with simulated players. All random numbers in it derive from the time at which the room closes, so every simulation of a
/// room gives the same result, however often it is run. Its seconds count from the opening of the room.
/// </summary>
public sealed partial class ShowdownBotSimulation
{
    public const string BOT_CLIDE_PREFIX = "bot*";

    /// <summary>
    /// For this many seconds, bots don't imitate a player who has just joined, and don't fill up a room that has just closed.
    /// </summary>
    const int GraceSecs = 15;
    const int BotsPerStepAfterClose = 2;

    readonly GameConfig gameConfig;
    readonly LiveOpsSeasonConfig seasonConfig;
    readonly AnimationCurveWeightsCache curveWeights;
    readonly LiveOpsLeaderboardEventSettings settings;
    readonly List<BotData> bots = [];
    readonly List<ShowdownPlayerEntry> aiPlayerEntries = [];

    LiveOpsLeaderboardEventTemplate? eventTemplate;
    LiveOpsLeaderboardEventMatchMakingBucket bucket = null!;
    Action<ShowdownPlayerEntry, BeatmapTemplate?>? playerScoreChanged;
    Action<ShowdownPlayerEntry>? playerStatusChanged;
    ShowdownTO room = null!;
    int durationSecs, progressedSecs;
    bool allJoined;

    public ShowdownBotSimulation(GameConfig gameConfig, LiveOpsSeasonConfig seasonConfig, AnimationCurveWeightsCache curveWeights)
    {
        this.gameConfig = gameConfig;
        this.seasonConfig = seasonConfig;
        this.curveWeights = curveWeights;
        settings = gameConfig.LiveOpsLeaderboardEventSettings;
        if (settings.botJoinMinWaitSecs < 2 || settings.botJoinMaxWaitSecs < settings.botJoinMinWaitSecs)
            throw new InvalidOperationException("Invalid botJoinMinWaitSecs or botJoinMaxWaitSecs values.");
    }

    public IReadOnlyList<ShowdownPlayerEntry> AiPlayerEntries => aiPlayerEntries;
    public BeatmapTemplate? Beatmap { get; private set; }
    public DateTime EndTime { get; private set; }
    public int NumAiPlayers => eventTemplate?.numAiPlayers ?? 0;
    public ShowdownBot? GetBotTemplateAtIndex(int index) => bots.GetArraySafe(index)?.Template;

    DateTime ProgressedTime => EndTime.AddSeconds(progressedSecs - durationSecs);

    public static bool IsBotClide(string? clide) => clide?.StartsWith(BOT_CLIDE_PREFIX, StringComparison.Ordinal) == true;

    public void Setup(
        LiveOpsLeaderboardEvent liveOpsEvent, LiveOpsLeaderboardEventMatchMakingBucket matchMakingBucket,
        Action<ShowdownPlayerEntry, BeatmapTemplate?>? scoreChanged, Action<ShowdownPlayerEntry>? statusChanged)
    {
        playerScoreChanged = scoreChanged;
        playerStatusChanged = statusChanged;
        Setup(liveOpsEvent.Template, matchMakingBucket, liveOpsEvent.LeaderboardBeatmap, liveOpsEvent.LeaderboardEndTime);
    }

    /// <summary>Sets up the simulation. Call this only once: another room needs another simulation.</summary>
    public void Setup(LiveOpsLeaderboardEventTemplate template, LiveOpsLeaderboardEventMatchMakingBucket matchMakingBucket,
        BeatmapTemplate? beatmap, DateTime endTime)
    {
        eventTemplate = template;
        bucket = matchMakingBucket;
        Beatmap = beatmap;
        EndTime = endTime;
        durationSecs = (int)(template.playActiveDuration + settings.wrapUpDuration).TotalSeconds;
        progressedSecs = -1;
    }

    /// <summary>Continues the simulation until <paramref name="timeToEnd"/> is left before the room closes.</summary>
    /// <param name="showdownTO">The room with its real players.</param>
    public void ProgressTill(TimeSpan timeToEnd, ShowdownTO? showdownTO)
    {
        if (eventTemplate == null) throw new InvalidOperationException("Call Setup() first");
        room = showdownTO ?? throw new ArgumentNullException(nameof(showdownTO), "ShowdownTO is null.");
        var target = durationSecs - (int)Math.Clamp(timeToEnd.TotalSeconds, 0, durationSecs);
        while (progressedSecs < target)
        {
            if (!allJoined) LetBotsJoin();
            foreach (var bot in bots)
                if (bot.NextActionTime <= progressedSecs) Act(bot);
            var next = FindNextStep();
            if (next <= 0) break;
            progressedSecs = next;
        }
        progressedSecs = Math.Min(progressedSecs, durationSecs);
    }

    int FindNextStep()
    {
        var next = allJoined ? -1 : progressedSecs + CreateRandom(457621).Range(settings.botJoinMinWaitSecs, settings.botJoinMaxWaitSecs);
        foreach (var bot in bots)
            if ((next < 0 || bot.NextActionTime < next) && bot.NextActionTime > progressedSecs) next = bot.NextActionTime;
        return next;
    }

    /// <summary>Adds bots: a few at the start, then one at a time, and enough to fill the room when it takes no more players.</summary>
    void LetBotsJoin()
    {
        if (room.players.Count == 0) return;
        var most = eventTemplate!.numAiPlayers;
        int joining;
        if (progressedSecs <= 0) joining = Math.Min(most, CreateRandom(42361).Range(bucket.botInitialCountMin, bucket.botInitialCountMax));
        else if (progressedSecs > (int)bucket.roomOpenDuration.TotalSeconds + GraceSecs)
        {
            var size = FixedNumberUtils.MultiplyWholeWith3dp(eventTemplate.GetNumPlayers(bucket), bucket.botFillRoomPercentAfterClose3dp);
            var missing = Math.Max(size - room.players.Count, most) - bots.Count;
            allJoined = missing < 1;
            joining = Math.Min(missing, BotsPerStepAfterClose);
        }
        else joining = bots.Count < most ? 1 : 0;
        for (; joining > 0; joining--) AddBot();
    }

    void AddBot()
    {
        if (ChooseTemplate() is not { } template) return;
        ShowdownPlayerEntry entry = new(gameConfig.Root) { clide = $"{BOT_CLIDE_PREFIX}{bots.Count}_{template.id}",
            status = new(gameConfig.Root) };
        BotData bot = new(template, entry, MorvicRandom.CreateFromLong(EndTime.Ticks + unchecked(bots.Count * 9333 + 1234)));
        aiPlayerEntries.Add(entry);
        bots.Add(bot);
        SetNextAction(bot, BotActionEnum.Emote, 7, 25);
    }

    /// <summary>
    /// Chooses a bot whose skill is similar to that of a real player. Each call takes the next real player. A bot is only used twice if
    /// there is no other.
    /// </summary>
    ShowdownBot? ChooseTemplate()
    {
        var players = room.players.FindAll(player => player.joinedTime <= ProgressedTime.AddSeconds(-GraceSecs));
        if (players.Count == 0) players = room.players;
        var skill = players.OrderBy(player => player.skillPercent3dp).ElementAt(bots.Count % players.Count).skillPercent3dp;
        var fitting = Array.FindAll(gameConfig.ShowdownBots, template => template.skillSearchStart3dp <= skill
            && skill <= template.skillSearchEnd3dp);
        var unused = Array.FindAll(fitting, template => !bots.Exists(bot => bot.Template == template));
        var choice = unused.Length > 0 ? unused : fitting;
        return choice.Length == 0 ? null : choice[CreateRandom(9873).Range(0, choice.Length)];
    }

    /// <summary>Random numbers for one purpose. They change with each bot that has joined.</summary>
    MorvicRandom CreateRandom(int purpose) => MorvicRandom.CreateFromLong(EndTime.Ticks + unchecked(bots.Count * purpose));
}
