/*
 * Opens the profile screen, scrolls its list of milestones for 600 frames and prints the median,
 * the 95 % mark and the longest frame. Run starts a session, waits for the home screen and takes
 * the list of entries from the screen's model. It reopens the screen before each pass through
 * Open, also after it has lengthened the entries. Scroll takes the times, and Report sorts and
 * prints them.
 */
using System.Diagnostics;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Vantor;
using Vantor.Platforms;

namespace Bench;

/// <summary>
/// Measures how long frames take while the star road is scrolled: first with its own length, then ten times as long, which shouldn't make
/// frames slower. Nothing is drawn.
/// </summary>
static class RoadBench
{
    const int Frames = 600;

    public static void Run(string[] options)
    {
        using var platform = new HeadlessPlatform(1080, 1920);
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        var session = GameStart.Begin();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var screens = session.Resolve<UIContainer>()!;
        while (screens.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active }) Engine.Frame();
        var road = session.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<StarMilestonesScreenModel>()!.EntryData;
        // A warm-up, which isn't measured.
        Scroll(Open(screens));
        Report(Open(screens));
        // A copy, because the loop below reads the old places while the road grows. With 30
        // places, entry 30 repeats place 0 with Index 30, and the loop ends at 300 entries.
        var places = road.ToList();
        while (road.Count < places.Count * 10) road.Add(places[road.Count % places.Count] with { Index = road.Count });
        Report(Open(screens));
        Engine.Shutdown();
    }

    static StarMilestonesScreenListElement Open(UIContainer screens)
    {
        // An open screen is closed first, and the loop waits until it is inactive. A screen that
        // doesn't exist yet passes both lines.
        if (screens.GetScreen<ProfileScreen>() is { State: ScreenState.Active } open) open.Close();
        while (screens.GetScreen<ProfileScreen>() is { State: not ScreenState.Inactive }) Engine.Frame();
        SceneObject.FindAll<StarMilestonesHomescreenTotalizer>().First().HandleSelected();
        while (screens.GetScreen<ProfileScreen>() is not { State: ScreenState.Active, StartMilestoneScreen.IsBusy: false }) Engine.Frame();
        return screens.GetScreen<ProfileScreen>()!.Object.GetInChildren<StarMilestonesScreenListElement>()!;
    }

    static void Report(StarMilestonesScreenListElement list)
    {
        var (times, most) = Scroll(list);
        // Sorting makes the marks plain indices: of 600 times, 300 is the median, 570 the 95 %
        // mark and the last one the longest.
        times.Sort();
        Console.WriteLine(
            $"{list.Configs.Count} places, at most {most} at a time: {times[Frames / 2]:F2} ms (median), 95 % under {times[Frames * 95 / 100]:F2} ms, at most {times[^1]:F2} ms");
    }

    /// <summary>Scrolls at the same speed, however long the list is.</summary>
    static (List<double> Times, int MostElements) Scroll(StarMilestonesScreenListElement list)
    {
        var (times, most) = (new List<double>(), 0);
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            // Moves a tenth of a place each frame, 60 places in all, and starts over shortly
            // before the last place. A list of 31 places wraps about every 300 frames. The list
            // needs at least two places, since a remainder by zero isn't a number.
            list.MoveTo(i * 0.1f % (list.Configs.Count - 1));
            Engine.Frame();
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            most = Math.Max(most, list.ActiveElements.Count);
        }
        return (times, most);
    }
}
