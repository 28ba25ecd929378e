using Kestrine.Rules.Rewards;
using Kestrine.Screens.Continue;

namespace Gallery.Scenes;

/// <summary>The offer to continue a play that failed at its third checkpoint, while its countdown runs.</summary>
public class Continuing : GalleryScene
{
    protected RhythmGameContinueScreen Screen = null!;

    public override float Duration => 3;

    protected virtual void Prepare(PlayScreensFixture play) { }

    public override void Build()
    {
        PlayScreensFixture play = new();
        play.Get<UserCurrencies>().Increase(
            new CurrencyAmountTO(play.Root) { currency = play.Get<GameConfig>().CommonCurrencies.HardCurrency, amount = 25 }, null);
        Prepare(play);
        play.AddStage();
        Screen = play.Add<RhythmGameContinueScreen>("screens/results/rhythm_game_continue_screen");
        Screen.OnLoaded();
        Screen.Setup(null, 2, 1);
        Screen.Enter();
    }
}

/// <summary>
/// The offer to continue a song during a weekend's tour. Giving up would lose the song's points for the tour, so it takes two taps, and
/// there is no countdown.
/// </summary>
public sealed class ContinuingTheTour : Continuing
{
    public ContinuingTheTour() => At(2, () => Array.Find(Screen.GetAllInChildren<UIButton>(), button => button.Name == "Exit")!.OnTapped());

    protected override void Prepare(PlayScreensFixture play)
    {
        play.Setup.AssociatedLiveOpsEvent = new LiveOpsTotaliserEventTemplate(play.Root);
        play.Get<RhythmGameTotaliserEventTilesSystem>().Points = 38;
    }
}
