using System.Text.RegularExpressions;

namespace Kestrine.Baker.Checks;

/// <summary>Finds boxes, cards and rewards of the star road that look right, but would give nothing, or everything.</summary>
sealed partial class EconomyCheck : ContentCheck
{
    /// <summary>The queue of countdowns skips boxes whose countdown is no longer than this.</summary>
    static readonly TimeSpan tooShort = TimeSpan.FromSeconds(20);

    public override void Run(ContentSet content)
    {
        foreach (var record in content.Records) CheckAmounts(content, record);
        foreach (var price in content.Game.Purchasables.OfType<InGameCurrencyPurchasableTemplate>()
            .Where(static row => row.Cost is { amount: 0 }))
            content.Error(price.Cost!, $"{price.idLabel} would cost nothing: give its Cost an amount, or leave the Cost out for a gift");
        foreach (var price in content.Game.SkuMapping.OfType<SkuMappingGameCurrency>().Where(static row => row.currency is { amount: 0 }))
            content.Error(price, $"{price.idLabel} would cost nothing: give its currency an amount");

        // Only the reward for a play that reached no checkpoint is allowed to be 0.
        foreach (var reward in content.Records.OfType<CurrencyRewardTemplate>().Where(static reward => reward.Amount == 0)
            .Except(content.Game.TopOfFunnelConfig.RewardForCheckPointReached))
            content.Error(reward, "This reward would give nothing: it needs an Amount");

        foreach (var card in content.Game.CardBoxes)
            CheckCase(content, card);
        foreach (var box in content.Game.GachaBoxTemplates)
            CheckBox(content, box);
        CheckSlots(content);
        CheckStarRoad(content);

        foreach (var question in content.Game.QuestionnaireQuestions)
        {
            if (question.multiChoiceSettings is { MaxChoices: 0 })
                content.Error(question, $"{question.idLabel} can't be answered: MaxChoices must be above 0, or -1 for any number");
            else if (question is { answers.Length: 0, SkipAnswerTemplate: null })
                content.Error(question, $"{question.idLabel} can't be answered: it needs answers, or a SkipAnswerTemplate");
            foreach (var second in question.answers.GroupBy(static answer => answer.analyticsAnswerId)
                .SelectMany(static same => same.Skip(1)))
                content.Error(second, $"{question.idLabel} has two answers called {second.analyticsAnswerId}:"
                    + " reports couldn't tell them apart");
        }

        if (content.Game.LiveOpsLeaderboardMatchMakingBuckets.Length > 0
            && content.Game.LiveOpsLeaderboardEventSettings is var bots
            && (bots.botJoinMinWaitSecs < 2 || bots.botJoinMaxWaitSecs < bots.botJoinMinWaitSecs))
            content.Error(bots, "No bot would join: botJoinMinWaitSecs must be 2 or more, and botJoinMaxWaitSecs no less");
    }

    /// <summary>Finds negative amounts: with a negative price, the player would be paid, and a gift could take something away.</summary>
    static void CheckAmounts(ContentSet content, ProtoItem record)
    {
        foreach (var field in RecordSchema.Of(record.GetType()).Values.Where(static field => field.Element == typeof(int)
            && Amount().IsMatch(field.Name)))
        {
            var value = field.Get(record)!;
            var amount = field.IsList ? ((System.Collections.IEnumerable)value).Cast<int>().DefaultIfEmpty().Min() : (int)value;
            if (amount < 0) content.Error(record, $"{field.Name} is {amount}, and can't be less than 0");
        }
    }

    [GeneratedRegex("(cost|costs|price|amount|^count|purchasecount)$", RegexOptions.IgnoreCase)] private static partial Regex Amount();

    static void CheckCase(ContentSet content, CaseTemplate card)
    {
        if (card.countRequiredToOpenCase.Length == 0 || card.countRequiredToOpenCase.Any(count => count <= 0))
            content.Error(card, $"{card.idLabel} would open without cards: countRequiredToOpenCase must be above 0");
        // Cards of coins and gems may be left out of the random choice, since boxes can name them directly.
        if (card is { pickWeight: <= 0, fixedPickProbability: <= 0 } && card.card?.currency == null
            && !content.IsUnread(card, nameof(card.card)))
            content.Error(card, $"{card.idLabel} is never drawn: pickWeight must be above 0");
    }

    static void CheckBox(ContentSet content, GachaBoxTemplate box)
    {
        if (box is { BeatmapPicker: null, DropCards: null })
            content.Error(box, $"{box.idLabel} would be empty: it needs a BeatmapPicker or DropCards");
        if (box.BeatmapPicker is { } picker && (picker.PullCount == 0
            || picker.SelectionGroups.TrueForAll(group => group.BeatmapCount == 0 && group.CuratedSongs.Length == 0)))
            content.Error(box, $"{box.idLabel} would draw no song: PullCount and a group's BeatmapCount must not be 0; -1 takes all");
        if (box.DropCards is { fixedCards.Length: > 0, fixedOptions.Length: 0 } cards)
            content.Error(cards, $"{box.idLabel} couldn't be filled: beside its fixedCards it needs fixedOptions");
        if (box.Cadence.Any(
            cadence => cadence.Cadence + cadence.CadenceRandomOffset > content.Game.GachaBoxSettings.OpenedGachaBoxHistorySize))
            content.Error(box, $"{box.idLabel} would never be due: OpenedGachaBoxHistorySize must be at least its Cadence");
    }

    static void CheckSlots(ContentSet content)
    {
        var settings = content.Game.GachaBoxSettings;
        if (settings.GachaBoxPriority.Count == 0) return;

        if (settings.GachaBoxPriority.TrueForAll(box => box.DisableForcePick))
            content.Error(settings, "GachaBoxPriority needs a box without DisableForcePick, for when no other is due");
        foreach (var box in settings.GachaBoxPriority.Where(box => box.CampaignBoxCountdownDuration <= tooShort))
            content.Error(
                box, $"{box.idLabel} would wait for ever: its CampaignBoxCountdownDuration must be more than {tooShort.TotalSeconds} s");

        if (content.Game.CampaignGachaBoxesSettings.startCountdownAmountList is not [{ requirement: null, value: > 0 }, ..])
            content.Error(
                content.Game.CampaignGachaBoxesSettings,
                "Slots could never be filled: startCountdownAmountList must begin with a value above 0 and no requirement");

        if (content.Game.CaseSettings.songRewardReplacements.Length == 0)
            content.Error(content.Game.CaseSettings, "When all songs are won, boxes need something else to give: songRewardReplacements");
        if (settings.cardRewardGachaBoxVisualTemplate
            is not { DropCards: not null, PopulationSetting: GachaBoxPopulationSettingType.WhenOpened })
            content.Error(
                settings, "Cards as rewards would give nothing:"
                    + " cardRewardGachaBoxVisualTemplate must be a box with DropCards that is filled WhenOpened");
    }

    static void CheckStarRoad(ContentSet content)
    {
        var venues = content.Game.StarMilestones.Where(
            milestone => milestone.reward is VenueRewardTemplate).OrderBy(milestone => milestone.starsRequired).ToList();
        if (venues.Count == 0) return;

        foreach (var milestone in content.Game.StarMilestones.Where(static milestone => milestone.starsRequired <= 0).Except([venues[0]]))
            content.Error(milestone, $"{milestone.idLabel} would be given at once: its starsRequired must be above 0");
        foreach (var (nearer, farther) in venues.Zip(venues.Skip(1)))
            if (GetVenue(farther)?.numCampaignSongs < GetVenue(nearer)?.numCampaignSongs)
                content.Error(GetVenue(farther), $"{farther.idLabel} would close songs that {nearer.idLabel} opened:"
                    + " its numCampaignSongs must be no less");

        // If a milestone lacks its venue, that has been reported already. Then no venue is reported, since each may be the one it lacks.
        if (venues.TrueForAll(static milestone => GetVenue(milestone) != null))
            foreach (var venue in content.Game.Venues.Except(venues.Select(GetVenue)))
                content.Error(venue, $"Nobody ever comes to {venue!.idLabel}: StarMilestones.xml needs a VenueRewardTemplate for it");

        if (venues[0].starsRequired != 0)
            content.Error(venues[0], $"{venues[0].idLabel} is the first venue, and must need no stars");
        var last = GetVenue(venues[^1]);
        if (last is { maxDifficultyCounts.Length: > 0 } || last?.numCampaignSongs < content.Songs.Beatmaps.Length)
            content.Error(
                last, $"{last?.idLabel} is the last venue: some songs would stay locked for ever,"
                    + " unless its numCampaignSongs is high and it has no maxDifficultyCounts");
    }

    static VenueTemplate? GetVenue(StarMilestoneTemplate milestone) => (milestone.reward as VenueRewardTemplate)?.Venue;
}
