/*
 * Tints a card's rim, face and icon and loads its picture, which may arrive after Setup has
 * returned.
 */
using Kestrine.Game.Configuration;

namespace Kestrine.Screens.Boxes;

/// <summary>One card, in the colours of its kind.</summary>
public sealed class CardElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] Image icon = null!;
    [Authored] Graphic rim = null!, face = null!;

    public CardTemplate? Card { get; private set; }

    public void Setup(CardTemplate? card)
    {
        // Null keeps the previous card and its look.
        if (card == null || card == Card) return;
        Card = card;
        Colour(rim, card.rimColor);
        Colour(face, card.cardColor);
        // Coins and gems have colours of their own.
        if (card.currency == null) Colour(icon, card.iconColor);
        if (card.texture is { } texture)
            vantorFactory.LoadAsync<Sprite>(texture, sprite =>
            {
                // The element may be gone, or show another card, by the time the load ends; a late
                // picture must not replace the newer one.
                if (this && Card == card && sprite) icon.Sprite = sprite;
            });
    }

    static void Colour(Graphic graphic, string colour)
    {
        // Empty text keeps the graphic's present colour.
        if (colour.Length > 0) graphic.Color = GradientStringExtensions.GetColorFromHexString(colour);
    }
}
