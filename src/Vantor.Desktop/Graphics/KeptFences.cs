using Silk.NET.OpenGL;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Keeps the fences of recent pictures, to avoid a crash in llvmpipe, Mesa's software renderer: it may still write to a picture's fence for
/// a moment after it has reported the picture as finished.
/// </summary>
sealed class KeptFences(GL gl)
{
    /// <summary>The maximum number of pictures that llvmpipe works on at the same time.</summary>
    const int Most = 64;

    readonly nint[] kept = new nint[Most];
    int next;

    /// <summary>
    /// Keeps a fence for everything drawn so far. A fence makes the driver complete the picture, so this should only be called before the
    /// render target changes.
    /// </summary>
    public void Add()
    {
        ref var place = ref kept[next++ % Most];
        if (place != 0) gl.DeleteSync(place);
        place = gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None);
    }
}
