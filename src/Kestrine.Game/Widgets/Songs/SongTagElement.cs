using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Songs;

/// <summary>Sent when the player has selected a genre, to see its songs.</summary>
public readonly record struct SongTagListItemSelectedEvent(SongTag? SongTag);

/// <summary>Shows a genre's name in its colour.</summary>
public sealed class SongTagElement : UIElement
{
    [Inject] readonly EventBus eventBus = null!;

    [Authored] Graphic[] tintableGraphics = [];
    [Authored] TamberText? tagLabel = null;
    [Authored] UIButton? button = null;
    /// <summary>Shows the genre's picture in its own colours. If there is none, the image is filled with the genre's colour.</summary>
    [Authored] TamberFlowImage? largeImage = null;
    [Authored] TamberFlowImage? iconImage = null, backgroundImage = null;

    SongGenreTemplate? songTag;

    [Inject]
    void Listen() => button.TryAddListener(OnButtonClicked);

    public void OnButtonClicked()
    {
        if (songTag != null) eventBus.Fire(new SongTagListItemSelectedEvent(songTag.GenreTag));
    }

    public void Setup(SongTag tag) => Setup(tag.GetGenreTemplate(Config.GameConfig));

    public void Setup(SongGenreTemplate? genre)
    {
        songTag = genre;
        if (genre == null) return;
        var colour = GradientStringExtensions.GetColorFromHexString(genre.colour);
        if (tagLabel) tagLabel.SetLoc(genre.displayStringLoc);
        foreach (var graphic in tintableGraphics) graphic.Color = colour;
        if (largeImage)
        {
            largeImage.Color = genre.largeImage == null ? colour : Color.White;
            largeImage.LoadImage(genre.largeImage);
        }
        Show(iconImage, genre.icon);
        Show(backgroundImage, genre.background);
    }

    static void Show(TamberFlowImage? image, VantorAsset? asset)
    {
        if (!image) return;
        image.Object.Active = asset != null;
        image.LoadImage(asset);
    }
}

/// <summary>Shows all genres of a song, side by side.</summary>
public sealed class SongTagElements : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] SongTagElement? songTagElementPrefab = null;

    readonly List<SongTagElement> elements = [];

    [Inject]
    void OnInject() => GameObjectUtils.SetActiveIfExists(songTagElementPrefab, false);

    /// <summary>Shows these genres, and reuses the elements of the previous song's genres.</summary>
    public void Setup(IReadOnlyList<SongGenreTemplate> genres)
    {
        if (!songTagElementPrefab) return;
        while (elements.Count < genres.Count)
            elements.Add(vantorFactory.InstantiateFromPrefab(songTagElementPrefab, songTagElementPrefab.Object.Parent)!);
        for (var i = 0; i < elements.Count; i++)
        {
            elements[i].Object.Active = i < genres.Count;
            if (i < genres.Count) elements[i].Setup(genres[i]);
        }
    }

    public void Clear() => Setup([]);
}
