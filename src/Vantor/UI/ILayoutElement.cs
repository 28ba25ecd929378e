namespace Vantor.UI;

/// <summary>A component that requests sizes from a layout. Axis 0 is x, 1 is y.</summary>
public interface ILayoutElement
{
    float MinSize(int axis);
    float PreferredSize(int axis);
    /// <summary>The element's share of the remaining space. Negative values are ignored.</summary>
    float FlexibleSize(int axis);
    int LayoutPriority { get; }
}

/// <summary>The sizes that an object requests along an axis.</summary>
readonly record struct LayoutSize(float Min, float Preferred, float Flexible)
{
    enum Kind { Min, Preferred, Flexible }

    public static LayoutSize Of(SceneObject o, int axis)
    {
        var min = Get(o, axis, Kind.Min);
        return new(min, Math.Max(min, Get(o, axis, Kind.Preferred)), Get(o, axis, Kind.Flexible));
    }

    /// <summary>Returns the largest size that the object's components with the highest priority request.</summary>
    static float Get(SceneObject o, int axis, Kind kind)
    {
        var found = 0f;
        var priority = int.MinValue;
        var components = o.Components;
        for (var i = 0; i < components.Count; i++)
        {
            if (components[i] is not ILayoutElement element || !components[i].Enabled || element.LayoutPriority < priority) continue;
            var size = kind switch
            {
                Kind.Min => element.MinSize(axis), Kind.Preferred => element.PreferredSize(axis), _ => element.FlexibleSize(axis),
            };
            if (size < 0) continue;

            found = element.LayoutPriority > priority ? size : Math.Max(found, size);
            priority = element.LayoutPriority;
        }
        return found;
    }
}
