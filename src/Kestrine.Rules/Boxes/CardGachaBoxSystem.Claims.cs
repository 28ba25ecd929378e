/*
 * Gives the player the cards of a filled box and reports them to analytics. Boxes without a choice
 * have all their options claimed by Cmd_TryAutoClaimNonChoiceCards; otherwise
 * Cmd_ClaimCardsWithChoice claims one option by its index, after Cmd_ClaimCardsWithWildCard has
 * swapped in a card if needed. Each path first adds a CardsClaimedTransactionStep to the
 * transaction, because the private Cmd_ClaimCard reaches the transaction through that step. Cards
 * that stand for a currency are paid out as a reward, and the others go to userCases.
 */
using static Kestrine.Rules.Execution.KestrineAnalyticsConstants;
using RewardSource = Kestrine.Model.Player.RewardSource;

namespace Kestrine.Rules.Boxes;

// How the cards of a filled box reach the player: at once, or when they have chosen.
public sealed partial class CardGachaBoxSystem
{
    /// <returns>False if the box holds no cards, or if the player has to choose first.</returns>
    public bool Cmd_TryAutoClaimNonChoiceCards(GachaBoxTO gachaBoxTO, GachaBoxTransactionStep parentGachaBoxStep)
    {
        // Leaves before anything is changed, so after a false result the transaction is as it was.
        if (!gachaBoxTO.IsCardRewards() || gachaBoxTO.PopulatedRewardHasUserInteraction()) return false;
        var transaction = parentGachaBoxStep.ParentTransaction;
        // Analytics must report the box before its contents.
        transaction.SendAnalyticsForStep(parentGachaBoxStep);
        // The step has just been sent, so it is marked to keep it from being reported a second
        // time.
        parentGachaBoxStep.SkipAnalytics = true;
        CardsClaimedTransactionStep step = new(gachaBoxTO, 0);
        // CreateCollectEvent prefers this text to the transaction's own source, so it must be set
        // before the cards are claimed.
        if (parentGachaBoxStep.GachaBox != null && transaction.HasSeasonTrackingData)
            step.Analytics_RewardSourceString = AnalyticsUtils.AddSeasonAnalyticsPrefix(transaction.Source, gachaBoxTO.box?.idLabel);
        transaction.AddStep(step, parentGachaBoxStep);
        // The -1 keeps the choice id out of the collect events.
        foreach (var option in gachaBoxTO.cardSelection!.cardOptions) Cmd_ClaimCard(option, step, -1);
        return true;
    }

    public void Cmd_ClaimCardsWithChoice(GachaBoxTO gachaBoxTO, int choiceIndex, Transaction transaction)
    {
        // With no valid option, the lookup logs the error and no step is added.
        if (GetCardSelectionFromOptionIndex(gachaBoxTO, choiceIndex) is not { } option) return;
        CardsClaimedTransactionStep step = new(gachaBoxTO, 0);
        transaction.AddStep(step);
        Cmd_ClaimCard(option, step, choiceIndex);
        // Marked as seen at once, unlike the step of an automatic claim.
        step.Cmd_SetSeen(events);
    }

    /// <summary>Turns the wild card into a card of the chosen case, and claims it.</summary>
    public void Cmd_ClaimCardsWithWildCard(GachaBoxTO gachaBoxTO, int choiceIndex, CaseTemplate caseChoice, Transaction transaction)
    {
        if (GetCardSelectionFromOptionIndex(gachaBoxTO, choiceIndex) is not { } option) return;
        // Changes the option itself, since Cmd_ClaimCardsWithChoice looks it up again by index.
        // The option's count stays as it was.
        option.card = caseChoice.card;
        Cmd_ClaimCardsWithChoice(gachaBoxTO, choiceIndex, transaction);
    }

    public static CardAndCountTO? GetCardSelectionFromOptionIndex(GachaBoxTO? gachaBoxTO, int choiceIndex)
    {
        // Looked up before the checks so that the log can tell a missing selection from a bad
        // index.
        var option = gachaBoxTO.GetCardAndCountAtIndex(choiceIndex);
        if (gachaBoxTO?.cardSelection == null)
            Logger.ErrorCh(Channel, ErrorCodes.CardGachaBoxInvalidCardSelection,
                "Tried to get the selection but there's no gacha box or no cardSelection.");
        else if (option == null)
            Logger.ErrorCh(Channel, ErrorCodes.CardGachaBoxInvalidCardSelectionIndex,
                "Tried to get the selection but there's no cardOptions or the index is invalid:", choiceIndex);
        return option;
    }

    /// <summary>Reports the cards that the player could choose from.</summary>
    public void SendChoiceAnalyticIfRequired(GachaBoxTO gachaBoxTO, CampaignGachaBoxSlotTemplate? slotTemplate, DateTime? endTime)
    {
        if (!analytics.Enabled || !gachaBoxTO.PopulatedRewardHasOptions()) return;
        // Sends one event per option. With three options and 12 cases opened, three events go out,
        // all with the choice id card_12.
        foreach (var option in gachaBoxTO.cardSelection!.cardOptions)
        {
            var evt = new MorvicAnalyticEvent(ChoiceEvent)
                .Add(Item, option.card?.idLabel)
                .Add(ItemQuantity, option.count)
                .Add(KestrineAnalyticsConstants.RewardSource, gachaBoxTO.box?.idLabel)
                .Add(Choice_ID, ChoiceId);
            // The slot's id becomes part of the parameter's name, and the box's id is its value.
            if (slotTemplate != null) evt.Add(RecordBox_Slot_Prefix + slotTemplate.id, gachaBoxTO.box?.idLabel);
            if (endTime is { } end) evt.Add(RecordBox_EndTime, end.ToUnixMs());
            analytics.Track(evt);
        }
    }

    /// <summary>The id that all options of one choice share in analytics.</summary>
    string ChoiceId => $"card_{userCases.NumCasesOpened}";

    /// <param name="choiceIndex">-1 when there was no choice.</param>
    void Cmd_ClaimCard(CardAndCountTO cardAndCount, CardsClaimedTransactionStep step, int choiceIndex)
    {
        // An option without a card gives nothing and isn't reported.
        if (cardAndCount.card is not { } card) return;
        var transaction = step.ParentTransaction;
        // The count serves as the amount of currency. This branch returns early, so currency cards
        // never reach userCases and send no collect event from here.
        if (card.currency is { } currency)
        {
            CurrencyRewardTO reward = new(cardAndCount.Root)
            {
                Source = RewardSource.CaseCards, Currency = CurrencyAmounts.Create(currency, cardAndCount.count),
            };
            rewardSystem.AddRewardFromTO(reward, transaction, step, overrideRewardSource: RewardSource.CardOption);
            return;
        }

        // Set before the claim so that the names are in place for box or song steps that it adds:
        // box steps are named after the case, song steps after its box.
        if (cases.GetCaseForCard(card) is { gachaBoxToGenerate: { } box } caseTemplate)
        {
            transaction.SetCustomAnalyticSourceForType(typeof(GachaBoxTransactionStep), caseTemplate.idLabel);
            transaction.SetCustomAnalyticSourceForType(typeof(SongAddedTransactionStep), box.idLabel);
        }
        userCases.Cmd_ClaimCard(cardAndCount, step);
        if (analytics.Enabled) analytics.Track(CreateCollectEvent(card, cardAndCount.count, step, choiceIndex));
    }

    MorvicAnalyticEvent CreateCollectEvent(CardTemplate card, int count, CardsClaimedTransactionStep step, int choiceIndex)
    {
        var transaction = step.ParentTransaction;
        // The source is taken from the step's own text, then from the transaction's text, and last
        // from the name of the transaction's Source.
        var source = string.IsNullOrEmpty(step.Analytics_RewardSourceString)
            ? transaction.GetAnalyticsRewardSourceString(step, step.ParentStep) : step.Analytics_RewardSourceString;
        var evt = new MorvicAnalyticEvent(CollectEvent)
            .Add(KestrineAnalyticsConstants.RewardSource, string.IsNullOrEmpty(source) ? transaction.Source.ToString() : source)
            .Add(Item, card.idLabel)
            .Add(ItemQuantity, count);
        deluxeBeatmaps.PopulateCollectAnalytics(evt);
        AddText(iap_game_product_id, transaction.Analytics_IAP_ProductId);
        AddText(iap_purchase_id, transaction.Analytics_IAP_PurchaseId);
        AddText(promo_id, transaction.Analytics_PromoId);
        // Index 0 is a real choice, so only negative values are left out.
        if (choiceIndex >= 0) evt.Add(Choice_ID, ChoiceId);
        transaction.AddSeasonTo(evt);
        return evt;

        // Leaves out parameters without a value instead of sending them empty.
        void AddText(string name, string? text)
        {
            if (!string.IsNullOrEmpty(text)) evt.Add(name, text);
        }
    }
}
