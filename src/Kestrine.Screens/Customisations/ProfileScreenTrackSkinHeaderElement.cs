namespace Kestrine.Screens.Customisations;

/// <summary>Which songs the looks below are for, and how many of them the player owns.</summary>
public sealed class ProfileScreenTrackSkinHeaderElement : UIElement
{
    [Authored] TamberText titleLabel = null!, countLabel = null!;

    public void SetGenre(SongGenreTemplate? genre)
    {
        if (genre == null)
        {
            titleLabel.SetLoc("style-all-songs");
            return;
        }
        titleLabel.SetLoc(genre.displayStringLoc);
        titleLabel.Color = GradientStringExtensions.GetColorFromHexString(genre.colour);
    }

    public void SetCount(int owned, int total) => countLabel.TrySetUnlocalisedText($"{Lang.Number(owned)} / {Lang.Number(total)}");
}
