/*
 * Lays out a test page for images in Build: slices and tiles at the top, a grid of filled images
 * in the middle, and masked stripes at the bottom. Build keeps the filled images and one group of
 * stripes in fields. Update then sets their fill and angle straight from the time, so a frame does
 * not depend on the frames before it.
 */
namespace Gallery.Scenes.Toolkit;

/// <summary>
/// Images as nine-slices of many sizes, as tiles, with all kinds of fills while they grow, and under both kinds of masks.
/// </summary>
public sealed class Images : GalleryScene
{
    readonly List<Image> fills = [];
    UIRect underMasks = null!;

    public override void Build()
    {
        var canvas = Interface.AddCanvas(new(720, 1280));
        Interface.AddImage(canvas, "Back", 0, 0, 720, 1280, Color.FromRgba(0x120B2EFF));

        float left = 30;
        // Each slice starts 15 units after the last one ends, at 30, 315, 440 and 515. The row
        // ends at 585, just before the hollow slice at 600.
        foreach (var (width, height) in (ReadOnlySpan<(float, float)>)[(270, 160), (110, 160), (60, 110), (70, 40)])
        {
            Interface.AddImage(canvas, "Slice", left, 30, width, height, Interface.Panel, Interface.Round);
            left += width + 15;
        }
        Interface.AddImage(canvas, "Hollow", 600, 30, 90, 160, Interface.Amber, Interface.Round).FillCenter = false;
        var tiles = Interface.AddImage(canvas, "Tiles", 30, 210, 660, 130, Interface.Coral, Interface.Disc);
        (tiles.Type, tiles.PixelsPerUnitMultiplier) = (ImageType.Tiled, 2);

        // Counting through the enum needs the values from Horizontal to Radial360 to follow each
        // other without gaps. They also give the column of a cell.
        for (var method = FillMethod.Horizontal; method <= FillMethod.Radial360; method++)
        {
            for (var origin = 0; origin < 4; origin++)
            {
                // Horizontal and Vertical get two cells for origins 0 and 1, while the radial
                // methods get four.
                if (method <= FillMethod.Vertical && origin > 1) continue;
                // Columns are 134 apart and rows 110, so origin 3 starts at 370 + 330 = 700 and
                // ends at 796, above the masks.
                float x = 30 + (int)method * 134, y = 370 + origin * 110;
                Interface.AddImage(canvas, "Trough", x, y, 120, 96, Interface.Dark);
                // Colour alternates by origin, and origins 0 and 1 fill clockwise while 2 and 3 go
                // the other way, so a radial column shows both directions.
                var fill = Interface.AddImage(canvas, "Fill", x, y, 120, 96, origin % 2 == 0 ? Interface.Mint : Interface.Amber);
                (fill.Type, fill.FillMethod, fill.FillOrigin, fill.FillClockwise) = (ImageType.Filled, method, origin, origin < 2);
                fills.Add(fill);
            }
        }

        var window = Interface.AddImage(canvas, "Disc", 60, 850, 260, 260, Interface.Porcelain, Interface.Disc);
        window.Object.Add<Mask>();
        // The second mask is a child of the first and sticks out 70 units beyond its right side,
        // so the stripes are cut by both discs.
        var hole = Interface.AddImage(window, "Inner", 130, 20, 200, 200, Interface.Mint, Interface.Disc);
        hole.Object.Add<Mask>();
        AddStripes(hole);
        var cut = Interface.Add(canvas, "Cut", 380, 850, 280, 260);
        cut.Object.Add<RectMask>().Padding = new(0, 30, 0, 30);
        // Just the stripes under the RectMask are kept for Update to turn; those under the discs
        // stay still.
        underMasks = AddStripes(cut);
    }

    /// <summary>
    /// Returns the holder, so that a caller can turn the eight stripes as one. They are longer than
    /// the holder, from -40 to 320 against a height of 260, so that their tilted ends reach past
    /// it.
    /// </summary>
    static UIRect AddStripes(Component parent)
    {
        var stripes = Interface.Add(parent, "Stripes", 0, 0, 280, 260);
        for (var i = 0; i < 8; i++)
            Interface.AddImage(stripes, "Stripe", i * 36 - 10, -40, 18, 360, Interface.Coral).Object.LocalAngles = new(0, 0, 20);
        return stripes;
    }

    public override void Update(float time)
    {
        // The fill grows evenly from 0 at the start to 1 at Duration.
        foreach (var fill in fills) fill.FillAmount = time / Duration;
        underMasks.Object.LocalAngles = new(0, 0, time * 40);
    }
}
