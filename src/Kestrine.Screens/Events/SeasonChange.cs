using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Events;

/// <summary>Seasons begin and end at home, where the player comes by after each play.</summary>
public sealed class SeasonChange(SeasonsFrontEnd seasonsFrontEnd, EventTracking eventTracking, FeatureFlags featureFlags) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.SeasonChange;

    public IEnumerator? TryShow() => seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired() ? WaitUntilChanged() : null;

    IEnumerator WaitUntilChanged()
    {
        while (seasonsFrontEnd.IsChangingSeason) yield return null;
        // Without the flag, new events wait for their own turn at home.
        if (featureFlags.TurnOnEventTrackerAfterStartSeasonSequence && eventTracking.TryShow() is { } tracking) yield return tracking;
    }
}
