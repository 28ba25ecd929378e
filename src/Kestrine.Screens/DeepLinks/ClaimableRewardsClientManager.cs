using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;

namespace Kestrine.Screens.DeepLinks;

/// <summary>Fetches the presents that the server holds for the player. Home shows them with everything else that is new.</summary>
public sealed class ClaimableRewardsClientManager(IMorvicClient morvicClient, LocalServices services)
{
    /// <summary>Seconds to wait for the server. After that, the menus open anyway, and the presents may arrive later.</summary>
    const double Patience = 10;

    public IEnumerator StartClaimingUnclaimedRewardsTask()
    {
        if (services.SyncResp is not { hasClaimableRewards: true }) yield break;
        var isWaiting = true;
        morvicClient.Request(new ClaimClaimableReward_MorvicRpcReq(Config.GameConfig.Root), _ => isWaiting = false);
        yield return Routine.WaitUntil(() => !isWaiting, Patience);
    }
}
