namespace Kestrine.Screens.Season;

/// <summary>One good reason for the season's pass.</summary>
public sealed class SeasonRewardHilightElement : UIElement
{
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;

    [Authored] TamberText? hilightLabel = null;

    public void Setup(Translation reason) => UIUtils.TrySetLoc(hilightLabel, seasonsFrontEnd.CreateSeasonTranslator(reason));
}
