namespace Kestrine.Baker.Checks;

/// <summary>Rows that would look right and give nothing, or everything.</summary>
sealed class EconomyCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var card in content.Game.CardBoxes)
        {
            if (card.countRequiredToOpenCase.Length == 0 || card.countRequiredToOpenCase.Any(count => count <= 0))
                content.Error(card, $"{card.idLabel} would open without cards: countRequiredToOpenCase must be above 0");
            if (card is { pickWeight: <= 0, fixedPickProbability: <= 0 })
                content.Error(card, $"{card.idLabel} is never drawn: pickWeight must be above 0");
        }
        foreach (var item in content.Game.ShopItems)
            if (!item.repeatsDaily && item.ShowEndTimeMsecs <= item.ShowBeginTimeMsecs)
                content.Error(item, $"{item.idLabel} never shows: ShowEndTime must lie after ShowBeginTime");
    }
}
