using System.Globalization;
using Quillon.UI.Flow;
using Vantor.UI;

namespace Kestrine.Automation.Interface;

public sealed class ObjectConditional : TrialwickConditionalStatement<Object_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    TrialwickObjectStateComparer objectStateComparer = null!;

    protected override void Setup(Object_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        objectStateComparer = TrialwickObjectStateComparer.CreateFromContext(context.object_state(), logger);
    }

    /// <summary>
    /// The path, with "?" in front if the object should be inactive: without the "?", only active objects are found. Not cached, since a
    /// loop may change the path.
    /// </summary>
    TrialwickObjectPath SearchedPath =>
        objectStateComparer.TestsIfObjectIsInactive && objectPath.ToString() is var text && !text.StartsWith('?')
        ? new(valueFactory.CreateFromString("?" + text)) : objectPath;

    public override string Explain() => SearchedPath.Find() is { } found
        ? $"{found.Name} is {(found.ActiveInHierarchy ? "active" : found.Active ? "inactive, since something above it is" : "inactive")}"
        : $"Cannot find object when it should be {objectStateComparer.StateType}{SearchedPath.Diagnose()}";

    protected override bool Test() => objectStateComparer.TestObject(SearchedPath.Find(), logErrors: false);
}

public sealed class ObjectCountIsStep : TrialwickStep<Object_count_is_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue requiredCountValue = null!;

    protected override void Setup(Object_count_is_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        requiredCountValue = ReadValue(context.value());
    }

    protected override void RunAction()
    {
        var count = objectPath.FindActive().Count();
        var required = requiredCountValue.GetIntValue();
        if (count == required) Log($"Found {count} objects as expected [{objectPath}]");
        else LogError($"Expected {required} objects but found {count}. [{objectPath}]");
    }
}

/// <summary>Checks at a grid of points over the whole screen that no controls but the listed ones can be touched.</summary>
public sealed class ObjectsAreOnlySelectableObjectsStep : TrialwickStep<Test_objects_are_only_selectable_objectsContext>
{
    const int Rows = 20;

    TrialwickObjectPath[] objectPathValues = [];

    protected override void Setup(Test_objects_are_only_selectable_objectsContext context) =>
        objectPathValues = [.. context.object_path().SelectMany(static path => path.value().value_def())
            .Select(piece => new TrialwickObjectPath(valueFactory.CreateFromContext(piece)))];

    protected override void RunAction()
    {
        HashSet<SceneObject> valid = [.. objectPathValues.SelectMany(static path => path.FindActive())];
        var columns = Math.Max(2, Rows * Display.Width / Display.Height);
        for (var column = 0; column < columns; column++)
            for (var row = 0; row < Rows; row++)
            {
                Vector2 at = new(column / (columns - 1f) * (Display.Width - 1), row / (Rows - 1f) * (Display.Height - 1));
                if (Workshop.Bots.Finger.FindHit(at) is not { } hit || TestIsValidObject(hit, valid)) continue;
                LogError("Found touchable object not specified in list: " + TrialwickObjectPath.Describe(hit));
                return;
            }
    }

    static bool TestIsValidObject(SceneObject hitObject, HashSet<SceneObject> validObjects)
    {
        var isTouchable = false;
        for (var above = hitObject; above; above = above.Parent)
        {
            if (validObjects.Contains(above)) return true;
            isTouchable |= above.Get<UIButton>() || above.Get<Button>() || above.Get<Toggle>();
        }
        return !isTouchable;
    }
}

/// <summary>Checks the state of an object's component. Scripts name its class as in the code, with or without the namespace.</summary>
public sealed class ComponentStateStep : TrialwickStep<Component_state_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue componentType = null!;
    TrialwickObjectStateComparer objectStateComparer = null!;

    protected override void Setup(Component_state_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        componentType = ReadValue(context.value());
        objectStateComparer = TrialwickObjectStateComparer.CreateFromContext(context.object_state(), logger);
    }

    protected override void RunAction()
    {
        var name = componentType.GetStringValue();
        var found = objectPath.FindActive().SelectMany(static each => each.GetAll<Component>())
            .FirstOrDefault(each => IsCalled(each.GetType(), name));
        if (!found) LogError($"Can't find object {objectPath} with a {name}.{objectPath.Diagnose()}");
        else if (!objectStateComparer.TestComponent(found!, logErrors: true))
            LogError($"Failed Component_state_stepContext as {objectPath} failed its state test");
    }

    /// <summary>Whether a type, or one of its base types, has this name.</summary>
    static bool IsCalled(Type? type, string name) =>
        type != null && (type.Name == name || type.FullName == name || IsCalled(type.BaseType, name));
}

/// <summary>Compares a graphic's colour with one written as "FF6B5E". An alpha in front of it is ignored.</summary>
public sealed class GraphicColourIsStep : TrialwickStep<Graphic_colour_is_stepContext>
{
    /// <summary>The largest difference that still passes, summed over the three colour channels.</summary>
    const float ColourThreshold = 0.1f;

    TrialwickObjectPath objectPath = null!;
    ITrialwickValue colourHexValue = null!;

    protected override void Setup(Graphic_colour_is_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        colourHexValue = ReadValue(context.value());
    }

    protected override void RunAction()
    {
        if (objectPath.GetComponent<Graphic>(activeOnly: true) is not { } graphic)
        {
            LogError($"Can't find Graphic component at: {objectPath}.{objectPath.Diagnose(typeof(Graphic))}");
            return;
        }
        var expected = GradientStringExtensions.GetColorFromHexString(colourHexValue.GetStringValue());
        var actual = GetColour(graphic);
        var difference = Math.Abs(expected.R - actual.R) + Math.Abs(expected.G - actual.G) + Math.Abs(expected.B - actual.B);
        if (difference <= ColourThreshold) Log($"{objectPath} colour matches. Expected [{Write(expected)}] and got [{Write(actual)}]");
        else LogError($"{objectPath} colour does not match. Expected [{Write(expected)}] but got [{Write(actual)}]");
    }

    /// <summary>Returns a graphic's colour, or the first colour of a gradient.</summary>
    static Color GetColour(Graphic graphic)
    {
        var colour = graphic.Color;
        if (graphic is not FlowImage image) return colour;
        if (image.GetImageComponent<GradientCore>() is { Gradient: { } gradient }) colour *= gradient.Evaluate(0);
        if (image.GetImageComponent<GradientCircleCore>() is { Gradient: { } circle }) colour *= circle.Evaluate(0);
        return colour;
    }

    static string Write(Color colour) =>
        string.Create(CultureInfo.InvariantCulture, $"{colour.R:F3}, {colour.G:F3}, {colour.B:F3}, {colour.A:F3}");
}

/// <summary>Finds the name of the picture that an image shows.</summary>
static class PictureName
{
    /// <summary>Returns the picture's name. Null if the graphic shows no picture, or isn't active itself.</summary>
    public static string? Find(Graphic graphic) => !graphic.IsActiveAndEnabled ? null
        : graphic is Image { Sprite: { } sprite } && sprite ? sprite.Name
        : graphic is RawImage { Texture: { } texture } && texture ? texture.Name : null;
}

public sealed class GraphicTextureIsStep : TrialwickStep<Graphic_texture_is_stepContext>
{
    TrialwickObjectPath objectPath = null!;
    /// <summary>The expected texture's name. Null if any texture will do.</summary>
    ITrialwickValue? textureNameValue;

    protected override void Setup(Graphic_texture_is_stepContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        textureNameValue = context.value() is { } name ? ReadValue(name) : null;
    }

    protected override void RunAction()
    {
        if (objectPath.GetComponent<Graphic>(activeOnly: true) is not { } graphic)
            LogError($"Can't find Graphic component at: {objectPath}.{objectPath.Diagnose(typeof(Graphic))}");
        else if (!graphic.IsActiveAndEnabled) LogError($"{objectPath} image is not active");
        else if (PictureName.Find(graphic) is not { } shown) LogError($"{objectPath} main texture is null");
        else if (textureNameValue != null && !TrialwickComparison.TestTextMatches(shown, textureNameValue.GetStringValue()))
            LogError($"{objectPath} shows {shown} instead of {textureNameValue}");
        else Log($"{objectPath} main texture is present");
    }
}

public sealed class GraphicTextureIsConditional : TrialwickConditionalStatement<Graphic_texture_is_conditionalContext>
{
    TrialwickObjectPath objectPath = null!;
    ITrialwickValue? textureNameValue;
    bool isTexture;

    protected override void Setup(Graphic_texture_is_conditionalContext context)
    {
        objectPath = ReadObjectPath(context.object_path());
        textureNameValue = context.value() is { } name ? ReadValue(name) : null;
        isTexture = context.NOT() == null;
    }

    public override string Explain()
    {
        if (objectPath.GetComponent<Graphic>() is not { } graphic)
            return $"Can't find Graphic component at: {objectPath}.{objectPath.Diagnose(typeof(Graphic))}";
        return PictureName.Find(graphic) is { } shown ? $"{objectPath} shows {shown}" : $"{objectPath} main texture is null";
    }

    protected override bool Test()
    {
        if (objectPath.GetComponent<Graphic>() is not { } graphic) return false;
        var shown = PictureName.Find(graphic);
        return (textureNameValue == null ? shown == null
            : shown != null && TrialwickComparison.TestTextMatches(shown, textureNameValue.GetStringValue())) == isTexture;
    }
}
