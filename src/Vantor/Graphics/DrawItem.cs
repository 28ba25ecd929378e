namespace Vantor.Graphics;

/// <summary>How a drawn item uses the stencil, for masks.</summary>
public readonly record struct StencilUse(byte Reference, byte ReadMask, byte WriteMask, StencilTest Test, StencilAction Action);
public enum StencilTest : byte { Always, Equal, NotEqual, GreaterOrEqual, LessOrEqual }
public enum StencilAction : byte { Keep, Replace, Increase, Decrease, Zero }

/// <summary>A run of triangles of a mesh, drawn with one material. The UI hands these over already in order.</summary>
public struct DrawItem
{
    public Mesh Mesh;
    public int FirstIndex, IndexCount;
    public Material Material;
    public PropertyBlock? Overrides;
    /// <summary>Wins over the material's main texture when set.</summary>
    public Texture? Texture;
    public Matrix4x4 World;
    /// <summary>In pixels of the target; nothing outside it is drawn.</summary>
    public Rect? Clip;
    public StencilUse? Stencil;
}

/// <summary>Adds items of its own to a frame: canvases do.</summary>
public interface IDrawSource
{
    /// <summary>The camera through which this is seen, or null to be drawn over everything, in pixels.</summary>
    Camera? Camera { get; }
    int Order { get; }
    int Layer { get; }
    /// <summary>Whether this covers everything that was drawn into the window before it.</summary>
    bool HidesAll => false;
    void Draw(List<DrawItem> into);
}
