using System.Globalization;
using Kestrine.Game.Developer;
using Kestrine.Game.UI.Screens;
using Kestrine.Model.Play;
using Kestrine.Play.Flow;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Play;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Continue;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tests;
using Kestrine.Workshop.ChartLink;
using Kestrine.Workshop.SongList;
using Quillon.UI.Controls;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Workshop.Tests;

/// <summary>A bot that plays the whole game without a window. KESTRINE_BOT_MINUTES sets for how many minutes it plays.</summary>
public sealed class BotTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly List<string> errors = [];

    static CampaignGachaBoxesSystem Boxes => GameAutoRunner.Resolve<CampaignGachaBoxesSystem>()!;

    public BotTests()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Vantor.Graphics.Drawing.IsOn = false;
        EngineLog.Written += entry =>
        {
            if (entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert) errors.Add(entry.Message + "\n" + entry.StackTrace);
        };
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
        AppConfig.AppStartup = AppConfig.AppStartupType.Default;
        SongListFeature.IsForFilms = false;
    }

    [Fact]
    public void The_bot_plays_for_several_minutes_without_errors()
    {
        var minutes = double.Parse(Environment.GetEnvironmentVariable("KESTRINE_BOT_MINUTES") ?? "6", CultureInfo.InvariantCulture);
        GameStart.Open();
        KestrineAutoRunner bot = new() { PlaysForever = true };
        bot.Start();
        var nextReport = 600.0;
        while (Time.Now < minutes * 60)
        {
            Engine.Frame();
            Assert.True(bot.Running && errors.Count == 0,
                $"After {Time.Now:F0} s and {bot.SongsPlayed} songs: {bot.Failure}\n{string.Join('\n', errors)}");
            // Only reports at home: elsewhere, the numbers would depend on the length of the current song.
            if (Time.Now < nextReport || !GameAutoRunner.FindOpen<PlaySongScreen>()) continue;
            nextReport += 600;
            HangTimeoutAttribute.Begin();
            GC.Collect();
            GC.WaitForPendingFinalizers();
            TestContext.Current.TestOutputHelper?.WriteLine(
                $"{Time.Now / 60:F0} minutes: {bot.SongsPlayed} songs, {GC.GetTotalMemory(true) >> 20} MB, "
                + $"{SceneObject.FindAll<Component>().Length} components");
        }
        Assert.True(bot.SongsPlayed > 1);
        bot.Stop();
    }

    [Fact]
    public void The_bot_stops_and_reports_its_step_if_a_screen_is_missing()
    {
        GameStart.Open();
        KestrineAutoRunner bot = new() { PlaysForever = true };
        KestrineAutoRunnerSetup setup = new() { SpeedMultiplier = 2 };
        bot.Setup(setup);
        bot.Start();
        Eventually.Await(static () => GameAutoRunner.FindOpen<PlaySongScreen>(), Engine.Frame);
        Assert.Equal(2, Time.Scale);
        GameAutoRunner.Resolve<ScreenManager>()!.RemoveScreenConfig(typeof(PlaySongScreen));
        Eventually.Await(() => !bot.Running, Engine.Frame);
        Assert.StartsWith("Home never became clear. Open are", bot.Failure);
        Assert.Equal(1, Time.Scale);
    }

    [Fact]
    public void The_bot_enters_its_name_when_the_game_asks_for_one()
    {
        CheatUtilsAppLevel.SetNeedToSetName(true);
        GameStart.Open();
        KestrineAutoRunner bot = new() { PlaysForever = true };
        bot.Setup(new() { ProfileName = "Robin" });
        bot.Start();
        Eventually.Await(() => !bot.Running || GameAutoRunner.FindOpen<PlaySongScreen>(), Engine.Frame);
        Assert.Null(bot.Failure);
        Assert.Equal("Robin", GameAutoRunner.Resolve<Kestrine.Rules.Player.UserBasicInfo>()!.Name);
        Assert.False(CheatUtilsAppLevel.NeedToSetName());
        Assert.Empty(errors);
        bot.Stop();
    }

    [Fact]
    public void The_bot_plays_until_the_player_has_the_target_number_of_stars()
    {
        GameStart.Open();
        KestrineAutoRunner bot = new();
        bot.Setup(new() { CreateNewProfile = true, TargetTotalStars = 12 });
        bot.Start();
        Eventually.Await(() => !bot.Running, Engine.Frame);
        Assert.Null(bot.Failure);
        Assert.True(GameAutoRunner.FindOpen<PlaySongScreen>());
        Assert.InRange(GameAutoRunner.Resolve<Kestrine.Rules.Songs.GradingSystem>()!.CalculateTotalStarsFromSongs(), 12, 20);
        Assert.False(GameAutoRunner.Resolve<DeviceSettings>()!.Developer.DebugSettings_RhythmGameAllFlawless.Value);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_bot_opens_the_box_that_a_developer_wants_to_film()
    {
        GameStart.Open();
        KestrineAutoRunner bot = new();
        bot.Setup(new() { CreateNewProfile = true, TargetTotalStars = 3 });
        bot.Start();
        Eventually.Await(() => !bot.Running, Engine.Frame);
        // Closes the home screen's dialogs. Some appear after the first song, and others when that song's boxes are ready to be opened.
        var clearer = Routine.Start(bot.FtueClearer());
        var lastBusy = Time.Now;
        Eventually.Await(() =>
        {
            if (bot.DealingWithFtue || !GameAutoRunner.FindOpen<PlaySongScreen>()
                || Boxes.GetActiveSlots().Exists(static slot => Boxes.IsCountingDown(slot.template))) lastBusy = Time.Now;
            return Time.Now > lastBusy + 5;
        }, Engine.Frame);
        clearer.Stop();
        Assert.True(Quillon.UI.Console.ZephConsole.ActivateMenu("Bot/Film a box"));
        Eventually.Await(static () => GameAutoRunner.FindOpen<MarketingGachaSelectDialog>(), Engine.Frame);
        var dialog = GameAutoRunner.FindOpen<MarketingGachaSelectDialog>()!;
        var boxes = dialog.GetAllInChildren<MarketingGachaSelectDialogElement>().Where(static box => box.IsActiveAndEnabled).ToArray();
        Assert.Equal(Config.GameConfig.GachaBoxTemplates.Count(static box => box.boxVisualBakedImage != null), boxes.Length);
        Finger.TapNow(boxes[1].Get<UIButton>()!);
        var begin = Time.Now;
        Eventually.Await(static () => GameAutoRunner.FindOpen<OpenCaseFlow>(), Engine.Frame);
        Eventually.Await(static () => Boxes.GetActiveSlots().TrueForAll(static slot => slot.gachaBox == null)
            && !GameAutoRunner.FindOpen<OpenCaseFlow>(), Engine.Frame);
        Assert.True(Time.Now > begin + 10);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_bot_plays_the_songs_to_be_filmed_in_each_chosen_language()
    {
        SongListFeature.IsForFilms = true;
        OpenSongs(AppConfig.AppStartupType.SongList);
        void Press(string name) => Finger.TapNow(Finger.OpenScreens
            .SelectMany(static screen => screen.GetAllInChildren<UIButton>())
            .First(button => button.Name == name && Finger.IsInReach(button)));
        Finger.TapNow(Songs!.GetInChildren<BeatmapSongListScreenSongElement>()!.Get<UIButton>()!);
        Press("Languages");
        Eventually.Await(static () => GameAutoRunner.FindOpen<MarketingLanguageSelectDialog>(), Engine.Frame);
        var rows = GameAutoRunner.FindOpen<MarketingLanguageSelectDialog>()!.GetAllInChildren<MarketingLanguageDialogElement>()
            .Where(static row => row.IsActiveAndEnabled).Select(static row => row.Get<UIButton>()!).ToArray();
        foreach (var row in (int[])[1, 0, 1, 1]) Finger.TapNow(rows[row]);
        Press("Cross");
        AwaitSongs();
        List<string> languages = [];
        var wasPlaying = false;
        Press("Start");
        Eventually.Await(() => !BotsFeature.Filmed!.Running, () =>
        {
            Engine.Frame();
            var isPlaying = GameAutoRunner.ResolveFromRhythmGameContext<Kestrine.Play.Flow.GameController>()
                is { CurrentState: GameControllerState.Playing };
            if (isPlaying && !wasPlaying) languages.Add(Lang.Language);
            wasPlaying = isPlaying;
        });
        Assert.Null(BotsFeature.Filmed!.Failure);
        Assert.Equal(["en", "de"], languages);
        Assert.Equal("en", Lang.Language);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_chart_tools_are_shown_again_when_a_failed_song_continues()
    {
        OpenSongs(AppConfig.AppStartupType.Beatmapping);
        var developer = GameAutoRunner.Resolve<DeviceSettings>()!.Developer;
        developer.DebugSettings_BeatmapDeviceRecord.Value = false;
        developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        var song = Songs!.GetInChildren<BeatmapSongListScreenSongElement>()!;
        var owned = GameAutoRunner.Resolve<UserBeatmaps>()!;
        var beatmap = Config.SongConfig.Beatmaps.First(beatmap => beatmap.BeatmapVariantReference == song.BeatmapVariant);
        if (!owned.IsOwned(beatmap)) owned.Songs.Add(new(Config.Root) { template = beatmap });
        Finger.TapNow(song.Get<UIButton>()!);

        static GameController? Play() => GameAutoRunner.ResolveFromRhythmGameContext<GameController>();
        Eventually.Await(static () => Play() is { CurrentState: GameControllerState.SongIntro }, Engine.Frame);
        Play()!.EndIntroAndStartGamePlay();
        Eventually.Await(static () => Play()!.SongTime > 1, Engine.Frame);
        Assert.False(GameAutoRunner.Resolve<UserActiveRhythmGame>()!.HasActiveGame);
        var tools = GameAutoRunner.FindOpen<BeatmapDebug>()!;
        var calibration = GameAutoRunner.Resolve<DeviceSettings>()!.SpeakerAudioCalibrationSeconds;
        var before = calibration.Value;
        Finger.TapNow(tools.GetAllInChildren<BasicHoldButton>()[^1].Get<UIButton>()!);
        Assert.Equal(before + 0.01f, calibration.Value, 4);

        // The first note is missed, so the song fails.
        static RhythmGameContinueScreen? Offer() => GameAutoRunner.FindOpen<RhythmGameContinueScreen>();
        Eventually.Await(static () => Offer() is { State: ScreenState.Active }, Engine.Frame);
        Assert.False(GameAutoRunner.FindOpen<BeatmapDebug>());
        Finger.TapNow(Offer()!.GetAllInChildren<UIButton>().First(Finger.IsInReach));
        Eventually.Await(static () => Play() is { CurrentState: GameControllerState.Playing }, Engine.Frame);
        Eventually.Await(static () => GameAutoRunner.FindOpen<BeatmapDebug>(), Engine.Frame);
        Assert.Empty(errors);
    }

    [Fact]
    public void The_record_button_switches_recording_off_and_reloads_the_song_list()
    {
        OpenSongs(AppConfig.AppStartupType.Beatmapping);
        var bars = Songs!.GetInChildren<DebugSongListEqualizer>()!;
        Eventually.Await(() => bars.Object.Children.Count == 33, Engine.Frame);
        bars.numBars = -1;
        // Only the bars' template remains.
        Eventually.Await(() => bars.Object.Children.Count == 1, Engine.Frame);

        var before = Songs;
        Finger.TapNow(before!.Object.Find("Tools/Record")!.Get<UIButton>()!);
        Eventually.Await(() => !before, Engine.Frame);
        AwaitSongs();
        Assert.False(GameAutoRunner.Resolve<DeviceSettings>()!.Developer.DebugSettings_BeatmapDeviceRecord.Value);
        Assert.Equal("Debug", Songs!.Object.Find("Tools/Record/Face/Label")!.Get<TamberText>()!.Text);
        Assert.Empty(errors);
    }

    /// <summary>Starts the game with the developers' list of songs.</summary>
    static void OpenSongs(AppConfig.AppStartupType startup)
    {
        AppConfig.AppStartup = startup;
        GameStart.Open();
        var clearer = Routine.Start(new KestrineAutoRunner().FtueClearer());
        AwaitSongs();
        clearer.Stop();
    }

    static void AwaitSongs() =>
        Eventually.Await(static () => Songs && !GameAutoRunner.Resolve<InteractionLocker>()!.Locked, Engine.Frame);

    static BeatmapSongListScreen? Songs => GameAutoRunner.FindOpen<BeatmapSongListScreen>();

    [Fact]
    public void Remote_control_packets_have_the_agreed_layout()
    {
        Assert.Equal("00000000", Convert.ToHexString(new RemoteControlPacket().Serialize()));
        Assert.Equal("0100000001000000" + "00803F" + "000000000000000000000000" + "0100" + "00000000",
            Convert.ToHexString(new RemoteControlPacket(RemoteControlCommandTypes.Autoplay, new()).Serialize()));
        RemoteControlResponsePacket packet = new()
        {
            DeviceName = "desk", Clide = "me", AutoPlaying = true, TotalStars = -7, AutoRunnerSetup = new()
            {
                CreateNewProfile = true, ProfileName = new('ä', 100), SpeedMultiplier = 2.5f,
                TargetType = KestrineAutoRunnerTargetType.SpecificChestInSlot,
                TargetTotalStars = 3, SpecificChestId = 4, AutomaticallyOpenChests = false, SkipRhythmGameplay = true,
                EndDestination = KestrineAutoRunnerDestination.ResultsScreen,
            },
        };
        Assert.Equivalent(packet, RemoteControlResponsePacket.Desserialize(packet.Serialize()), strict: true);
        RemoteControlPacket script = new(RemoteControlCommandTypes.RunScript) { FeatureData = [1, 2, 3] };
        var bytes = script.Serialize();
        Assert.Equal([1, 2], RemoteControlPacket.Desserialize(bytes[..^1]).FeatureData);
        Assert.Throws<ArgumentOutOfRangeException>(() => RemoteControlPacket.Desserialize([3, 0, 0, 0, 255, 255, 255, 255]));
        Assert.Throws<EndOfStreamException>(() => RemoteControlPacket.Desserialize([1, 0, 0, 0, 1]));
    }
}
