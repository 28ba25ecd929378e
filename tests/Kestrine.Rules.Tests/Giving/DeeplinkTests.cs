using Kestrine.Rules.Tests.Boxes;

namespace Kestrine.Rules.Tests.Giving;

public class DeeplinkTests : BoxesTest
{
    readonly LiveOpsDeeplinkRewardTemplate reward;

    public DeeplinkTests()
    {
        reward = new(Root)
        {
            id = "gift", idLabel = "Gift", viewerStatus = DeeplinkViewerStatus.Live, startTime = Now.AddDays(-1), endTime = Now,
            rewards = new(Root)
            {
                Rewards = [new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 5 },
                    new BeatmapRewardTemplate(Root) { Beatmap = Beatmaps[0] }],
            },
        };
        Root.GetDb<LiveOpsDeeplinkRewardConfig>()!.LiveOpsDeeplinkRewards = [reward];
        Config.DeeplinkRewardSettings.linkParameterString = "reward";
        Profile.deepLinkRewards = new(Root) { debugViewerType = DeeplinkViewerType.OnlyLive };
    }

    static RequirementTemplate Unmet(RequirementItem item) => new() { requirements = [item] };
    static RequirementItem Elsewhere => new RequirePlatform { platform = Platform.IOS };

    LiveOpsDeeplinkClaimLink_MorvicAudit Claim => new(Root) { liveOpsDeeplinkReward = reward, campaignIdForAnalytics = "spring" };
    LiveOpsDeeplinkCollectRewards_MorvicAudit Collect => new(Root) { liveOpsDeeplinkReward = reward };

    [Fact]
    public void A_link_gives_its_reward_once()
    {
        Profile.morvicData = new(Root) { version = 1700 };
        Refuses(ErrorCodes.DeeplinkRewards_CollectRewardsFailed, Collect);
        Do(Claim);
        Refuses(ErrorCodes.DeeplinkRewards_ClaimLinkFailed, Claim);
        Reload();
        Do(Collect);
        Assert.Equal((5, true), (Balance(Hard), Owns(Beatmaps[0])));
        var transaction = Assert.Single(Get<UserTransactions>().UnSeenTransactions);
        Assert.Equal(
            2, transaction.FindStepsForTypeWithDirectParentOfType<TransactionStep,
            DeepLinkRewardCollectionTransactionStep>(YesNoAny.Any).Count);
        Refuses(ErrorCodes.DeeplinkRewards_ClaimLinkFailed, Claim);
        Refuses(ErrorCodes.DeeplinkRewards_CollectRewardsFailed, Collect);
    }

    /// <summary>The command that collects a link's reward contains the whole reward, which could be forged.</summary>
    [Fact]
    public void Only_the_configured_reward_of_a_link_is_given()
    {
        Do(Claim);
        var forged = (LiveOpsDeeplinkRewardTemplate)reward.DeepCopy();
        forged.rewards!.Rewards = [new CurrencyRewardTemplate(Root) { Currency = Hard, Amount = 1_000_000 }];
        Do(new LiveOpsDeeplinkCollectRewards_MorvicAudit(Root) { liveOpsDeeplinkReward = forged });
        Assert.Equal(5, Balance(Hard));
        forged.id = "forged";
        Refuses(
            ErrorCodes.DeeplinkRewards_ClaimLinkFailed, new LiveOpsDeeplinkClaimLink_MorvicAudit(Root) { liveOpsDeeplinkReward = forged });
    }

    [Fact]
    public void A_link_that_gives_nothing_reports_the_reason()
    {
        var system = Get<DeeplinkRewardSystem>();
        Assert.Equal(
            DeeplinkClaimState.NoRewardParameter, system.GetClaimLinkResult(new Dictionary<string, object?> { ["reward"] = 5 }).claimState);
        Assert.Equal(DeeplinkClaimState.NotInGameConfig, system.GetClaimLinkResult(system.CreateDataDictionary("none")).claimState);
        Assert.True(State().CanClaimLink());

        Config.DeeplinkRewardSettings.claimOnHomescreenRequirement = Unmet(Elsewhere);
        Assert.Equal(
            (true, false, Config.DeeplinkRewardSettings.claimOnHomescreenRequirement),
            (State().CanClaimLink(), State().canCollectRequirementPasses, State().associatedRequirement));

        reward.claimRequirements = [Unmet(Elsewhere)];
        Check(DeeplinkClaimState.CannotRewardRequirementsFailed);
        reward.claimRequirements = [Unmet(new RequireCurrentTime { time = Now, comparison = ComparisonOperator.LessThan })];
        Check(DeeplinkClaimState.CannotRewardRequirementsFailedTimeBased);
        reward.viewerStatus = DeeplinkViewerStatus.Draft;
        Check(DeeplinkClaimState.CannotRewardWrongViewerStatus);
        Get<UserDeeplinkRewards>().Cmd_Cheat_SetViewerType((int)DeeplinkViewerType.CanClaimDraftAndIgnoreRequirements);
        Assert.True(State().CanClaimLink());
        reward.endTime = Now.AddMilliseconds(-1);
        Check(DeeplinkClaimState.CannotRewardRequirementsFailedTimeBased);

        ClaimDeeplinkResult State() => system.GetClaimLinkResultFromRewardId("gift");
        void Check(DeeplinkClaimState state)
        {
            Assert.Equal(state, State().claimState);
            // Claiming the link is refused, too.
            Refuses(ErrorCodes.DeeplinkRewards_ClaimLinkFailed, Claim);
        }
    }

    [Fact]
    public void A_link_reward_stays_pending_while_its_song_cannot_be_played()
    {
        Do(Claim);
        Beatmaps[0].Song!.LegalState = LegalState.Internal;
        Reload();
        Refuses(ErrorCodes.DeeplinkRewards_CollectRewardsFailed, Collect);
        Assert.Single(Profile.deepLinkRewards!.liveOpsPendingRewards);
    }
}
