/*
 * Shows one track skin as a button and reports taps through a callback. Setup stores the skin,
 * genre and callback, fills in the visuals and then calls UpdateState, which reads the worn, owned
 * and new states afresh from the player's data. The element doesn't listen for changes to that
 * data, so its owner has to call UpdateState when they may have changed.
 */
using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Looks;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Customisations;

/// <summary>A track skin that can be tapped.</summary>
public sealed class TrackSkinElement : UIElement
{
    [Inject] readonly UserTrackSkins userTrackSkins = null!;
    [Inject] readonly UserRoosters roosters = null!;

    [Authored] TamberText? nameTxt = null;
    [Authored] UIButton? selectBtn = null;
    [Authored] FlowMultiToggle? state = null;
    [Authored] StreamableImageUI? streamableImage = null;
    /// <summary>The genre whose songs the skin is offered for. Hidden for the default skin.</summary>
    [Authored] SongTagElement? genreElement = null;

    Action<TrackSkinElement>? selectedCb;

    public LiveOpsTrackSkinTemplate? TrackSkinTemplate { get; private set; }
    public SongGenreTemplate? Genre { get; private set; }

    /// <summary>
    /// The callback is looked up at the moment of the tap, so another Setup replaces it without
    /// adding a second listener.
    /// </summary>
    [Inject]
    void Listen() => selectBtn.TryAddListener(() => selectedCb?.Invoke(this));

    public void Setup(LiveOpsTrackSkinTemplate template, SongGenreTemplate? genre, Action<TrackSkinElement>? selectCB)
    {
        TrackSkinTemplate = template;
        Genre = genre;
        selectedCb = selectCB;
        if (nameTxt) nameTxt.SetLoc(template.name);
        var icon = template.GetIcon();
        if (streamableImage) streamableImage.Load(icon.Streamed, icon.Asset);
        GameObjectUtils.SetActiveIfExists(genreElement, genre != null && template.id != userTrackSkins.GetDefaultTrackSkinTemplate()?.id);
        if (genreElement && genre != null) genreElement.Setup(genre);
        UpdateState();
    }

    /// <summary>Highlights the skin among several that are shown at once.</summary>
    public void SetSelected(bool selected)
    {
        if (state) state["selected"] = selected;
        UpdateState();
    }

    /// <summary>
    /// Does nothing until Setup has given a skin. The worn state is asked for this element's genre,
    /// so the same skin can be active under one genre and not under another.
    /// </summary>
    public void UpdateState()
    {
        if (!state || TrackSkinTemplate is not { } skin) return;
        var isOwned = userTrackSkins.IsTrackSkinUnlocked(skin);
        state["active"] = userTrackSkins.GetSelectedTrackSkinForGenre(Genre) == skin;
        state["owned"] = isOwned;
        state["new"] = isOwned && roosters.Contains(UserTrackSkins.GetNewRoosterQueryFor(skin));
    }
}
