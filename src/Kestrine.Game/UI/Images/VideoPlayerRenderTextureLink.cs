namespace Kestrine.Game.UI.Images;

/// <summary>Shows a template's video. If that can't be played, shows an image sequence or a still picture instead.</summary>
public sealed class VideoPlayerRenderTextureLink : Component
{
    [Authored] VideoPlayer? player = null;
    [Authored] RawImage? image = null;
    /// <summary>Path of a video in the game's content, which replaces the video player's own clip.</summary>
    [Authored] string StreamingAssetPath = "";
    /// <summary>The largest width at which the video is drawn. Ignored unless <see cref="Height"/> is set, too.</summary>
    [Authored] int Width = 0;
    /// <summary>Must be positive for <see cref="Width"/> to apply. The video's height itself isn't limited.</summary>
    [Authored] int Height = 0;
    [Authored] ImageSequencePlayer? fallbackSequencePlayer = null;
    [Authored] Texture? fallbackImage = null;

    bool isLinked;

    // Linked in the first update and not earlier, since the video player must have started.
    protected override void OnUpdate()
    {
        if (isLinked) return;
        isLinked = true;
        if (player && image && Prepare(player))
        {
            image.Texture = player.Texture;
            player.Play();
            return;
        }
        if (player) player.Enabled = false;
        if (fallbackSequencePlayer) fallbackSequencePlayer.Play();
        else if (image && fallbackImage) image.Texture = fallbackImage;
    }

    bool Prepare(VideoPlayer player)
    {
        var path = StreamingAssetPath != "" ? StreamingAssetPath : player.Clip;
        var hasSize = Width > 0 && Height > 0;
        if (path == "" || player.IsPrepared && StreamingAssetPath == "" && !hasSize) return player.IsPrepared;
        if (Assets.ReadFile(path) is { } film && player.Open(film, room: hasSize ? Width : float.MaxValue)) return true;
        Logger.WarnCh("UI", "VideoPlayer error: ", path, "is no film");
        return false;
    }
}
