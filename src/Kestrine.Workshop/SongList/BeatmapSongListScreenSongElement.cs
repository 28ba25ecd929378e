using Kestrine.Game.Widgets.Songs;
using Quillon.UI.Lists;

namespace Kestrine.Workshop.SongList;

/// <summary>The contents of a row in the song list, and the actions that its taps trigger.</summary>
public sealed class BeatmapSongListScreenSongListData(BeatmapVariant variant)
{
    public BeatmapVariant Variant { get; } = variant;
    public SongTemplate? SongTemplate => Variant.Song;
    /// <summary>The player's best result so far. Null if the player doesn't own the chart.</summary>
    public BeatmapTO? Reached { get; init; }
    /// <summary>Whether the row is marked: its preview is playing, or it is selected for a video.</summary>
    public bool Selected { get; set; }
    public Action<BeatmapSongListScreenSongElement>? OnSongMenuItemSelected { get; init; }
    public Action<BeatmapSongListScreenSongElement>? OnSongMenuItemPreviewSelected { get; init; }
}

public sealed class BeatmapSongListScreenSongListElement
    : TamberListFiller<BeatmapSongListScreenSongElement, BeatmapSongListScreenSongListData>;

/// <summary>A row of the song list. A tap plays the song, and a tap on its cover plays the song's preview.</summary>
public sealed class BeatmapSongListScreenSongElement : BaseListItem<BeatmapSongListScreenSongListData>, iSongAudioDownloadListener
{
    [Inject] readonly SongAssetLoader songAssetLoader = null!;
    [Inject] readonly BeatmapDataAssetsLoader beatmapDataLoader = null!;

    [Authored] SongInfoElement songInfo = null!;
    [Authored] GradeDisplayElement reached = null!;
    [Authored] UIButton button = null!;
    [Authored] UIButton previewButton = null!;
    [Authored] SceneObject selectedImage = null!;
    /// <summary>The chart's label, shown only to chart authors.</summary>
    [Authored] TamberText beatmapId = null!;
    [Authored] TamberText assetInfo = null!;

    SongAudioLoadState audioState;
    float audioProgress;
    bool beatmapDataLoaded;
    SongTemplate? followed;

    public BeatmapVariant? BeatmapVariant => Config?.Variant;

    protected override void OnCreated()
    {
        button.AddListener(OnButtonClicked);
        previewButton.AddListener(() => Config?.OnSongMenuItemPreviewSelected?.Invoke(this));
    }

    public override void Refresh()
    {
        if (Config is not { } data) return;

        selectedImage.Active = data.Selected;
        songInfo.Setup(data.SongTemplate, data.Variant);
        reached.Object.Active = data.Reached?.HighestScore is { absoluteScore: > 0 };
        reached.Setup(data.Reached);
        assetInfo.Object.Active = AppProfile.IsBeatmappingStartupType;
        beatmapId.Object.Active = AppProfile.IsBeatmappingStartupType;
        beatmapId.SetLocalisedText(data.Variant.idLabel
            + (data.Variant.Description is { Length: > 0 } description ? " : " + description : ""));

        beatmapDataLoaded = false;
        FollowDownload(activate: false);
        beatmapDataLoader.EnsureBeatmapDataLoaded(data.Variant, isLoaded =>
        {
            // The row may show another song by now.
            if (!this || Config?.Variant != data.Variant) return;
            beatmapDataLoaded = isLoaded;
            UpdateInfo();
        });
    }

    /// <summary>Selects the song, or downloads it if it isn't here yet.</summary>
    void OnButtonClicked()
    {
        if (beatmapDataLoaded && audioState == SongAudioLoadState.AudioAvailable) Config?.OnSongMenuItemSelected?.Invoke(this);
        else if (audioState == SongAudioLoadState.NotDownloading) FollowDownload(activate: true);
    }

    void FollowDownload(bool activate)
    {
        songAssetLoader.StopCaringAboutSongAudioDownload(followed, this);
        followed = Config?.SongTemplate;
        songAssetLoader.RequestSongAudioDownloadUpdates(followed, this, activate);
    }

    public void SongAudioLoadUpdate(SongAudioLoadState loadState, SongAudioLoadData loadData)
    {
        audioState = loadState;
        audioProgress = loadData.Progress;
        UpdateInfo();
    }

    protected override void OnDestroyed() => songAssetLoader.StopCaringAboutSongAudioDownload(followed, this);

    void UpdateInfo()
    {
        // Enabled only if a tap can start the song or its download.
        button.Interactable = audioState == SongAudioLoadState.NotDownloading
            || beatmapDataLoaded && audioState == SongAudioLoadState.AudioAvailable;
        assetInfo.SetLocalisedText(!beatmapDataLoaded ? "<color=#FF6B5E>Beatmap Asset Not Downloaded</color>" : audioState switch
        {
            SongAudioLoadState.NotDownloading => "<color=#8FB8FF>Not Downloading</color>",
            SongAudioLoadState.InDownloadQueue => "<color=#FFC14D>Download Queued</color>",
            SongAudioLoadState.Downloading => $"<color=#FFC14D>Downloading {MathF.Round(audioProgress * 100)}</color>",
            SongAudioLoadState.AudioAvailable => "<color=#6CF5C2>Asset Ready</color>",
            _ => "<color=#FF6B5E>Asset Unknown</color>",
        });
    }
}
