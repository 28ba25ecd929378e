using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>What tags in texts stand for: small pictures, by their place in the list or by name, and styles.</summary>
public sealed class TextTagSet : Component
{
    /// <summary>Of grades and currencies: their <c>tmproSpriteIndex</c> and <c>SpriteIndex</c> are places in this list.</summary>
    [Authored] readonly List<Sprite> sprites = [];
    [Authored] readonly List<Style> styles = [];

    protected override void OnCreated()
    {
        foreach (var sprite in sprites) TextTags.AddSprite(sprite.Name, sprite);
        foreach (var style in styles) TextTags.Styles[style.Name] = style.Tags;
    }

    public sealed class Style
    {
        [Authored] public string Name = "";
        [Authored] public string Tags = "";
    }
}
