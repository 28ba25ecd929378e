namespace Kestrine.Rules.Boxes;

/// <summary>Fills boxes with cards, and hands the cards out.</summary>
public sealed class CardGachaBoxSystem
{
    // empty yet: all of these
    public void Cmd_PopulateCards(GachaBoxTO gachaBoxTO, TransactionStep? parentGachaBoxStep, bool allowAutoClaim) { }
    public int CalculateCardCount(MorvicRandom random, CardPickerTemplate picker) => 0;
    public bool CanGiveAllCards(CardTemplate? cardTemplate, int amount) => false;
    public bool CalculateIsValid(GachaBoxTO? gachaBoxTO) => true;
    public bool CalculateCanDropAnyCard(GachaBoxTemplate? gachaBox) => false;
    public bool CanGiveReplacementCardReward(GachaBoxRewardTemplate? gachaBoxRewardTemplate) => false;
    public bool CanGiveReplacementCardReward(CardTemplate? cardTemplate, int count) => false;
    public GachaBoxRewardTemplate? TryCreateReplacementRewardTemplate(GachaBoxRewardTemplate? gachaBoxRewardTemplate) => null;
    public CardRewardTemplate? TryCreateReplacementRewardTemplate(CardTemplate? cardTemplate, int countIn) => null;
    public bool Cmd_TryAutoClaimNonChoiceCards(GachaBoxTO gachaBoxTO, TransactionStep parentGachaBoxStep) => false;
    public void Cmd_ClaimCardsWithChoice(GachaBoxTO gachaBoxTO, int choiceIndex, Transaction transaction) { }
    public void Cmd_ClaimCardsWithWildCard(GachaBoxTO gachaBoxTO, int choiceIndex, CaseTemplate caseChoice, Transaction transaction) { }
    public CardAndCountTO? GetCardSelectionFromOptionIndex(GachaBoxTO? gachaBoxTO, int choiceIndex) => null;
    public void SendChoiceAnalyticIfRequired(GachaBoxTO gachaBoxTO, CampaignGachaBoxSlotTemplate? slotTemplate, DateTime? endTime) { }
}
