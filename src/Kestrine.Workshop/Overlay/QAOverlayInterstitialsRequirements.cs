using Kestrine.Model.Requirements;
using Kestrine.Rules.Conditions;
using Kestrine.Rules.Features;
using Kestrine.Rules.Shop;

namespace Kestrine.Workshop.Overlay;

/// <summary>Why a promotion between two screens will come, or won't.</summary>
public sealed class QAOverlayInterstitialsRequirements : QAOverlayElement
{
    [Inject] readonly PromoInterstitialSystem promoInterstitialSystem = null!;
    [Inject] readonly Requirements requirements = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;

    ToolList list = null!;

    protected override void Setup(ToolList controls)
    {
        controls.Status("Promotions between screens");
        list = controls.Column();
    }

    protected override void Refresh()
    {
        list.Clear();
        var settings = gameConfig.PromoInterstitialSettings;
        Say($"Feature Flag Enabled: {featureFlags.PromoInterstitialsEnabled}", featureFlags.PromoInterstitialsEnabled);
        Say($"Cooldown: {settings.cooldownBetweenInterstitials}", promoInterstitialSystem.HasEnoughTimePassedSinceTheLastInterstitial());
        SayRequirement(settings.globalShowRequirement);
        foreach (var promotion in gameConfig.PromoInterstitialTemplates)
        {
            Say($"{promotion.idLabel} - {(promotion.enabled ? "Enabled" : "Not Enabled")}", promotion.enabled);
            SayRequirement(promotion.showRequirement);
            Say($"Cooldown: {promotion.cooldown}", promoInterstitialSystem.HasPromoInterstitialCooldownPassed(promotion));
            list.Status($"Max Show Count {(promotion.maxShowCount == -1 ? "-1 (unlimited)" : promotion.maxShowCount)}");
            var canShow = promoInterstitialSystem.ShouldShowPromoInterstitial(promotion);
            Say($"Can Show: {canShow}", canShow);
        }
    }

    void Say(string text, bool isRight) => list.Status(text).Color = isRight ? new(0.42f, 0.96f, 0.76f) : new(1, 0.42f, 0.37f);

    void SayRequirement(RequirementTemplate? requirement)
    {
        if (requirement is null or { sharedRequirement: null, requirements.Length: 0 }) return;
        string?[] parts = [requirement.sharedRequirement?.id, .. requirement.requirements.Select(static item => item.GetType().Name)];
        Say("Requirements: " + string.Join(", ", parts.Where(static part => part != null)), requirements.IsRequirementsMet(requirement));
    }
}
