namespace Vantor.UI;

/// <summary>Says how large it wants to be. Axis 0 is x.</summary>
public interface ILayoutElement
{
    float MinSize(int axis);
    float PreferredSize(int axis);
    /// <summary>Its share of what is left over; negative values don't count.</summary>
    float FlexibleSize(int axis);
    int LayoutPriority { get; }
}

/// <summary>What an object asks for along an axis.</summary>
readonly record struct LayoutSize(float Min, float Preferred, float Flexible)
{
    enum Kind { Min, Preferred, Flexible }

    public static LayoutSize Of(SceneObject o, int axis)
    {
        var min = Get(o, axis, Kind.Min);
        return new(min, Math.Max(min, Get(o, axis, Kind.Preferred)), Get(o, axis, Kind.Flexible));
    }

    /// <summary>The largest answer of those with the highest priority.</summary>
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
