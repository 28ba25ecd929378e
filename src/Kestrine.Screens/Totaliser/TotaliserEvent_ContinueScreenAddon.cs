namespace Kestrine.Screens.Totaliser;

/// <summary>The event's points that would be lost with the play.</summary>
public sealed class TotaliserEvent_ContinueScreenAddon : UIElement
{
    [Inject(Optional = true)] readonly RhythmGameTotaliserEventTilesSystem? totaliserEventTilesSystem = null;

    [Authored] TamberText pointsLbl = null!;

    protected override void OnCreated()
    {
        var points = totaliserEventTilesSystem?.Points ?? 0;
        if (totaliserEventTilesSystem is { HasActiveBooster: true })
            points = (int)MathF.Floor(totaliserEventTilesSystem.ActiveBoosterMultiplier * points);
        Object.Active = points > 0;
        pointsLbl.SetLoc(TamberLang.GetTranslator("reward-gained").Bind("amount", points));
    }
}
