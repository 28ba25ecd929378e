/*
 * Shows gradient cores and corner gradients side by side, some on plain rectangles and some on the
 * round sprite. Build passes the markup of a gradient with its place to Add, which wraps it in a
 * FlowImage template and instantiates that in a holder. Nothing changes after Build.
 */
using Quillon.UI.Flow;

namespace Gallery.Scenes.Toolkit;

/// <summary>Gradients in all directions, on nine-slices, and between four corners.</summary>
public sealed class Gradients : GalleryScene
{
    public override float Duration => 0;

    public override void Build()
    {
        var canvas = Interface.AddCanvas(new(720, 1280));
        // Each stop is a position from 0 to 1 and a colour. The same stops serve several images,
        // so that these differ just in direction, order or sprite.
        var dusk = "0 #120B2E, 0.5 #FF6B5E, 1 #FFC14D";
        Add(canvas, 30, 30, 320, 180, $"""<GradientCore gradient="{dusk}"/>""");
        Add(canvas, 370, 30, 320, 180, $"""<GradientCore gradient="{dusk}" gradientReversed="true"/>""");
        Add(canvas, 30, 230, 320, 180, $"""<GradientCore gradient="{dusk}" gradientDirection="Vertical"/>""");
        Add(canvas, 370, 230, 320, 180, """<GradientExtension topLeft="#FF6B5E" topRight="#FFC14D" bottomLeft="#3B1E6D" bottomRight="#6CF5C2"/>""");
        Add(canvas, 30, 430, 660, 300, """<GradientCore gradient="0 #FFF1E0, 0.3 #FF6B5E, 1 #120B2E" gradientDirection="Radial" numHorizontalSegments="12"/>""");
        // The last stop repeats the first colour with alpha 00, so the image fades out without
        // drifting towards another hue.
        Add(canvas, 30, 750, 320, 240, """<GradientCore gradient="0 #6CF5C2, 1 #6CF5C200" gradientDirection="Radial" radialCenterFraction="0 1"/>""");
        Add(canvas, 370, 750, 320, 110, $"""<GradientCore gradient="{dusk}"/>""", Interface.Round);
        Add(canvas, 370, 880, 320, 110, $"""<GradientCore gradient="{dusk}" gradientReversed="true"/>""", Interface.Round);
        Add(canvas, 30, 1010, 660, 240, """<GradientExtension topLeft="#FF6B5E" topRight="#FF6B5E" bottomLeft="#3B1E6D" bottomRight="#3B1E6D"/>""", Interface.Round);
    }

    /// <summary>
    /// Width and height apply to the holder, and the template fills it. Leaving out the sprite
    /// gives a plain rectangle.
    /// </summary>
    static void Add(Component parent, float left, float top, float width, float height, string shape, Sprite? sprite = null)
    {
        var rect = Interface.Add(parent, "Place", left, top, width, height);
        // The gradient is part of the template's text, so each call parses its own template.
        var template = Vantor.Templates.Template.Parse(
            "gradient", $"""<Template id="gradient" at="fill"><FlowImage>{shape}</FlowImage></Template>""");
        // Slicing keeps the round corners undistorted while the gradient runs over the whole
        // image.
        var image = template.Instantiate(rect.Object).Get<FlowImage>()!;
        (image.Sprite, image.Type) = (sprite, sprite ? ImageType.Sliced : ImageType.Simple);
    }
}
