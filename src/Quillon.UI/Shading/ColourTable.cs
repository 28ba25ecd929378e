namespace Quillon.UI.Shading;

/// <summary>
/// The table in which lit materials look up their final colours. It is a row of squares, one for each step of blue, in which red increases
/// to the right and green upwards.
/// </summary>
static class ColourTable
{
    const string Keyword = "POST_PROCESSING";
    static readonly int tableId = Shader.Property("_CCRampTex");
    static readonly int scaleId = Shader.Property("_CCScale");
    static readonly int offsetId = Shader.Property("_CCOffset");

    /// <summary>Corrects colours by this table. If it is null, colours aren't changed.</summary>
    public static void Use(Texture? table)
    {
        Shader.SetKeyword(Keyword, table);
        Shader.SetGlobal(tableId, table);
        if (!table) return;
        // With these values, shaders read each colour at the middle of a pixel of the table.
        float steps = table!.Height;
        Shader.SetGlobal(scaleId, (steps - 1) / steps);
        Shader.SetGlobal(offsetId, 0.5f / steps);
    }
}
