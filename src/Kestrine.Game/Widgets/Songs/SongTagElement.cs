namespace Kestrine.Game.Widgets.Songs;

/// <summary>The player asks for the songs of a genre.</summary>
public readonly record struct SongTagListItemSelectedEvent(SongTag? SongTag);

/// <summary>Names a genre in its colour.</summary>
public sealed class SongTagElement : UIElement
{
    [Inject] readonly EventBus eventBus = null!;

    [Authored] Graphic[] tintableGraphics = [];
    [Authored] TamberText? tagLabel = null;
    [Authored] UIButton? button = null;

    SongGenreTemplate? songTag;

    [Inject]
    void Listen()
    {
        if (button) button.AddListener(() => eventBus.Fire(new SongTagListItemSelectedEvent(songTag?.GenreTag)));
    }

    public void Setup(SongGenreTemplate genre)
    {
        songTag = genre;
        var colour = GradientStringExtensions.GetColorFromHexString(genre.colour);
        if (tagLabel)
        {
            tagLabel.SetLoc(genre.displayStringLoc);
            tagLabel.Color = colour;
        }
        foreach (var graphic in tintableGraphics) graphic.Color = colour;
    }
}
