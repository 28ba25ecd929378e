using Kestrine.Rules.Giving;

namespace Kestrine.Baker.Checks;

/// <summary>Finds links whose rewards can't be given, and announcements that leave the player no way out.</summary>
sealed class LinkCheck : ContentCheck
{
    /// <summary>This dialog closes by itself, whatever its announcement's settings say.</summary>
    const string SignInDialog = "screens/accounts/hyid_surface_dialog";

    public override void Run(ContentSet content)
    {
        var rewards = content.Get<LiveOpsDeeplinkRewardConfig>().LiveOpsDeeplinkRewards;
        foreach (var reward in rewards)
        {
            if (reward.rewards is not { Rewards.Length: > 0 })
                content.Error(reward, $"{reward.idLabel} would give nothing: it needs rewards");
            CheckName(content, reward);
            if (!content.HasUnread(reward))
                foreach (var fail in LiveOpsDeeplinkValidation.ValidateLiveDeeplinks([reward], content.Game, null).Fails)
                    content.Error(reward, fail.Details);
            if (reward.endTimeMsecs > reward.startTimeMsecs && reward.endTime < DateTime.UtcNow)
                content.Warn(reward, $"{reward.id} is over since {reward.endTime:yyyy-MM-dd}: nobody gets it any more");
        }

        foreach (var (first, second) in rewards.GroupBy(static reward => reward.id, StringComparer.OrdinalIgnoreCase)
            .SelectMany(static same => same.Skip(1).Select(second => (same.First(), second)))
            .Where(static pair => pair.Item1.id != pair.second.id))
            content.Error(second, $"{second.id} and {first.id} differ only in capitals: whoever types the link would get the wrong one");

        foreach (var announcement in content.Game.PromoInterstitialTemplates)
            if (announcement is { forceCallToAction: true, dontCloseAfterCTA: true, prefab: not { id: SignInDialog },
                interstitalActionTemplate: not GoToShopInterstitialActionTemplate })
                content.Warn(announcement, "forceCallToAction and dontCloseAfterCTA together leave no way out but the back key,"
                    + " unless the button leads to the shop");
    }

    /// <summary>Checks that a gift's id and its label are the same: links use the id, and everything else the label.</summary>
    static void CheckName(ContentSet content, LiveOpsDeeplinkRewardTemplate reward)
    {
        if (reward.id.Any(char.IsWhiteSpace))
            content.Error(reward, $"\"{reward.id}\" can't stand in a link: its id needs a name without spaces");
        else if (reward.idLabel is { Length: > 0 } label && label != reward.id)
            content.Error(reward, $"The link gives {reward.id}, and its idLabel says {label}: write the same for both");
    }
}
