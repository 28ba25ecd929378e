namespace Kestrine.Rules.Shop;

/// <summary>Stores how often and when a returning player was given each bundle.</summary>
public sealed class UserReactivationBundles(MyProfileTO profileTO, KestrineTime time, Requirements requirements)
    : BaseSubProfile<ReactivationBundlesHistoryTO>(profileTO)
{
    protected override ReactivationBundlesHistoryTO CreateInitialData(TesselRoot root) => new(root);

    public bool CanClaim(ReactivationBundleTemplate? template)
    {
        if (template is not { enabled: true } || !requirements.IsRequirementsMet(template.requirements)) return false;
        return Find(template) is not { } history || !IsCoolingDown(template, history)
            && (template.maxTimesClaimable < 1 || history.totalClaimCount < template.maxTimesClaimable);
    }

    public void Cmd_MarkBundleClaimed(ReactivationBundleTemplate? template)
    {
        if (template == null) return;
        if (Find(template) is not { } history) Data.bundles.Add(history = new(Data.Root) { reactivationBundle = template });
        history.lastClaimTime = time.Timestamp;
        history.totalClaimCount++;
    }

    /// <summary>
    /// Removes the records of bundles that don't exist any more, and of those that the player may get again without restriction.
    /// </summary>
    public void Cmd_Sanitise() =>
        Data.bundles.RemoveAll(history =>
            history.reactivationBundle is not { } template || template.maxTimesClaimable < 1 && !IsCoolingDown(template, history));

    ReactivationBundleHistoryTO? Find(ReactivationBundleTemplate template) =>
        Data.bundles.Find(history => history.reactivationBundle_id == template.id);

    bool IsCoolingDown(ReactivationBundleTemplate template, ReactivationBundleHistoryTO history) =>
        template.cooldown > TimeSpan.Zero && time.Timestamp - history.lastClaimTime < template.cooldown;
}
