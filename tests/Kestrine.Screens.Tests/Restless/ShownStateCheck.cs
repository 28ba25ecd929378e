using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Shuffle;
using static Kestrine.Game.UI.Controls.UIButtonState;

namespace Kestrine.Screens.Tests.Restless;

/// <summary>Checks that what the game shows to the player is true.</summary>
sealed class ShownStateCheck
{
    readonly SeededGame game;
    /// <summary>The prize that the wheel is turning towards. Null if it isn't turning.</summary>
    BaseRewardTemplate? prize;

    public ShownStateCheck(SeededGame game)
    {
        this.game = game;
        game.SessionBegan += session =>
        {
            prize = null;
            session.Resolve<Signal<GotoRhythmGame_Event>>()!.Add(start => CheckSong(start.GameSetup.BeatMap));
            session.Resolve<Signal<TieredGachas_PullResult>>()!.Add(pull => prize = pull.OriginalUnavailableReward ?? pull.Reward);
        };
        game.FramePassed += () =>
        {
            if (prize != null) CheckPrize(prize);
        };
    }

    void CheckSong(BeatmapTemplate? begun)
    {
        if (SeededGame.Screens.LastOrDefault(static screen => screen is not IIgnoresBackButton) is not PlaySongScreen) return;
        var shown = SeededGame.Session<ShufflePlayModel>().CurrentBeatmap?.template;
        if (begun != shown) game.Complaints.Add($"{begun?.idLabel} begins, where {shown?.idLabel} is shown");
    }

    /// <summary>
    /// Checks that the wheel points at the won prize as soon as the player can press something again. Later, the player may turn the wheel.
    /// </summary>
    void CheckPrize(BaseRewardTemplate prize)
    {
        var isAtWheel = SeededGame.Screens.Any(static screen => screen is SongLeaderboardEvent_ClaimRewardsDialog);
        // While the wheel turns, a screen that opens by itself may accept presses. So the wheel only counts as stopped when no input lock
        // is left.
        if (isAtWheel && SeededGame.App<InteractionLocker>().Debug_GetLockCounter > 0) return;
        this.prize = null;
        // If the player has left the wheel, home shows the prize.
        if (!isAtWheel) return;
        var field = SceneObject.FindAll<RewardWheelSegment>(includeInactive: true).Where(static field => field.RewardTemplate != null)
            .MinBy(static field => MathF.Abs(MathF.IEEERemainder(Angles.FromRotation(field.Object.Rotation).Y, 360)));
        if (field && field.RewardTemplate != prize)
            game.Complaints.Add($"The wheel points at {field.RewardTemplate}, and {prize} was won");
    }

    /// <summary>Checks home's state. Only valid when nothing moves, loads or waits for the player.</summary>
    public static void CheckHome()
    {
        Assert.True(SeededGame.App<EventDispatcher>().Enabled);
        Assert.Empty(SceneObject.FindAll<UIButtonState>()
            .Where(static button => button[State.Pressed] || button[State.DisabledPressed] || button[State.LockedPressed])
            .Select(static button => $"{button.Name} looks pressed"));
        var currencies = SeededGame.Session<UserCurrencies>();
        Assert.Empty(SceneObject.FindAll<CurrencyHUD>().SelectMany(static bar => bar.CurrencyTotalizerElements)
            .SelectMany(counters => counters.Value.Where(counter => counter && counter.Value != currencies.GetActualValue(counters.Key))
                .Select(counter => $"{counter.Value} {counters.Key.idLabel} shown instead of {currencies.GetActualValue(counters.Key)}")));
        // Rewards that still require the player's choice are shown again on the next visit.
        Assert.Empty(SeededGame.Session<UserTransactions>().GetAllUnseenSteps().Where(static step => !step.StillOwes)
            .Select(static step => $"{step.GetType().Name} of {step.ParentTransaction.Source} was never shown"));
        Assert.Equal(
            SeededGame.Scene<PlaySongScreenModel>()!.CurrentBeatmapTemplate?.Song, SeededGame.Session<AppMusicSelector>().SongTemplate);
    }
}
