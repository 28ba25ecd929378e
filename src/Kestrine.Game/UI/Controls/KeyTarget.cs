namespace Kestrine.Game.UI.Controls;

/// <summary>A control that can have the keyboard's focus: a button, a text field, or one of the links in a text.</summary>
readonly record struct KeyTarget(Component Component, int Link = -1)
{
    public SceneObject Object => Component.Object;
    /// <summary>The control's area on the screen.</summary>
    public Rect Area => Link < 0 ? Object.Rect!.ScreenArea : ((TextLabel)Component).GetLinkArea(Link);
    /// <summary>The scroll view that the control is in, or null.</summary>
    public ScrollView? View => GetView(Object);

    public static ScrollView? GetView(SceneObject of) => of.Parent is { } parent && parent ? parent.GetInParents<ScrollView>() : null;

    /// <summary>Returns all controls below an object that react to taps now.</summary>
    public static IEnumerable<KeyTarget> FindAll(SceneObject canvas)
    {
        foreach (var component in canvas.GetAllInChildren<Component>().Where(static component => component.IsActiveAndEnabled))
        {
            if (component is TextLabel { LinkCount: > 0 and var links })
                for (var link = 0; link < links; link++) yield return new(component, link);
            // Buttons on texts with links are left out, since they only detect which link is tapped.
            var answers = component is UIButton { FullyInteractable: true } or InputField { IsInteractable: true };
            if (answers && !HasLinks(component.Object)) yield return new(component);
        }
    }

    static bool HasLinks(SceneObject text) => text.Get<TextLabel>() is { LinkCount: > 0 };

    /// <summary>Returns the object that handles taps on the given one.</summary>
    public static SceneObject? FindTapped(SceneObject? hit)
    {
        while (hit && !hit.Get<UIButton>() && !hit.Get<InputField>() && !HasLinks(hit)) hit = hit.Parent;
        return hit;
    }

    public void Press()
    {
        if (Component is UIButton button) button.Tap();
        else if (Component is InputField field) field.Focus();
        else
        {
            // Tapped at its position, by which the text recognises the link.
            Input.Inject(0, TouchPhase.Began, Area.Center);
            Input.Inject(0, TouchPhase.Ended, Area.Center);
        }
    }

    /// <summary>Adds a frame that shows the focus.</summary>
    public SceneObject AddLight()
    {
        const float Margin = 14;
        var light = new SceneObject("Focus", Object);
        var rect = light.Add<UIRect>();
        var frame = GetFrame(Margin);
        var own = Object.Rect!.Area;

        rect.AnchorMin = default;
        rect.AnchorMax = Vector2.One;
        rect.OffsetMin = frame.Min - own.Min;
        rect.OffsetMax = frame.Max - own.Max;

        if (Link >= 0 && Object.Rect!.ScreenToLocal(Area.Min, out var min) && Object.Rect.ScreenToLocal(Area.Max, out var max))
        {
            var whole = Object.Rect.Area;
            var margin = new Vector2(Margin / 2);
            rect.OffsetMin = min - whole.Min - margin;
            rect.OffsetMax = max - whole.Max + margin;
        }

        var image = light.Add<Image>();
        image.Sprite = Assets.Load<Sprite>("ui/focus");
        image.Type = ImageType.Sliced;
        image.Touchable = false;
        return light;
    }

    /// <summary>
    /// Returns the frame around the target. A button's name may hang over the button's lower edge, so the frame includes the name.
    /// </summary>
    Rect GetFrame(float margin)
    {
        var own = Object.Rect!.Area;
        var around = new Vector2(margin);
        var min = own.Min - around;
        var max = own.Max + around;
        if (Component is not UIButton) return Rect.FromMinMax(min, max);

        var edge = min.Y;
        // Labels get a wider margin, since their letters reach the edges of the rectangle.
        var aroundWords = new Vector2(margin + 10);
        foreach (var label in Object.GetAllInChildren<TextLabel>())
        {
            var words = label.Rect.ScreenArea;
            if (!Object.Rect.ScreenToLocal(words.Min, out var low) || !Object.Rect.ScreenToLocal(words.Max, out var high)) continue;
            if (low.Y >= own.Y || high.Y <= edge) continue;
            min = Vector2.Min(min, low - aroundWords);
            max = Vector2.Max(max, high + aroundWords);
        }

        return Rect.FromMinMax(min, max);
    }
}
