using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;

namespace Kestrine.Automation.GameSteps;

/// <summary>A new player at home, past notice, questions and lessons, with nothing left to explain.</summary>
public sealed class DefaultStartStep : GameTrialwickStep<Default_start_stepContext>
{
    /// <summary>In seconds. Home shows some things only after others.</summary>
    const float QuietTime = 2;
    /// <summary>A busy machine's frame can take longer than that, and says nothing about the time within it.</summary>
    const float LongestFrame = 0.1f;

    ITrialwickValue? stars;

    protected override float TimeoutDuration => 120;
    protected override void Setup(Default_start_stepContext context) =>
        stars = context.with_stars() is { } wanted ? ReadValue(wanted.value()) : null;

    protected override IEnumerator? RunCoroutineAction()
    {
        yield return WaitUntil(static () => GameAutoRunner.Resolve<GameCanvas>() != null);
        KestrineAutoRunner bot = new();
        var clearer = Routine.Start(bot.FtueClearer());
        try
        {
            yield return LeaveFirstSong();
            for (var quiet = 0f; quiet < QuietTime;)
            {
                yield return null;
                var isBusy = bot.DealingWithFtue || !InputEnabled || !GameAutoRunner.FindOpen<PlaySongScreen>();
                quiet = isBusy ? 0 : quiet + Math.Min(Time.UnscaledDelta, LongestFrame);
            }
        }
        // It would go on pressing buttons in whatever comes next.
        finally
        {
            clearer.Stop();
            bot.Stop();
        }
        var settings = resolver.Need<DeviceSettings>().Developer;
        settings.DebugSettings_RhythmGameAllFlawless.Value = false;
        settings.DebugSettings_RhythmGameSlowPlayback.Value = false;
        settings.DebugSettings_RhythmGameFastPlayback.Value = false;
        if (stars == null) yield break;
        gameUtils.Cheat(runner => runner.Run(CheatType.SkipTutorial, value2: stars.GetIntValue(), longValue1: -1));
        var reached = resolver.Need<GradingSystem>().CalculateTotalStarsFromSongs();
        if (reached < stars.GetIntValue()) LogError($"The player has {reached} stars instead of {stars}");
        // Venues and features open with what is collected on the way.
        gameUtils.Cheat(_ => resolver.Need<ICheatUtils>().CollectJourneyRewards());
        gameUtils.ShowCurrencies(resolver.Need<GameConfig>().Currencies);
    }

    /// <summary>The game leads new players straight into a song.</summary>
    IEnumerator LeaveFirstSong()
    {
        yield return WaitUntil(static () => GameAutoRunner.FindOpen<FtueSelectSongScreen>() || GameAutoRunner.FindOpen<PlaySongScreen>());
        if (GameAutoRunner.FindOpen<FtueSelectSongScreen>() is not { } choice) yield break;
        UIButton? play = null;
        yield return WaitUntil(() => (play = choice.Object.Find("Play")!.Get<UIButton>()) && Finger.IsInReach(play));
        yield return Finger.Tap(play!);
        yield return WaitUntil(() => GameAutoRunner.FindOpen<RhythmGameIntroHUD>() && InputEnabled);
        // Nobody has played it, but a restart isn't to begin with it either.
        var config = resolver.Need<GameConfig>();
        Command(new SetFtueFlag_MorvicAudit(config.Root)
        {
            Flag = Array.Find(config.FtueFlags, static flag => flag.idLabel == "first-song-due"), Value = false,
        });
        GameAutoRunner.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
    }
}
