/*
 * Works out the points at stake anew on each Refresh, hides its object when there are none, and
 * styles the icon from the event in the game setup.
 */
using Kestrine.Game.Widgets;
using Kestrine.Screens.Elements;

namespace Kestrine.Screens.Totaliser;

/// <summary>Shows how many of the event's points the player would lose if they didn't continue the song.</summary>
public sealed class TotaliserEvent_ContinueScreenAddon : BasicRefreshAddon
{
    [Inject(Optional = true)] readonly RhythmGameTotaliserEventTilesSystem? totaliserEventTilesSystem = null;

    [Inject] readonly GameSetup gameSetup = null!;

    [Authored] TamberText pointsLbl = null!;
    [Authored] TotaliserEvent_InfoElement? eventIcon = null;

    public override void Refresh()
    {
        var points = totaliserEventTilesSystem?.Points ?? 0;
        // The boosted product is rounded down: 7 points with a multiplier of 1.5 show as 10.
        // Without a tiles system the pattern fails and points stays 0, which hides the object
        // below.
        if (totaliserEventTilesSystem is { HasActiveBooster: true })
            points = (int)MathF.Floor(totaliserEventTilesSystem.ActiveBoosterMultiplier * points);
        Object.Active = points > 0;
        if (eventIcon && gameSetup.AssociatedLiveOpsEvent is LiveOpsTotaliserEventTemplate template) eventIcon.Setup(template);
        pointsLbl.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", points));
    }
}
