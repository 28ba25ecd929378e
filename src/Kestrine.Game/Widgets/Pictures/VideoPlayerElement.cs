using Kestrine.Online;
using Quillon.UI.Layout;

namespace Kestrine.Game.Widgets.Pictures;

public enum VideoPlayerElementState { Idle, Preparing, BrokenVideo, ReadyToPlay, Playing }

public sealed class VideoPlayerElementUIState : TypedFlowMultiToggle<VideoPlayerElementUIState.State>
{
    public enum State { Idle, Preparing, ReadyToPlay, Broken, Playing }
}

/// <summary>Shows a video from the web or from the game's files, in its own proportions.</summary>
public sealed class VideoPlayerElement : UIElement
{
    const int MostBytes = 32 << 20;
    static readonly TimeSpan patience = TimeSpan.FromSeconds(60);

    [Authored] VideoPlayer videoPlayer = null!;
    [Authored] RawImage? rawImage = null;
    [Authored] AspectRatioFitterLayoutElement? aspectRatioFitter = null;
    [Authored] VideoPlayerElementUIState? uiState = null;

    int requests;

    public event Action<VideoPlayerElement>? OnVideoReadyToPlay;

    public VideoPlayer VideoPlayer => videoPlayer;
    public VideoPlayerElementState State { get; private set; }

    /// <param name="url">An address, or a path within the game's content.</param>
    /// <param name="width">Width and height only set the element's proportions until the video is loaded. 0 if unknown.</param>
    /// <param name="scale">The fraction of its size at which the video is drawn.</param>
    public async void SetVideo(string url, bool playWhenPrepared, int width = 0, int height = 0, float scale = 1)
    {
        var request = ++requests;
        SetupForAspectRatio(height > 0 ? (float)width / height : 0);
        if (rawImage) rawImage.Enabled = false;
        videoPlayer.Pause();
        SetState(VideoPlayerElementState.Preparing);

        byte[]? film;
        if (Web.IsAddress(url))
        {
            var answer = await Web.Get(url, patience, MostBytes);
            film = answer.IsOk ? answer.Body : null;
        }
        else film = Assets.ReadFile(url);

        // The element may have been destroyed meanwhile, or asked for another video.
        if (!this || request != requests) return;
        if (film == null || !rawImage || !videoPlayer.Open(film, scale, rawImage.Rect.Width > 0 ? rawImage.Rect.Width : float.MaxValue))
        {
            SetState(VideoPlayerElementState.BrokenVideo);
            return;
        }

        rawImage.Texture = videoPlayer.Texture;
        rawImage.Enabled = true;
        SetupForAspectRatio((float)videoPlayer.Texture!.Width / videoPlayer.Texture.Height);
        OnVideoReadyToPlay?.Invoke(this);
        if (playWhenPrepared) videoPlayer.Play();
        SetState(playWhenPrepared ? VideoPlayerElementState.Playing : VideoPlayerElementState.ReadyToPlay);
    }

    public void SetupForAspectRatio(float widthToHeight)
    {
        if (aspectRatioFitter && widthToHeight > 0) aspectRatioFitter.AspectRatio = widthToHeight;
    }

    /// <summary>Stops the video, since the video player and the image may belong to objects that still exist.</summary>
    protected override void OnDestroyed()
    {
        if (requests == 0) return;
        if (videoPlayer) videoPlayer.Pause();
        if (rawImage) rawImage.Texture = null;
    }

    void SetState(VideoPlayerElementState state)
    {
        State = state;
        if (!uiState) return;
        uiState.Setup();
        uiState[VideoPlayerElementUIState.State.Idle] = state == VideoPlayerElementState.Idle;
        uiState[VideoPlayerElementUIState.State.Preparing] = state == VideoPlayerElementState.Preparing;
        uiState[VideoPlayerElementUIState.State.ReadyToPlay] = state == VideoPlayerElementState.ReadyToPlay;
        uiState[VideoPlayerElementUIState.State.Broken] = state == VideoPlayerElementState.BrokenVideo;
        uiState[VideoPlayerElementUIState.State.Playing] = state == VideoPlayerElementState.Playing;
    }
}
