using System.Collections.Concurrent;
using System.Net;
using System.Net.Sockets;
using System.Text;
using Kestrine.Game.Configuration;
using Kestrine.Game.Events;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Model.Play;
using Kestrine.Play.Flow;
using Kestrine.Play.Notes;
using Kestrine.Play.Score;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tests;
using Kestrine.Workshop.ChartLink;
using Vantor;
using Vantor.Platforms;
using static Kestrine.Workshop.ChartLink.ReaperServiceState;

namespace Kestrine.Workshop.Tests;

/// <summary>The connection to a music workstation, in which a chart is written while the game plays it.</summary>
public sealed class ChartLinkTests
{
    [Fact]
    public void Instructions_can_arrive_in_chunks_of_any_size()
    {
        ReaperInstructionParser parser = new();
        List<string> heard = [];
        foreach (var chunk in (string[])["abc!rs!st:2!re!!r", "s!pl:3", "!re", "!!rs!!re!!re!x!rs!md:a;1:2!re!"])
            parser.GetData(chunk, heard.Add);
        Assert.Equal(["st:2", "pl:3", "", "md:a;1:2"], heard);
        Assert.Throws<InvalidDataException>(() => parser.GetData("!rs!" + new string('x', 5 << 20), heard.Add));
    }

    [Theory]
    [InlineData(true, "cp:1 pp:2 md:a pp:3 pp:4 st:4")]
    [InlineData(false, "md:a pp:4 st:4")]
    public void Only_the_last_position_received_during_a_pause_is_kept(bool isPlaying, string expected)
    {
        ReaperInstructionCache cache = new(new());
        foreach (var instruction in (string[])["cp:1", "pp:2", "md:a", "pp:3", "pp:4", "st:4"]) cache.Cache($"!rs!{instruction}!re!");
        List<string> heard = [];
        if (!isPlaying) Assert.Null(cache.TakeNext(static _ => false));
        while (cache.TakeNext(static _ => true) is { } next) heard.Add(next);
        Assert.Equal(expected, string.Join(' ', heard));
    }

    [Fact]
    public void The_service_listens_to_a_music_workstation_until_the_workstation_disconnects()
    {
        using ReaperService service = new();
        StringBuilder heard = new();
        service.StartListening(0, text => heard.Append(text));
        using (TcpClient workstation = new("127.0.0.1", service.Port)) workstation.GetStream().Write("!rs!pl:0!re!"u8);
        List<StateType> states = [];
        Eventually.Await(() => states.Count == 3, () =>
        {
            if (service.ConnectionState.TryTake(out var state)) states.Add(state);
        });
        Assert.Equal(
            [StateType.WaitingForConnection, StateType.Connected, StateType.LostConnection], states);
        Assert.Equal("!rs!pl:0!re!", heard.ToString());
    }

    [Fact]
    public void A_search_on_the_network_finds_running_games()
    {
        UdpNetworkSearch search = new(IPAddress.Loopback);
        ConcurrentQueue<string> found = new();
        search.SetListener(found.Enqueue);
        search.Start();
        try
        {
            // Broadcast messages may be lost, so the search is repeated.
            Eventually.Await(() => !found.IsEmpty, search.FindDevicesOnNetwork);
        }
        catch (SocketException refused)
        {
            Assert.Skip("This machine knows no such messages: " + refused.Message);
        }
        finally { search.Stop(); }
        Assert.Equal("127.0.0.1", found.First());
    }

    [Fact]
    public void A_song_does_not_start_over_when_a_new_version_of_its_chart_arrives()
    {
        AppConfig.AppStartup = AppConfig.AppStartupType.Beatmapping;
        DeveloperRun.Begin(typeof(Bot).Assembly);
        using HeadlessPlatform platform = new(1080, 2400);
        Engine.Start(platform);
        try
        {
            Config.ResetConfigs();
            Time.Step = 1 / 60.0;
            Vantor.Graphics.Drawing.IsOn = false;
            var session = GameStart.Begin();
            var settings = session.Resolve<DeviceSettings>()!.Developer;
            (settings.DebugSettings_BeatmapDeviceRecord.Value, settings.DebugSettings_BeatmapDeviceAspectRatio.Value) = (false, false);
            session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
            Config.GameConfig.Gameplay.activeBeatmapOverride = new(Config.Root) { id = "slower" };
            void Say(string instruction) => session.Resolve<ReaperInstructionCache>()!.Cache($"!rs!{instruction}!re!");

            bool IsHeard() => session.Resolve<MusicPlayerPlaybackTime>()!.IsAudioEngineMusicPlaying();

            // The invalid instructions "pl:x" and "xx" are skipped.
            Say("pl:x");
            Say("tn:glass_tides-new");
            Say("xx");
            Say("md:new;120:4;3;25:4:4.25:1;26:8:8.25:1;24:12:12.25:1;0");
            DiContainer Play() => DiSceneContext.Current!.Container;
            IReadOnlyList<Interaction> Notes() => Play().Resolve<GameInteractionController>()!.Interactions;
            Eventually.Await(
                () => DiSceneContext.Current is { } play && play && play.Container.Resolve<GameInteractionController>() != null,
                Engine.Frame);
            session.Resolve<ReaperConnectionStateChangedSignal>()!.Dispatch(new(StateType.Connected, ""));
            Eventually.Await(() => Notes().Count == 3, Engine.Frame);
            Assert.Equal("slower", Play().Resolve<BeatmapInstance>()!.ActiveOverrideTemplate?.id);
            var game = Play().Resolve<GameController>()!;
            var scoring = Play().Resolve<GameScoring>()!;
            // The song doesn't begin before the workstation plays it.
            var start = game.SongTime;
            for (var i = 0; i < 60; i++) Engine.Frame();
            Assert.Equal((GameControllerState.Playing, start), (game.CurrentState, game.SongTime));
            Say("pl:0");
            Eventually.Await(() => game.SongTime > 3, Engine.Frame);
            Assert.True(GameAutoRunner.FindOpen<BeatmapDebug>());
            Assert.Equal((1080, 1920), platform.Size);
            Assert.True(ReaperGameLink.InteractionSounds);
            Assert.True(platform.KeepsScreenAwake);

            // The sound stops with the notes, and goes on with them.
            Say("st:3.5");
            Eventually.Await(() => !IsHeard(), Engine.Frame);
            Say("pl:3.5");
            Eventually.Await(IsHeard, Engine.Frame);

            // If a new chart has a mistake, the old one plays on.
            Say("md:new;120:4;9;25:4:4.25:1;0");
            for (var i = 0; i < 5; i++) Engine.Frame();
            Assert.Equal(3, Notes().Count);
            var before = game.SongTime;
            Say("md:new;120:4;4;25:2:2.25:1;26:4:4.25:1;24:10:10.25:1;24:14:14.25:1;0");
            Eventually.Await(() => Notes().Count == 4, Engine.Frame);
            Assert.InRange(game.SongTime, before, before + 0.1);
            Assert.Equal([true, true, false, false], Notes().Select(static note => note.LogicComplete));
            game.HandlePause();
            game.OnResumeButtonPressed();
            Eventually.Await(() => game.SongTime > 8, Engine.Frame);
            Assert.Equal((2, 0), (scoring.ScoreTypeCounts[ScoreType.APLUS], scoring.ScoreTypeCounts[ScoreType.Miss]));
            Assert.Equal(GameControllerState.Playing, game.CurrentState);
            game.Quit();
            Eventually.Await(() => !platform.KeepsScreenAwake, Engine.Frame);
        }
        finally
        {
            Engine.Shutdown();
            AppConfig.AppStartup = AppConfig.AppStartupType.Default;
            // Other tests play the original charts.
            Config.ResetConfigs();
        }
    }
}
