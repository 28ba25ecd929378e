/*
 * Renames the player in three steps: the request checks the name and the means to pay, the server
 * asks the validator whether the name is allowed, and the response takes the payment and stores
 * the name. Nothing is charged before the response, so a refused name costs nothing. A player
 * without a name pays nothing, and later changes cost one unit of the currency in the shop
 * settings.
 */
namespace Kestrine.Rules.Player;

/// <summary>Changes the player's name. Only the first change is free.</summary>
sealed class RenamePlayerName_MorvicRpcCmd : RpcCommand<RenamePlayerName_MorvicRpcReq, RenamePlayerName_MorvicRpcResp>
{
    [Inject] readonly MyProfileTO profileTO = null!;
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly PlayerNames names = null!;
    [Inject] readonly PlayerNameChangeSystem nameChangeSystem = null!;
    [Inject] readonly UserPlayerNameChangeInfo nameChangeInfo = null!;
    [Inject] readonly INameChangeValidator nameChangeValidator = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IRewardSystem rewardSystem = null!;
    [Inject] readonly UserCurrencies userCurrencies = null!;
    [Inject] readonly UserTransactions userTransactions = null!;
    [Inject] readonly IMorvicTime time = null!;

    CurrencyDefinition? Currency => gameConfig.ShopSettings.PlayerNameChangeSettings?.currency;

    public bool HasNameBeenSet() => !string.IsNullOrEmpty(profileTO.name);
    /// <summary>
    /// False without a configured currency, even for a player who has no name yet. Storing a name
    /// ends the free change, so this must be evaluated before Cmd_SetAndSync.
    /// </summary>
    public bool HasFreeNameChange() => !HasNameBeenSet() && Currency != null;

    public override MorvicResult ExecuteRequestOnBoth(RenamePlayerName_MorvicRpcReq rpcRequest)
    {
        var check = names.Check(rpcRequest.name);
        if (!check.IsSuccessful) return check;
        // The stored name has no number, so the requested one is compared without it too: "Ann#12"
        // is refused for a player called "Ann".
        if (PlayerNamingUtils.GetNameWithoutSearchDivider(rpcRequest.name) == profileTO.name)
            return Fail("Cannot set name to existing name.");
        if (!HasFreeNameChange() && !nameChangeSystem.HasNameChangeCurrency())
            return Fail("Do not have a free name change or rename currency but trying to rename.");
        // The flag only blocks changes to an existing name. A first name passes without it.
        return !HasNameBeenSet() || featureFlags.PlayerNameChangesAllowed
            ? MorvicResult.SuccessfulResult
            : Fail("Player name change is not allowed but trying to rename.");
    }

    public override void GenerateResponseOnServer(
        RenamePlayerName_MorvicRpcReq rpcRequest, Action<MorvicResponseResult> responseCallback) =>
        responseCallback(MorvicResponseResult.CreateResponse(
            new RenamePlayerName_MorvicRpcResp(gameConfig.Root) { allowed = nameChangeValidator.IsNameAllowed(rpcRequest.name) }));

    public override MorvicResult ExecuteResponseOnBoth(RenamePlayerName_MorvicRpcReq rpcRequest, RenamePlayerName_MorvicRpcResp rpcResponse)
    {
        // A refused name or a failed payment leaves the name unchanged, yet the command still
        // succeeds. The free change is tested first, so that TryPay doesn't charge for a first
        // name.
        if (!rpcResponse.allowed) names.TrackRefused();
        else if (HasFreeNameChange() || TryPay())
        {
            names.Cmd_SetAndSync(rpcRequest.name);
            // Set after a free change as well, so the first name also starts the cooldown.
            nameChangeInfo.Cmd_SetLastPlayerNameChangedTime(time.ExecutionTimestamp);
        }
        return MorvicResult.SuccessfulResult;
    }

    /// <summary>The payment isn't shown: the player only sees their new name.</summary>
    bool TryPay()
    {
        var transaction = rewardSystem.CreateTransaction(RewardSource.PlayerNameChange);
        // Without a currency, or without a unit of it, this returns before the transaction is
        // completed.
        if (Currency is not { } currency || !userCurrencies.TryDecrease(currency, 1, transaction)) return false;
        transaction.Complete();
        userTransactions.MarkAllTransactionStepsSeen(transaction);
        return true;
    }

    static MorvicResult Fail(string message) => MorvicResult.CreateFail(ErrorCodes.SetNameInvalid, message);
}
