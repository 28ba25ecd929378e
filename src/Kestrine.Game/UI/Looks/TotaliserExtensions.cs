namespace Kestrine.Game.UI.Looks;

public static class TotaliserExtensions
{
    /// <summary>The tour's own colour, or that of all tours. Null where neither is configured.</summary>
    public static Color? GetTileRimColour(this LiveOpsTotaliserEventTemplate template, GameConfig gameConfig)
    {
        var colour = template.tileRimColour != 0 ? template.tileRimColour : gameConfig.LiveOpsTotaliserEventSettings.defaultTileRimColour;
        return colour == 0 ? null : ColourUtils.ToColour(colour);
    }
}
