/*
 * Runs the game offscreen up to an active home screen, then opens six boxes in turn, alternating
 * between the "song" and "cards" templates. Each box is granted through the reward system as a
 * completed transaction, and a routine shows that transaction while the loop here drives the
 * engine frame by frame. The loop watches for the opening screen, taps its buttons at intervals
 * and collects the processor time of the frames until the routine is done. One session serves all
 * six openings, so the later ones find whatever the earlier ones loaded.
 */
using System.Diagnostics;
using Kestrine.Game.Configuration;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Controls;
using Kestrine.Game.UI.Screens;
using Kestrine.Model.Economy;
using Kestrine.Model.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Shell;
using Quillon.Base.Signals;
using Vantor;
using Vantor.Desktop;

namespace Bench;

/// <summary>
/// Opens boxes on the home screen: measures the time from the tap to the first moving picture, and the processor time of each frame. Run it
/// with GALLIUM_NOOP=1, otherwise software rendering is measured, too.
/// </summary>
static class BoxBench
{
    /// <summary>
    /// Milliseconds of processor time. The report lists the frames above half of this, so those
    /// over 4 ms.
    /// </summary>
    const double TooLong = 8;

    public static void Run(string[] options)
    {
        using var platform = new DesktopPlatform(
            new() { Offscreen = true, Width = 720, Height = 1280, DataFolder = Directory.CreateTempSubdirectory().FullName });
        Engine.Start(platform);
        // Game time advances by this much per frame however long the frame takes, so frame counts
        // below stand for fixed spans: 300 frames are 5 seconds.
        Time.Step = 1 / 60.0;
        var session = GameStart.Begin();
        session.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(IsSessionStartEvent: true));
        var screens = session.Resolve<UIContainer>()!;
        do Engine.Frame();
        while (screens.GetScreen<PlaySongScreen>() is not { State: ScreenState.Active });
        // A player looks at the home screen for a while before they open anything.
        for (var i = 0; i < 300; i++) Engine.Frame();

        var rewards = session.Resolve<IRewardSystem>()!;
        var process = session.Resolve<ContextHolder>()!.FrontendContext!.Container.Resolve<GenericRewardProcess>()!;
        foreach (var label in (string[])["song", "cards", "song", "cards", "song", "cards"])
        {
            var box = Config.GameConfig.GachaBoxTemplates.First(box => box.idLabel == label);
            var given = rewards.AddRewardFromTemplate(
                new GachaBoxRewardTemplate(box.Root) { GachaBox = box }, rewards.CreateTransaction(RewardSource.ClaimableReward), null);
            // The transaction is completed before the clocks are read, so granting the reward is
            // not part of the measured time.
            given.Complete();
            // Both clocks are read before the routine starts, so the work it does right at its
            // start counts as part of the wait after the tap.
            var (tapped, spent) = (Stopwatch.GetTimestamp(), ProcessorTime.Milliseconds);
            var show = Routine.Start(process.ShowRewardsProcess(new() { Transaction = given }));
            List<double> frames = [];
            OpenCaseFlow? flow = null;
            var beginning = "never moves";
            while (!show.IsDone)
            {
                var start = ProcessorTime.Milliseconds;
                Engine.Frame();
                frames.Add(ProcessorTime.Milliseconds - start);
                // The opening screen is caught once, on its way in. The additional frame below
                // counts towards the time until something moves, but is not added to the list of
                // frames.
                if (!flow && screens.GetScreen<OpenCaseFlow>() is { State: ScreenState.TransitioningIn } entering)
                {
                    flow = entering;
                    Engine.Frame();
                    beginning = $"moves after {Stopwatch.GetElapsedTime(tapped).TotalMilliseconds:F0} ms, {ProcessorTime.Milliseconds - spent:F0} of processor";
                }
                // Buttons are tapped only every 150 frames, as by a player who watches and decides.
                if (frames.Count % 150 != 0 || !flow || flow.State != ScreenState.Active) continue;
                // The list is complete before the first tap, so a tap that adds or removes buttons
                // can't disturb the walk through the children.
                foreach (var button in flow.Object.GetAllInChildren<UIButton>().Where(static button => button.IsActiveAndEnabled).ToList())
                    button.OnTapped();
            }
            // This has to happen before the sorting below, since the printed index is the frame's
            // place in the order of play.
            var slow = string.Join(", ", frames.Select(static (time, index) => (time, index))
                .Where(static frame => frame.time > TooLong / 2).Select(static frame => $"{frame.index}: {frame.time:F1}"));
            frames.Sort();
            // The indexes rely on the sorted order: of 300 frames, the median is entry 150 and the
            // 99 % bound is entry 297.
            Console.WriteLine(
                $"{label}: {beginning}; a frame takes {frames[frames.Count / 2]:F2} ms (median), 99 % under {frames[frames.Count * 99 / 100]:F1} ms, at most {frames[^1]:F1} ms ({slow})");
        }
        Engine.Shutdown();
    }
}
