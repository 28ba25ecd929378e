namespace Kestrine.Game.Widgets.Songs;

/// <summary>Names a genre in its colour.</summary>
public sealed class SongTagElement : UIElement
{
    [Authored] Graphic[] tintableGraphics = [];
    [Authored] TamberText? tagLabel = null;

    public void Setup(SongGenreTemplate genre)
    {
        var colour = GradientStringExtensions.GetColorFromHexString(genre.colour);
        if (tagLabel)
        {
            tagLabel.SetLoc(genre.displayStringLoc);
            tagLabel.Color = colour;
        }
        foreach (var graphic in tintableGraphics) graphic.Color = colour;
    }
}
