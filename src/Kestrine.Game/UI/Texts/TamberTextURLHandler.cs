namespace Kestrine.Game.UI.Texts;

/// <summary>Opens what a link in a text leads to.</summary>
public interface ITamberURLHandler
{
    void HandleURL(string url);
}

/// <summary>Makes the links of the label beside it work.</summary>
public sealed class TamberTextURLHandler : Component, IPointerClick
{
    [Inject(Optional = true)] readonly ITamberURLHandler? tamberURLHandler = null;

    public void OnPointerClick(PointerEvent e)
    {
        if (Get<TamberText>() is { } text && text && text.LinkAt(e.Position) is { } link)
            tamberURLHandler?.HandleURL(link);
    }
}
