namespace Kestrine.Game.Widgets.Music;

/// <summary>A background of triangles that become lighter and darker in turn, like slow waves.</summary>
public sealed class LowPolyWavesUIElement : Graphic
{
    static readonly int rgbScaleId = Shader.Property("_RGBScale");

    [Authored] int columns = 9, rows = 5;
    /// <summary>How much lighter and darker the triangles become.</summary>
    [Authored] float rgbScale = 0.1f;

    Material? material;

    protected override Material DefaultMaterial
    {
        get
        {
            if (material) return material;
            material = new(Assets.Load<Shader>("waves"));
            material.Properties.Set(rgbScaleId, rgbScale);
            return material;
        }
    }

    protected override void Populate(MeshBuilder mesh)
    {
        if (Material) Material.Properties.Set(rgbScaleId, rgbScale);
        for (var row = 0; row < rows; row++)
            for (var column = 0; column < columns; column++)
            {
                // Every other cell is split along its other diagonal, so that the triangles form no visible rows.
                var a = Corner(column, row);
                var b = Corner(column, row + 1);
                var c = Corner(column + 1, row + 1);
                var d = Corner(column + 1, row);

                if ((column + row) % 2 == 0)
                {
                    AddFacet(mesh, a, b, c);
                    AddFacet(mesh, c, d, a);
                }
                else
                {
                    AddFacet(mesh, b, c, d);
                    AddFacet(mesh, d, a, b);
                }
            }
    }

    /// <summary>
    /// Returns a corner's position, from 0 to 1. Each inner corner is shifted a little off the grid, always to the same place.
    /// </summary>
    Vector2 Corner(int column, int row)
    {
        var corner = new Vector2(column, row);
        if (column > 0 && column < columns) corner.X += 0.3f * MathF.Sin(column * 12.9f + row * 78.2f);
        if (row > 0 && row < rows) corner.Y += 0.3f * MathF.Sin(column * 39.3f + row * 11.1f);
        return corner / new Vector2(columns, rows);
    }

    /// <summary>
    /// Adds a triangle. Each vertex contains the triangle's centre, so that the shader gives the whole triangle one shade.
    /// </summary>
    void AddFacet(MeshBuilder mesh, Vector2 a, Vector2 b, Vector2 c)
    {
        var middle = new Vector4((a + b + c) / 3, 0, 0);
        mesh.AddTriangle(Add(a), Add(b), Add(c));

        int Add(Vector2 corner) => mesh.Add(new(Rect.Area.Min + corner * Rect.Area.Size, 0), Color, corner, middle);
    }
}
