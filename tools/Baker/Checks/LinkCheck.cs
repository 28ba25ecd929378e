using Kestrine.Rules.Giving;

namespace Kestrine.Baker.Checks;

/// <summary>What links can't give, and what a link leaves open: the player would wait, or find no way on.</summary>
sealed class LinkCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var reward in content.Get<LiveOpsDeeplinkRewardConfig>().LiveOpsDeeplinkRewards)
        {
            if (reward.rewards is not { Rewards.Length: > 0 })
                content.Error(reward, $"{reward.idLabel} would give nothing: it needs rewards");
            foreach (var fail in LiveOpsDeeplinkValidation.ValidateLiveDeeplinks([reward], content.Game, null).Fails)
                content.Error(reward, fail.Details);
        }
        foreach (var announcement in content.Game.PromoInterstitialTemplates)
            if (announcement is { forceCallToAction: true, dontCloseAfterCTA: true, interstitalActionTemplate: LinkInterstitialActionTemplate })
                content.Warn(announcement, "forceCallToAction, dontCloseAfterCTA and a link together leave no way out but the back key");
    }
}
