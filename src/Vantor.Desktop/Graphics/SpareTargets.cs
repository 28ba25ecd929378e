using Silk.NET.OpenGL;

namespace Vantor.Desktop.Graphics;

/// <summary>
/// Keeps the warmup's textures and depth buffers for the first frame. With software rendering, allocating new ones would take more time
/// than everything else in that frame.
/// </summary>
sealed class SpareTargets(OpenGLDevice device, GL gl)
{
    readonly List<(int Name, bool IsDepth, int Width, int Height)> all = [];

    public void Add(int name, bool isDepth, int width, int height) => all.Add((name, isDepth, width, height));

    /// <summary>Takes a texture or depth buffer of this size. 0 if there is none.</summary>
    public int Take(bool isDepth, int width, int height)
    {
        for (var i = 0; i < all.Count; i++)
        {
            var (name, depth, w, h) = all[i];
            if ((depth, w, h) != (isDepth, width, height)) continue;
            all.RemoveAt(i);
            return name;
        }
        return 0;
    }

    /// <summary>Deletes the textures and buffers that the first frame hasn't used.</summary>
    public void Free()
    {
        foreach (var (name, isDepth, _, _) in all)
        {
            if (isDepth) gl.DeleteRenderbuffer((uint)name);
            else device.DeleteTexture(name);
        }
        all.Clear();
    }
}
