using Kestrine.Rules.Giving;
using Kestrine.Rules.Rewards;

namespace Kestrine.Baker.Checks;

/// <summary>What links can't give: the game would keep the player waiting for it.</summary>
sealed class LinkCheck : ContentCheck
{
    public override void Run(ContentSet content)
    {
        foreach (var reward in content.Get<LiveOpsDeeplinkRewardConfig>().LiveOpsDeeplinkRewards)
            foreach (var fail in LiveOpsDeeplinkValidation.ValidateLiveDeeplinks([reward], content.Game, null).Fails)
                content.Error(reward, fail.Details);
    }
}
