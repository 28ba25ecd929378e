namespace Kestrine.Game.UI.Looks;

public static class TotaliserExtensions
{
    /// <summary>Returns the tour's own colour, or else the default for all tours. Null if neither is configured.</summary>
    public static Color? GetTileRimColour(this LiveOpsTotaliserEventTemplate template, GameConfig gameConfig)
    {
        var colour = template.tileRimColour != 0 ? template.tileRimColour : gameConfig.LiveOpsTotaliserEventSettings.defaultTileRimColour;
        return colour == 0 ? null : ColourUtils.ToColour(colour);
    }
}
