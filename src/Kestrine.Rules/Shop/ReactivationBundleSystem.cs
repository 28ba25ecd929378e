/*
 * Passes claim checks and claim markers on to UserReactivationBundles and picks the bundle to
 * offer. The audit command checks a claim, gives the rewards in a transaction and then marks the
 * bundle as claimed.
 */
namespace Kestrine.Rules.Shop;

/// <summary>Gives bundles to players who return after a long absence.</summary>
public sealed class ReactivationBundleSystem(UserReactivationBundles userReactivationBundles, GameConfig gameConfig)
{
    public void Cmd_OnSessionStarted() => userReactivationBundles.Cmd_Sanitise();
    public bool CanClaim(ReactivationBundleTemplate? template) => userReactivationBundles.CanClaim(template);
    public void Cmd_ClaimBundle(ReactivationBundleTemplate template) => userReactivationBundles.Cmd_MarkBundleClaimed(template);
    /// <summary>
    /// The lowest sortOrder wins, and equal values keep their config order. Null if no bundle can
    /// be claimed.
    /// </summary>
    public ReactivationBundleTemplate? GetClaimableReactivationBundle() =>
        gameConfig.ReactivationBundles.OrderBy(template => template.sortOrder).FirstOrDefault(CanClaim);
}

sealed class ClaimReactivationBundle_MorvicAuditCmd(ReactivationBundleSystem reactivationBundles, IRewardSystem rewardSystem)
    : AuditCommand<ClaimReactivationBundle_MorvicAudit>
{
    public override MorvicResult Execute(ClaimReactivationBundle_MorvicAudit audit)
    {
        if (audit.debugAllow && !MorvicEnvironment.IsDebug)
            return MorvicResult.CreateFail(ErrorCodes.CheatsNotAllowed, "Cheating not allowed.");
        // In debug environments, debugAllow skips the CanClaim check, but a missing bundle still
        // fails.
        if (audit.reactivationBundle is not { } bundle || !audit.debugAllow && !reactivationBundles.CanClaim(bundle))
            return MorvicResult.CreateFail(ErrorCodes.ReactivationBundleCantClaim, "Can't claim reactivation bundle");
        var transaction = rewardSystem.CreateTransaction(RewardSource.ReactivationBundle);
        rewardSystem.AddRewardsFromTemplate(bundle.rewards, transaction, null);
        transaction.Complete();
        // Marked only after the transaction is complete, so a claim refused above leaves the
        // bundle unmarked.
        reactivationBundles.Cmd_ClaimBundle(bundle);
        return MorvicResult.SuccessfulResult;
    }
}
