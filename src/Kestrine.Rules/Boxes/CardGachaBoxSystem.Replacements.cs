/*
 * Finds a card to give in place of another and wraps it in a reward template. The FindReplacement
 * overloads reduce a reward or a card to a card and a count, and FindReplacementFor then picks the
 * new card and scales the count. The CanGive and TryCreate methods share this search, and none of
 * them claims anything.
 */
namespace Kestrine.Rules.Boxes;

// When a card can't be used any more, another one takes its place.
public sealed partial class CardGachaBoxSystem
{
    public bool CanGiveReplacementCardReward(GachaBoxRewardTemplate? gachaBoxRewardTemplate) =>
        FindReplacement(gachaBoxRewardTemplate) != null;

    public bool CanGiveReplacementCardReward(CardTemplate? cardTemplate, int count) => FindReplacement(cardTemplate, count) != null;

    /// <summary>Returns a copy of the reward, with the replacement card in its box. Null if there is no replacement.</summary>
    public GachaBoxRewardTemplate? TryCreateReplacementRewardTemplate(GachaBoxRewardTemplate? gachaBoxRewardTemplate)
    {
        if (FindReplacement(gachaBoxRewardTemplate) is not ({ } card, var count)) return null;
        // A copy, so that the reward passed in keeps its own cards.
        var box = (GachaBoxTemplate)gachaBoxRewardTemplate!.GachaBox!.DeepCopy();
        box.DropCards = new(box.Root)
        {
            fixedOptions = box.DropCards!.fixedOptions, fixedCards = [new(box.Root) { card = card, count = count }],
        };
        return new(box.Root) { GachaBox = box };
    }

    public CardRewardTemplate? TryCreateReplacementRewardTemplate(CardTemplate? cardTemplate, int countIn) =>
        FindReplacement(cardTemplate, countIn) is ({ } card, var count) ? new(card.Root) { card = card, amount = count } : null;

    (CardTemplate Card, int Count)? FindReplacement(GachaBoxRewardTemplate? reward)
    {
        if (reward?.GachaBox?.DropCards is not { } dropCards) return null;
        // Matches exactly one fixed card with a positive count; two fixed cards fall through to
        // the options.
        if (dropCards.fixedCards is [{ count: > 0 } only]) return FindReplacementFor(only.card, only.count);
        if (dropCards.fixedOptions is not [var picker, ..]) return null;
        // Only the first option is used. No particular card is being replaced, so null leaves the
        // primary card allowed.
        return FindReplacementFor(null, new MorvicRandom(userRandoms.GetCurrentRandomGachaSeed()).Range(picker.cardsMin, picker.cardsMax));
    }

    (CardTemplate Card, int Count)? FindReplacement(CardTemplate? card, int count) => card == null ? null : FindReplacementFor(card, count);

    (CardTemplate Card, int Count)? FindReplacementFor(CardTemplate? replaced, int count)
    {
        // Without a primary replacement, the secondary ones aren't tried either.
        if (count < 1 || CaseSettings.cardRewardPrimaryReplacement is not { } primary) return null;
        // The secondary cards are tried in array order, and the first that can still be collected
        // wins.
        var card = primary != replaced && cases.CanGetMoreCardsOfType(primary) ? primary
            : Array.Find(CaseSettings.cardRewardSecondaryReplacements, cases.CanGetMoreCardsOfType);
        if (card == null) return null;
        // Only cards that belong to a case have their count scaled.
        return (card, cases.GetCaseForCard(card) is { } caseTemplate ? Multiply(caseTemplate, count) : count);
    }
}
