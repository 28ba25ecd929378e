/*
 * Paints the song's in-game colours into a texture on the renderer's shared material, and builds
 * the optional mesh with a fully transparent gradient. Setup can run again for another song, since
 * it calls Cleanup before it makes the new texture.
 */
using Vantor.Animation;

namespace Kestrine.Play.Stage;

/// <summary>A moving gradient in the song's colours. It is the background of deluxe plays on fast devices.</summary>
public sealed class RhythmGameLiquidGradientBackground : Component
{
    const int GradTexWidth = 32;

    static readonly Gradient clear = new([new(Color.White, 0)], [new(0, 0)]);

    [Authored] Renderer BgRenderer = null!;
    [Authored] RadialGradientMesh? gradientMesh = null;

    public RadialGradientMesh? GradientMesh => gradientMesh;

    public void Setup(Vector2 size, Vector2 radialCenterFraction, SongTemplate? song)
    {
        if (gradientMesh) gradientMesh.CreateMesh(size, clear, radialCenterFraction);
        Cleanup();
        BgRenderer.SharedMaterial!.MainTexture = GradientTexture.Make(song.GetColorGradientInGame(), GradTexWidth);
    }

    public void Cleanup()
    {
        // The texture is taken off the shared material before it is destroyed, so that the
        // material doesn't keep pointing to it.
        if (BgRenderer && BgRenderer.SharedMaterial is { MainTexture: { } texture } material)
        {
            material.MainTexture = null;
            texture.Destroy();
        }
    }

    protected override void OnDestroyed() => Cleanup();
}
