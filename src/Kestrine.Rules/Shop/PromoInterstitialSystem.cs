/*
 * Answers whether a promotion may appear, from its template, the feature flag, the player's
 * requirements and the stored record of earlier showings. SetPromoInterstitialSeen_MorvicAuditCmd
 * updates that record, so it has to run after a showing for the cooldowns to take effect. The
 * pause between any two promotions is a separate question, which ShouldShowPromoInterstitial does
 * not ask.
 */
namespace Kestrine.Rules.Shop;

/// <summary>
/// Decides whether a promotion may be shown now between two screens. The screens decide which promotion to show, and where.
/// </summary>
public sealed class PromoInterstitialSystem(
    UserPromoIntersitials userPromoInterstitials, Requirements requirements, FeatureFlags featureFlags, KestrineTime time,
    GameConfig gameConfig)
{
    public void Cmd_OnSessionStarted() => userPromoInterstitials.Cmd_CleanupNullPromoInterstitials();

    public bool ShouldShowPromoInterstitial(PromoInterstitialTemplate? template) =>
        template is { enabled: true } && featureFlags.PromoInterstitialsEnabled
        && HasPromoInterstitialCooldownPassed(template) && requirements.IsRequirementsMet(template.showRequirement);

    /// <summary>
    /// A promotion without a record has not been seen and passes at once. Otherwise a negative
    /// maxShowCount means no limit, while a limit of 3 refuses from ShowCount 3 on. The cooldown
    /// has passed at exactly LastSeen plus cooldown.
    /// </summary>
    public bool HasPromoInterstitialCooldownPassed(PromoInterstitialTemplate template) =>
        userPromoInterstitials.GetPromoInterstatialState(template) is not { } state
        || (template.maxShowCount < 0 || state.ShowCount < template.maxShowCount) && time.Timestamp >= state.LastSeen + template.cooldown;

    /// <summary>
    /// Looks at the latest showing of any promotion, not of a particular one, and passes if there
    /// was none.
    /// </summary>
    public bool HasEnoughTimePassedSinceTheLastInterstitial() =>
        userPromoInterstitials.GetMostRecentlyShowedPromoInterstatialState() is not { } latest
        || time.Timestamp >= latest.LastSeen + gameConfig.PromoInterstitialSettings.cooldownBetweenInterstitials;
}

sealed class SetPromoInterstitialSeen_MorvicAuditCmd(UserPromoIntersitials userPromoInterstitials)
    : AuditCommand<SetPromoInterstitialSeen_MorvicAudit>
{
    public override MorvicResult Execute(SetPromoInterstitialSeen_MorvicAudit audit)
    {
        userPromoInterstitials.Cmd_SetPromoInterstitialSeen(audit.PromoInterstitial);
        return MorvicResult.SuccessfulResult;
    }
}
