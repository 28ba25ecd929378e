using System.Collections;
using Kestrine.Game.Developer;
using Kestrine.Game.Start;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Home;

namespace Kestrine.Automation.GameSteps;

/// <summary>Brings a new player to the home screen, past the privacy notice, the first questions and all tutorials.</summary>
public sealed class DefaultStartStep : GameTrialwickStep<Default_start_stepContext>
{
    /// <summary>
    /// Seconds without any tutorial or locked input before the step ends, since the home screen shows some dialogs only after others.
    /// </summary>
    const float QuietTime = 2;
    /// <summary>
    /// A frame counts as no more than this many seconds of <see cref="QuietTime"/>. On a busy machine, a single frame can take longer than
    /// the whole quiet time.
    /// </summary>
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
        // Without this, the bot would go on pressing buttons in the following steps.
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

        // Collecting the journey's rewards unlocks venues and features.
        gameUtils.Cheat(_ => resolver.Need<ICheatUtils>().CollectJourneyRewards());
        gameUtils.ShowCurrencies(resolver.Need<GameConfig>().Currencies);
    }

    /// <summary>Leaves the song that the game starts new players with.</summary>
    IEnumerator LeaveFirstSong()
    {
        yield return WaitUntil(static () => GameAutoRunner.FindOpen<FtueSelectSongScreen>() || GameAutoRunner.FindOpen<PlaySongScreen>());
        if (GameAutoRunner.FindOpen<FtueSelectSongScreen>() is not { } choice) yield break;
        UIButton? play = null;
        yield return WaitUntil(() => (play = choice.Object.Find("Play")!.Get<UIButton>()) && Finger.IsInReach(play));
        yield return Finger.Tap(play!);
        yield return WaitUntil(() => GameAutoRunner.FindOpen<RhythmGameIntroHUD>() && InputEnabled);
        // The song hasn't been played, but the game mustn't begin with it again after a restart.
        var config = resolver.Need<GameConfig>();
        Command(new SetFtueFlag_MorvicAudit(config.Root)
        {
            Flag = Array.Find(config.FtueFlags, static flag => flag.idLabel == "first-song-due"), Value = false,
        });
        GameAutoRunner.Resolve<Signal<GotoMainMenu_Event>>()!.Dispatch(new(ComingFromSong: true));
    }
}
