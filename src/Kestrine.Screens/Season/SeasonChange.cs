using System.Collections;
using Kestrine.Screens.Home;

namespace Kestrine.Screens.Season;

/// <summary>Seasons begin and end at home, where the player comes by after each play.</summary>
public sealed class SeasonChange(UserSeasons userSeasons, SeasonsFrontEnd seasonsFrontEnd) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.SeasonChange;

    public IEnumerator? TryShow() => userSeasons.ShouldChangeSeasonNow() ? Show() : null;

    IEnumerator Show()
    {
        var isDone = false;
        if (!seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired(() => isDone = true)) yield break;
        while (!isDone) yield return null;
    }
}
