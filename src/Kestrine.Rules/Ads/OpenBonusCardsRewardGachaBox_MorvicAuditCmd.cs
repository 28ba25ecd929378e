namespace Kestrine.Rules.Ads;

/// <summary>Opens the cards that ads were watched for.</summary>
sealed class OpenBonusCardsRewardGachaBox_MorvicAuditCmd : AuditCommand<OpenBonusCardsRewardGachaBox_MorvicAudit>
{
    // empty yet: the shop's owner fills these in
    public override MorvicResult Execute(OpenBonusCardsRewardGachaBox_MorvicAudit audit) => OpenBonusCardsReward(0, default);

    public MorvicResult OpenBonusCardsReward(int selectionIndex, DateTime timeNow) =>
        MorvicResult.CreateFail(ErrorCodes.BonusCardsRewardNoCollectable, "There are no bonus cards.");
}
