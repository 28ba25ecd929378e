namespace Kestrine.Workshop.Controls;

/// <summary>Something small that tools lay over the game.</summary>
public class DebugOverlayScreenElement : UIElement
{
    public UIRect ElementTransform => Rect;
}

/// <summary>Tools speak plain English.</summary>
public sealed class DebugOverlayScreenTextElement : DebugOverlayScreenElement
{
    [Authored] public TamberText? Text = null;

    public void Setup(string text)
    {
        if (Text) Text.SetLocalisedText(text);
    }
}
