namespace Kestrine.Baker.Checks;

/// <summary>Rows that would look right and give nothing, or everything.</summary>
sealed class EconomyCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var card in content.Game.CardBoxes)
            CheckCase(content, card);
        foreach (var item in content.Game.ShopItems)
            CheckShopItem(content, item);
        CheckBoxes(content);
        foreach (var question in content.Game.QuestionnaireQuestions)
            if (question.multiChoiceSettings is { MaxChoices: 0 })
                content.Error(question, $"{question.idLabel} can't be answered: MaxChoices must be above 0, or -1 for any number");
        if (content.Game.LiveOpsLeaderboardMatchMakingBuckets.Length > 0
            && content.Game.LiveOpsLeaderboardEventSettings is var bots && (bots.botJoinMinWaitSecs < 2 || bots.botJoinMaxWaitSecs < bots.botJoinMinWaitSecs))
            content.Error(bots, "No bot would join: botJoinMinWaitSecs must be 2 or more, and botJoinMaxWaitSecs no less");
    }

    static void CheckCase(ContentSet content, CaseTemplate card)
    {
        if (card.countRequiredToOpenCase.Length == 0 || card.countRequiredToOpenCase.Any(count => count <= 0))
            content.Error(card, $"{card.idLabel} would open without cards: countRequiredToOpenCase must be above 0");
        if (card is { pickWeight: <= 0, fixedPickProbability: <= 0 })
            content.Error(card, $"{card.idLabel} is never drawn: pickWeight must be above 0");
    }

    static void CheckShopItem(ContentSet content, ShopItemTemplate item)
    {
        if (!item.repeatsDaily && item.ShowEndTimeMsecs <= item.ShowBeginTimeMsecs)
            content.Error(item, $"{item.idLabel} never shows: ShowEndTime must lie after ShowBeginTime");
        var sections = content.Game.ShopSettings.ShopItemCollections.Where(section => section.CollectionInfo?.ContainerAsset is not null);
        if (!item.HideInShop && (item.ShopCategory is null || !sections.Any(section => section.ShopCategories.Contains(item.ShopCategory))))
            content.Error(item, $"{item.idLabel} never shows: no section of the shop with a ContainerAsset lists its ShopCategory");
    }

    static void CheckBoxes(ContentSet content)
    {
        foreach (var box in content.Game.GachaBoxTemplates)
            if (box is { BeatmapPicker: null, DropCards: null })
                content.Error(box, $"{box.idLabel} would be empty: it needs a BeatmapPicker or DropCards");
        var priority = content.Game.GachaBoxSettings.GachaBoxPriority;
        if (priority.Count > 0 && priority.All(box => box.DisableForcePick))
            content.Error(content.Game.GachaBoxSettings, "GachaBoxPriority needs a box without DisableForcePick, for when no other is due");
    }
}
