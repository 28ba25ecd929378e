namespace Kestrine.Game.Sound;

/// <summary>A list element that plays its music while it has the audio focus.</summary>
public interface IAudioFocusableElement
{
    /// <summary>The part of the element that must be in the focus area for the element to get the focus. Null if there is none.</summary>
    UIRect? AudioFocusArea { get; }
    /// <summary>Whether the element gets the focus while no other element is in the focus area.</summary>
    bool TakesDefaultAudioFocus { get; }
    void HandleAudioFocusStart();
    void HandleAudioFocusEnd();
}

/// <summary>Gives the audio focus to the list element that is in the focus area, a horizontal band of the screen.</summary>
public sealed class AudioFocusAreaController : Component
{
    [Authored] UIRect audioFocusRect = null!;

    readonly List<IAudioFocusableElement> audioFocusElements = [];
    IAudioFocusableElement? defaultFocusAudioElement, currentlyFocusedElement;
    Rect audioFocusScreenRect;

    /// <summary>Whether elements can get the audio focus. Not to be confused with the component's own Enabled.</summary>
    public bool FocusEnabled { get; set; }

    /// <summary>Sets the elements that can get the focus, and reads the focus area's current position.</summary>
    public void Setup(IEnumerable<IAudioFocusableElement> elements)
    {
        Clear();
        audioFocusElements.AddRange(elements);
        defaultFocusAudioElement = audioFocusElements.Find(static element => element.TakesDefaultAudioFocus);
        if (defaultFocusAudioElement != null) audioFocusElements.Remove(defaultFocusAudioElement);
        audioFocusScreenRect = audioFocusRect.ScreenArea;
        UpdateFocus();
    }

    public void Clear()
    {
        SetFocus(null);
        audioFocusElements.Clear();
        defaultFocusAudioElement = null;
    }

    public void SetEnabled(bool enabled)
    {
        FocusEnabled = enabled;
        if (!enabled) SetFocus(null);
    }

    protected override void OnUpdate() => UpdateFocus();

    /// <summary>Gives the focus to the last element that is in the focus area.</summary>
    public void UpdateFocus()
    {
        if (!FocusEnabled) return;
        var winner = defaultFocusAudioElement;
        foreach (var element in audioFocusElements)
            if (element.Exists() && element.AudioFocusArea is var area && area && IsRectInFocusArea(area.ScreenArea))
                winner = element;
        SetFocus(winner);
    }

    /// <summary>Whether a rectangle of the screen overlaps or touches the focus area vertically.</summary>
    public bool IsRectInFocusArea(Rect area) =>
        area.Y <= audioFocusScreenRect.Max.Y && area.Max.Y >= audioFocusScreenRect.Y;

    public void SetFocus(IAudioFocusableElement? element)
    {
        if (element == currentlyFocusedElement) return;
        var previous = currentlyFocusedElement;
        currentlyFocusedElement = null;
        if (previous.Exists()) previous.HandleAudioFocusEnd();
        currentlyFocusedElement = element;
        if (element.Exists()) element.HandleAudioFocusStart();
    }
}
