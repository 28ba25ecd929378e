namespace Vantor.Graphics;

/// <summary>A texture that cameras draw into.</summary>
/// <param name="isFine">With 16 bits for each colour instead of 8, for what is measured rather than seen.</param>
public sealed class RenderTexture(int width, int height, bool depth = true, int samples = 0, bool isFine = false) : Texture(width, height)
{
    IGraphicsDevice? targetDevice;
    int target;

    /// <summary>Per pixel, to smooth edges; 0 for none.</summary>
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
