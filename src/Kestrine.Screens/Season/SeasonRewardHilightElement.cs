namespace Kestrine.Screens.Season;

/// <summary>Shows one of the advantages of the season's pass.</summary>
public sealed class SeasonRewardHilightElement : UIElement
{
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;

    [Authored] TamberText? hilightLabel = null;

    public void Setup(Translation reason) => UIUtils.TrySetLoc(hilightLabel, seasonsFrontEnd.CreateSeasonTranslator(reason));
}
