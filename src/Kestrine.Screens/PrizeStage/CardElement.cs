using Kestrine.Game.Widgets.Pictures;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Shows a card in the colours of its kind.</summary>
public sealed class CardElement : UIElement
{
    [Authored] DynamicContextImage? icon = null;
    [Authored] Graphic? rim = null, face = null;
    /// <summary>Played when a finger touches the fan of cards, and played backwards when the finger is lifted.</summary>
    [Authored] FlowMotion? onPressDown = null;

    /// <summary>The template's colours. They are used for kinds of cards that have no colours of their own.</summary>
    Color? plainRim, plainFace;

    public CardTemplate? Card { get; private set; }

    public void Setup(CardTemplate? card)
    {
        if (card == null || card == Card) return;
        Card = card;
        Colour(rim, card.rimColor, ref plainRim);
        Colour(face, card.cardColor, ref plainFace);
        if (!icon) return;
        // The icons of currencies are already coloured, so they aren't tinted.
        var isTinted = card is { currency: null, iconColor.Length: > 0 };
        icon.SetColour(isTinted ? GradientStringExtensions.GetColorFromHexString(card.iconColor) : Color.White);
        icon.SetImage(card.texture);
    }

    public void SetPressedState(bool isPressed)
    {
        if (!onPressDown) return;
        if (isPressed) onPressDown.PlayForward();
        else onPressDown.PlayBackwards();
    }

    static void Colour(Graphic? graphic, string colour, ref Color? plain)
    {
        if (!graphic) return;
        plain ??= graphic.Color;
        graphic.Color = colour.Length > 0 ? GradientStringExtensions.GetColorFromHexString(colour) : plain.Value;
    }
}
