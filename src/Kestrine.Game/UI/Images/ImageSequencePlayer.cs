namespace Kestrine.Game.UI.Images;

/// <summary>Plays numbered textures as a looping animation, from 0 to the last one that exists.</summary>
public sealed class ImageSequencePlayer : Component
{
    [Authored] int fps = 10;
    /// <summary>The first part of the textures' ids. The number and Path_Suffix follow.</summary>
    [Authored] string Path_Prefix = "";
    [Authored] string Path_NumFormat = "0";
    [Authored] string Path_Suffix = "";
    [Authored] bool autoPlay = false;
    [Authored] RawImage? image = null;
    /// <summary>Shown when there isn't even a first texture.</summary>
    [Authored] Texture? fallbackImage = null;

    int frame;
    float timeSinceFrame;
    bool isPlaying, loadingFrame;

    protected override void OnStarted()
    {
        if (autoPlay)
            Play();
    }

    public void Play()
    {
        if (!image || Path_Prefix == "") return;
        isPlaying = true;
        timeSinceFrame = 0;
        Show(0);
    }

    public void Stop() => isPlaying = false;

    protected override void OnUpdate()
    {
        if (!isPlaying) return;
        var frameTime = 1f / Math.Max(1, fps);
        timeSinceFrame += Time.Delta;
        if (timeSinceFrame < frameTime || loadingFrame) return;
        timeSinceFrame = Math.Min(timeSinceFrame - frameTime, frameTime);
        Show(frame + 1);
    }

    string GetPath(int number) => Path_Prefix + number.ToString(Path_NumFormat) + Path_Suffix;

    void Show(int next)
    {
        loadingFrame = true;
        // Tests whether the next texture exists, since loading a missing one would log a warning at the end of each loop.
        if (next > 0 && !Assets.Has<Texture>(GetPath(next))) next = 0;

        var path = GetPath(next);
        Assets.LoadAsync<Texture>(path, texture =>
        {
            loadingFrame = false;
            if (!this || !image) return;

            if (texture)
            {
                frame = next;
                image.Texture = texture;
            }
            else if (next > 0)
                Show(0);
            else
            {
                Logger.Error(ErrorCodes.FtueUiImageSequence, "Failed to playback image sequence at ", path);
                isPlaying = false;
                if (fallbackImage)
                    image.Texture = fallbackImage;
            }
        });
    }
}
