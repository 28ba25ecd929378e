using Kestrine.Game.UI.Images;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Customisations;

/// <summary>Names the songs that the skins below can be used for, and shows how many of these skins the player owns.</summary>
public sealed class ProfileScreenTrackSkinHeaderElement : UIElement
{
    [Authored] TamberText? titleLabel = null;
    [Authored] TamberText? countLabel = null;
    [Authored] TamberFlowImage? genreIcon = null;
    [Authored] Graphic[] genreTints = [];
    [Authored] GradientCore[] genreTintsGradients = [];
    [Authored] FtueTaggableUiElement? ftueElement = null;

    /// <summary>Sets the id by which tutorials find the first header.</summary>
    public void SetFtueUiElementId(string id)
    {
        if (ftueElement) ftueElement.SetElementTag(id);
    }

    /// <summary>Shows a genre's title and colours. Null keeps those of the template.</summary>
    public void SetGenre(SongGenreTemplate? genre)
    {
        if (genre == null) return;
        UIUtils.TrySetLoc(titleLabel, genre.displayStringLoc);
        var colour = GradientStringExtensions.GetColorFromHexString(genre.colour);
        foreach (var graphic in genreTints) graphic.Color = colour;
        foreach (var core in genreTintsGradients) core.Gradient = core.Gradient.TintGradient(colour);
        if (genreIcon)
        {
            genreIcon.Object.Active = genre.icon != null;
            genreIcon.LoadImage(genre.icon);
        }
    }

    public void SetCount(int owned, int total) => countLabel.TrySetUnlocalisedText($"{Lang.Number(owned)} / {Lang.Number(total)}");
}
