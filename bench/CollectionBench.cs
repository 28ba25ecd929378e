/*
 * Starts the game without a window, pads the song configuration with copies of the shipped songs
 * and gives the player some of the copies. It then goes through the home screen to the collection,
 * since each screen must be active before the next step uses it. Two measurements follow on the
 * same list: frames after a jump to the end, and frames that each begin with a change of filter.
 * Both go through one helper, which times the action together with its frame.
 */
using System.Diagnostics;
using Kestrine.Game.Configuration;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Screens;
using Kestrine.Model.Requirements;
using Kestrine.Model.Songs;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>Measures scrolling and filtering the collection with 500 songs, of which the player owns half. Nothing is drawn.</summary>
static class CollectionBench
{
    /// <summary>
    /// The total number of songs, shipped ones included. It must not be below the number of shipped
    /// songs, or the range of copies below gets a negative length and throws.
    /// </summary>
    const int Songs = 500;

    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform(1080, 1920);
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        var session = GameStart.Begin();
        var (campaign, owned) = (session.Resolve<CampaignSongsSystem>()!, session.Resolve<UserBeatmaps>()!);
        var shipped = campaign.AllBeatmapsInUserCampaign;
        // The copies go through the shipped songs in a circle: with 40 shipped there are 460
        // copies, and copy 41 is made from song 1. Each is a deep copy with its own id, so
        // changing the id leaves the shipped song alone.
        var more = Enumerable.Range(0, Songs - shipped.Length).Select(i =>
        {
            var copy = (BeatmapTemplate)shipped[i % shipped.Length].DeepCopy();
            copy.id = (uint)(9_000_000 + i);
            return copy;
        }).ToArray();
        Config.SongConfig.Beatmaps = [.. Config.SongConfig.Beatmaps, .. more];
        // The campaign's songs were already read above, before the copies existed, so what was
        // cached then must go before the collection is opened.
        campaign.ClearAllCachingForTests();
        // The first 250 copies become the player's, or all of them if there are fewer.
        foreach (var song in more.Take(Songs / 2)) owned.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);

        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var screens = session.Resolve<UIContainer>()!;
        while (screens.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active }) Engine.Frame();
        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        menus.Resolve<SongCollectionController>()!.Show();
        while (screens.GetScreen<SongCollectionScreen>() is not { State: ScreenState.Active }) Engine.Frame();
        var list = screens.GetScreen<SongCollectionScreen>()!.Object.GetInChildren<SongCollection_SongListFiller>()!;
        Console.WriteLine($"{list.Configs.Count} rows");

        list.GetFlowList().ScrollToEnd();
        // The action is empty because the scrolling was requested just before. These frames only
        // carry it out.
        Report("a frame that scrolls", 400, static () => { });
        // Brings the list back to its start, so that filtering isn't measured from the far end.
        list.GetFlowList().ResetScroll();
        var filters = menus.Resolve<SongCollectionFilterController>()!;
        var rock = Array.Find(Config.GameConfig.SongCollectionFilters, static filter => filter.idLabel == "rock");
        // The toggle happens before every one of the 60 frames, so no measured frame is without a
        // filter change.
        Report("a frame that filters", 60, () => filters.ToggleFilter(rock, enableMultiFilters: false));
        Engine.Shutdown();
    }

    /// <summary>
    /// Measures elapsed time rather than processor time, so other work on the machine shows in the
    /// result. After sorting, 400 frames give entry 200 as the median and entry 380 as the 95 %
    /// bound.
    /// </summary>
    static void Report(string what, int frames, Action act)
    {
        var times = new List<double>();
        for (var i = 0; i < frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            act();
            Engine.Frame();
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        times.Sort();
        Console.WriteLine(
            $"{what}: {times[frames / 2]:F2} ms (median), 95 % under {times[frames * 95 / 100]:F2} ms, at most {times[^1]:F2} ms");
    }
}
