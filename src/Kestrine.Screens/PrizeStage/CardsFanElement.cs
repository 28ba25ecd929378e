using Kestrine.Game.Widgets.Pictures;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>A fan of cards of one kind. The more cards there are, the wider it is.</summary>
public sealed class CardsFanElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    /// <summary>If null, only <see cref="largeQtyImage"/> is ever shown.</summary>
    [Authored] CardElement? cardPrefab = null;
    /// <summary>The largest number of cards that are shown. Below 1, there is no limit.</summary>
    [Authored] int maxCards = 5;
    /// <summary>Number of cards above which the fan grows no wider.</summary>
    [Authored] float MaxCardsInSpread = 5;
    /// <summary>Rotation of the widest fan's first card and of its last, in degrees.</summary>
    [Authored] float CardRotationOffsetMin = 18, CardRotationOffsetMax = -18;
    /// <summary>Height of the cards, from one end of the widest fan to the other. If null, all are level.</summary>
    [Authored] Curve? CardYOffsetCurve = null;
    /// <summary>Whether the first card lies on top, instead of the last one.</summary>
    [Authored] bool reverseCardOrder = false;
    /// <summary>A single picture that stands for all cards, from the kind's <c>largeQtyThreshold</c> on.</summary>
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

    /// <summary>Shows one card for each, up to <see cref="maxCards"/>.</summary>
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

    /// <summary>Returns a card's place in the widest fan, from 0 to 1. A smaller fan lies in its middle.</summary>
    float GetPlace(int card, int size)
    {
        var widest = Math.Max((int)MaxCardsInSpread, size) - 1;
        return widest < 1 ? 0 : (card + (widest - size + 1) / 2f) / widest;
    }

    /// <summary>Returns how many cards to show. The configuration can list the counts at which one more is shown.</summary>
    int GetSize(int count) =>
        count > 0 && gameConfig.CaseSettings.cardsFanCounts is { Length: > 0 } steps ? 1 + steps.Count(from => from <= count) : count;
}
