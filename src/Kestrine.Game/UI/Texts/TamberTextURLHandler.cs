namespace Kestrine.Game.UI.Texts;

/// <summary>Opens the targets of links in texts.</summary>
public interface ITamberURLHandler
{
    void HandleURL(string url);
}

/// <summary>Opens the links in the label on the same object when they are tapped.</summary>
public sealed class TamberTextURLHandler : Component, IPointerClick
{
    [Inject(Optional = true)] readonly ITamberURLHandler? tamberURLHandler = null;

    public void OnPointerClick(PointerEvent e)
    {
        if (Get<TamberText>() is { } text && text && text.LinkAt(e.Position) is { } link)
            tamberURLHandler?.HandleURL(link);
    }
}
