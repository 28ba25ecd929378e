namespace Vantor.Graphics;

/// <summary>A texture that cameras draw into.</summary>
public sealed class RenderTexture(int width, int height, bool depth = true, int samples = 0) : Texture(width, height)
{
    IGraphicsDevice? _targetDevice;
    int _target;

    /// <summary>Per pixel, to smooth edges; 0 for none.</summary>
    public int Samples => samples;

    internal int GetTarget(IGraphicsDevice device)
    {
        if (_target != 0) return _target;
        _targetDevice = device;
        return _target = device.CreateTarget(GetHandle(device), Width, Height, depth, samples);
    }

    private protected override void Release()
    {
        if (_target != 0) Leftovers.Add(_targetDevice!, Leftovers.Kind.Target, _target);
        _target = 0;
        base.Release();
    }
}
