using System.Collections;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Events;

/// <summary>Starts and ends seasons on the home screen, to which the player returns after each play.</summary>
public sealed class SeasonChange(SeasonsFrontEnd seasonsFrontEnd, EventTracking eventTracking, FeatureFlags featureFlags) : IHomePopup
{
    public HomePopupOrder Order => HomePopupOrder.SeasonChange;

    public IEnumerator? TryShow() => seasonsFrontEnd.TryStartSeasonChangeSequenceIfRequired() ? WaitUntilChanged() : null;

    IEnumerator WaitUntilChanged()
    {
        while (seasonsFrontEnd.IsChangingSeason) yield return null;
        // Without this flag, new events begin later, when EventTracking gets its turn among the home screen's popups.
        if (featureFlags.TurnOnEventTrackerAfterStartSeasonSequence && eventTracking.TryShow() is { } tracking) yield return tracking;
    }
}
