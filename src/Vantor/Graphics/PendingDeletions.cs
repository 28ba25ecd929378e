using System.Collections.Concurrent;

namespace Vantor.Graphics;

/// <summary>
/// Textures, targets and buffers that must be freed by the main thread: finalisers run on another thread, on which the device can't be
/// called.
/// </summary>
static class PendingDeletions
{
    public enum Kind : byte { Texture, Target, Geometry }

    static readonly ConcurrentQueue<(IGraphicsDevice Device, Kind Kind, int Handle)> Waiting = [];

    public static void Add(IGraphicsDevice device, Kind kind, int handle) => Waiting.Enqueue((device, kind, handle));

    public static void Free()
    {
        if (Waiting.IsEmpty) return;
        var device = Drawing.Device;
        while (Waiting.TryDequeue(out var left))
        {
            if (left.Device != device) continue;
            if (left.Kind == Kind.Texture) device.DeleteTexture(left.Handle);
            else if (left.Kind == Kind.Target) device.DeleteTarget(left.Handle);
            else device.DeleteGeometry(left.Handle);
        }
    }
}
