using Kestrine.Play.Notes;
using Kestrine.Rules.Rewards;
using Kestrine.Screens.Continue;

namespace Gallery.Scenes;

/// <summary>A play was failed at its third checkpoint, and the time to go on runs out.</summary>
public class Continuing : GalleryScene
{
    public override float Duration => 3;

    protected virtual void Prepare(PlayInterface play) { }

    public override void Build()
    {
        PlayInterface play = new();
        play.Get<UserCurrencies>().Increase(
            new CurrencyAmountTO(play.Root) { currency = play.Get<GameConfig>().CommonCurrencies.HardCurrency, amount = 25 }, null);
        Prepare(play);
        play.AddStage();
        var screen = play.Add<RhythmGameContinueScreen>("screens/results/rhythm_game_continue_screen");
        screen.OnLoaded();
        screen.Setup(null, 2, 1);
        screen.Enter();
    }
}

/// <summary>The same in a song of a weekend's tour, whose points would be lost.</summary>
public sealed class ContinuingTheTour : Continuing
{
    protected override void Prepare(PlayInterface play) => play.Get<RhythmGameTotaliserEventTilesSystem>().Points = 38;
}
