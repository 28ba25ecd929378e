namespace Kestrine.Peer;

/// <summary>Runs players' commands again, on the server's own copy of their profiles.</summary>
public sealed class GameService : BatchService
{
    readonly MorvicGameSetup setup;

    public GameService(PeerHost host) : base(host) =>
        setup = new(new() { FailIfTimeStampInFutureSecs = host.Clock.FollowsCommands ? -1 : 5 }, host.Clock);

    public override string Name => "gameservice";

    public override byte[] Answer(Call call)
    {
        var player = Host.Players.Get(call.RequirePlayer());
        byte[] answer;
        bool hasClaimed;
        lock (player.Busy)
        {
            var claimed = CountClaimed();
            answer = player.AnswerOnce(call, () => base.Answer(call));
            hasClaimed = CountClaimed() > claimed;
        }
        if (hasClaimed) Host.FaultInjection.HoldAt("given");
        return answer;

        int CountClaimed() => player.Purchases.Count(static purchase => purchase.state == PurchaseState.Claimed);
    }

    protected override ProtoItem? Answer(Call call, int type, byte[] body)
    {
        var player = Host.Players.Get(call.Player!);
        return (RpcType)type switch
        {
            RpcType.Sync => Begin(player, ProtoItem.FromBytes<SyncReq>(body, player.Root)),
            RpcType.ExecuteAudit => Run(player, ProtoItem.FromBytes<ExecuteMorvicAuditReq>(body, player.Root)),
            RpcType.ExecuteRpc => Run(player, ProtoItem.FromBytes<ExecuteMorvicRpcReq>(body, player.Root)),
            RpcType.GetNameUid => NumberName(player),
            RpcType.ConnectToFacebook =>
                new RefreshFacebookFriends_Resp(player.Root) { friendClides = Host.People.ConnectToFacebook(player.Id) },
            RpcType.DisconnectFromFacebook => Disconnect(player),
            RpcType.SyncShowdown => FindRoom(player, ProtoItem.FromBytes<SyncShowdown_Req>(body).roomId),
            _ => null,
        };
    }

    /// <summary>Returns a showdown's room, but only to players who are in it.</summary>
    SyncShowdown_Resp FindRoom(Player player, string id) =>
        new(player.Root) { showdown = Host.Rooms.IsIn(player.Id, id) ? Host.Rooms.Get(id, player.Root) : null };

    GetNameUid_Resp NumberName(Player player)
    {
        var profile = player.ReadProfile();
        (profile.nameUid, profile.nameUidNeedsSync) = (Host.People.FindNameUid(player, profile), false);
        player.Keep(profile);
        return new(player.Root) { nameUid = profile.nameUid };
    }

    ProtoItem? Disconnect(Player player)
    {
        Host.People.DisconnectFromFacebook(player.Id);
        return null;
    }

    SyncResp Begin(Player player, SyncReq sync)
    {
        var request = sync.startRequest ?? throw new RequestRefusal(MorvicErrorCodes.ExceptionWasThrown, "The request starts no session");
        Host.Clock.Note(player.LastTime = request.timestamp);
        player.BeginConfiguration(Host.Clock.Now());
        // The player's id comes from their ticket, not from the request.
        request.SetRoot(player.Root);
        (request.morvicData ??= new(player.Root)).clide = request.clide = player.Id;
        var profile = player.ReadProfile();
        Check(ServerExecutorUtils.ExecuteStartSession(setup, profile, request, CreateContext(player, profile, request.timestamp)));
        player.Keep(profile);
        return new(player.Root)
        {
            profile = profile, hasClaimableRewards = Host.FaultInjection.IsLeft("gift"),
            liveOpsEventConfig = player.Root.GetDb<LiveOpsEventConfig>(), liveOpsSeasonConfig = player.Root.GetDb<LiveOpsSeasonConfig>(),
            allowsCheats = MorvicEnvironment.IsDebug,
        };
    }

    ExecuteMorvicAuditResp Run(Player player, ExecuteMorvicAuditReq request)
    {
        if (Host.FaultInjection.TakeNumber("refuse") is not 0 and var code) throw new RequestRefusal(code, "Refused on request");
        if (request.audit is StartIAPPurchase_MorvicAudit or UpdateShopIAPState_MorvicAudit) Host.FaultInjection.HoldAt("promising");
        if (request.audit is RhythmGameEnded_MorvicAudit) Host.FaultInjection.HoldAt("playing");
        if (request.audit is Cheat_MorvicAudit) Host.FaultInjection.HoldAt("cheating");
        var time = request.audit?.timestamp ?? default;
        Host.Clock.Note(player.LastTime = time);
        var profile = player.ReadProfile();
        var result = ServerExecutorUtils.ExecuteAuditRequest(setup, profile, request, CreateContext(player, profile, time));
        Check(result);
        NoteClaims(player, result);
        player.Keep(profile);
        TellScores(player, result);
        return new();
    }

    /// <summary>Runs a request. A refusal is sent as an answer, since the client's rules handle it.</summary>
    ExecuteMorvicRpcResp Run(Player player, ExecuteMorvicRpcReq envelope)
    {
        var request = envelope.request ?? throw new RequestRefusal(MorvicErrorCodes.ExceptionWasThrown, "The envelope holds no request");
        Host.Clock.Note(player.LastTime = request.timestamp);
        var profile = player.ReadProfile();
        MorvicResultWithEvents? result = null;
        ServerExecutorUtils.ExecuteRpc(
            setup, profile, request, answer => result = answer, CreateContext(player, profile, request.timestamp));
        if (result == null) throw new RequestRefusal(MorvicErrorCodes.NoResult, "The rules didn't answer at once");
        if (result.IsSuccessful)
        {
            NoteClaims(player, result);
            player.Keep(profile);
            TellScores(player, result);
        }
        else Console.Error.WriteLine($"{request.GetType().Name} was refused: {result.Result.Error} {result.Result.ErrorMessage}");
        return new(player.Root)
        {
            result = new(player.Root)
            {
                error = result.Result.Error, response = result.RpcResponse.HasValue ? result.RpcResponse.Value : null,
            },
        };
    }

    /// <summary>
    /// Marks the purchases of all products that a command has given to the player as claimed, so that they aren't offered again. Refuses
    /// the command if a product wasn't paid for.
    /// </summary>
    void NoteClaims(Player player, MorvicResultWithEvents result)
    {
        foreach (var claim in result.Events.OfType<ClaimIAPEvent>())
        {
            var purchase = player.Purchases.Find(one => one.id == claim.Product.purchaseId);
            if (purchase is not { state: PurchaseState.ReadyForClaim or PurchaseState.Claimed }
                || purchase.productId != claim.Product.productId)
                throw new RequestRefusal(MorvicErrorCodes.ExceptionWasThrown, $"{claim.Product.productId} wasn't paid for");
            Host.FaultInjection.HoldAt("giving");
            purchase.state = PurchaseState.Claimed;
        }
    }

    /// <summary>Passes new showdown scores to the room, where the other players see them at once.</summary>
    void TellScores(Player player, MorvicResultWithEvents result)
    {
        foreach (var change in result.Events.OfType<ShowdownUserScoreChangedEvent>())
            if (change.Beatmap is { } song) Host.Rooms.SetScore(player.Id, change.ShowdownId, song, change.Score);
    }

    static void Check(MorvicResultWithEvents result)
    {
        if (result.Exception is { HasValue: true, Value: var exception }) Console.Error.WriteLine(exception);
        if (!result.IsSuccessful) throw new RequestRefusal(result.Result.Error, result.Result.ErrorMessage ?? "");
    }

    ServerExecutorUtils.ContextSetup CreateContext(Player player, MyProfileTO profile, DateTime time) => events =>
    {
        MorvicContext context = new(setup, profile, events);
        context.Time.ExecutionTimestamp = time;
        MorvicBindoryBridge.AddDiToContext(context, new Installer(Host, player)).Container.Initialize();
        return context;
    };

    /// <summary>Binds what a player's rules need from outside: other players, showdown rooms and gifts.</summary>
    sealed class Installer(PeerHost host, Player player) : IMorvicDiBindingsRegistra
    {
        public void Register(IMorvicDiBindings container, MorvicContext context)
        {
            new StubExternalLogicInstaller("peer").Register(container, context);
            container.RebindInstance<IGetPlayerProfileProvider>(new OtherPlayers(host, player));
            container.RebindInstance<IShowdownMultiplayerProvider>(new PlayersRooms(host, player));
            container.RebindInstance<IClaimableRewardsProvider>(new Gifts(host, player));
        }
    }

    sealed class Gifts(PeerHost host, Player player) : IClaimableRewardsProvider
    {
        public void GetClaimableRewards(Action<ClaimableReward[]>? callback)
        {
            List<ClaimableReward> gifts = [];
            while (host.FaultInjection.Take("gift"))
                gifts.Add(new(player.Root)
                {
                    id = $"gift-{gifts.Count}", rewards = [new CurrencyRewardTemplate(player.Root)
                    {
                        Currency = player.Root.GetDb<GameConfig>()!.CommonCurrencies.HardCurrency, Amount = 50,
                    }],
                });
            callback?.Invoke([.. gifts]);
        }
    }
}
