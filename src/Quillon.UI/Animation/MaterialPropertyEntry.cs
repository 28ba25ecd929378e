namespace Quillon.UI.Animation;

/// <summary>A material's property that is animated between its original value and the authored one.</summary>
public sealed class MaterialPropertyEntry
{
    public enum PropertyType { None, Color, Vector, Float, TexEnv }
    /// <summary>Whether the setting replaces the material's value, is added to it, or multiplies it.</summary>
    public enum ChangeModes { Absolute, Relative, Multiply }

    [Authored] public string PropertyName = "";
    [Authored] public PropertyType Type;
    [Authored] public ChangeModes ChangeMode;
    [Authored] public Color Color = Color.White;
    [Authored] public float Float;
    [Authored] public Vector4 Vector;
    /// <summary>A texture's tiling: how often the texture is repeated in each direction.</summary>
    [Authored] public Vector2 Tiling = Vector2.One;
    /// <summary>A texture's offset.</summary>
    [Authored] public Vector2 Offset;

    int property;

    internal Vector4 Original { get; private set; }
    internal Vector4 Start { get; private set; }
    internal Vector4 Target { get; private set; }

    internal void Read(Material material, bool isIn)
    {
        property = Shader.Property(Type == PropertyType.TexEnv ? PropertyName + "_ST" : PropertyName);
        Original = material.GetValue(property);
        var setting = Type switch
        {
            PropertyType.Color => (Vector4)Color,
            PropertyType.Vector => Vector,
            PropertyType.Float => new(Float, 0, 0, 0),
            _ => new(Tiling.X, Tiling.Y, Offset.X, Offset.Y),
        };
        setting = ChangeMode switch
        {
            ChangeModes.Relative => Original + setting, ChangeModes.Multiply => Original * setting, _ => setting,
        };
        (Start, Target) = isIn ? (setting, Original) : (Original, setting);
    }

    internal void Write(Material material, Vector4 value) => material.Properties.Set(property, value);
}
