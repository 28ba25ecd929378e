using System.Runtime.InteropServices;

namespace Vantor.Graphics;

/// <summary>A vertex. The track, its notes, sprites, texts and the UI all use this layout.</summary>
[StructLayout(LayoutKind.Sequential)]
public struct Vertex
{
    public Vector3 Position;
    public Vector3 Normal;
    public Vector4 Tangent;
    public Color Color;
    public Vector2 UV0;
    public Vector4 UV1;
    public Vector4 UV2;
}
