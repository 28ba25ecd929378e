namespace Kestrine.Workshop.Controls;

/// <summary>A small element that developer tools show over the game.</summary>
public class DebugOverlayScreenElement : UIElement
{
    public UIRect ElementTransform => Rect;
}

/// <summary>A line of text over the game. Like all developer tools, it is not translated.</summary>
public sealed class DebugOverlayScreenTextElement : DebugOverlayScreenElement
{
    [Authored] public TamberText? Text = null;

    public void Setup(string text)
    {
        if (Text) Text.SetLocalisedText(text);
    }
}
