/*
 * Runs the game's rules without a screen and times them on a profile that has grown for a year.
 * The nested Player holds the profile, the rules' context and its own clock. StartSession turns
 * the profile into bytes and back and builds a new context, and GetAllSongs and Play execute
 * commands in that context, so a session has to come first. Run plays all days, then measures
 * fifty session starts and fifty song ends.
 */
using System.Diagnostics;
using Kestrine.Model.App;
using Kestrine.Model.Commands;
using Kestrine.Model.Cosmetics;
using Kestrine.Model.LiveOps;
using Kestrine.Model.Play;
using Kestrine.Model.Player;
using Kestrine.Model.Songs;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Session;
using Quillon.Base.Logging;
using Quillon.Serialisation;

namespace Bench;

/// <summary>
/// Simulates a year of a player who plays ten songs every day. Then measures the start of a session, the end of a song, and the size of the
/// save.
/// </summary>
static class RulesBench
{
    const int Days = 365, SongsADay = 10, Runs = 50;

    public static void Run(string[] options)
    {
        Logger.Init([]);
        Kestrine.Game.Configuration.Config.ReadFromContent();
        Player player = new();
        for (var day = 0; day < Days; day++)
        {
            player.StartSession();
            // Once is enough, because the songs are part of the profile that later sessions load.
            if (day == 0) player.GetAllSongs();
            // The number runs on from day to day, so day 2, song 3 is play 23, and the plays go
            // through the owned songs in turn.
            for (var song = 0; song < SongsADay; song++) player.Play(day * SongsADay + song);
        }
        Console.WriteLine($"profile after {Days} days: {player.Profile.ToBytes().Length / 1024.0:F1} KB");
        // The query is lazy, so the sessions start while Print sorts the results. Each moves the
        // clock on by another day.
        Print("session start, from the save's bytes on", Enumerable.Range(0, Runs).Select(_ => player.StartSession()));
        Print("end of a song with its rewards", Enumerable.Range(0, Runs).Select(player.Play));
    }

    static void Print(string what, IEnumerable<double> milliseconds)
    {
        // Going through the sequence does the measured work. Each value was timed by itself, so
        // sorting doesn't count.
        double[] sorted = [.. milliseconds.Order()];
        Console.WriteLine($"{what}: {sorted[sorted.Length / 2]:F2} ms (median), at most {sorted[^1]:F2} ms");
    }

    sealed class Player : IMorvicClock
    {
        /// <summary>
        /// The databases, the profiles and the commands share this root, so the databases are
        /// loaded before the first profile is made.
        /// </summary>
        readonly TesselRoot root = new();
        DateTime now = new(2026, 12, 23, 18, 0, 0, DateTimeKind.Utc);
        /// <summary>
        /// Null until the first StartSession, and replaced by each later one.
        /// </summary>
        MorvicContext context = null!;

        public Player()
        {
            Load<SongConfig>();
            Load<BeatmapsConfig>();
            Load<GameConfig>();
            Load<LiveOpsBundleConfig>();
            Load<LiveOpsEventConfig>();
            Load<LiveOpsDeeplinkRewardConfig>();
            Load<LiveOpsSeasonConfig>();
            Load<LiveOpsCallingCardsConfig>();
            Load<LiveOpsProfileIconConfig>();
            Load<LiveOpsTrackSkinConfig>();
            Load<LiveOpsEmojiConfig>();
            Profile = new(root);
        }

        public MyProfileTO Profile { get; private set; }

        /// <summary>
        /// The rules see this clock, which moves only when a session or a song starts. The first
        /// session is at 18:00, its ten songs take it to 18:30, and the next session starts at
        /// 18:30 the day after.
        /// </summary>
        DateTime IMorvicClock.Now() => now;

        public double StartSession()
        {
            // Encoding happens before the clock starts. The time covers decoding, building the
            // context and the start command.
            var bytes = Profile.ToBytes();
            now = now.AddDays(1);
            var start = Stopwatch.GetTimestamp();
            Profile = ProtoItem.FromBytes<MyProfileTO>(bytes, root);
            context = new(new MorvicGameSetup(new() { ProcessHeadersAsClient = true }, this), Profile, null);
            context.Time.ExecutionTimestamp = now;
            MorvicBindoryBridge.AddDiToContext(context, new StubExternalLogicInstaller("bench")).Container.Initialize();
            Check(context.CmdsExecuter.ExecuteStartSession(context, new StartMorvicSessionRequest(root)
            {
                timestamp = now, clide = "bench", session = new(root), morvicData = new(root)
                {
                    version = MorvicLogicVersions.CURRENT_VERSION, platform = 11,
                },
            }));
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        public void GetAllSongs()
        {
            // Debug mode is on just for the cheat, so the measured commands run without it.
            MorvicEnvironment.IsDebug = true;
            Execute(new Cheat_MorvicAudit(root) { cheat = CheatType.UnlockAllSongs });
            MorvicEnvironment.IsDebug = false;
        }

        public double Play(int number)
        {
            var owned = Profile.beatmaps!.beatmaps;
            // Wraps around the owned songs: with 120 of them, play 125 takes the one at index 5.
            // The list mustn't be empty, which is why the songs are unlocked first.
            var song = owned[number % owned.Count].template!;
            now = now.AddMinutes(3);
            Execute(new RhythmGameStarted_MorvicAudit(root) { song = song, uniqueId = $"play{number}" });
            // The result is built before the clock starts. Scores vary with the number: play 2750
            // gets 0.5 and 2750 * 37 = 101,750, cut to 1,750.
            RhythmGameEnded_MorvicAudit end = new(root)
            {
                song = song, checkpointReached = 2, resultType = SongResultType.TotallyComplete, score = new(root)
                {
                    normalizedScore = number % 100 / 100.0, absoluteScore = number * 37 % 100_000,
                }, scoreTypeCounts = [new(root)
                {
                    scoreType = ScoreType.A, count = song.BeatmapVariantReference?.InteractionsReference?.InteractionData.Length ?? 0,
                }],
            };
            var start = Stopwatch.GetTimestamp();
            Execute(end);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }

        void Execute(MorvicCmdAudit audit)
        {
            audit.timestamp = now;
            Check(context.CmdsExecuter.Execute(context, audit));
        }

        static void Check(MorvicResult result)
        {
            if (!result.IsSuccessful) throw new InvalidOperationException(result.ToString());
        }

        /// <summary>
        /// Reading Data makes the handle load its database. The value itself isn't needed here.
        /// </summary>
        void Load<T>() where T : TesselDatabase, new() => _ = new ConfigHandle<T>(root, new()).Data;
    }
}
