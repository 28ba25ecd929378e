/*
 * Draws a page of shapes by splicing markup for a core or an extension into a small FlowImage
 * template. Build lists the shapes, and Add turns one entry into a placed image with its sprite,
 * fill and sample values. AddLine goes through Add too, then hands the line its points. Later
 * entries lie over earlier ones, so the order of the calls in Build matters.
 */
using Quillon.UI.Flow;

namespace Gallery.Scenes.Toolkit;

/// <summary>Panels, buttons, shadows, rings and bars that are computed instead of loaded as pictures.</summary>
public sealed class FlowShapes : GalleryScene
{
    public override float Duration => 0;

    public override void Build()
    {
        // AddLine repeats this size when it turns fractions into units, so the two must change
        // together.
        var canvas = Interface.AddCanvas(new(720, 1280));
        Interface.AddImage(canvas, "Ground", 0, 0, 720, 1280, Interface.Panel);
        const string smooth = """<SoftEdgeExtension width="1.5"/>""";
        // The shadow comes before the panel it belongs to and sits 16 units lower, at 56 against
        // 40, so that it shows below the panel's edge.
        Add(canvas, 40, 56, 640, 300, "#00000080", """<SoftEdgeExtension width="40"/>""");
        Add(canvas, 40, 40, 640, 300, "#FFFFFF", """<GradientExtension topLeft="#5A30A0" topRight="#4A2590" bottomLeft="#2A1458" bottomRight="#2A1458"/>""", Interface.Round);
        Add(canvas, 70, 70, 260, 90, "#FF6B5E", "", Interface.Round);
        Add(canvas, 70, 190, 120, 120, "#6CF5C2", $"""<CircleCore innerRadius="0.8" segments="60"/>{smooth}""");
        Add(canvas, 210, 190, 120, 120, "#FFF1E0", $"""<CircleCore startAngle="90" segmentSize="240" anticlockwise="true" innerRadius="0.6" segments="60"/>{smooth}""");
        Add(canvas, 350, 190, 120, 120, "#FFFFFF", """<GradientCircleCore gradient="0 #FFC14D, 0.6 #FF6B5E, 1 #FF6B5E00" segments="48"/>""");
        Add(canvas, 490, 190, 120, 120, "#FFC14D", $"""<StarburstCore numSegments="24" radius="60"/>{smooth}""");
        Add(canvas, 40, 400, 640, 60, "#1E1244", "", Interface.Round);
        // The bar lies inside the trough drawn just before it with a margin of 8: left is 40 + 8,
        // width is 640 - 16 and height is 60 - 16.
        Add(canvas, 48, 408, 624, 44, "#6CF5C2", """<ProgressBarCore cutOff="false"/>""", Interface.Round, 0.6f);
        Add(canvas, 40, 480, 640, 44, "#FFC14D", """<ProgressBarCore flip="true"/>""", Interface.Round, 0.35f);
        Add(canvas, 40, 540, 640, 44, "#FF6B5E", """<PercentileCore sizePercent="0.3"/>""", Interface.Round, 0.5f);
        Add(canvas, 40, 620, 300, 160, "#FFF1E0", $"""<AudioEqualizerCore gapFraction="0.3"/>{smooth}""");
        Add(canvas, 430, 640, 120, 120, "#6CF5C2", $"""<AudioEqualizerCore gapFraction="0.3" shape="Circle" shapeOffsetMultiplier="0.7"/>{smooth}""");
        Add(canvas, 110, 860, 500, 90, "#FF6B5E", """<BendCore angle="-8" dist="100"/>""", Interface.Round);
        Add(canvas, 60, 1000, 240, 240, "#FFC14D", """<CircleCore innerRadius="0.4" startAngle="0" segmentSize="200" segments="40"/>""", Interface.Round);
        Add(canvas, 400, 1040, 240, 120, "#6CF5C2", $"""<WonkyExtension topRightOffset="30 30" bottomLeftOffset="-20 10"/>{smooth}""");
        AddLine(
            canvas, "#FFF1E0", "width='14' collapseThreshold='5' cornerResolution='40'", 1, new(0.05f, 0.34f), new(0.3f, 0.34f),
            new(0.3f, 0.36f), new(0.95f, 0.36f), new(0.9f, 0.31f));
        // The 0.8 becomes the image's FillAmount, which this line is told to observe. The line
        // before passes 1 and does not ask for it.
        AddLine(
            canvas, "#6CF5C2", "width='14' lineType='CatmullRom' observeFillAmount='true'", 0.8f, new(0.45f, 0.1f), new(0.6f, 0.03f),
            new(0.75f, 0.07f), new(0.95f, 0.02f));
    }

    /// <summary>Adds a line through these points, which are given as fractions of the screen's width and height.</summary>
    static void AddLine(Component parent, string color, string fields, float fill, params ReadOnlySpan<Vector2> nodes)
    {
        // The image covers the whole canvas, so fractions of the image are also fractions of the
        // screen.
        var image = Add(parent, 0, 0, 720, 1280, color, $"<LineCore {fields}/><SoftEdgeExtension/>", null, fill);
        var places = new Vector3[nodes.Length];
        // Taking off 0.5 moves the origin to the middle of the image. The point (0.05, 0.34)
        // becomes (-0.45 * 720, -0.16 * 1280) = (-324, -204.8), left of and below the middle, and
        // is then turned into world space.
        for (var i = 0; i < nodes.Length; i++)
            places[i] = image.Object.ToWorld(new((nodes[i] - new Vector2(0.5f)) * new Vector2(720, 1280), 0));
        // The line takes world positions, so the image must already be in place under its parent
        // when they are worked out.
        image.GetImageComponent<LineCore>()!.SetNodeLocations(places);
    }

    /// <summary>
    /// Makes a holder at the given place and lets a template fill it. The shape text goes inside
    /// the FlowImage element, so it may hold several elements or be empty, which leaves a plain
    /// image.
    /// </summary>
    static FlowImage Add(
        Component parent, float left, float top, float width, float height, string color, string shape, Sprite? sprite = null,
        float fill = 1)
    {
        var rect = Interface.Add(parent, "Place", left, top, width, height);
        // Parsed anew on each call, because colour and shape are part of the text.
        var template = Vantor.Templates.Template.Parse(
            "shape", $"""<Template id="shape" at="fill"><FlowImage color="{color}">{shape}</FlowImage></Template>""");
        // Sprite and fill are set from code after the template is instantiated. With a sprite the
        // image is sliced, so its corners keep their size; without one it is a simple image.
        var image = template.Instantiate(rect.Object).Get<FlowImage>()!;
        (image.Sprite, image.Type, image.FillAmount) = (sprite, sprite ? ImageType.Sliced : ImageType.Simple, fill);
        // Other shapes have no equalizer and skip this. The twelve fixed samples give the
        // equalizers the same bars on each run.
        if (image.GetImageComponent<AudioEqualizerCore>() is { } bars && bars)
            bars.SetSamples([0.4f, 0.9f, 0.7f, 1, 0.5f, 0.6f, 0.3f, 0.8f, 0.65f, 0.9f, 0.45f, 0.2f]);
        return image;
    }
}
