namespace Vantor.Graphics;

/// <summary>A texture that cameras draw into.</summary>
/// <param name="isFine">
/// Whether each colour channel has 16 bits instead of 8, for textures that contain measurements, such as shadow maps.
/// </param>
public sealed class RenderTexture(int width, int height, bool depth = true, int samples = 0, bool isFine = false) : Texture(width, height)
{
    IGraphicsDevice? targetDevice;
    int target;

    /// <summary>The number of antialiasing samples per pixel; 0 for none.</summary>
    public int Samples => samples;

    internal int GetTarget(IGraphicsDevice device)
    {
        if (target != 0) return target;
        targetDevice = device;
        return target = device.CreateTarget(GetHandle(device), Width, Height, depth, samples, isFine);
    }

    private protected override void Release()
    {
        if (target != 0) PendingDeletions.Add(targetDevice!, PendingDeletions.Kind.Target, target);
        target = 0;
        base.Release();
    }
}
