using Vantor.Text;

namespace Kestrine.Game.UI.Texts;

/// <summary>Sprites and styles for the tags in texts. A tag names a sprite by its index in the list or by name.</summary>
public sealed class TextTagSet : Component
{
    /// <summary>
    /// Sprites of grades and currencies, whose <c>tmproSpriteIndex</c> and <c>SpriteIndex</c> are indices into this list.
    /// </summary>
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
