using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Analytics;
using Kestrine.Game.Social;
using Kestrine.Online.Accounts;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>
/// Simulates a server: requests pass through all network layers, and are answered on this machine after a short delay. The simulated server
/// has a player profile of its own.
/// </summary>
public sealed class MockedServices : LocalServices
{
    CommsBootstrap? comms;

    public override IEnumerator Connect(DiContainer app)
    {
        EndSession();
        comms = CommsBootstrap.Create(app);
        comms.RegisterService(new ReadOnlyProfileGameService());
        UserService accounts = new();
        comms.RegisterService(accounts);
        comms.Services.Authenticator = new Authenticator(accounts, new SimpleLoginMigrationHandler(), new SimpleDeletionHandler(), "");
        Login? login = null;
        yield return new LoginPicker(new([EndPointConfig.Mock], EndPointConfig.MockHost), [new VeskorProvider()], null, null)
            .PickLogin(picked => login = picked);
        yield return comms.Services.Connect(login!);
    }

    public override string GetPlayerId(DiContainer app) => comms?.Services.Authentication?.Clide ?? "";

    /// <summary>Binds the base class's services, and the analytics. Developers can print the analytics events, which aren't sent.</summary>
    public override void BindSession(DiVantorContainer session)
    {
        base.BindSession(session);
        session.Bind<KestrineSessionAnalytics>();
    }

    protected override void BindQuestions(DiVantorContainer session)
    {
        session.Bind<CommsBootstrap>().FromInstance(comms!);
        session.Bind<LocalRivals>();
        session.Bind<IReadOnlyGameService>().From<MockedQuestions>();
        session.Bind<NameUidSync>();
        session.Bind<IProfilePictures>().From<NoProfilePictures>();
    }

    public override void EndSession()
    {
        comms?.Close();
        comms = null;
    }

    sealed class MockedQuestions(CommsBootstrap comms, LocalRivals rivals, SocialPlayers socialPlayers, ICoroutineRunner coroutineRunner)
        : IReadOnlyGameService
    {
        public bool MakesUpAnswers => true;

        public void Execute<TResp>(RpcType type, TesselItem request, Action<TResp> callback) where TResp : TesselItem =>
            comms.Services.GetService<ReadOnlyProfileGameService>()!.Execute(
                new RpcCmdPassThrough<TResp>(request, type, FlushMode.NextFrame, answer => callback(answer!))
                {
                    Mocked = () => (TResp)Answer(request), MockDelayCoroutine = coroutineRunner,
                });

        /// <summary>
        /// Answers a request with simulated data. The player has friends of every kind, and each unknown player gets a made-up profile.
        /// </summary>
        TesselItem Answer(TesselItem request) => rivals.Answer(request) switch
        {
            Friends_Resp => new Friends_Resp(request.Root)
            {
                friends = ["friend1", "friend2", "friend3"], desiredFriends = ["outgoing1"], incomingFriends = ["incomming1"],
                facebookFriends = ["facebook1"],
            },
            RefreshFacebookFriends_Resp => new RefreshFacebookFriends_Resp(request.Root) { friendClides = ["facebook1", "facebook2"] },
            FriendViews_Resp known => new FriendViews_Resp(request.Root)
            {
                views = [.. known.views, .. known.invalidClides.Select(socialPlayers.CreateMockPlayer)],
            },
            var answer => answer,
        };
    }
}
