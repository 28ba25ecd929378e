using Kestrine.Game.Widgets.Pictures;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Shows cards of one kind as a fan. The more cards there are, the wider the fan is.</summary>
public sealed class CardsFanElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    /// <summary>Copied for each card. If null, the fan shows only the <see cref="largeQtyImage"/>.</summary>
    [Authored] CardElement? cardPrefab = null;
    /// <summary>The largest number of cards that are shown. If it is less than 1, there is no limit.</summary>
    [Authored] int maxCards = 5;
    /// <summary>The fan has its full width when it shows this many cards.</summary>
    [Authored] float MaxCardsInSpread = 5;
    /// <summary>The rotation of the first and the last card in the widest fan, in degrees.</summary>
    [Authored] float CardRotationOffsetMin = 18, CardRotationOffsetMax = -18;
    /// <summary>
    /// The vertical position of a card, depending on its place in the fan: see <see cref="GetPlace"/>. If null, no card is moved up or
    /// down.
    /// </summary>
    [Authored] Curve? CardYOffsetCurve = null;
    /// <summary>Whether the first card is in front, instead of the last one.</summary>
    [Authored] bool reverseCardOrder = false;
    /// <summary>
    /// A single picture that replaces the cards if there are at least as many as the <c>largeQtyThreshold</c> of their kind.
    /// </summary>
    [Authored] DynamicContextImage? largeQtyImage = null;

    readonly List<CardElement> cards = [];

    /// <summary>The visible cards, from left to right.</summary>
    public IReadOnlyList<CardElement> Cards { get; private set; } = [];

    public void Setup(CardTemplate? card, int count)
    {
        var pile = largeQtyImage && card is { largeQtySprite: { } picture } && count >= card.largeQtyThreshold ? picture : null;
        if (largeQtyImage) largeQtyImage.SetImage(pile);
        Spread(card, pile != null ? 0 : GetSize(count));
    }

    /// <summary>Shows this many cards, up to <see cref="maxCards"/>.</summary>
    public void Spread(CardTemplate? card, int count)
    {
        if (!cardPrefab) return;
        var most = maxCards < 1 ? int.MaxValue : maxCards;
        var size = card == null ? 0 : Math.Clamp(count, 0, most);

        cardPrefab.Object.Active = true;
        while (cards.Count < size) cards.Add(vantorFactory.InstantiateFromPrefab(cardPrefab, Object)!);
        cardPrefab.Object.Active = false;

        for (var i = 0; i < cards.Count; i++)
        {
            cards[i].Object.Active = i < size;
            cards[i].Setup(card);
            if (reverseCardOrder) cards[i].Object.SiblingIndex = 0;
            var place = GetPlace(i, size);
            if (CardYOffsetCurve != null)
                cards[i].Rect.AnchoredPosition = cards[i].Rect.AnchoredPosition with { Y = CardYOffsetCurve.Evaluate(place) };
            cards[i].Object.LocalAngles = new Vector3(0, 0, float.Lerp(CardRotationOffsetMin, CardRotationOffsetMax, place));
        }

        Cards = cards[..size];
    }

    /// <summary>Returns a card's position in the widest fan, from 0 to 1. A smaller fan takes up the middle of it.</summary>
    float GetPlace(int card, int size)
    {
        var widest = Math.Max((int)MaxCardsInSpread, size) - 1;
        return widest < 1 ? 0 : (card + (widest - size + 1) / 2f) / widest;
    }

    /// <summary>
    /// Returns how many cards the fan shows for a number of cards. If the configuration lists thresholds, the fan shows one card, and one
    /// more for each threshold that is reached.
    /// </summary>
    int GetSize(int count) =>
        count > 0 && gameConfig.CaseSettings.cardsFanCounts is { Length: > 0 } steps ? 1 + steps.Count(from => from <= count) : count;
}
