using Kestrine.Game.Widgets.Pictures;
using Vantor.Animation;

namespace Kestrine.Screens.PrizeStage;

/// <summary>Cards of one kind, held like a hand of them. The more there are, the wider it is.</summary>
public sealed class CardsFanElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly GameConfig gameConfig = null!;

    /// <summary>Without it, only the picture for many is ever seen.</summary>
    [Authored] CardElement? cardPrefab = null;
    /// <summary>More than that are only counted; below 1, each is seen.</summary>
    [Authored] int maxCards = 5;
    /// <summary>From so many on, a hand grows no wider.</summary>
    [Authored] float MaxCardsInSpread = 5;
    /// <summary>How far the widest hand leans at its left end and at its right end, in degrees.</summary>
    [Authored] float CardRotationOffsetMin = 18, CardRotationOffsetMax = -18;
    /// <summary>How high each card lies, from end to end of the widest hand. Without it, all are level.</summary>
    [Authored] Curve? CardYOffsetCurve = null;
    /// <summary>The first card lies on top, not the last one.</summary>
    [Authored] bool reverseCardOrder = false;
    /// <summary>From a number on that the kind of card says, one picture stands for all of them.</summary>
    [Authored] DynamicContextImage? largeQtyImage = null;

    readonly List<CardElement> cards = [];

    /// <summary>Those that are seen, from left to right.</summary>
    public IReadOnlyList<CardElement> Cards { get; private set; } = [];

    public void Setup(CardTemplate? card, int count)
    {
        var pile = largeQtyImage && card is { largeQtySprite: { } picture } && count >= card.largeQtyThreshold ? picture : null;
        if (largeQtyImage) largeQtyImage.SetImage(pile);
        Spread(card, pile != null ? 0 : GetSize(count));
    }

    /// <summary>One card for each, as far as the hand holds them.</summary>
    public void Spread(CardTemplate? card, int count)
    {
        if (!cardPrefab) return;
        var size = card == null ? 0 : Math.Clamp(count, 0, maxCards < 1 ? int.MaxValue : maxCards);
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

    /// <summary>In the widest hand, from 0 to 1: a smaller one lies in its middle.</summary>
    float GetPlace(int card, int size)
    {
        var widest = Math.Max((int)MaxCardsInSpread, size) - 1;
        return widest < 1 ? 0 : (card + (widest - size + 1) / 2f) / widest;
    }

    /// <summary>The configuration may say from how many cards on there is one more to see than the first.</summary>
    int GetSize(int count) =>
        count > 0 && gameConfig.CaseSettings.cardsFanCounts is { Length: > 0 } steps ? 1 + steps.Count(from => from <= count) : count;
}
