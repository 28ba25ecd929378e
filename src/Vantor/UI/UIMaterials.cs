using Vantor.Graphics;

namespace Vantor.UI;

/// <summary>The UI's default materials.</summary>
static class UIMaterials
{
    static Material? mask;

    static UIMaterials() => Engine.Resetting += static () => mask = null;

    public static Material Plain => Material.Plain;
    /// <summary>The material for masks, which draws only into the stencil, and not into the picture.</summary>
    public static Material Mask => mask ? mask : mask = new(Assets.Load<Shader>("mask"));
}
