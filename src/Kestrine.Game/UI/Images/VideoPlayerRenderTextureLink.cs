namespace Kestrine.Game.UI.Images;

/// <summary>Shows a template's film, or else what stands in for it: a flip-book, or a still picture.</summary>
public sealed class VideoPlayerRenderTextureLink : Component
{
    [Authored] VideoPlayer? player = null;
    [Authored] RawImage image = null!;
    /// <summary>A film of the game's content, instead of the player's own.</summary>
    [Authored] string StreamingAssetPath = "";
    [Authored] ImageSequencePlayer? fallbackSequencePlayer = null;
    [Authored] Texture? fallbackImage = null;

    bool isLinked;

    // By then the player has started.
    protected override void OnUpdate()
    {
        if (isLinked) return;
        isLinked = true;
        if (player && StreamingAssetPath != "" && !(Assets.ReadFile(StreamingAssetPath) is { } film && player.Open(film)))
        {
            Logger.WarnCh("UI", "VideoPlayer error: ", StreamingAssetPath, "is no film");
            player = null;
        }
        if (player && player.IsPrepared)
        {
            image.Texture = player.Texture;
            player.Play();
        }
        else if (fallbackSequencePlayer) fallbackSequencePlayer.Play();
        else if (fallbackImage) image.Texture = fallbackImage;
    }
}
