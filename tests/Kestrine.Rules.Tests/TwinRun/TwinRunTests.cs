/*
 * Runs the same random commands for two players and compares them after each step. Each Player has
 * its own configuration, profile and RandomAudits, made from the same seed. Begin starts the
 * session, season and events, then each Run executes one command and returns an Outcome with
 * error, events and profile as text. Describe turns events into text that can be compared across
 * the two object graphs. Any difference points to state outside the profile or to something that
 * isn't deterministic.
 */
using System.Collections;
using Kestrine.Rules.Tests.Shop;
using Quillon.Serialisation;

namespace Kestrine.Rules.Tests.TwinRun;

/// <summary>
/// Device and server run the same commands on copies of one profile, and must get the same result. Here, one player keeps the game open and
/// the other reloads it before each command: what the rules cache beside the profile must make no difference.
/// </summary>
public sealed class TwinRunTests : IDisposable
{
    const int Commands = 300;

    /// <summary>
    /// The flag is static, so it outlives the test object and has to be set back in Dispose.
    /// </summary>
    public TwinRunTests() => MorvicEnvironment.IsDebug = true;

    public void Dispose() => MorvicEnvironment.IsDebug = false;

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    public void The_same_commands_have_the_same_effect_even_if_the_profile_is_reloaded_before_each(int seed)
    {
        // Both players need the same seed, since they draw their commands separately and must get
        // the same ones.
        Player living = new(seed), reloaded = new(seed);
        Assert.Equal(living.Begin(), reloaded.Begin());
        var successes = 0;
        for (var i = 0; i < Commands; i++)
        {
            // Only this player reloads. If both did, a stale cache would affect neither, and the
            // test would show nothing.
            reloaded.Reload();
            var outcome = living.Run();
            Assert.Equal(outcome, reloaded.Run());
            if (outcome.Error == 0) successes++;
        }
        // Refused commands change nothing and so prove little. At least 100 of the 300 must
        // succeed for the comparison to mean something.
        Assert.InRange(successes, Commands / 3, Commands);
    }

    /// <summary>
    /// Holds just texts and a number, so that the equality of records compares contents. The
    /// command's name shows in a failure which command made the difference.
    /// </summary>
    sealed record Outcome(string Command, int Error, string Events, string Profile);

    sealed class Player : ShopTest
    {
        readonly RandomAudits audits;
        /// <summary>
        /// The profile as of the last Save. Run compares against it to see whether a refused
        /// command changed anything.
        /// </summary>
        byte[] saved = [];

        /// <summary>Fills the configuration with some of everything that a command may touch.</summary>
        public Player(int seed)
        {
            // The commands are created with this player's own root, so the records in them belong
            // to the same data as the configuration.
            audits = new(Root, seed);
            Config.LocalisedCampaignMappings = [new(Root) { id = "everywhere", Campaign_id = "world" }];
            SongDifficulty easy = new(Root) { id = 1, idLabel = "easy" };
            Songs.SongDifficulties = [easy];
            // Each song gets a variant with its own id, which the loop below uses to connect the
            // two.
            Songs.BeatmapVariants = [.. Beatmaps.Select(beatmap => new BeatmapVariant(Root) { id = beatmap.id, Difficulty = easy,
                MaxScore = 1000, NumStars = 3 })];
            foreach (var beatmap in Beatmaps) beatmap.BeatmapVariantReference_id = beatmap.id;
            Config.TopOfFunnelConfig.DisplayScoresForDifficulty = [new(Root) { Difficulty = easy, MaxScore = 100_000 }];
            Config.TopOfFunnelConfig.RewardForCheckPointReached = [new CurrencyRewardTemplate(Root) { Currency = Soft, Amount = 60 }];
            // The grades need 0.2, 0.4, 0.6, 0.8 and 1.0 of the full score.
            Config.Grades = [.. Enumerable.Range(1, 5).Select(rank => new Grade(Root)
            {
                id = (uint)rank, rank = rank, starsForAchievingGrade = rank,
                    requiredScoreFractions = [new(Root) { Difficulty = easy, RequiredScoreFraction = rank / 5f }],
            })];
            // Random uint ids run from 1 to 5. With four flags and three counters, commands also
            // meet ids that don't exist. Flags 3 and 4 count as set when the introduction is
            // skipped, and flag 4 differs in being kept per session.
            Config.FtueFlags = [.. Enumerable.Range(1, 4).Select(id => new FtueFlag(Root) { id = (uint)id, FtueSkippedValue = id > 2,
                PerSessionClientOnly = id == 4 })];
            Config.FtueCounters = [.. Enumerable.Range(1, 3).Select(id => new FtueCounter(Root) { id = (uint)id, ftueSkippedValue = id })];
            Config.Emojis = [.. Enumerable.Range(1, 5).Select(id => new EmojiTemplate(Root) { id = (uint)id })];
            Config.GameHubGiftables = [.. Enumerable.Range(0, 12).Select(id => new GameHubGiftableTemplate(Root) { id = (uint)id })];
            Root.GetDb<LiveOpsCallingCardsConfig>()!.CallingCards =
                [.. Enumerable.Range(1, 5).Select(id => new CallingCardTemplate(Root) { id = (uint)id })];
            Root.GetDb<LiveOpsProfileIconConfig>()!.LiveOpsProfileIcons =
                [.. Enumerable.Range(1, 5).Select(id => new LiveOpsProfileIconTemplate(Root) { id = (uint)id })];
            Root.GetDb<LiveOpsTrackSkinConfig>()!.LiveOpsTrackSkins =
                [.. Enumerable.Range(1, 5).Select(id => new LiveOpsTrackSkinTemplate(Root) { id = (uint)id })];
            AddEvents(easy);
        }

        /// <summary>Adds a running season, and one event of each kind.</summary>
        void AddEvents(SongDifficulty easy)
        {
            var flags = Config.FeatureFlags;
            // The four features share one flag object. Its single match has no conditions, which
            // switches them on for the player.
            flags.SeasonsEnabled = flags.LiveOpsEventsEnabled = flags.LiveOpsTotaliserEvent = flags.SongLeaderboardLiveOpsEvent =
                new(Root) { matches = [new(Root)] };
            CurrencyDefinition points = new(Root) { id = 4, idLabel = "points" }, tickets = new(Root) { id = 5, idLabel = "tickets" };
            // Adds to the currencies of the base class instead of replacing them, since Soft and
            // Hard are still used in prices and rewards.
            Config.Currencies = [.. Config.Currencies, points, tickets];
            CurrencyRewardTemplate gems = new(Root) { Currency = Hard, Amount = 30 };
            Config.SeasonSettings.pointsCurrency = points;
            // Prices are kept at 1 here and below, so that random purchases are often affordable
            // and get past the check of the balance.
            Config.SeasonSettings.skipLevelCost = new(Root) { currency = Hard, amount = 1 };
            // Each grade gives 40 points and the levels are 50 apart, so two finished songs are
            // enough to pass the first step.
            Config.SeasonSettings.pointsMapping = [.. Config.Grades.Select(grade => new DifficultyGradeAndValue(Root) { Difficulty = easy,
                Grade = grade, Value = 40 })];
            // Run moves the time on by one minute, so 300 commands take five hours. The season and
            // the shuffle event last longer than that. The showdown ends after two hours and the
            // totaliser after three, so commands also meet events that have ended.
            DateTime start = Now.AddDays(-1), end = Now.AddDays(2);
            var levels = Enumerable.Range(0, 6).Select(i => new LiveOpsSeasonLevel(Root) { pointsRequired = i * 50, freeReward = gems,
                premiumReward = gems });
            Root.GetDb<LiveOpsSeasonConfig>()!.Seasons = [new(Root) { id = 1, idLabel = "season", enabled = true, startTime = start,
                endTime = end, levels = [.. levels] }];

            LiveOpsEventSongSelectionGroup group = new(Root) { id = 1 };
            // With a single group in the set, the choice of group is certain and only the songs in
            // it can vary.
            LiveOpsEventSongSelectionGroupSet groups = new(Root) { id = 1, selections = [new(Root) { selectionGroup = group,
                weighting = 1 }] };
            Config.LiveOpsEventSongSelectionGroups = [group];
            Config.LiveOpsEventSongSelectionGroupSets = [groups];
            var totaliser = Config.LiveOpsTotaliserEventSettings;
            (totaliser.ftueFirstSongRefreshFreeFlagUsed, totaliser.gemPointsBoostMultiplier, totaliser.gemPointsBoostCost) =
                (Config.FtueFlags[0], 2, 1);
            Config.LiveOpsLeaderboardEventSettings.buySpinCountAndCosts = [new(Root) { count = 1, price = 1 }];
            LiveOpsLeaderboardEventSegement segment =
                new(Root) { beatmaps = [.. Beatmaps.Select(beatmap => new LiveOpsLeaderboardEventBeatmapSet(Root) { beatmap = beatmap,
                buyCost = 1 })] };
            // The ids 1 to 3 lie within the range of random ids, so commands can hit a real event,
            // while 4 and 5 are unknown.
            Root.GetDb<LiveOpsEventConfig>()!.LiveOpsEvents =
            [
                new LiveOpsSongShuffleEventTemplate(Root) { id = 1, idLabel = "shuffle", startTime = start, endTime = end,
                    repeatDuration = TimeSpan.FromHours(1), numSongs = 3, numPlays = 3 },
                new LiveOpsLeaderboardEventTemplate(Root)
                {
                    id = 2, idLabel = "showdown", startTime = start, endTime = Now.AddHours(2), segments = [segment], initialTickets = 5,
                    spinTicketCost = new(Root) { currency = tickets, amount = 1 },
                    gachaRewards = new(Root) { repeatableTiers = [new(Root) { weight = 1, rewards = [gems] }] },
                },
                new LiveOpsTotaliserEventTemplate(Root)
                {
                    id = 3, idLabel = "totaliser", startTime = start, endTime = Now.AddHours(3),
                        refreshDuration = TimeSpan.FromMinutes(30), singleSongSwapGemCost = 1, refreshAllSongsGemCost = 1,
                    songSelectionCriteria = new(Root) { numSongs = 3, selectionGroupSet = groups },
                    rewards = [.. Enumerable.Range(1, 5).Select(i => new TotaliserReward(Root) { countRequired = i * 3, reward = gems })],
                },
            ];
        }

        /// <summary>
        /// Hides the method of the base class. The session must come first, then the season and
        /// events, which need a player who is in the game. Saving comes last, so that the first Run
        /// has a state to compare with.
        /// </summary>
        public new string Begin()
        {
            Assert.True(StartSession().IsSuccessful);
            Do(new Season_UpdateSeason_MorvicAudit());
            foreach (var template in Root.GetDb<LiveOpsEventConfig>()!.LiveOpsEvents)
                Do(new LiveOpsEvent_Start_MorvicAudit { eventToStart = template });
            return Convert.ToHexString(Save());
        }

        /// <summary>
        /// Hides the inherited method with a public one, so that the enclosing test can decide when
        /// to reload.
        /// </summary>
        public new void Reload() => base.Reload();

        /// <summary>Runs a random command, which must either succeed or leave the profile unchanged.</summary>
        public Outcome Run()
        {
            // Time moves before the command and by the same step for both players, so that
            // anything which depends on the clock stays equal.
            Now = Now.AddMinutes(1);
            // Without this, the outcome would also contain events of earlier commands or of the
            // reload.
            Events.Clear();
            var audit = audits.Next();
            // A random song would hardly ever be the one that is being played.
            if (audit is RhythmGameEnded_MorvicAudit end && Profile.activeRhythmGame is { } play) end.song_id = play.song_id;
            var error = Try(audit);
            // The saved bytes are older than the reload, so for the reloading player this also
            // shows that loading and saving again gives the same bytes.
            if (error != 0)
                Assert.True(
                    Profile.ToBytes().AsSpan().SequenceEqual(saved),
                    $"{audit.GetType().Name} refused with {error}, but changed the profile");
            // The events are described before Save renews the bytes that the next refused command
            // is compared with.
            return new(audit.GetType().Name, error, string.Join('\n', Events.Where(IsAboutThePlayer).Select(Describe)),
                Convert.ToHexString(Save()));
        }

        /// <summary>
        /// Whether both players must get the event. Changes in the shop are left out, since they are found by comparing cached items, which
        /// a reload drops.
        /// </summary>
        static bool IsAboutThePlayer(object logicEvent) => logicEvent is not ShopSystemItemsUpdatedEvent;

        int Try(MorvicCmdAudit audit)
        {
            try
            {
                // A command refused by the rules returns its error code here and doesn't throw.
                return Execute(audit).Error;
            }
            // The rules throw this for arguments that no screen would ever send. Any other exception fails the test.
            catch (ArgumentException refusal) when (refusal is not ArgumentOutOfRangeException)
            {
                return MorvicErrorCodes.ExceptionWasThrown;
            }
        }

        /// <summary>
        /// Keeps the bytes for the next comparison and returns them, so the outcome and the
        /// baseline can't differ.
        /// </summary>
        byte[] Save() => saved = Profile.ToBytes();
    }

    /// <summary>
    /// The order of the cases matters. A string is also a sequence and would be split into
    /// characters, so it comes before IEnumerable. Records are compared by their serialised bytes,
    /// since the two players never share objects. Structs of the game are taken apart into their
    /// properties, without indexers, which need an argument. Enums are kept out of that and are
    /// formatted like numbers, in the invariant culture, so that the machine's language has no
    /// influence.
    /// </summary>
    static string Describe(object? value) => value switch
    {
        null => "null",
        string text => text,
        ProtoItem record => record.GetType().Name + Convert.ToHexString(record.ToBytes()),
        Transaction transaction => Describe(transaction.TransactionTo),
        TransactionStep step => Describe(step.BaseStepTO),
        MorvicAnalyticEvent report => report.EventType + Describe(report.Attributes),
        IEnumerable items => $"[{string.Join(", ", items.Cast<object?>().Select(Describe))}]",
        System.ValueType when value.GetType().Namespace?.StartsWith("Kestrine", StringComparison.Ordinal) == true
        && !value.GetType().IsEnum =>
            value.GetType().Name + Describe(value.GetType().GetProperties().Where(property => property.GetIndexParameters().Length == 0)
                .Select(property => property.GetValue(value))),
        IFormattable number => number.ToString(null, System.Globalization.CultureInfo.InvariantCulture),
        _ => value.GetType().Name,
    };
}
