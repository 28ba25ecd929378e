namespace Kestrine.Screens.Customisations;

/// <summary>A piece of a real track, filmed by a camera of its own.</summary>
public sealed class TrackSkinPreviewUI : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] RawImage screen = null!;
    [Authored] Template trackTemplate = null!;
    [Authored] Graphic[] vfxColorGraphics = [];
    [Authored] SceneObject loading = null!;
    [Authored] int pictureWidth = 720, pictureHeight = 900;

    TrackSkinPreviewTrack? track;

    public void Setup(LiveOpsTrackSkinTemplate skin)
    {
        foreach (var graphic in vfxColorGraphics)
            graphic.Color = skin.vfxColor == 0
                ? Color.White with { A = graphic.Color.A } : ColourUtils.ToColour(skin.vfxColor) with { A = graphic.Color.A };
        if (!track)
        {
            // Not among the screens: there, everything is measured in pixels.
            track = vantorFactory.InstantiateFromPrefab<TrackSkinPreviewTrack>(trackTemplate.Original)!;
            screen.Texture = track.Film(pictureWidth, pictureHeight);
        }
        track.Object.Active = true;
        track.Show(skin, userBeatmaps.Songs.FirstOrDefault()?.template);
    }

    protected override void OnUpdate()
    {
        var isLoading = !track || track.IsLoading;
        loading.Active = isLoading;
        screen.Enabled = !isLoading;
    }

    /// <summary>The camera rests while the preview is hidden.</summary>
    protected override void OnDisabled()
    {
        if (track) track.Object.Active = false;
    }

    protected override void OnDestroyed()
    {
        if (track) track.Object.Destroy();
    }
}
