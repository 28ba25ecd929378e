namespace Vantor.Graphics;

/// <summary>How a drawn item uses the stencil, for masks.</summary>
public readonly record struct StencilUse(byte Reference, byte ReadMask, byte WriteMask, StencilTest Test, StencilAction Action);
public enum StencilTest : byte { Always, Equal, NotEqual, GreaterOrEqual, LessOrEqual }
public enum StencilAction : byte { Keep, Replace, Increase, Decrease, Zero }

/// <summary>A range of a mesh's triangles, drawn with one material. Items of the UI are already in drawing order.</summary>
public struct DrawItem
{
    public Mesh Mesh;
    public int FirstIndex, IndexCount;
    public Material Material;
    public PropertyBlock? Overrides;
    /// <summary>If set, this is used instead of the material's main texture.</summary>
    public Texture? Texture;
    public Matrix4x4 World;
    /// <summary>If set, nothing is drawn outside this area of the target, which is given in pixels.</summary>
    public Rect? Clip;
    public StencilUse? Stencil;
}

/// <summary>An object, such as a canvas, that adds its own draw items in each frame.</summary>
public interface IDrawSource
{
    /// <summary>The camera that draws this source. If it is null, the source is drawn over everything, with positions in pixels.</summary>
    Camera? Camera { get; }
    int Order { get; }
    int Layer { get; }
    /// <summary>Whether this source covers everything that was drawn into the window before it.</summary>
    bool HidesAll => false;
    void Draw(List<DrawItem> into);
}
