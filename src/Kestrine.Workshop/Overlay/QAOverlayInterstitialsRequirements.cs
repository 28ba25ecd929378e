using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Rules.Features;
using Kestrine.Rules.Shop;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows why a promotion between two screens will appear, or won't.</summary>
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

        list.SayFlag("Feature Flag Enabled", featureFlags.PromoInterstitialsEnabled);
        list.SayMore($"Cooldown: {TimeElement.GenerateTextForTimeSpan(settings.cooldownBetweenInterstitials)}",
            promoInterstitialSystem.HasEnoughTimePassedSinceTheLastInterstitial());
        list.SayRequirement(requirements, settings.globalShowRequirement);

        foreach (var promotion in gameConfig.PromoInterstitialTemplates)
        {
            list.Say($"{promotion.idLabel} - {(promotion.enabled ? "Enabled" : "Not Enabled")}", promotion.enabled);
            list.SayRequirement(requirements, promotion.showRequirement);
            list.SayMore($"Cooldown: {TimeElement.GenerateTextForTimeSpan(promotion.cooldown)}",
                promoInterstitialSystem.HasPromoInterstitialCooldownPassed(promotion));
            list.Status($"      Max Show Count {(promotion.maxShowCount == -1 ? "-1 (unlimited)" : promotion.maxShowCount)}");
            list.SayFlag("Can Show", promoInterstitialSystem.ShouldShowPromoInterstitial(promotion));
        }
    }
}
